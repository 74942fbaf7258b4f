// Tells the page whether there is anything to press, and where, because to the page, the canvas is just a picture.
#include <emscripten.h>

#include "engine/browser/Page.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/input/Pointer.h"
#include "engine/input/SdlInput.h"
#include "engine/objects/Stage.h"
#include "engine/text/Text.h"
#include "engine/values/Json.h"
#include "engine/widgets/Button.h"

static bool CanBePressed(const SceneObject& object) {
  const Ref<Button> button = object.Get<Button>();
  if (button && !button->IsPressable()) return false;
  for (const SceneObject* ancestor = &object; ancestor; ancestor = ancestor->Parent()) {
    const Ref<Group> group = ancestor->Get<Group>();
    if (group && !group->interactable) return false;
  }

  const Vec2 centre = object.CanvasCentre();
  const Ref<SceneObject> hit = Input::TopmostObjectAt(centre);
  const bool isOnTop = hit && hit->IsInSubtreeOf(object);
  return isOnTop && !Input::IgnoresPressAt(centre);
}

// For tests in a browser: see finder.js.
static void CollectVisibleObjects(const SceneObject& object, const std::string& path, Vec2 windowSize, Json& found) {
  if (!object.ActiveSelf()) return;

  const bool matches = ("/" + object.Path()).ends_with("/" + path);
  if (matches) {
    const Vec2 centre = CanvasToWindow(object.CanvasCentre(), windowSize);
    const Ref<TextGraphic> text = object.GetInSubtree<TextGraphic>();
    found.Add(Json::Object({{"x", centre.x},
                            {"y", centre.y},
                            {"takesPress", CanBePressed(object)},
                            {"text", text ? text->GetText() : std::string()}}));
  }
  for (const Ref<SceneObject>& child : object.Children()) CollectVisibleObjects(*child, path, windowSize, found);
}

EMSCRIPTEN_KEEPALIVE char* FindOnCanvasAsJson(const char* path, float canvasElementWidth, float canvasElementHeight) {
  Json found = Json::List();
  for (const Ref<SceneObject>& layer : Stage::Layers())
    CollectVisibleObjects(*layer, path, {canvasElementWidth, canvasElementHeight}, found);
  return strdup(found.Write().c_str());
}

EMSCRIPTEN_KEEPALIVE bool AppIsInteractive() {
  for (const Ref<SceneObject>& layer : Stage::Layers()) {
    for (const Ref<Button>& button : layer->GetAllInSubtree<Button>())
      if (CanBePressed(*button->object)) return true;
  }
  return false;
}

[[maybe_unused]] static const bool isOffered = (InstallFindOnCanvas(), true);
