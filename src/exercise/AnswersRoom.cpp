#include "exercise/AnswersRoom.h"

#include <algorithm>
#include <utility>

#include "engine/text/TextGraphic.h"
#include "engine/ui/Layout.h"
#include "exercise/help/ExampleAreaResizer.h"
#include "questionstyles/parts/TallStage.h"
#include "state/document/CurrentStateManager.h"
#include "ui/keys/Keyboard.h"
#include "ui/keys/Keypad.h"

COMPONENT(AnswersRoom)

static constexpr float margin = 64;  // around everything on the screen

void AnswersRoom::LateUpdate() {
  if (object->Parent()->Size() != arrangedScreen) Arrange();
}

// Uses the first arrangement that has enough room. A keyboard starts at the top and grows downwards, because a narrow
// window has height to spare. A keypad is always at the bottom, so that its keys stay in the same place when a question
// has a picture.
void AnswersRoom::Arrange() {
  constexpr float bottom = 0, middle = 0.5f, top = 1;
  // At these scales, the example ends above the answers and the keyboard in a 4:3 window.
  constexpr float smallExample = 0.82f, smallestExample = 0.77f;
  arrangedScreen = object->Parent()->Size();
  const bool hasKeyboard = bool(answers->object->GetBelow<Keyboard>());
  const float usual = hasKeyboard ? top : answers->object->GetBelow<Keypad>() ? bottom : middle;
  const float lowest = hasKeyboard ? top : bottom;
  std::vector<Arrangement> ways = WaysWithLargePicture(usual, lowest);
  ways.insert(ways.end(), {{usual}, {lowest}, {lowest, smallExample}, {lowest, smallestExample}});
  for (const Arrangement& way : ways) {
    Apply(way);
    if (HasRoomFor(way)) return;
  }
  Apply({.level = usual, .isBesideExample = true});
}

void AnswersRoom::Clear() {
  GiveQuestion(0);
  PlaceExample(exampleFramePosition->Scale().x, {});
  if (usualStage != Vec2()) answers->object->SetSize(usualStage);
}

// Makes the question's text area taller, and moves the answers down by the same amount.
void AnswersRoom::GiveQuestion(float moreHeight) {
  const float change = moreHeight - std::exchange(moreForQuestion, moreHeight);
  for (const Ref<SceneObject>& text : questionTexts) {
    Edges offsets = text->Offsets();
    offsets.bottom -= change;
    text->SetOffsets(offsets);
  }
  Edges room = object->Offsets();
  room.top += change;
  object->SetOffsets(room);
}

void AnswersRoom::SetStage(bool isTall) {
  if (usualStage == Vec2()) usualStage = answers->object->Size();
  const Ref<TallStage> tall = answers->object->GetBelow<TallStage>(true);
  answers->object->SetSize(isTall ? tall->object->Size() : usualStage);
  if (tall) tall->SetTaken(isTall);
}

