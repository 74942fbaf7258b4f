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
  // A finger that slides a little has tapped the arrow. Further, it turns the wheel.
  for (const auto& [arrow, items] : {std::pair(upArrow, -1), {downArrow, 1}}) {
    ListenToPointer(*arrow, PointerKind::Drag, this, [this](const PointerEvent& event) {
      if (!event.MayBeTap()) event.HandOver(pickerWheel->pickerWheelScrollView->object);
    });
    ListenToPointer(*arrow, PointerKind::EndDrag, this, [this, items](const PointerEvent&) { Turn(items); });
  }
}

// Nothing is chosen while the wheel still stands on its first item.
void QSMCPW::DoneButtonPressed() {
  if (pickerWheel->currentlySelectedItem == pickerWheel->defaultPickerWheelItem) return;
  submitStatus = pickerWheel->currentlySelectedItemText->GetText() == correctSpelling ? 1 : -1;
  if (submitStatus == -1 && !InAssessment()) answerBox->ShowMistake();
}

// As if a finger had turned it.
void QSMCPW::Turn(int items) {
  const Ref<SceneObject>& content = pickerWheel->pickerWheelContent;
  int place = pickerWheel->currentlySelectedItem->SiblingIndex() + items;
  if (content->Child(size_t(place)) == pickerWheel->defaultPickerWheelItem) place += items;
  Ref<SceneObject> next = content->Child(size_t(place));
  if (!next || !next->Get<Area>()) return;  // the empty space at the end
  pickerWheel->OnScrollStart();
  content->SetAnchoredPosition(-next->LocalPosition());
  pickerWheel->OnScrollEnd();
}

void QSMCPW::Update() {
  if (!IsKeyboardInteractionEnabled()) return;
  if (InputUtil::GetKeyDown(Key::Up)) Turn(-1);
  if (InputUtil::GetKeyDown(Key::Down)) Turn(1);
  if (InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter)) DoneButtonPressed();
}
