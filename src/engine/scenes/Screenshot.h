// The screen as a file's bytes, for a report:   co_await EndOfFrame();  std::string bytes = ScreenAsJpeg(75);
#pragma once

#include <functional>
#include <string>

#include "engine/drawing/pictures/Picture.h"

// `quality` is from 1 to 100. Without graphics it is a small white picture.
std::string ScreenAsJpeg(int quality);

// The application's part.
void SetScreenSource(std::function<Picture()> takePicture);