// Returns the arrangements for a question about a picture. The child must be able to see all of the picture clearly,
// even digits. The answers next to it can be smaller, and in a narrow window, one below the other.
std::vector<AnswersRoom::Arrangement> AnswersRoom::WaysWithLargePicture(float usual, float lowest) const {
  constexpr int youngest = 6;
  if (!exampleFrame->Parent()->ActiveSelf() || !exampleFrame->Find("Bounds/Image")->ActiveSelf()) return {};
  const int age = CurrentStateManager::GetActualAge();
  std::vector<Arrangement> ways, tallWays;
  const Ref<TallStage> tall = answers->object->GetBelow<TallStage>(true);
  for (float scale : {0.7f, 0.65f, 0.6f}) {
    if (scale > 0.6f && age > youngest) continue;
    const float growth = scale / exampleScale;
    ways.insert(ways.end(), {{usual, growth}, {lowest, growth}});
    if (!answers->object->GetBelow<Keyboard>()) ways.push_back({usual, growth, true});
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

bool AnswersRoom::HasRoomFor(const Arrangement& arrangement) const {
  constexpr float smallestKeys = 0.71f, smallestAnswers = 0.65f, smallestBelowEachOther = 0.55f;
  if (IsAnswerCovered()) return false;
  if (arrangement.exampleScale <= 1) return true;
  const float smallest = answers->object->GetBelow<Keypad>() ? smallestKeys  // large enough for a finger
                         : arrangement.isTall                ? smallestBelowEachOther
                                                             : smallestAnswers;
  const bool isSmaller = arrangement.isBesideExample || arrangement.isTall;
  return MissingForQuestion() <= 0 && (!isSmaller || answers->object->Scale().x >= smallest);
}

// Scales the example towards its top right corner, and then shifts it.
void AnswersRoom::PlaceExample(float scale, Vec2 shift) {
  constexpr float marginOfText = 30;
  const Vec2 size = exampleFramePosition->Size();
  const float oldScale = exampleFramePosition->Scale().x;
  const auto textEnd = [&](float ofScale, Vec2 by) { return by.y < 0 ? marginOfText : margin + size.x * ofScale; };
  const float narrower = textEnd(scale, shift) - textEnd(oldScale, exampleShift);
  const Vec2 middle = exampleFramePosition->AnchoredPosition() + size * (oldScale - scale) / 2 + shift - exampleShift;
  exampleShift = shift;

  if (exampleFrame->Parent()->ActiveSelf())
    for (const Ref<SceneObject>& text : questionTexts) {
      Edges offsets = text->Offsets();
      offsets.right += narrower;
      text->SetOffsets(offsets);
    }
  for (const Ref<SceneObject>& frame : {exampleFramePosition, exampleFrame}) {
    frame->SetAnchoredPosition(middle);
    frame->SetScale(scale);
  }
  exampleFrame->GetBelow<ExampleAreaResizer>(true)->ResetResizeImage();
}

void AnswersRoom::Apply(const Arrangement& arrangement) {
  const float scale = exampleScale * arrangement.exampleScale;
  constexpr float heightOfQuestion = 144;
  const float wayLeft = exampleFrame->Parent()->Width() - 2 * margin - exampleFramePosition->Width() * scale;
  PlaceExample(scale, {arrangement.isLeft ? -wayLeft : 0, arrangement.isBelowQuestion ? -heightOfQuestion : 0});
  GiveQuestion(0);
  // Make room for a third line, which the question may need in a narrow window. But don't move anything if the text is
  // only slightly too tall, for example because of a stacked fraction.
  constexpr float unseen = 5;
  const float missing = MissingForQuestion();
  if (arrangement.exampleScale <= 1 && missing > unseen) GiveQuestion(missing);
  Edges room = object->Offsets();
  room.right = room.left + (arrangement.isBesideExample ? exampleFramePosition->Width() * scale + 32 : 0);
  object->SetOffsets(room);
  SetStage(arrangement.isTall);
  answers->SetLevel(arrangement.level);
}

float AnswersRoom::MissingForQuestion() const {
  float missing = 0;
  for (const Ref<SceneObject>& object : questionTexts)
    if (const Ref<TextGraphic> text = object->Get<TextGraphic>(); text && object->IsActive())
      missing = std::max(missing, text->TextBounds().height - object->Height());
  return missing;
}

bool AnswersRoom::IsAnswerCovered() const {
  if (!exampleFrame->Parent()->ActiveSelf()) return false;
  LayoutNow(*answers->object);
  // The handle in the example's bottom left corner sticks out.
  const float reach = exampleFrame->GetBelow<ExampleAreaResizer>() ? 23 : 0;
  const Rect frame = exampleFramePosition->BoxOnCanvas();
  const Rect example = Rect::FromEdges(frame.Left() - reach, frame.Bottom() - reach, frame.Right(), frame.Top());
  for (const Ref<Graphic>& part : answers->object->GetAllBelow<Graphic>())
    if (part->catchesTouches && part->object->BoxOnCanvas().Overlaps(example)) return true;
  return false;
}
