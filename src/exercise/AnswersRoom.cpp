#include "exercise/AnswersRoom.h"

#include <algorithm>

#include "engine/text/TextGraphic.h"
#include "engine/ui/Layout.h"
#include "exercise/help/ExampleAreaResizer.h"
#include "state/document/CurrentStateManager.h"
#include "ui/keys/Keyboard.h"
#include "ui/keys/Keypad.h"

COMPONENT(AnswersRoom)

void AnswersRoom::LateUpdate() {
  if (object->Parent()->Size() != arrangedScreen) Arrange();
}

// A narrow window has height to spare. A keyboard grows down into it. A keypad always stands at the bottom, so that a
// question with a picture leaves its keys in their place.
void AnswersRoom::Arrange() {
  constexpr float bottom = 0, middle = 0.5f, top = 1;
  constexpr float smallExample = 0.84f;  // ends above the answers of a 4:3 window
  arrangedScreen = object->Parent()->Size();
  const bool hasKeyboard = bool(answers->object->GetBelow<Keyboard>());
  const float usual = hasKeyboard ? top : answers->object->GetBelow<Keypad>() ? bottom : middle;
  const float lowest = hasKeyboard ? top : bottom;
  std::vector<Arrangement> ways = WaysWithLargePicture(usual, lowest);
  ways.insert(ways.end(), {{usual}, {lowest}, {lowest, smallExample}});
  for (const Arrangement& way : ways) {
    Apply(way);
    if (HasRoomFor(way)) return;
  }
  Apply({.level = usual, .isBesideExample = true});
}

// A picture that the question is about must be seen, its digits too. Beside it, the answers can be smaller.
std::vector<AnswersRoom::Arrangement> AnswersRoom::WaysWithLargePicture(float usual, float lowest) const {
  constexpr int youngest = 6;
  if (!exampleFrame->Parent()->ActiveSelf() || !exampleFrame->Find("Bounds/Image")->ActiveSelf()) return {};
  const int age = CurrentStateManager::GetActualAge();
  std::vector<Arrangement> ways;
  for (float scale : {0.7f, 0.65f, 0.6f}) {
    if (scale > 0.6f && age > youngest) continue;
    const float growth = scale / exampleScale;
    ways.insert(ways.end(), {{usual, growth}, {lowest, growth}});
    if (!answers->object->GetBelow<Keyboard>()) ways.push_back({usual, growth, true});
  }
  return ways;
}

bool AnswersRoom::HasRoomFor(const Arrangement& arrangement) const {
  constexpr float smallestKeys = 0.71f, smallestAnswers = 0.65f;  // a key is as large as a finger
  if (IsAnswerCovered()) return false;
  if (arrangement.exampleScale <= 1) return true;
  const float smallest = answers->object->GetBelow<Keypad>() ? smallestKeys : smallestAnswers;
  const bool isLarge = answers->object->Scale().x >= smallest;
  return !IsQuestionCut() && (!arrangement.isBesideExample || isLarge);
}

void AnswersRoom::Apply(const Arrangement& arrangement) {
  // The example keeps its top right corner.
  const float scale = exampleScale * arrangement.exampleScale;
  const Vec2 shift = exampleFramePosition->Size() * (exampleFramePosition->Scale().x - scale) / 2;
  const Vec2 middle = exampleFramePosition->AnchoredPosition() + shift;
  if (exampleFrame->Parent()->ActiveSelf())
    for (const Ref<SceneObject>& text : questionTexts) {
      Edges offsets = text->Offsets();
      offsets.right -= 2 * shift.x;
      text->SetOffsets(offsets);
    }
  for (const Ref<SceneObject>& frame : {exampleFramePosition, exampleFrame}) {
    frame->SetAnchoredPosition(middle);
    frame->SetScale(scale);
  }
  exampleFrame->GetBelow<ExampleAreaResizer>(true)->ResetResizeImage();
  Edges room = object->Offsets();
  room.right = room.left + (arrangement.isBesideExample ? exampleFramePosition->Width() * scale + 32 : 0);
  object->SetOffsets(room);
  answers->SetLevel(arrangement.level);
}

bool AnswersRoom::IsQuestionCut() const {
  return std::ranges::any_of(questionTexts, [](const Ref<SceneObject>& object) {
    const Ref<TextGraphic> text = object->Get<TextGraphic>();
    return text && object->IsActive() && text->TextBounds().height > object->Height();
  });
}

bool AnswersRoom::IsAnswerCovered() const {
  if (!exampleFrame->Parent()->ActiveSelf()) return false;
  LayoutNow(*answers->object);
  const Rect example = exampleFramePosition->BoxOnCanvas();
  for (const Ref<Graphic>& part : answers->object->GetAllBelow<Graphic>())
    if (part->catchesTouches && part->object->BoxOnCanvas().Overlaps(example)) return true;
  return false;
}
