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
  pickerWheel->InitialisePickerWheel(Shuffle(options));
  for (const Ref<SceneObject>& arrow : {upArrow, downArrow}) {  // dragging an arrow also turns the wheel
    ListenToPointer(*arrow, PointerKind::BeginDrag, this, [this](const PointerEvent& event) {
      event.TransferGestureTo(pickerWheel->pickerWheelScrollView->object);
    });
  }
}

// Does nothing while the wheel is still on its first item, "?", because no spelling has been chosen.
void QSMCPW::DoneButtonPressed() {
  pickerWheel->FinishScrolling();
  if (pickerWheel->currentlySelectedItem == pickerWheel->defaultPickerWheelItem) return;
  submitStatus = pickerWheel->currentlySelectedItemText->GetText() == correctSpelling ? 1 : -1;
  if (submitStatus == -1 && !InAssessment()) answerBox->ShowMistake();
}

void QSMCPW::Turn(int items) {
  const Ref<SceneObject>& content = pickerWheel->pickerWheelContent;
  int place = pickerWheel->currentlySelectedItem->SiblingIndex() + items;
  if (content->Child(size_t(place)) == pickerWheel->defaultPickerWheelItem) place += items;
  Ref<SceneObject> next = content->Child(size_t(place));
  if (!next || !next->Get<Area>()) return;  // this is the empty space at the end of the wheel
  pickerWheel->ScrollToItem(next);
}

void QSMCPW::Update() {
  if (!IsKeyboardInteractionEnabled()) return;
  if (InputUtil::GetKeyDown(Key::Up)) Turn(-1);
  if (InputUtil::GetKeyDown(Key::Down)) Turn(1);
  if (InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter)) DoneButtonPressed();
}
