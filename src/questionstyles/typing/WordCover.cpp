#include "questionstyles/typing/WordCover.h"

#include "engine/objects/Stage.h"
#include "questionstyles/QuestionStyle.h"
#include "ui/keys/InputUtil.h"

COMPONENT(WordCover)

// Also works out how far the tab must move to hide the whole word. The word is in the middle of the track, and the
// front half of the tab hides part of it, too.
void WordCover::SetWord(const std::string& word) {
  coveredWord->SetText(word);
  const float wordWidth = coveredWord->TextBounds().width;
  const float tabWidth = object->Width();
  const float trackWidth = object->Parent()->Width();
  const float distanceFromMiddle = (wordWidth - tabWidth) * 0.5f;  // where the front of the tab reaches the word's end
  coverOffset = distanceFromMiddle / trackWidth + 0.5f;
}

bool WordCover::IsCovered() const { return cover->Fill() > coverOffset; }

// Measured again for every touch, because the window may have been resized.
void WordCover::MeasureTrack() {
  const SceneObject& track = *object->Parent();
  minX = track.PositionInWorldUnits().x;
  maxX = track.LocalToCanvas().Point({track.Width(), 0}).x / Stage::CanvasUnitsPerWorldUnit();
  coverWidth = maxX - minX;
}

void WordCover::Cover(bool covered) {
  const float trackWidth = object->Parent()->Width();
  object->SetLocalPosition({covered ? trackWidth : 0, object->LocalPosition().y});
  cover->SetFill(covered ? 1 : 0);
}

void WordCover::FinishMove() {
  arrow->SetRotation(IsCovered() ? 0 : 180);
  instruction->SetActive(!IsCovered());
  onReleased.Call(IsCovered());
}

void WordCover::OnPointerDown(const PointerEvent&) {
  MeasureTrack();
  onTouched.Call();
}

void WordCover::OnPointerUp(const PointerEvent&) { FinishMove(); }

void WordCover::OnPointerClick(const PointerEvent&) {
  Cover(!IsCovered());
  FinishMove();
}

void WordCover::Update() {
  const Key key = IsCovered() ? Key::Left : Key::Right;
  if (!InputUtil::GetKeyDown(key)) return;
  const Ref<QuestionStyle> style = object->GetInParents<QuestionStyle>();
  const bool isKeyIgnored = style && !style->IsKeyboardInteractionEnabled();
  if (isKeyIgnored) return;

  Cover(!IsCovered());
  FinishMove();
}
