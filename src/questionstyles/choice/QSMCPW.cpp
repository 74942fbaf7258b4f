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

void QSMCPW::Turn(int items) {
  // Returns null outside the list. As a size_t, -1 is larger than any index.
  auto itemAt = [this](int index) { return pickerWheel->pickerWheelContent->Child(size_t(index)); };
  const int selectedIndex = pickerWheel->currentlySelectedItem->SiblingIndex();
  Ref<SceneObject> next = itemAt(selectedIndex + items);
  const bool isQuestionMark = next == pickerWheel->defaultPickerWheelItem;
  if (isQuestionMark) next = itemAt(selectedIndex + 2 * items);  // the "?" isn't a spelling

  const bool isOption = next && next->Get<Area>();  // the empty space at the end of the wheel has no area
  if (isOption) pickerWheel->ScrollToItem(next);
}

void QSMCPW::Update() {
  if (!IsKeyboardInteractionEnabled()) return;
  if (InputUtil::GetKeyDown(Key::Up)) Turn(-1);
  if (InputUtil::GetKeyDown(Key::Down)) Turn(1);
  if (InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter)) DoneButtonPressed();
}
