// Draws the visible objects of the scene in child order, and then the objects that survive scene changes on top. The
// frame loop calls `Draw` when something has changed.
#pragma once

#include <vector>

#include "engine/drawing/Renderer.h"
#include "engine/drawing/graphics/VisualParts.h"

class Lens;

// Converts canvas units to the window's pixels. In both, y points up.
Transform CanvasToPixels(const Window& window);

class SceneRenderer {
 public:
  explicit SceneRenderer(Window& window) : window(window), renderer(window) {}

  Color background = Color(1, 1, 1, 1);

  // Draws and shows the screen. If anything is moving, requests another frame, because things are only drawn sharp once
  // they have stopped.
  void Draw();
  // Like `Draw`, but returns a picture of the screen.
  Picture TakeScreenshot();
  // Passes all triangles to the driver, but doesn't show them yet.
  void RenderFrame(bool forceSharp = false);
  bool SaveScreenshot(const std::string& path);

  Renderer& GetRenderer() { return renderer; }

 private:
  struct Raised {
    Ref<SceneObject> object;
    Transform parent;
  };

  void DrawScreen(const Transform& canvasToPixels);
  void DrawObject(SceneObject& object, const Transform& parentTransform, bool isOnTopPass = false);
  void DrawParts(SceneObject& object, const VisualParts& parts, float opacity, const Transform& parentTransform);
  void DrawGraphic(Graphic& graphic, const std::vector<Effect*>& effects, const Transform& transform);
  void PaintGraphic(Graphic& graphic, const std::vector<Effect*>& effects);
  void UpdateMotion(Graphic& graphic, const Transform& transform);
  void DrawLens(Lens& lens, const Transform& transform);
  void DrawScreenBehind(const Lens& lens, const Transform& canvasToPixels);
  void DrawChildren(SceneObject& object, const Mask* mask, const Transform& transform);

  Window& window;
  Renderer renderer;
  std::vector<Raised> raised;  // objects that are drawn after the rest of their layer
  bool anythingMoves = false;
  const SceneObject* currentLens = nullptr;  // set while the screen is drawn again inside this lens
  bool lensReached = false;                  // then draws nothing more, because the rest is in front of the lens
};
