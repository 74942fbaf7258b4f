#include "exercise/AnswersArea.h"

#include <algorithm>
#include <utility>

#include "engine/text/TextGraphic.h"
#include "engine/ui/Layout.h"
#include "exercise/help/ExampleAreaResizer.h"
#include "questionstyles/parts/StackedLayout.h"
#include "state/document/CurrentStateManager.h"
#include "ui/keys/Keyboard.h"
#include "ui/keys/Keypad.h"

COMPONENT(AnswersArea)

static constexpr float margin = 64;  // around everything on the screen

void AnswersArea::LateUpdate() {
  if (object->Parent()->Size() != arrangedScreenSize) Arrange();
}

// Uses the first arrangement that has enough room. A keyboard starts at the top and grows downwards, because a narrow
// window has height to spare. A keypad is always at the bottom, so that its keys stay in the same place when a question
// has a picture.
void AnswersArea::Arrange() {
  constexpr float bottom = 0, middle = 0.5f, top = 1;
  // At these scales, the example ends above the answers and the keyboard in a 4:3 window.
  constexpr float smallExample = 0.82f, minExampleScale = 0.77f;
  arrangedScreenSize = object->Parent()->Size();
  const bool hasKeyboard = bool(answers->object->GetInSubtree<Keyboard>());
  const float usual = hasKeyboard ? top : answers->object->GetInSubtree<Keypad>() ? bottom : middle;
  const float lowest = hasKeyboard ? top : bottom;
  std::vector<Arrangement> ways = LargePictureArrangements(usual, lowest);
  ways.insert(ways.end(), {{usual}, {lowest}, {lowest, smallExample}, {lowest, minExampleScale}});
  for (const Arrangement& way : ways) {
    Apply(way);
    if (HasRoomFor(way)) return;
  }
  Apply({.level = usual, .isBesideExample = true});
}

void AnswersArea::Clear() {
  SetExtraQuestionHeight(0);
  PlaceExample(exampleFramePosition->Scale().x, {});
  if (usualStageSize != Vec2()) answers->object->SetSize(usualStageSize);
}

// Makes the question's text area taller, and moves the answers down by the same amount.
void AnswersArea::SetExtraQuestionHeight(float moreHeight) {
  const float change = moreHeight - std::exchange(extraQuestionHeight, moreHeight);
  for (const Ref<SceneObject>& text : questionTexts) {
    Edges offsets = text->OffsetsFromAnchors();
    offsets.bottom -= change;
    text->SetOffsetsFromAnchors(offsets);
  }
  Edges room = object->OffsetsFromAnchors();
  room.top += change;
  object->SetOffsetsFromAnchors(room);
}

void AnswersArea::SetStacked(bool isStacked) {
  if (usualStageSize == Vec2()) usualStageSize = answers->object->Size();
  const Ref<StackedLayout> tall = answers->object->GetInSubtree<StackedLayout>(true);
  answers->object->SetSize(isStacked ? tall->object->Size() : usualStageSize);
  if (tall) tall->SetInUse(isStacked);
}

// Returns the arrangements for a question about a picture. The child must be able to see all of the picture clearly,
// even digits. The answers next to it can be smaller, and in a narrow window, one below the other.
std::vector<AnswersArea::Arrangement> AnswersArea::LargePictureArrangements(float usual, float lowest) const {
  constexpr int youngest = 6;
  if (!exampleFrame->Parent()->ActiveSelf() || !exampleFrame->Find("Bounds/Image")->ActiveSelf()) return {};
  const int age = CurrentStateManager::GetActualAge();
  std::vector<Arrangement> ways, tallWays;
  const Ref<StackedLayout> tall = answers->object->GetInSubtree<StackedLayout>(true);
  for (float scale : {0.7f, 0.65f, 0.6f}) {
    if (scale > 0.6f && age > youngest) continue;
    const float growth = scale / exampleScale;
    ways.insert(ways.end(), {{usual, growth}, {lowest, growth}});
    if (!answers->object->GetInSubtree<Keyboard>()) ways.push_back({usual, growth, true});
    if (tall && tall->object->Width() > 0)
      tallWays.insert(tallWays.end(), {{usual, growth, true, true}, {usual, growth, false, true, true, true}});
  }
  ways.insert(ways.end(), tallWays.begin(), tallWays.end());
  for (size_t i = 0, count = ways.size(); i < count; ++i) {
    ways.push_back(ways[i]);
    ways.back().isBelowQuestion = true;
  }
  return ways;
}

