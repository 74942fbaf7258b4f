// Measures a heavy screen: 1,500 visible shapes, some in groups, masks and with shadows, and quads for 2,000 letters.
#include <benchmark/benchmark.h>

#include "engine/drawing/SceneRenderer.h"
#include "engine/drawing/graphics/Effects.h"

namespace {

class BenchTile : public Graphic {
 public:
  void PopulateMesh(Mesh& mesh) override { AddRoundedRect(mesh, {LocalRect(), 12}, CornerSegmentCount(12), color); }
  std::optional<RoundedRect> FilledRoundedRect() const override { return RoundedRect(LocalRect(), 12); }
};
COMPONENT(BenchTile)

// Stands in for a label: 20 letters straight from the atlas.
class BenchLetters : public Graphic {
 public:
  void Paint(Painter& painter) override {
    constexpr int width = 12;
    constexpr int height = 16;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
    int page = 0;
    for (uint64_t i = 0; i < 20; i++) {
      const uint64_t key = i + 1;
      AtlasRegion region = painter.Find(key);
      if (!region) region = painter.Store(key, width, height, std::vector<Color32>(width * height).data());
      const Vec2 position = painter.LocalToPixels().Point({float(i) * 8, 0});
      const uint32_t first = uint32_t(vertices.size());
      for (Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
        const Vec2 uv = region.uv.Position() + corner * region.uv.Size();
        vertices.push_back({position + corner * Vec2(width, height), Color32(32, 32, 32), uv});
      }
      triangles.insert(triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
      page = region.page;
    }
    painter.DrawAtlasTriangles(vertices, triangles, page);
  }
  Rect DrawnBounds() override { return LocalRect(); }
};
COMPONENT(BenchLetters)

void BuildHeavyScreen() {
  for (int i = 0; i < 1500; i++) {
    auto object = SceneObject::Create("tile", &Stage::Scene());
    object->SetAnchors({0, 0}, {0, 0});
    object->SetSize({44, 44});
    object->SetAnchoredPosition({25.f + float(i % 38) * 50, 25.f + float(i / 38) * 27});
    if (i % 15 == 0) object->Add<BenchLetters>();
    else object->Add<BenchTile>()->SetColor(Color::Hex(0x0072E4, i % 3 ? 1 : 0.5f));
    if (i % 50 == 1) object->Add<Shadow>()->SetStyle({{0, -10}, 24});
  }
}

void RenderFrame(benchmark::State& state) {
  Window window("bench", 1280, 727, Window::Kind::Offscreen);
  SceneRenderer tree(window);
  BuildHeavyScreen();
  tree.TakeScreenshot();
  for (auto _ : state) {
    tree.RenderFrame(true);
    state.PauseTiming();
    window.Present();
    window.WaitForDriver();
    state.ResumeTiming();
  }
  Stage::Clear();
}

void RenderFrameAndDraw(benchmark::State& state) {
  Window window("bench", 1280, 727, Window::Kind::Offscreen);
  SceneRenderer tree(window);
  BuildHeavyScreen();
  tree.TakeScreenshot();
  for (auto _ : state) {
    tree.RenderFrame(true);
    window.Present();
    window.WaitForDriver();
  }
  Stage::Clear();
}

BENCHMARK(RenderFrame)->Iterations(100);
BENCHMARK(RenderFrameAndDraw)->Iterations(100);

}  // namespace
