#include "engine/scenes/Screenshot.h"

#include "engine/drawing/pictures/Pixels.h"

static std::function<Picture()> screenSource;

void SetScreenshotSource(std::function<Picture()> takePicture) { screenSource = std::move(takePicture); }

std::string ScreenshotAsJpeg(int quality) {
  Picture screen = screenSource ? screenSource() : Picture();
  // Without graphics, use a white picture, because a report always contains one.
  if (!screen) screen = Picture::Blank("screen", 16, 16, {255, 255, 255});
  return EncodeJpeg(screen.Width(), screen.Height(), screen.Shared()->Rows(), quality);
}