bool AnswersArea::HasRoomFor(const Arrangement& arrangement) const {
  constexpr float minKeypadScale = 0.71f, minAnswersScale = 0.65f, minStackedScale = 0.55f;
  if (IsAnswerCovered()) return false;
  if (arrangement.exampleScale <= 1) return true;
  const float smallest = answers->object->GetInSubtree<Keypad>() ? minKeypadScale  // large enough for a finger
                         : arrangement.isStacked                 ? minStackedScale
                                                                 : minAnswersScale;
  const bool isSmaller = arrangement.isBesideExample || arrangement.isStacked;
  return MissingQuestionHeight() <= 0 && (!isSmaller || answers->object->Scale().x >= smallest);
}

// Scales the example towards its top right corner, and then shifts it.
void AnswersArea::PlaceExample(float scale, Vec2 shift) {
  constexpr float marginOfText = 30;
  const Vec2 size = exampleFramePosition->Size();
  const float oldScale = exampleFramePosition->Scale().x;
  const auto textEnd = [&](float ofScale, Vec2 by) { return by.y < 0 ? marginOfText : margin + size.x * ofScale; };
  const float narrower = textEnd(scale, shift) - textEnd(oldScale, exampleShift);
  const Vec2 middle = exampleFramePosition->AnchoredPosition() + size * (oldScale - scale) / 2 + shift - exampleShift;
  exampleShift = shift;

  if (exampleFrame->Parent()->ActiveSelf())
    for (const Ref<SceneObject>& text : questionTexts) {
      Edges offsets = text->OffsetsFromAnchors();
      offsets.right += narrower;
      text->SetOffsetsFromAnchors(offsets);
    }
  for (const Ref<SceneObject>& frame : {exampleFramePosition, exampleFrame}) {
    frame->SetAnchoredPosition(middle);
    frame->SetScale(scale);
  }
  exampleFrame->GetInSubtree<ExampleAreaResizer>(true)->ResetResizeImage();
}

void AnswersArea::Apply(const Arrangement& arrangement) {
  const float scale = exampleScale * arrangement.exampleScale;
  constexpr float heightOfQuestion = 144;
  const float wayLeft = exampleFrame->Parent()->Width() - 2 * margin - exampleFramePosition->Width() * scale;
  PlaceExample(scale, {arrangement.isLeft ? -wayLeft : 0, arrangement.isBelowQuestion ? -heightOfQuestion : 0});
  SetExtraQuestionHeight(0);
  // Make room for a third line, which the question may need in a narrow window. But don't move anything if the text is
  // only slightly too tall, for example because of a stacked fraction.
  constexpr float unseen = 5;
  const float missing = MissingQuestionHeight();
  if (arrangement.exampleScale <= 1 && missing > unseen) SetExtraQuestionHeight(missing);
  Edges room = object->OffsetsFromAnchors();
  room.right = room.left + (arrangement.isBesideExample ? exampleFramePosition->Width() * scale + 32 : 0);
  object->SetOffsetsFromAnchors(room);
  SetStacked(arrangement.isStacked);
  answers->SetLevel(arrangement.level);
}

float AnswersArea::MissingQuestionHeight() const {
  float missing = 0;
  for (const Ref<SceneObject>& object : questionTexts)
    if (const Ref<TextGraphic> text = object->Get<TextGraphic>(); text && object->IsActive())
      missing = std::max(missing, text->TextBounds().height - object->Height());
  return missing;
}

bool AnswersArea::IsAnswerCovered() const {
  if (!exampleFrame->Parent()->ActiveSelf()) return false;
  LayoutNow(*answers->object);
  // The handle in the example's bottom left corner sticks out.
  const float reach = exampleFrame->GetInSubtree<ExampleAreaResizer>() ? 23 : 0;
  const Rect frame = exampleFramePosition->CanvasBounds();
  const Rect example = Rect::FromEdges(frame.Left() - reach, frame.Bottom() - reach, frame.Right(), frame.Top());
  for (const Ref<Graphic>& part : answers->object->GetAllInSubtree<Graphic>())
    if (part->catchesTouches && part->object->CanvasBounds().Overlaps(example)) return true;
  return false;
}
