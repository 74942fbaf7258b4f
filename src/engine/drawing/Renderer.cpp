#include "engine/drawing/Renderer.h"

#include <SDL.h>

#include <array>
#include <utility>

#include "engine/drawing/MakeTexture.h"

namespace {

// Without a GPU, a textured pixel costs three times as much as a plain one, and nine times as much as an opaque one. So
// shapes with at least this many pixels get driver calls of their own.
constexpr float largeShape = 128 * 128;

// Converts a mesh's colours for the driver. Caches the last result, as most meshes have only one colour.
class VertexInk {
 public:
  VertexInk(Color tint, const Color* flat, bool light) : tint(tint), flat(flat), light(light) {
    last = Mixed(lastFrom);
  }
  Color32 operator()(Color32 color) {
    if (!(color == lastFrom)) {
      lastFrom = color;
      last = Mixed(color);
    }
    return last;
  }

 private:
  Color32 Mixed(Color32 from) const {
    Color color = Color(from) * tint;
    if (flat) color = flat->WithAlpha(flat->a * color.a);
    return Color(color.r * color.a, color.g * color.a, color.b * color.a, light ? 0 : color.a);
  }
  Color tint;
  const Color* flat;
  bool light;
  Color32 lastFrom, last;
};

Rect BoxAround(std::span<const Vertex> vertices) {
  Vec2 low(1e9f, 1e9f), high(-1e9f, -1e9f);
  for (auto& v : vertices) {
    low = {std::min(low.x, v.position.x), std::min(low.y, v.position.y)};
    high = {std::max(high.x, v.position.x), std::max(high.y, v.position.y)};
  }
  return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

Rect IntersectionOf(const Rect& a, const Rect& b) {
  float left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
  return Rect::FromEdges(left, bottom, std::max(left, std::min(a.Right(), b.Right())),
                         std::max(bottom, std::min(a.Top(), b.Top())));
}

// Returns true if nothing in the mesh is visible, as in a cover that only catches touches.
bool IsFullyTransparent(const Mesh& mesh) {
  return std::ranges::all_of(mesh.vertices, [](const Vertex& v) { return v.color.a == 0; });
}

// Returns true if the whole mesh has one opaque colour, so that its triangles can be drawn in any order.
bool IsFullyOpaque(const Mesh& mesh) {
  const Color32 first = mesh.vertices[0].color;
  return first.a == 255 && std::ranges::all_of(mesh.vertices, [&](const Vertex& v) { return v.color == first; });
}

// Returns how far a corner has to move so that both of its edges move outwards by half a pixel.
Vec2 HalfPixelOut(Vec2 before, Vec2 corner, Vec2 after) {
  Vec2 in = (corner - before).Normalised(), out = (after - corner).Normalised();
  if (in == Vec2()) in = out;
  if (out == Vec2()) out = in;
  Vec2 sum = Vec2(in.y, -in.x) + Vec2(out.y, -out.x);
  float spread = 1 + Dot(in, out);
  return sum * (0.5f / std::max(spread, 0.25f));
}

}  // namespace

Renderer::Renderer(Window& window) : window(window), atlas(window.Driver()) {}

Renderer::~Renderer() {
  for (auto& [key, own] : textures) SDL_DestroyTexture(own.texture);
  for (auto& depth : offscreenTextures)
    for (auto& sheet : depth) SDL_DestroyTexture(sheet.texture);
}

void Renderer::Begin(Color color, bool sharp) {
  forceSharp = sharp;
  background = color;
  frame++;
  atlas.NextFrame();
  Vec2 newSize(float(window.PixelWidth()), float(window.PixelHeight()));
  for (auto& depth : offscreenTextures) {
    for (auto& sheet : depth) {
      sheet.layers.clear();
      if (!(newSize == size)) SDL_DestroyTexture(std::exchange(sheet.texture, nullptr));
    }
  }
  size = newSize;
  layerCount = 0;
  open.assign(1, AddLayer());
  masks = {};
  copy.reset();
  SetTransform({});
}

size_t Renderer::AddLayer() {
  if (layerCount == layers.size()) layers.emplace_back();
  Layer& layer = layers[layerCount];
  layer.vertices.clear();
  layer.triangles.clear();
  layer.runs.clear();
  layer.bounds = {};
  return layerCount++;
}

void Renderer::SetTransform(const Transform& place, bool moves) {
  toPixels = place;
  toScreen = Transform{1, 0, 0, -1, 0, size.y} * place;
  pixelsPerUnit = std::sqrt(std::abs(place.Determinant()));
  inMotion = moves;
  copy.reset();  // in case an exception in the last component has skipped PopHardShadow
}

void Renderer::PushMask(std::span<const Vec2> convexPixelOutline) {
  std::vector<Vec2> onScreen(convexPixelOutline.begin(), convexPixelOutline.end());
  for (Vec2& p : onScreen) p.y = size.y - p.y;
  masks.Push(onScreen);
}

void Renderer::PopMask() { masks.Pop(); }

void Renderer::PushHardShadow(Vec2 pixelOffset, Color color) { copy = Copy{{pixelOffset.x, -pixelOffset.y}, color}; }

void Renderer::PushOpacity(float opacity) {
  size_t layer = AddLayer();
  layers[layer].opacity = opacity;
  open.push_back(layer);
}

void Renderer::PopOpacity(std::span<const Vec2> convexPixelOutline) {
  size_t index = open.back(), depth = open.size() - 2;
  open.pop_back();
  Layer& layer = layers[index];
  Rect seen = IntersectionOf(layer.bounds, {0, 0, size.x, size.y});
  if (layer.triangles.empty() || seen.width <= 0 || seen.height <= 0) return;
  layer.bounds =
      Rect::FromEdges(std::floor(seen.x), std::floor(seen.y), std::ceil(seen.Right()), std::ceil(seen.Top()));
  OffscreenTexture& sheet = AssignOffscreenTexture(index, depth);
  if (!sheet.texture) return;

  Rect box = layer.bounds;
  float opacity = std::clamp(layer.opacity, 0.f, 1.f);
  Color32 color = Color(opacity, opacity, opacity, opacity);
  Run& run = GetOrAddRun(sheet.texture);
  Layer& target = layers[open.back()];
  uint32_t first = uint32_t(target.vertices.size()) - run.firstVertex;
  for (Vec2 p : {Vec2(box.x, box.y), Vec2(box.Right(), box.y), Vec2(box.Right(), box.Top()), Vec2(box.x, box.Top())})
    target.vertices.push_back({p, color, {std::min(p.x / size.x, 1.f), std::min(p.y / size.y, 1.f)}});
  target.triangles.insert(target.triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  target.bounds = UnionOf(target.bounds, box);
  if (convexPixelOutline.empty()) return;
  PushMask(convexPixelOutline);
  Finish(run.firstVertex + first, target.triangles.size() - 6, box);
  PopMask();
}

Renderer::OffscreenTexture& Renderer::AssignOffscreenTexture(size_t index, size_t depth) {
  if (offscreenTextures.size() <= depth) offscreenTextures.resize(depth + 1);
  const Rect& box = layers[index].bounds;
  OffscreenTexture* free = nullptr;
  for (auto& sheet : offscreenTextures[depth]) {
    bool overlaps = std::any_of(sheet.layers.begin(), sheet.layers.end(), [&](size_t other) {
      Rect common = IntersectionOf(layers[other].bounds, box);
      return common.width > 0 && common.height > 0;
    });
    if (!overlaps && !free) free = &sheet;
  }
  if (!free) free = &offscreenTextures[depth].emplace_back();
  if (!free->texture) free->texture = MakeTexture(window.Driver(), int(size.x), int(size.y), SDL_TEXTUREACCESS_TARGET);
  free->layers.push_back(index);
  return *free;
}

Renderer::Run& Renderer::GetOrAddRun(SDL_Texture* texture) {
  Layer& layer = layers[open.back()];
  if (layer.runs.empty() || layer.runs.back().texture != texture)
    layer.runs.push_back({texture, uint32_t(layer.vertices.size()), uint32_t(layer.triangles.size())});
  return layer.runs.back();
}

Rect Renderer::ScreenBounds(const Rect& local) const {
  Vec2 middle = toScreen.Point(local.Centre());
  float width = std::abs(toScreen.a) * local.width + std::abs(toScreen.c) * local.height;
  float height = std::abs(toScreen.b) * local.width + std::abs(toScreen.d) * local.height;
  Rect box(middle.x - width / 2 - 1, middle.y - height / 2 - 1, width + 2, height + 2);
  if (copy) box.x += copy->offset.x, box.y += copy->offset.y;
  return box;
}

bool Renderer::Hidden(const Rect& box) const {
  if (!(box.x < size.x && box.Right() > 0 && box.y < size.y && box.Top() > 0)) return true;
  bool hidden = false;
  if (!masks.Empty()) masks.FindClippingSides(box, sidesAcross, hidden);
  return hidden;
}

bool Renderer::IsRectVisible(const Rect& local) const { return !Hidden(ScreenBounds(local)); }

void Renderer::Draw(const Mesh& mesh, Color tint, const Picture& picture) { DrawMesh(mesh, tint, picture, false); }

void Renderer::DrawAdditive(const Mesh& mesh, Color light, const Picture& picture) {
  DrawMesh(mesh, light, picture, true);
}

void Renderer::DrawMesh(const Mesh& mesh, Color tint, const Picture& picture, bool isAdditive) {
  if (mesh.triangles.empty() || tint.a <= 0 || IsFullyTransparent(mesh)) return;
  const MeshBoundary& boundary = mesh.Boundary();
  Rect box = ScreenBounds(boundary.bounds);
  if (Hidden(box)) return;
  Source source = picture ? GetPictureTexture(picture, PictureSizeOnScreen(mesh, picture)) : White();
  if (!source.texture) return;

  Layer& layer = layers[open.back()];
  const bool isLarge = box.width * box.height >= largeShape;
  const bool isOpaque =
      isLarge && (!picture || source.isOpaque) && !isAdditive && !copy && tint.a >= 1 && IsFullyOpaque(mesh);
  SDL_Texture* texture = isLarge && !picture ? nullptr : source.texture;
  if (isOpaque) layer.runs.push_back({texture, uint32_t(layer.vertices.size()), uint32_t(layer.triangles.size())});
  Run& run = GetOrAddRun(texture);
  uint32_t start = uint32_t(layer.vertices.size()), first = start - run.firstVertex;
  size_t firstTriangle = layer.triangles.size();
  layer.vertices.resize(start + mesh.vertices.size() + boundary.corners.size());
  Vertex* out = &layer.vertices[start];
  VertexInk ink(tint, copy ? &copy->color : nullptr, isAdditive);
  Vec2 offset = copy ? copy->offset : Vec2();
  for (const Vertex& v : mesh.vertices) {
    Vec2 uv(source.uv.x + v.uv.x * source.uv.width, source.uv.y + (1 - v.uv.y) * source.uv.height);
    *out++ = {toScreen.Point(v.position) + offset, ink(v.color), uv};
  }
  AddSoftEdges(mesh, boundary, &layer.vertices[start], source, bool(picture));

  layer.triangles.resize(firstTriangle + boundary.triangles.size());
  for (size_t i = 0; i < boundary.triangles.size(); i++)
    layer.triangles[firstTriangle + i] = boundary.triangles[i] + first;
  Finish(start, firstTriangle, box);
  if (isOpaque) MoveSoftEdgesToNewRun(source.texture);
}

// Moves the last shape's soft edges to a new run, so that the rest can be drawn without blending. The next shapes can
// join the new run.
void Renderer::MoveSoftEdgesToNewRun(SDL_Texture* newRunTexture) {
  Layer& layer = layers[open.back()];
  Run& run = layer.runs.back();
  using Triangle = std::array<uint32_t, 3>;
  std::vector<uint32_t> soft;
  size_t end = run.firstTriangle;
  for (size_t i = end; i < layer.triangles.size(); i += 3) {
    const Triangle corners = {layer.triangles[i], layer.triangles[i + 1], layer.triangles[i + 2]};
    auto isOpaque = [&](uint32_t corner) { return layer.vertices[run.firstVertex + corner].color.a == 255; };
    if (!std::ranges::all_of(corners, isOpaque)) soft.insert(soft.end(), corners.begin(), corners.end());
    else
      for (uint32_t corner : corners) layer.triangles[end++] = corner;
  }
  std::ranges::copy(soft, layer.triangles.begin() + long(end));
  run.isOpaque = true;
  layer.runs.push_back({newRunTexture, run.firstVertex, uint32_t(end)});
}

// Smooths the edges: the rim moves in by half a pixel, and a fringe fades out to half a pixel outside the old edge.
void Renderer::AddSoftEdges(const Mesh& mesh, const MeshBoundary& boundary, Vertex* vertices, const Source& source,
                            bool textured) {
  float outwards = toScreen.Determinant() < 0 ? -1 : 1;
  Vertex* outer = vertices + mesh.vertices.size();
  boundaryOffsets.resize(boundary.corners.size());
  for (size_t i = 0; i < boundary.corners.size(); i++) {
    auto& corner = boundary.corners[i];
    Vec2 at = vertices[corner.vertex].position;
    boundaryOffsets[i] = HalfPixelOut(vertices[corner.before].position, at, vertices[corner.after].position) * outwards;
    outer[i] = {at + boundaryOffsets[i], {0, 0, 0, 0}, vertices[corner.vertex].uv};
  }
  if (textured) {
    // Adjust the texture coordinates, so that the picture stays where it is. It would blur if it moved with the rim.
    for (size_t i = 0; i < boundary.corners.size(); i++) {
      const uint32_t* t = &mesh.triangles[boundary.corners[i].triangle];
      const Vertex &a = vertices[t[0]], &b = vertices[t[1]], &c = vertices[t[2]];
      Vec2 ab = b.position - a.position, ac = c.position - a.position;
      float area = Cross(ab, ac);
      if (std::abs(area) < 0.01f) continue;
      float alongB = Cross(boundaryOffsets[i], ac) / area, alongC = Cross(ab, boundaryOffsets[i]) / area;
      outer[i].uv += (b.uv - a.uv) * alongB + (c.uv - a.uv) * alongC;
    }
  }
  for (size_t i = 0; i < boundary.corners.size(); i++) {
    Vertex& inner = vertices[boundary.corners[i].vertex];
    inner.position -= boundaryOffsets[i];
    if (!textured) continue;
    inner.uv = inner.uv * 2 - outer[i].uv;
    for (Vertex* v : {&inner, &outer[i]})
      v->uv = {std::clamp(v->uv.x, source.uv.x, source.uv.Right()), std::clamp(v->uv.y, source.uv.y, source.uv.Top())};
  }
}

void Renderer::DrawAtlasTriangles(std::span<const Vertex> vertices, std::span<const uint32_t> triangles, int page) {
  SDL_Texture* texture = atlas.Page(page);
  if (!texture || triangles.empty()) return;
  Run& run = GetOrAddRun(texture);
  Layer& layer = layers[open.back()];
  uint32_t start = uint32_t(layer.vertices.size()), first = start - run.firstVertex;
  size_t firstTriangle = layer.triangles.size();
  VertexInk ink({}, copy ? &copy->color : nullptr, false);
  Vec2 offset = copy ? copy->offset : Vec2();
  for (const Vertex& v : vertices) {
    Vec2 uv(std::clamp(v.uv.x, 0.f, 1.f), std::clamp(1 - v.uv.y, 0.f, 1.f));
    layer.vertices.push_back({Vec2(v.position.x, size.y - v.position.y) + offset, ink(v.color), uv});
  }
  for (uint32_t i : triangles) layer.triangles.push_back(first + i);
  Finish(start, firstTriangle, BoxAround(std::span(layer.vertices).subspan(start)));
}

// Clips the triangles that have just been added, if there are masks.
void Renderer::Finish(uint32_t start, size_t firstTriangle, const Rect& box) {
  Layer& layer = layers[open.back()];
  if (Hidden(box)) {
    layer.vertices.resize(start);
    layer.triangles.resize(firstTriangle);
    return;
  }
  layer.bounds = UnionOf(layer.bounds, box);
  if (masks.Empty() || sidesAcross.empty()) return;
  ClipToMask(layer.vertices, layer.runs.back().firstVertex, layer.triangles, firstTriangle, sidesAcross);
}

AtlasRegion Renderer::Find(uint64_t key) { return atlas.Find({0, key}); }

AtlasRegion Renderer::Store(uint64_t key, int width, int height, const Color32* pixels) {
  pixelChanges++;
  return atlas.Store({0, key}, width, height, pixels, Atlas::Border::Clear);
}

// Returns the white patch of the page that is in use, to avoid another driver call. Every page has one.
Renderer::Source Renderer::White() {
  auto& runs = layers[open.back()].runs;
  SDL_Texture* texture = atlas.Page(0);
  for (int page = 1; !runs.empty() && atlas.Page(page); page++)
    if (runs.back().texture == atlas.Page(page)) texture = runs.back().texture;
  Vec2 white = Atlas::WhiteTexel();
  return {texture, {white.x, 1 - white.y, 0, 0}};
}
