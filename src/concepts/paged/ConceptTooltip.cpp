#include "concepts/paged/ConceptTooltip.h"

COMPONENT(ConceptTooltip)

void ConceptTooltip::ShowTooltip(const Ref<SceneObject>& pointedAt, const std::string& message) {
  Place(pointedAt, message);
  AnimateTooltip({});
}

void ConceptTooltip::ShowTooltip(Vec2 localPosition, const std::string& message) {
  constexpr float startBelow = 0.2f, rise = 0.4f;  // in heights of the bubble
  Place({}, message);
  object->SetLocalPosition(localPosition - Vec2(0, startBelow * object->Height()));
  AnimateTooltip({0, rise * object->Height()});
}

// Resets the scale first, because Tooltip uses the bubble's size to keep it on screen, and the last animation has left
// it very small.
void ConceptTooltip::Place(const Ref<SceneObject>& pointedAt, const std::string& message) {
  briefDisplay.Stop();
  object->SetScale(1);
  arrow->SetActive(bool(pointedAt));
  Tooltip::ShowTooltip(pointedAt, ArrowDirection::Up, message, /*title=*/"", /*fadeIn=*/false, /*onNext=*/{},
                       /*showNextButton=*/false);
}

void ConceptTooltip::AnimateTooltip(Vec2 offset) {
  constexpr float small = 0.1f;
  const Ref<Group> group = object->Get<Group>();
  group->SetOpacity(0);
  object->SetScale(small);
  briefDisplay = TweenSequence(this)
                     .Append(Tweens::ScaleTo(*object, 1, fadeTime))
                     .Join(Tweens::FadeTo(*group, 1, fadeTime))
                     .Join(Tweens::MoveLocalTo(*object, object->LocalPosition() + offset, fadeTime))
                     .Wait(displayTime)
                     .Append(Tweens::FadeTo(*group, 0, fadeTime))
                     .Join(Tweens::ScaleTo(*object, small, fadeTime))
                     .Call(this, [this] { object->SetActive(false); });
}
