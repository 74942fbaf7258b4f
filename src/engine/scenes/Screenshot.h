// Takes a screenshot for a report:   co_await EndOfFrame();  std::string bytes = ScreenshotAsJpeg(75);
#pragma once

#include <functional>
#include <string>

#include "engine/drawing/pictures/Picture.h"

// `quality` is from 1 to 100. Without graphics, this returns a small white picture.
std::string ScreenshotAsJpeg(int quality);

// Called by Application.
void SetScreenshotSource(std::function<Picture()> takePicture);
