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
  if (content.contains('#')) return LoadPictureContent(panel, content);
  auto formula = panel.GetInSubtree<FormulaText>(true);
  if (formula && IsFormulaContent(content)) {
    ShowTextContent(*formula, Util::ParseForFormulaText(content));
  } else if (auto text = panel.GetInSubtree<Text>(true)) {
    ShowTextContent(*text, content);
  }
  return &panel;
}

Ref<SceneObject> LoadContent(SceneObject& parent, const std::string& content, bool hasChildren) {
  if (!hasChildren) return LoadContent(parent, content);
  std::vector<std::string> parts = Chars::Split(content, ",");
  for (size_t i = 0; i < std::min(parts.size(), parent.ChildCount()); ++i) LoadContent(*parent.Child(i), parts[i]);
  return &parent;
}

Tween DONaturalMove(SceneObject& object, Vec2 destination) {
  float distance = Distance(object.PositionInWorldUnits(), destination);
  return Tweens::MoveTo(object, destination, std::min(0.1f * distance, Constants::naturalMoveTime));
}

Tween DONaturalLocalMove(SceneObject& object, Vec2 destination, float maxDuration) {
  float distance = Distance(object.LocalPosition(), destination);
  return Tweens::MoveLocalTo(object, destination, std::min(0.01f * distance, maxDuration));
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
  Vec2 place = object.LocalToCanvas().Point(object.Size() * (pivot - object.Pivot()));
  object.SetPivot(pivot);
  object.SetPosition(place);
}

Vec2 GetSnapToPositionToBringChildIntoView(ScrollView& view, SceneObject& child) {
  LayoutNow(*view.object);
  const SceneObject& content = *view.content;
  auto boxOf = [&](const SceneObject& object) {  // in the coordinates of the content's parent
    const Rect own = object.LocalRect();
    const Vec2 low = content.Parent()->CanvasToLocal(object.LocalToCanvas().Point(own.Position()));
    const Vec2 high = content.Parent()->CanvasToLocal(object.LocalToCanvas().Point(own.Position() + own.Size()));
    return Rect::FromEdges(low.x, low.y, high.x, high.y);
  };
  const Rect seen = boxOf(*view.object), all = boxOf(content);
  const Vec2 way = seen.Centre() - boxOf(child).Centre();
  // Don't scroll beyond the edges of the content.
  auto within = [](float way, float least, float most) { return least > most ? 0 : std::clamp(way, least, most); };
  return content.AnchoredPosition() + Vec2(within(way.x, seen.Right() - all.Right(), seen.Left() - all.Left()),
                                           within(way.y, seen.Top() - all.Top(), seen.Bottom() - all.Bottom()));
}

}  // namespace SceneObjectExtensions
