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
    ReadCells(pixels);
    bool haveJoined = true;
    while (haveJoined) haveJoined = JoinDiagonals();  // filling gaps can make new ones
    FillHoles();
  }

  // Returns one contour for each island, along the edges of its cells.
  std::vector<Contour> Trace() const {
    NextCorners next = EdgesOfIslands();
    std::vector<Contour> contours;
    while (!next.empty()) contours.push_back(TakeContour(next));
    return contours;
  }

  Vec2 InPicture(Vec2 corner) const { return {(corner.x - 1) / float(width - 2), (corner.y - 1) / float(height - 2)}; }

 private:
  int width, height;
  std::vector<uint8_t> solid;

  // Maps each corner of the islands to the next one along an edge. A corner has the number of the cell above and right
  // of it, so the corners of cell n are:
  //
  //   n + width --- n + width + 1
  //       |               |
  //       n ----------- n + 1
  using NextCorners = std::map<int, int>;

  void ReadCells(Pixels& pixels) {
    constexpr int minAlpha = 100;  // of a solid cell
    const Vec2 cells = pixels.size * (tracedSide / std::max(pixels.size.x, pixels.size.y));
    const int columns = std::max(1, int(std::lround(cells.x)));
    const int rows = std::max(1, int(std::lround(cells.y)));
    const std::vector<Color32> colors = pixels.Copy(columns, rows);
    width = columns + 2;
    height = rows + 2;
    solid.resize(size_t(width) * height);
    for (int y = 0; y < rows; y++) {
      const int rowFromTop = rows - 1 - y;
      for (int x = 0; x < columns; x++) {
        solid[(y + 1) * width + x + 1] = colors[rowFromTop * columns + x].a >= minAlpha;
      }
    }
  }

  // Returns the edges between solid and empty cells, with the solid side on the left.
  NextCorners EdgesOfIslands() const {
    NextCorners next;
    for (int cell = 0; cell < width * height; cell++) {
      if (!solid[cell]) continue;
      if (!solid[cell - width]) next[cell] = cell + 1;                  // lower edge
      if (!solid[cell + 1]) next[cell + 1] = cell + width + 1;          // right edge
      if (!solid[cell + width]) next[cell + width + 1] = cell + width;  // upper edge
      if (!solid[cell - 1]) next[cell + width] = cell;                  // left edge
    }
    return next;
  }

  // Follows the edges from the first corner, and removes them, until it is back where it started.
  Contour TakeContour(NextCorners& next) const {
    Contour contour;
    for (auto edge = next.extract(next.begin()); edge; edge = next.extract(edge.mapped())) {
      contour.emplace_back(float(edge.key() % width), float(edge.key() / width));
    }
    return contour;
  }

  // Fills the gaps where two cells touch only at a corner, because the contour would touch itself there. Returns true
  // if there were any. The last cell of a row is compared with the first of the next, but these are always empty.
  bool JoinDiagonals() {
    bool found = false;
    for (int cell = 0; cell < width * (height - 1) - 1; cell++) {
      uint8_t& lowerLeft = solid[cell];
      uint8_t& lowerRight = solid[cell + 1];
      const uint8_t upperLeft = solid[cell + width];
      const uint8_t upperRight = solid[cell + width + 1];
      const bool isDiagonal = lowerLeft != lowerRight && lowerLeft == upperRight && lowerRight == upperLeft;
      if (!isDiagonal) continue;
      lowerLeft = true;
      lowerRight = true;
      found = true;
    }
    return found;
  }

  // Makes everything solid that can't be reached from outside.
  void FillHoles() {
    std::vector<uint8_t> filled(solid.size(), true);
    std::vector<int> reached = {0};
    while (!reached.empty()) {
      const int cell = reached.back();
      reached.pop_back();
      const bool isInGrid = cell >= 0 && cell < width * height;
      if (!isInGrid || solid[cell] || !filled[cell]) continue;
      filled[cell] = false;
      reached.insert(reached.end(), {cell - 1, cell + 1, cell - width, cell + width});
    }
    solid = std::move(filled);
  }
};

std::vector<ConvexPiece> TracePieces(Pixels& pixels) {
  const Silhouette silhouette(pixels);
  const std::vector<Contour> islands = silhouette.Trace();
  float largestArea = 0;
  for (const Contour& island : islands) largestArea = std::max(largestArea, AreaOf(island));

  std::vector<ConvexPiece> pieces;
  for (const Contour& island : islands) {
    const float area = AreaOf(island);
    const bool isSpeck = area < largestArea * maxSpeckFraction;
    if (isSpeck) continue;
    Contour simplified = Simplified(island, tracingTolerance);
    // A thin stick can lose much of its area, so simplify it less.
    const bool hasLostMuch = AreaOf(simplified) < area * 0.7f;
    if (hasLostMuch) simplified = Simplified(island, tracingTolerance / 4);

    for (ConvexPiece& piece : CutIntoConvexPieces(simplified)) {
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
