#include "core/Util.h"

namespace Util {

// `UpdatePixel` may also remember pixels, for example to find lines. So it matters whether it gets them row by row or
// column by column.
void UpdateTexture(Picture texture, const PixelUpdate& UpdatePixel, int startX, int endX, int startY, int endY,
                   bool applyByRow) {
  if (endX == -1) endX = texture.Width();
  if (endY == -1) endY = texture.Height();
  auto update = [&](int x, int y) { texture.SetPixel(x, y, UpdatePixel(texture.Pixel(x, y), x, y)); };
  if (applyByRow) {
    for (int y = startY; y < endY; ++y)
      for (int x = startX; x < endX; ++x) update(x, y);
  } else {
    for (int x = startX; x < endX; ++x)
      for (int y = startY; y < endY; ++y) update(x, y);
  }
}

void UpdateTexture(Picture texture, const PixelUpdate& UpdatePixel, bool applyByRow) {
  UpdateTexture(texture, UpdatePixel, 0, -1, 0, -1, applyByRow);
}

void SetTextureColor(Picture texture, const Color& color) {
  UpdateTexture(texture, [pixel = Color32(color)](Color32, int, int) { return pixel; }, true);
}

}  // namespace Util
