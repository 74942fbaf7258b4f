// What a visible component draws with. The painter collects the triangles of a whole screen and
// hands them to the graphics driver in as few calls as it can: glyphs, small pictures and plain
// shapes share one atlas.
#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "engine/drawing/Mesh.h"
#include "engine/drawing/pictures/Picture.h"

// A place in the shared atlas. It stays valid until the end of the frame in which it was asked for;
// ask again in each drawing, which is one look-up.
struct AtlasSpot {
  Rect uv;        // (0, 0) is the bottom left of the atlas, `uv.Top()` the picture's top row
  int page = -1;  // which atlas texture
  explicit operator bool() const { return page >= 0; }  // false: there was no room
};

class Painter {
 public:
  virtual ~Painter() = default;

  // From the units of the component that is being drawn to pixels, y up in both.
  virtual const Transform& ToPixels() const = 0;
  // Pixels of one unit, at this component's present scale.
  virtual float PixelsPerUnit() const = 0;
  // True while this component or something above it moves or scales by tween: then text must not
  // snap to pixels and keeps its glyphs.
  virtual bool InMotion() const = 0;

  // A mesh in the component's local units, tinted, with smoothed edges.
  virtual void Draw(const Mesh& mesh, Color tint = {}, const Picture& picture = {}) = 0;
  // Triangles that are already in pixels and point into the atlas (text). No smoothing. Colours are
  // as a person would write them, not multiplied by their opacity.
  virtual void DrawAtlas(std::span<const Vertex> vertices, std::span<const uint32_t> triangles, int page) = 0;

  // The spot kept under this key, empty when there is none (any more).
  virtual AtlasSpot Find(uint64_t key) = 0;
  // Copies a small picture, premultiplied RGBA, top row first, into the atlas. Clear pixels lie around it.
  virtual AtlasSpot Store(uint64_t key, int width, int height, const Color32* pixels) = 0;
};
