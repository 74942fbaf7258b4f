// Visible components draw with this. The painter collects the triangles of a whole screen, and passes them to the
// graphics driver in as few calls as possible. Glyphs, small pictures and plain shapes share one atlas.
#pragma once

#include <cstdint>
#include <span>

#include "engine/drawing/Mesh.h"
#include "engine/drawing/pictures/Picture.h"

// A place in the shared atlas. It is only valid until the end of the frame, so look it up again in each frame.
struct AtlasRegion {
  Rect uv;        // (0, 0) is the bottom left of the atlas, and `uv.Top()` the picture's top row
  int page = -1;  // the number of the atlas texture
  explicit operator bool() const { return page >= 0; }  // false if it wasn't found, or there was no room
};

class Painter {
 public:
  virtual ~Painter() = default;

  // Converts the current component's local units to pixels. In both, y points up.
  virtual const Transform& LocalToPixels() const = 0;
  // Returns the number of pixels per local unit, at the component's current scale.
  virtual float PixelsPerUnit() const = 0;
  // Returns true while the component is moving or changing its size on the screen. Text then reuses its glyphs, and
  // doesn't snap to whole pixels.
  virtual bool IsComponentInMotion() const = 0;

  // Draws a mesh, given in the component's local units, with a tint and smoothed edges.
  virtual void Draw(const Mesh& mesh, Color tint = {}, const Picture& picture = {}) = 0;
  // Draws triangles of text, which are already in pixels and have atlas coordinates. Doesn't smooth their edges. The
  // colours aren't premultiplied.
  virtual void DrawAtlasTriangles(std::span<const Vertex> vertices, std::span<const uint32_t> triangles, int page) = 0;

  // Returns the spot stored under this key. Empty if there is none, or if it has been evicted.
  virtual AtlasRegion Find(uint64_t key) = 0;
  // Copies a small picture into the atlas: premultiplied RGBA, top row first. Transparent pixels are added around it.
  virtual AtlasRegion Store(uint64_t key, int width, int height, const Color32* pixels) = 0;
};
