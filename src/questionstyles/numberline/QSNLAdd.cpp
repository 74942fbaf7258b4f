#include "questionstyles/numberline/QSNLAdd.h"

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/helpers/StringExtensions.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"
#include "ui/keys/InputUtil.h"

QUESTION_STYLE(QSNLAdd, {"nladd"})

void QSNLAdd::LoadQuestion(const Question& question) {
  const std::set<int> blanks = ShowNumberLine(question, ParseInt(question.b) == 10);
  popup->numberOverride = {this, [this](const std::string& key) { TypeKey(key); }};
  popup->backspaceOverride = {this, [this] { DeleteLastDigit(); }};
  popup->doneAction = {this, [this] { Confirm(); }};
  background->onClick.Add(this, [this] { ClosePopup(); });

  for (const Ref<SceneObject>& label : labels->Children()) {
    if (blanks.contains(label->SiblingIndex())) TurnIntoBlank(label->Get<Button>());
    else TurnIntoPlainText(*label->Get<Button>(), Palette::text);
  }
  LayoutNow(*object);
  Select(inputAreas.front());
}

void QSNLAdd::TurnIntoBlank(const Ref<Button>& label) {
  label->object->Get<Graphic>()->SetColor(Palette::starEdge);
  label->object->Find("face")->Get<Graphic>()->SetColor(BrandColor::Yellow);
  TextOf(*label->object)->SetText("_");
  TextOf(*label->object)->SetColor(Palette::text);
  label->onClick.Add(this, [this, label] { Select(label); });
  inputAreas.push_back(label);
}

void QSNLAdd::TurnIntoPlainText(Button& label, const Color& textColour) {
  label.SetEnabled(false);
  label.object->Get<Graphic>()->SetEnabled(false);
  label.object->Find("face")->SetActive(false);
  TextOf(*label.object)->SetColor(textColour);
}

// The keypad appears to the lower right of the blank, unless there's no room.
void QSNLAdd::Select(const Ref<Button>& blank) {
  selectedInput = blank;
  SceneObject &pad = *popup->object, &room = *pad.Parent();
  pad.SetActive(true);

  const Vec2 size = pad.Size();
  const Vec2 place = blank->object->ConvertPointTo(room, {}) + Vec2(size.x, -size.y);
  const bool isRight = place.x > (room.Width() - size.x) / 2, isLow = place.y < (size.y - room.Height()) / 2;
  pad.SetLocalPosition(place + Vec2(isRight ? -1.35f * size.x : 0, isLow ? 1.4f * size.y : 0));
  for (const Ref<SceneObject>& arrow : pad.Find("Arrows")->Children())
    arrow->SetActive(arrow->SiblingIndex() == (isRight ? 1 : 0) + (isLow ? 2 : 0));
}

// Doesn't change the selected blank if it's already right. Tab still selects such blanks.
void QSNLAdd::TypeKey(const std::string& key) {
  keypressDelay = false;  // after typing, Tab works again straight away
  if (!selectedInput->IsEnabled()) return;
  Ref<Text> text = TextOf(*selectedInput->object);
  std::string typed = Chars::ReplaceAll(text->GetText(), "_", "");
  text->SetText(typed.size() < 2 ? typed + key : typed);
}

void QSNLAdd::DeleteLastDigit() {
  if (!selectedInput->IsEnabled()) return;
  Ref<Text> text = TextOf(*selectedInput->object);
  text->SetText(text->GetText().size() < 2 ? "_" : text->GetText().substr(0, 1));
}

// Ignores an empty blank. Otherwise, pressing Enter twice would submit the next blank before anything is typed there.
void QSNLAdd::Confirm() {
  if (TextOf(*selectedInput->object)->GetText() == "_") return;
  if (!ShowsCorrectNumber(*selectedInput->object)) {
    submitStatus = -1;
    if (!InAssessment()) answerBox->ShowMistake();
    return;
  }
  TurnIntoPlainText(*selectedInput, Palette::success);
  ClosePopup();
  auto next = std::ranges::find_if(inputAreas, [](const Ref<Button>& blank) { return blank->IsEnabled(); });
  if (next == inputAreas.end()) return;
  Select(*next);
  Input::IgnorePressesFor(0.3);  // a double tap on Done would hit the next blank's keypad
}

void QSNLAdd::ClosePopup() {
  popup->object->SetActive(false);
  SubmitIfAllCorrect();
}

void QSNLAdd::SubmitIfAllCorrect() {
  if (std::ranges::all_of(inputAreas, [](const Ref<Button>& blank) { return ShowsCorrectNumber(*blank->object); }))
    submitStatus = 1;
}

bool QSNLAdd::ShowsCorrectNumber(const SceneObject& label) {
  return TextOf(label)->GetText() == std::to_string(label.SiblingIndex());
}

void QSNLAdd::Update() {
  if (inputAreas.empty() || keypressDelay || !InputUtil::GetKeyDown(Key::Tab) || !IsKeyboardInteractionEnabled())
    return;
  const int count = int(inputAreas.size());
  const int step = Input::IsShiftHeld() ? -1 : 1;
  const int selected = int(std::ranges::find(inputAreas, selectedInput) - inputAreas.begin());
  Select(inputAreas[(selected + step + count) % count]);
  keypressDelay = true;
  After(15 / 60.0, this, [this] { keypressDelay = false; });
}
