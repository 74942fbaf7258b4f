#include "questionstyles/choice/QSMCPW.h"

#include <stdexcept>

#include "core/helpers/CollectionExtensions.h"
#include "localisation/Terms.h"
#include "questionstyles/QTemplate.h"
#include "ui/keys/InputUtil.h"

QUESTION_STYLE(QSMCPW, {"mcpw", [](const Question&) { return ProductTheme(Terms::questionMC()); }})

void QSMCPW::LoadQuestion(const Question& question) {
  correctSpelling = question.question;
  std::vector<std::string> options = QTemplate::SpellingOptions(question);
  if (options.empty()) throw std::invalid_argument("there is no option");
  Shuffle(options);
  pickerWheel->InitialisePickerWheel(options);
  for (const Ref<SceneObject>& arrow : {upArrow, downArrow}) {  // dragging an arrow also turns the wheel
    ListenToPointer(*arrow, PointerKind::BeginDrag, this, [this](const PointerEvent& event) {
      event.TransferGestureTo(pickerWheel->pickerWheelScrollView->object);
    });
  }
}

// Does nothing while the wheel is on the "?" that it starts with, because no spelling has been chosen.
void QSMCPW::DoneButtonPressed() {
  pickerWheel->FinishScrolling();
  const bool hasChosen = pickerWheel->currentlySelectedItem != pickerWheel->defaultPickerWheelItem;
  if (!hasChosen) return;
  MarkAnswer(pickerWheel->currentlySelectedItemText->GetText() == correctSpelling);
  if (ShouldShowMistake()) answerBox->ShowMistake();
}

// Selects the next spelling in this direction, if there is one.
void QSMCPW::Turn(int direction) {
  const SceneObject& items = *pickerWheel->pickerWheelContent;
  const int count = int(items.ChildCount());
  const int selectedIndex = pickerWheel->currentlySelectedItem->SiblingIndex();
  for (int i = selectedIndex + direction; i >= 0 && i < count; i += direction) {
    const Ref<SceneObject> item = items.Child(i);
    const bool isQuestionMark = item == pickerWheel->defaultPickerWheelItem;
    const bool isEmptyEnd = !item->Get<Area>();
    if (!isQuestionMark && !isEmptyEnd) return pickerWheel->ScrollToItem(item);
  }
}

void QSMCPW::Update() {
  if (!IsKeyboardInteractionEnabled()) return;
  if (InputUtil::GetKeyDown(Key::Up)) Turn(-1);
  if (InputUtil::GetKeyDown(Key::Down)) Turn(1);
  if (InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter)) DoneButtonPressed();
}
