#include "CanvasPainter.h"

CanvasPainter::CanvasPainter(int width, int height, Color32 background)
    : width(width), height(height), pixels(size_t(width) * size_t(height), background) {}

AtlasRegion CanvasPainter::Find(uint64_t key) {
  auto found = pageOf.find(key);
  return found == pageOf.end() ? AtlasRegion() : AtlasRegion{{0, 0, 1, 1}, found->second};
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
  auto vertex = [&](uint32_t i) {
    const Vertex& v = mesh.vertices[i];
    return Vertex{toPixels.Point(v.position), Color(v.color) * tint, v.uv};
  };
  for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
    Triangle(vertex(mesh.triangles[i]), vertex(mesh.triangles[i + 1]), vertex(mesh.triangles[i + 2]), nullptr);
  }
}

void CanvasPainter::Blend(int x, int y, const std::array<float, 4>& c) {
  Color32& p = pixels[size_t(height - 1 - y) * size_t(width) + size_t(x)];
  auto part = [&](uint8_t old, float add) {
    return uint8_t(std::clamp(old * (1 - c[3]) + add * 255 + 0.5f, 0.f, 255.f));
  };
  p = {part(p.r, c[0]), part(p.g, c[1]), part(p.b, c[2]), part(p.a, c[3])};
}

void CanvasPainter::Triangle(const Vertex& a, const Vertex& b, const Vertex& c, const Sprite* sprite) {
  float area = Cross(b.position - a.position, c.position - a.position);
  if (area == 0) return;
  auto [left, right] = std::minmax({a.position.x, b.position.x, c.position.x});
  auto [bottom, top] = std::minmax({a.position.y, b.position.y, c.position.y});
  for (int y = std::max(0, int(bottom)); y < std::min(height, int(top) + 1); y++) {
    for (int x = std::max(0, int(left)); x < std::min(width, int(right) + 1); x++) {
      Vec2 p = {float(x) + 0.5f, float(y) + 0.5f};
      float wb = Cross(p - a.position, c.position - a.position) / area;
      float wc = Cross(b.position - a.position, p - a.position) / area, wa = 1 - wb - wc;
      if (wa < 0 || wb <= 0 || wc < 0) continue;  // on a quad's diagonal, only one of the two triangles draws
      Color tint = a.color;
      std::array<float, 4> color = {tint.r * tint.a, tint.g * tint.a, tint.b * tint.a, tint.a};
      if (sprite) {
        Vec2 uv = a.uv * wa + b.uv * wb + c.uv * wc;
        float u = uv.x * float(sprite->width) - 0.5f, v = (1 - uv.y) * float(sprite->height) - 0.5f;
        std::array<float, 4> sample = {};
        for (int dy = 0; dy < 2; dy++) {
          for (int dx = 0; dx < 2; dx++) {
            int sx = int(std::floor(u)) + dx, sy = int(std::floor(v)) + dy;
            float weight = (1 - std::abs(u - float(sx))) * (1 - std::abs(v - float(sy)));
            if (weight <= 0 || sx < 0 || sy < 0 || sx >= sprite->width || sy >= sprite->height) continue;
            Color s = sprite->pixels[size_t(sy) * size_t(sprite->width) + size_t(sx)];
            sample[0] += s.r * weight, sample[1] += s.g * weight, sample[2] += s.b * weight, sample[3] += s.a * weight;
          }
        }
        color = {sample[0] * color[0], sample[1] * color[1], sample[2] * color[2], sample[3] * tint.a};
      }
      Blend(x, y, color);
    }
  }
}
