#include "shot/PictureSheet.h"

#include <algorithm>
#include <stdexcept>

#include "engine/drawing/pictures/Pixels.h"

namespace {

struct Placement {
  Picture picture;
  int left, top;
};

void CopyOnto(std::vector<Color32>& sheet, int sheetWidth, const Placement& placement) {
  const int width = placement.picture.Width();
  const std::vector<Color32>& pixels = placement.picture.Shared()->Rows();
  for (int y = 0; y < placement.picture.Height(); ++y) {
    const size_t rowOnSheet = size_t(placement.top + y) * sheetWidth;
    std::copy_n(&pixels[size_t(y) * width], width, &sheet[rowOnSheet + placement.left]);
  }
}

}  // namespace

void SavePictureSheet(const std::string& file, const std::vector<Picture>& pictures, size_t columns) {
  constexpr int gap = 16;
  constexpr Color32 grey{64, 64, 64, 255};
  std::vector<Placement> placements;
  int left = 0, top = 0;
  int sheetWidth = 0, sheetHeight = 0;
  for (const Picture& picture : pictures) {
    const bool startsRow = !placements.empty() && placements.size() % columns == 0;
    if (startsRow) {
      left = 0;
      top = sheetHeight + gap;
    }
    placements.push_back({picture, left, top});
    sheetWidth = std::max(sheetWidth, left + picture.Width());
    sheetHeight = std::max(sheetHeight, top + picture.Height());
    left += picture.Width() + gap;
  }

  std::vector<Color32> sheet(size_t(sheetWidth) * sheetHeight, grey);
  for (const Placement& placement : placements) CopyOnto(sheet, sheetWidth, placement);
  const bool isSaved = SavePng(file, sheetWidth, sheetHeight, sheet);
  if (!isSaved) throw std::runtime_error("could not write a picture to " + file);
}
