#include "engine/physics/PictureOutline.h"

#include <map>

#include "engine/drawing/pictures/Pixels.h"

namespace Contours {
namespace {

constexpr int tracedSide = 96;             // cells along the picture's longer side
constexpr float tracingTolerance = 1;      // cells
constexpr float maxSpeckFraction = 0.02f;  // of the largest island's area; anything smaller is ignored

// Records which cells of a picture are solid. y points up, and there is a border of empty cells around the picture.
class Silhouette {
 public:
  explicit Silhouette(Pixels& pixels) {
    Vec2 cells = pixels.size * (tracedSide / std::max(pixels.size.x, pixels.size.y));
    int across = std::max(1, int(std::lround(cells.x))), up = std::max(1, int(std::lround(cells.y)));
    std::vector<Color32> rows = pixels.Copy(across, up);
    width = across + 2, height = up + 2;
    solid.resize(size_t(width) * height);
    for (int y = 0; y < up; y++)
      for (int x = 0; x < across; x++) solid[(y + 1) * width + x + 1] = rows[(up - 1 - y) * across + x].a >= 100;
    while (JoinDiagonals()) {
    }
    FillHoles();
  }

  // Returns one contour for each island, along the edges of its cells.
  std::vector<Contour> Trace() const {
    // Maps each corner of the outline to the next one, with the solid side on the left. A corner has the number of the
    // cell above and right of it.
    std::map<int, int> next;
    for (int cell = 0; cell < width * height; cell++) {
      if (!solid[cell]) continue;
      if (!solid[cell - width]) next[cell] = cell + 1;
      if (!solid[cell + 1]) next[cell + 1] = cell + width + 1;
      if (!solid[cell + width]) next[cell + width + 1] = cell + width;
      if (!solid[cell - 1]) next[cell + width] = cell;
    }
    std::vector<Contour> contours;
    while (!next.empty()) {
      Contour& contour = contours.emplace_back();
      for (auto edge = next.extract(next.begin()); edge; edge = next.extract(edge.mapped()))
        contour.emplace_back(float(edge.key() % width), float(edge.key() / width));
    }
    return contours;
  }

  Vec2 InPicture(Vec2 corner) const { return {(corner.x - 1) / float(width - 2), (corner.y - 1) / float(height - 2)}; }

 private:
  int width, height;
  std::vector<uint8_t> solid;

  // Fills the gaps where two cells touch only at a corner, because the contour would touch itself there. Returns true
  // if there were any.
  bool JoinDiagonals() {
    bool found = false;
    for (int cell = 0; cell < width * (height - 1) - 1; cell++) {
      uint8_t &left = solid[cell], &right = solid[cell + 1];
      if (left == right || left != solid[cell + width + 1] || right != solid[cell + width]) continue;
      left = right = found = true;
    }
    return found;
  }

  // Makes everything solid that can't be reached from outside.
  void FillHoles() {
    std::vector<uint8_t> filled(solid.size(), true);
    for (std::vector<int> open = {0}; !open.empty();) {
      int cell = open.back();
      open.pop_back();
      if (cell < 0 || cell >= width * height || solid[cell] || !filled[cell]) continue;
      filled[cell] = false;
      open.insert(open.end(), {cell - 1, cell + 1, cell - width, cell + width});
    }
    solid = std::move(filled);
  }
};

std::vector<ConvexPiece> TracePieces(Pixels& pixels) {
  Silhouette silhouette(pixels);
  std::vector<Contour> islands = silhouette.Trace();
  float largest = 0;
  for (const Contour& island : islands) largest = std::max(largest, AreaOf(island));

  std::vector<ConvexPiece> pieces;
  for (const Contour& island : islands) {
    if (AreaOf(island) < largest * maxSpeckFraction) continue;
    Contour simple = Simplified(island, tracingTolerance);
    // A thin stick can lose much of its area, so simplify it less.
    if (AreaOf(simple) < AreaOf(island) * 0.7f) simple = Simplified(island, tracingTolerance / 4);
    for (ConvexPiece& piece : CutIntoConvexPieces(simple)) {
      for (Vec2& corner : piece) corner = silhouette.InPicture(corner);
      pieces.push_back(std::move(piece));
    }
  }
  return pieces;
}

}  // namespace
}  // namespace Contours

const std::vector<ConvexPiece>& NormalisedOutlinePieces(const Picture& picture) {
  static const std::vector<ConvexPiece> none;
  if (!picture) return none;
  Pixels& pixels = *picture.Shared();
  if (!pixels.outline) pixels.outline = Contours::TracePieces(pixels);
  return *pixels.outline;
}
