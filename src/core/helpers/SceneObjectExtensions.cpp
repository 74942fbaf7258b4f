#include "core/helpers/SceneObjectExtensions.h"

#include <algorithm>

#include "core/Util.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "engine/text/formulas/FormulaText.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"

namespace {

bool IsFormulaContent(const std::string& content) {
  static const Pattern fraction(Constants::fractionRegex);
  return Culture::Invariant().Lower(content).contains(Constants::latexSpecifier) || fraction.IsFoundIn(content);
}

Ref<SceneObject> LoadPictureContent(SceneObject& panel, const std::string& content) {
  auto image = panel.GetInDirectChild<Image>();
  if (!image) image = panel.Get<Image>();
  if (!image) return {};
  image->object->SetActive(true);
  image->SetEnabled(true);
  image->SetKeepAspect(true);
  Util::LoadQuestionSpriteToImage(Chars::ReplaceAll(content, "#", ""), image);
  return &panel;
}

void ShowTextContent(TextGraphic& label, const std::string& content) {
  label.object->SetActive(true);
  label.SetText(content);
}

// Only changes one axis, because another tween may be moving the other one.
Tween TweenCoordinate(SceneObject& object, float Vec2::* axis, float offset, float duration) {
  float goal = object.PositionInWorldUnits().*axis + offset;
  auto set = [&object, axis](float value) {
    Vec2 position = object.PositionInWorldUnits();
    position.*axis = value;
    object.SetPositionInWorldUnits(position);
  };
  return Tweens::ValueTo<float>(
      object, [&object, axis] { return object.PositionInWorldUnits().*axis; }, set, goal, duration);
}

}  // namespace

inline namespace SceneObjectExtensions {

Ref<SceneObject> LoadContent(SceneObject& panel, const std::string& content) {
  const bool isPicture = content.contains('#');
  if (isPicture) return LoadPictureContent(panel, content);
  const Ref<FormulaText> formula = panel.GetInSubtree<FormulaText>(true);
  if (formula && IsFormulaContent(content)) {
    ShowTextContent(*formula, Util::ParseForFormulaText(content));
    return &panel;
  }
  const Ref<Text> text = panel.GetInSubtree<Text>(true);
  if (text) ShowTextContent(*text, content);
  return &panel;
}

Ref<SceneObject> LoadContent(SceneObject& parent, const std::string& content, bool hasChildren) {
  if (!hasChildren) return LoadContent(parent, content);
  const std::vector<std::string> parts = Chars::Split(content, ",");
  for (size_t i = 0; i < parts.size() && i < parent.ChildCount(); ++i) LoadContent(*parent.Child(i), parts[i]);
  return &parent;
}

Tween DONaturalMove(SceneObject& object, Vec2 destination) {
  constexpr float secondsPerUnit = 0.1f;
  const float distance = Distance(object.PositionInWorldUnits(), destination);
  return Tweens::MoveTo(object, destination, std::min(secondsPerUnit * distance, Constants::naturalMoveTime));
}

Tween DONaturalLocalMove(SceneObject& object, Vec2 destination, float maxDuration) {
  constexpr float secondsPerUnit = 0.01f;
  const float distance = Distance(object.LocalPosition(), destination);
  return Tweens::MoveLocalTo(object, destination, std::min(secondsPerUnit * distance, maxDuration));
}

Tween DOTranslate(SceneObject& object, Vec2 offset, float duration) {
  return Tweens::MoveTo(object, object.PositionInWorldUnits() + offset, duration);
}
Tween DOTranslateX(SceneObject& object, float offset, float duration) {
  return TweenCoordinate(object, &Vec2::x, offset, duration);
}
Tween DOTranslateY(SceneObject& object, float offset, float duration) {
  return TweenCoordinate(object, &Vec2::y, offset, duration);
}

Tween DOLocalTranslate(SceneObject& object, Vec2 offset, float duration) {
  return Tweens::MoveLocalTo(object, object.LocalPosition() + offset, duration);
}
Tween DOLocalTranslateX(SceneObject& object, float offset, float duration) {
  return Tweens::MoveLocalXTo(object, object.LocalPosition().x + offset, duration);
}
Tween DOLocalTranslateY(SceneObject& object, float offset, float duration) {
  return Tweens::MoveLocalYTo(object, object.LocalPosition().y + offset, duration);
}

SceneObject& Translate(SceneObject& object, float x, float y) {
  object.SetPositionInWorldUnits(object.PositionInWorldUnits() + Vec2(x, y));
  return object;
}
SceneObject& TranslateLocally(SceneObject& object, float x, float y) {
  object.SetLocalPosition(object.LocalPosition() + Vec2(x, y));
  return object;
}

Ref<SceneObject> Duplicate(const SceneObject& original, Vec2 newPosition) {
  auto copy = Duplicate(original);
  copy->SetPositionInWorldUnits(newPosition);
  return copy;
}

void SetPivot(SceneObject& object, Vec2 pivot) {
  const Vec2 offset = object.Size() * (pivot - object.Pivot());
  const Vec2 newPosition = object.LocalToCanvas().Point(offset);  // local coordinates start at the old pivot
  object.SetPivot(pivot);
  object.SetPosition(newPosition);
}

// Returns the object's box in the coordinates of `parent`.
static Rect BoxIn(const SceneObject& parent, const SceneObject& object) {
  const Rect own = object.LocalRect();
  const Vec2 low = parent.CanvasToLocal(object.LocalToCanvas().Point(own.Position()));
  const Vec2 high = parent.CanvasToLocal(object.LocalToCanvas().Point(own.Position() + own.Size()));
  return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

// Limits how far the content moves, so that the view doesn't scroll beyond its edges. If the content is smaller than
// the view, it doesn't move at all.
static Vec2 ScrollWithinContent(Vec2 offset, const Rect& view, const Rect& content) {
  auto limit = [](float value, float min, float max) { return min > max ? 0 : std::clamp(value, min, max); };
  return {limit(offset.x, view.Right() - content.Right(), view.Left() - content.Left()),
          limit(offset.y, view.Top() - content.Top(), view.Bottom() - content.Bottom())};
}

Vec2 GetSnapToPositionToBringChildIntoView(ScrollView& view, SceneObject& child) {
  LayoutNow(*view.object);
  const SceneObject& content = *view.content;
  const SceneObject& parent = *content.Parent();
  const Rect viewBox = BoxIn(parent, *view.object);
  const Vec2 offset = viewBox.Centre() - BoxIn(parent, child).Centre();
  return content.AnchoredPosition() + ScrollWithinContent(offset, viewBox, BoxIn(parent, content));
}

}  // namespace SceneObjectExtensions
