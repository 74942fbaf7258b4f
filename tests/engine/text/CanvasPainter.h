// Paints into memory, so that text can be measured without a window.
#pragma once

#include <map>
#include <vector>

#include "engine/drawing/Painter.h"

class CanvasPainter : public Painter {
 public:
  CanvasPainter(int width, int height, Color32 background = {});

  Transform toPixels;
  bool inMotion = false;

  const Transform& LocalToPixels() const override { return toPixels; }
  float PixelsPerUnit() const override { return std::sqrt(std::abs(toPixels.Determinant())); }
  bool IsComponentInMotion() const override { return inMotion; }
  void Draw(const Mesh& mesh, Color tint, const Picture& picture) override;
  void DrawAtlasTriangles(std::span<const Vertex> vertices, std::span<const uint32_t> triangles, int page) override;
  AtlasRegion Find(uint64_t key) override;
  AtlasRegion Store(uint64_t key, int width, int height, const Color32* pixels) override;

  Color32 Pixel(int x, int y) const { return pixels[size_t(height - 1 - y) * size_t(width) + size_t(x)]; }

  int stored = 0;

 private:
  // Red, green and blue multiplied by the opacity, and the opacity.
  using Premultiplied = std::array<float, 4>;

  struct Sprite {
    int width, height;
    std::vector<Color32> pixels;  // top row first

    Premultiplied ColorAt(Vec2 uv) const;
  };
  void Blend(int x, int y, const Premultiplied& color);
  void Triangle(const Vertex& a, const Vertex& b, const Vertex& c, const Sprite* sprite);

  int width, height;
  std::vector<Color32> pixels;  // top row first
  std::vector<Sprite> sprites;  // each is on a page of its own
  std::map<uint64_t, int> pageOf;
};
