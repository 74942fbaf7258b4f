// Draws the visible scene objects in child order, the lasting ones last. The frame loop calls it when
// something has changed.
#pragma once

#include <vector>

#include "engine/drawing/Renderer.h"
#include "engine/drawing/graphics/Graphic.h"
#include "engine/drawing/graphics/Group.h"

class Lens;
class UprightTurn;

// From canvas units to the window's pixels, y up in both.
Transform CanvasToPixels(const Window& window);

class DrawTree {
 public:
  explicit DrawTree(Window& window) : window(window), renderer(window) {}

  Color background = Color(1, 1, 1, 1);

  // Draws and shows the screen. What is in motion asks for one more drawing, in which it comes to rest.
  void Draw();
  // The same, and gives what was drawn.
  Picture TakePicture();
  // Gives all triangles to the driver and shows nothing yet.
  void HandOver(bool sharp = false);
  bool SavePicture(const std::string& path);

  Renderer& GetRenderer() { return renderer; }

 private:
  struct Parts {
    std::vector<Graphic*> graphics;
    std::vector<Effect*> effects;
    Group* group = nullptr;
    Mask* mask = nullptr;
    UprightTurn* turn = nullptr;
  };
  struct Raised {
    Ref<SceneObject> object;
    Transform parent;
  };

  void DrawScreen(const Transform& canvas);
  void DrawObject(SceneObject& object, const Transform& parent, bool isRaised = false);
  void DrawGraphic(Graphic& graphic, const std::vector<Effect*>& effects, const Transform& place);
  bool NoteMotion(Graphic& graphic, const Transform& place);
  void DrawLens(Lens& lens, const Transform& place, bool inMotion);
  void DrawChildren(SceneObject& object, const Mask* mask, const Transform& place);
  static Parts PartsOf(SceneObject& object);

  Window& window;
  Renderer renderer;
  std::vector<Raised> raised;  // objects that are drawn above all others
  bool anythingMoves = false;
  const SceneObject* openLens = nullptr;  // while the screen is drawn again within it
  bool lensReached = false;               // then the rest lies in front of it
};
