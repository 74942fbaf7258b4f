#include "CanvasPainter.h"

CanvasPainter::CanvasPainter(int width, int height, Color32 background)
    : width(width), height(height), pixels(size_t(width) * size_t(height), background) {}

AtlasRegion CanvasPainter::Find(uint64_t key) {
  const auto found = pageOf.find(key);
  const Rect wholePage = {0, 0, 1, 1};
  return found == pageOf.end() ? AtlasRegion() : AtlasRegion{wholePage, found->second};
}

AtlasRegion CanvasPainter::Store(uint64_t key, int w, int h, const Color32* source) {
  stored++;
  sprites.push_back({w, h, std::vector<Color32>(source, source + w * h)});
  pageOf[key] = int(sprites.size()) - 1;
  return Find(key);
}

void CanvasPainter::DrawAtlasTriangles(std::span<const Vertex> vertices, std::span<const uint32_t> triangles,
                                       int page) {
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    Triangle(vertices[triangles[i]], vertices[triangles[i + 1]], vertices[triangles[i + 2]], &sprites[size_t(page)]);
  }
}

void CanvasPainter::Draw(const Mesh& mesh, Color tint, const Picture&) {
  auto vertex = [&](uint32_t index) {
    const Vertex& local = mesh.vertices[index];
    return Vertex{toPixels.Point(local.position), Color(local.color) * tint, local.uv};
  };
  for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
    Triangle(vertex(mesh.triangles[i]), vertex(mesh.triangles[i + 1]), vertex(mesh.triangles[i + 2]), nullptr);
  }
}

// Draws the colour over the pixel.
void CanvasPainter::Blend(int x, int y, const Premultiplied& color) {
  Color32& pixel = pixels[size_t(height - 1 - y) * size_t(width) + size_t(x)];
  const auto [red, green, blue, opacity] = color;
  auto blend = [&](uint8_t old, float added) {
    return uint8_t(std::clamp(old * (1 - opacity) + added * 255 + 0.5f, 0.f, 255.f));
  };
  pixel = {blend(pixel.r, red), blend(pixel.g, green), blend(pixel.b, blue), blend(pixel.a, opacity)};
}

// Interpolates between the four nearest pixels.
CanvasPainter::Premultiplied CanvasPainter::Sprite::ColorAt(Vec2 uv) const {
  const float exactColumn = uv.x * float(width) - 0.5f;
  const float exactRow = (1 - uv.y) * float(height) - 0.5f;
  const int firstColumn = int(std::floor(exactColumn));
  const int firstRow = int(std::floor(exactRow));
  Premultiplied sum = {};
  for (int row : {firstRow, firstRow + 1}) {
    for (int column : {firstColumn, firstColumn + 1}) {
      const bool isInside = column >= 0 && row >= 0 && column < width && row < height;
      const float weight = (1 - std::abs(exactColumn - float(column))) * (1 - std::abs(exactRow - float(row)));
      if (!isInside || weight <= 0) continue;
      const Color color = pixels[size_t(row) * size_t(width) + size_t(column)];
      sum[0] += color.r * weight;
      sum[1] += color.g * weight;
      sum[2] += color.b * weight;
      sum[3] += color.a * weight;
    }
  }
  return sum;
}

// Fills the pixels inside the triangle with the colour of `a`. If there's a sprite, tints it with that colour.
void CanvasPainter::Triangle(const Vertex& a, const Vertex& b, const Vertex& c, const Sprite* sprite) {
  const float area = Cross(b.position - a.position, c.position - a.position);
  if (area == 0) return;
  const Color tint = a.color;
  const auto [left, right] = std::minmax({a.position.x, b.position.x, c.position.x});
  const auto [bottom, top] = std::minmax({a.position.y, b.position.y, c.position.y});

  for (int y = std::max(0, int(bottom)); y < std::min(height, int(top) + 1); y++) {
    for (int x = std::max(0, int(left)); x < std::min(width, int(right) + 1); x++) {
      // How near the pixel is to each corner. Outside the triangle, one of these is negative.
      const Vec2 pixel = {float(x) + 0.5f, float(y) + 0.5f};
      const float weightB = Cross(pixel - a.position, c.position - a.position) / area;
      const float weightC = Cross(b.position - a.position, pixel - a.position) / area;
      const float weightA = 1 - weightB - weightC;
      // Of two triangles with a common edge, as on a quad's diagonal, only one draws the edge.
      const bool isInside = weightA >= 0 && weightB > 0 && weightC >= 0;
      if (!isInside) continue;

      Premultiplied color = {tint.r * tint.a, tint.g * tint.a, tint.b * tint.a, tint.a};
      if (sprite) {
        const Premultiplied sample = sprite->ColorAt(a.uv * weightA + b.uv * weightB + c.uv * weightC);
        for (size_t channel = 0; channel < 4; channel++) color[channel] *= sample[channel];
      }
      Blend(x, y, color);
    }
  }
}
