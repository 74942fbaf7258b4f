#include "shot/ViewSheet.h"

#include <fmt/core.h>

#include "driver/ScreenCheck.h"
#include "engine/storage/Files.h"

void ViewSheet::Add(const std::string& name) {
  for (const ScreenCheck::Finding& finding : ScreenCheck::Run()) fmt::print("{}  {}\n", name, finding.Line());
  std::fflush(stdout);
  if (!app.GetSceneRenderer().SaveScreenshot(file))
    throw std::runtime_error("could not write a picture to " + file.string());
  views.push_back(Picture::FromBytes("view", Files::Read(file).value_or("")));
}

void ViewSheet::Save() const {
  constexpr int gap = 16;
  const int viewWidth = views[0].Width(), viewHeight = views[0].Height(), count = int(views.size());
  const int width = std::min(count, 2) * (viewWidth + gap) - gap, height = (count + 1) / 2 * (viewHeight + gap) - gap;
  std::vector<Color32> sheet(size_t(width) * height, Color32{64, 64, 64, 255});
  for (int i = 0; i < count; ++i) {
    const std::vector<Color32>& rows = views[i].Shared()->Rows();
    const int left = i % 2 * (viewWidth + gap), top = i / 2 * (viewHeight + gap);
    for (int y = 0; y < viewHeight; ++y)
      std::copy_n(&rows[y * viewWidth], viewWidth, &sheet[size_t(top + y) * width + left]);
  }
  if (!SavePng(file, width, height, sheet)) throw std::runtime_error("could not write a picture to " + file.string());
}
