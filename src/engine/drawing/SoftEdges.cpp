#include "engine/drawing/SoftEdges.h"

#include "engine/drawing/graphics/Shapes.h"

namespace {

// Returns how far a corner has to move so that both of its edges move outwards by half a pixel.
Vec2 HalfPixelOut(Vec2 before, Vec2 corner, Vec2 after) {
  Vec2 directionIn = (corner - before).Normalised();
  Vec2 directionOut = (after - corner).Normalised();
  // An edge without a length has no direction, so it takes that of the other edge.
  if (directionIn == Vec2()) directionIn = directionOut;
  if (directionOut == Vec2()) directionOut = directionIn;
  return CornerOffset(directionIn, directionOut, 0.5f);
}

// Returns how much the triangle's texture coordinates change over this distance.
Vec2 UvChange(const Vertex& a, const Vertex& b, const Vertex& c, Vec2 distance) {
  const Vec2 ab = b.position - a.position;
  const Vec2 ac = c.position - a.position;
  const float area = Cross(ab, ac);
  if (std::abs(area) < 0.01f) return {};
  // The distance is a sum of the triangle's edges: ab * alongB + ac * alongC.
  const float alongB = Cross(distance, ac) / area;
  const float alongC = Cross(ab, distance) / area;
  return (b.uv - a.uv) * alongB + (c.uv - a.uv) * alongC;
}

Vec2 ClampTo(const Rect& rect, Vec2 point) {
  return {std::clamp(point.x, rect.x, rect.Right()), std::clamp(point.y, rect.y, rect.Top())};
}

}  // namespace

void SoftEdges::Add(const Mesh& mesh, std::vector<Vertex>& allVertices, bool isMirrored,
                    const std::optional<Rect>& pictureUv) {
  const std::vector<MeshBoundary::Corner>& corners = mesh.Boundary().corners;
  const size_t firstOuterPoint = allVertices.size();
  allVertices.resize(firstOuterPoint + corners.size());
  Vertex* outerPoints = allVertices.data() + firstOuterPoint;  // one for each corner
  Vertex* vertices = outerPoints - mesh.vertices.size();

  const float outwards = isMirrored ? -1 : 1;  // mirroring a mesh swaps its inside and outside
  offsets.resize(corners.size());
  for (size_t i = 0; i < corners.size(); i++) {
    const MeshBoundary::Corner& corner = corners[i];
    const Vec2 position = vertices[corner.vertex].position;
    const Vec2 offset = HalfPixelOut(vertices[corner.before].position, position, vertices[corner.after].position);
    offsets[i] = offset * outwards;
    outerPoints[i] = {position + offsets[i], {0, 0, 0, 0}, vertices[corner.vertex].uv};
  }

  if (pictureUv) KeepPictureInPlace(mesh, vertices, outerPoints, *pictureUv);
  // Move the rim last, because everything above needs its old positions.
  for (size_t i = 0; i < corners.size(); i++) vertices[corners[i].vertex].position -= offsets[i];
}

// Adjusts the texture coordinates along the rim before it moves. The picture would blur if it moved with the rim.
void SoftEdges::KeepPictureInPlace(const Mesh& mesh, Vertex* vertices, Vertex* outerPoints,
                                   const Rect& pictureUv) const {
  const std::vector<MeshBoundary::Corner>& corners = mesh.Boundary().corners;
  // First continue the picture outwards, which needs the old coordinates of the whole rim.
  for (size_t i = 0; i < corners.size(); i++) {
    const uint32_t* triangle = &mesh.triangles[corners[i].triangle];
    outerPoints[i].uv += UvChange(vertices[triangle[0]], vertices[triangle[1]], vertices[triangle[2]], offsets[i]);
  }

  for (size_t i = 0; i < corners.size(); i++) {
    Vec2& outerUv = outerPoints[i].uv;
    Vec2& innerUv = vertices[corners[i].vertex].uv;
    innerUv = innerUv * 2 - outerUv;  // the outer point, mirrored at the old edge
    innerUv = ClampTo(pictureUv, innerUv);
    outerUv = ClampTo(pictureUv, outerUv);
  }
}
