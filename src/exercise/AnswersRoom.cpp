#include "exercise/AnswersRoom.h"

#include "engine/drawing/graphics/Graphic.h"
#include "engine/ui/Layout.h"
#include "exercise/help/ExampleAreaResizer.h"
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
  for (const Arrangement& arrangement : {Arrangement{usual}, Arrangement{lowest}, Arrangement{lowest, smallExample}}) {
    Apply(arrangement);
    if (!IsAnswerCovered()) return;
  }
  Apply({.level = usual, .isBesideExample = true});
}

void AnswersRoom::Apply(const Arrangement& arrangement) {
  // The example keeps its top right corner.
  const float scale = exampleScale * arrangement.exampleScale;
  const Vec2 shift = exampleFramePosition->Size() * (exampleFramePosition->Scale().x - scale) / 2;
  const Vec2 middle = exampleFramePosition->AnchoredPosition() + shift;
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

bool AnswersRoom::IsAnswerCovered() const {
  if (!exampleFrame->Parent()->ActiveSelf()) return false;
  LayoutNow(*answers->object);
  const Rect example = exampleFramePosition->BoxOnCanvas();
  for (const Ref<Graphic>& part : answers->object->GetAllBelow<Graphic>())
    if (part->catchesTouches && part->object->BoxOnCanvas().Overlaps(example)) return true;
  return false;
}
