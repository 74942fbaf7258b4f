#include "shot/ViewSheet.h"

#include <fmt/core.h>

#include "driver/ScreenCheck.h"
#include "shot/PictureSheet.h"

void ViewSheet::Add(const std::string& name) {
  for (const ScreenCheck::Finding& finding : ScreenCheck::Run()) fmt::print("{}  {}\n", name, finding.Line());
  std::fflush(stdout);
  const Picture view = app.GetSceneRenderer().TakeScreenshot();
  if (!view) throw std::runtime_error("could not take a picture of " + name);
  views.push_back(view);
}

void ViewSheet::Save() const {
  constexpr size_t columns = 2;
  SavePictureSheet(file, views, columns);
}
