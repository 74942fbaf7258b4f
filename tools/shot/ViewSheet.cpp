#include "shot/ViewSheet.h"

#include <fmt/core.h>

#include "driver/ScreenCheck.h"
#include "engine/storage/Files.h"

void ViewSheet::Add(const std::string& name) {
  for (const ScreenCheck::Finding& finding : ScreenCheck::Run()) fmt::print("{}  {}\n", name, finding.Line());
  std::fflush(stdout);
  const bool isSaved = app.GetSceneRenderer().SaveScreenshot(file);
  if (!isSaved) throw std::runtime_error("could not write a picture to " + file.string());
  views.push_back(Picture::FromBytes("view", Files::Read(file).value_or("")));
}

void ViewSheet::Save() const {
  constexpr int gap = 16;
  const int count = int(views.size());
  const int columns = std::min(count, 2);
  const int rows = (count + 1) / 2;
  const int viewWidth = views[0].Width();
  const int viewHeight = views[0].Height();
  const int width = columns * (viewWidth + gap) - gap;
  const int height = rows * (viewHeight + gap) - gap;
  std::vector<Color32> sheet(size_t(width) * height, Color32{64, 64, 64, 255});
  for (int i = 0; i < count; ++i) {
    const std::vector<Color32>& pixels = views[i].Shared()->Rows();
    const int left = i % 2 * (viewWidth + gap);
    const int top = i / 2 * (viewHeight + gap);
    for (int y = 0; y < viewHeight; ++y)
      std::copy_n(&pixels[y * viewWidth], viewWidth, &sheet[size_t(top + y) * width + left]);
  }

  const bool isSaved = SavePng(file, width, height, sheet);
  if (!isSaved) throw std::runtime_error("could not write a picture to " + file.string());
}
