#include "questionstyles/numbers/QSFraction.h"

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/ListQueries.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Pattern.h"
#include "ui/keys/InputUtil.h"

COMPONENT(QSFractionField)
QUESTION_STYLE(QSFraction, {"fraction"})

// --- One field

void QSFractionField::SetSelected(bool selected) {
  isSelected = selected;
  cursor->SetActive(selected);
  background->SetColor(selected ? Palette::primary : Palette::Current().ink.WithAlpha(0.22f));
  face->SetColor(selected || !label->GetText().empty() ? Palette::surface : Palette::Current().soft);
}

void QSFractionField::SetStatic(bool given) {
  isStatic = given;
  background->SetEnabled(!given);
  face->SetEnabled(!given);
  SetTarget(target);
}

void QSFractionField::SetTarget(int number) {
  target = number;
  label->SetText(isStatic ? std::to_string(target) : "");
}

int QSFractionField::Number() const { return ParseInt(Chars::ReplaceAll(label->GetText(), ",", "")); }

void QSFractionField::OnPointerDown(const PointerEvent&) {
  Ref<QSFraction> question = object->GetInParents<QSFraction>();
  if (question->IsInteractionEnabled()) question->SetSelectedField(this);
}

// --- The question

void QSFraction::LoadQuestion(const Question& question) {
  ExerciseManager()->background->SetColor(BrandColor::questionStyleBackgroundColours[0]);
  doneButton->SetMainColour(BrandColor::questionStyleMainColours[0]);
  ReadFraction(Culture::Invariant().Lower(question.a));
  equivalentFractions = question.b.contains("=");

  numberpad->numberOverride = {this, [this](const std::string& key) { TypeKey(key); }};
  numberpad->backspaceOverride = {this, [this] { DeleteLastDigit(); }};
  numberpad->arrowAction = {this, [this] { AdvanceInput(1); }};
  numberpad->doneButton = doneButton->button;
  doneButton->button->onClick.Add(this, [this] { CheckAnswer(); });
  AdvanceInput(1);
  SetAnswerText("");
}

void QSFraction::ReadFraction(const std::string& text) {
  static const Pattern mixedNumber(R"((s*\d+) +s*\d+.*)");
  bool hasWhole = mixedNumber.IsFoundIn(text);
  const std::string parts[] = {hasWhole ? mixedNumber.Replace(text, "$1") : "s0",
                               Pattern(R"((s*\d+ +)?(s*\d+).*)").Replace(text, "$2"),
                               Pattern(R"(.*\/ *(s*\d+).*)").Replace(text, "$1")};
  // If every number were given, there would be nothing to type, so the child types them all.
  bool allGiven = Every(parts, [](const std::string& part, int) { return part.contains('s'); });
  for (int i = 0; i < 3; ++i) {
    Ref<QSFractionField> field = Fields()[i];
    field->SetStatic(parts[i].contains('s') && !allGiven);
    field->SetTarget(ParseInt(Chars::ReplaceAll(parts[i], "s", "")));
  }
  if (!hasWhole) integer->SetStatic(true);
  integer->object->SetActive(hasWhole);
}

// --- The selected field

std::vector<Ref<QSFractionField>> QSFraction::EditableFields() const {
  return ListQuery::Where(Fields(), [](const Ref<QSFractionField>& field) { return !field->IsStatic(); });
}

void QSFraction::SetSelectedField(const Ref<QSFractionField>& field) {
  if (!field || field->IsStatic()) return;
  for (const Ref<QSFractionField>& each : Fields()) each->SetSelected(each == field);
  selectedField = field;
  UpdateArrow();
}

Ref<QSFractionField> QSFraction::EditableFieldAtOffset(int offset) const {
  const std::vector<Ref<QSFractionField>> asked = EditableFields();
  const int count = int(asked.size());
  const int present = selectedField ? int(std::ranges::find(asked, selectedField) - asked.begin()) : -1;
  return asked[(present + offset + count) % count];
}

void QSFraction::AdvanceInput(int increment) { SetSelectedField(EditableFieldAtOffset(increment)); }

void QSFraction::UpdateArrow() {
  constexpr float left = 0, down = 90, right = 180, up = 270;
  Ref<QSFractionField> next = EditableFieldAtOffset(1);
  arrow->GetInParents<Button>()->object->SetActive(next != selectedField);
  arrow->SetRotation(selectedField == integer ? right : next == integer ? left : next == denominator ? down : up);
}

// On a physical keyboard, the child can type 1 3/4 with a space and a slash.
void QSFraction::Update() {
  if (!numberpad->keypadEnabled) return;
  const std::string written = InputUtil::GetInputString();
  if (written.contains('/')) SwitchToDenominator();
  else if (written.contains(' ') && selectedField == integer) SetSelectedField(numerator);
  if (!InputUtil::GetKeyDown(Key::Tab)) return;
  bool isBack = Input::IsShiftHeld();
  AdvanceInput(isBack ? -1 : 1);
}

// After a mistake, the cursor may still be in the denominator when the child types the whole fraction again. Then the
// number typed there becomes the numerator.
void QSFraction::SwitchToDenominator() {
  if (selectedField == denominator && !numerator->IsStatic() && numerator->label->GetText().empty()) {
    const std::string written = denominator->label->GetText();
    SetAnswerText("");
    SetSelectedField(numerator);
    SetAnswerText(written);
  }
  SetSelectedField(denominator);
}

// --- Typing

void QSFraction::TypeKey(const std::string& key) {
  if (!selectedField) return;
  const std::string& typed = selectedField->label->GetText();
  if (Chars::Length(typed) < numberpad->maxTextLength) SetAnswerText(typed + key);
}

void QSFraction::DeleteLastDigit() {
  if (!selectedField) return;
  const std::string& typed = selectedField->label->GetText();
  if (!typed.empty()) SetAnswerText(Chars::Part(typed, 0, Chars::Length(typed) - 1));
}

// Adds thousands separators to numbers with four or more digits.
static std::string WithThousandsCommas(const std::string& text) {
  static const Pattern fourDigits(R"(^[^\d]*\d\d\d\d)");
  std::string number = Chars::ReplaceAll(text, ",", "");
  if (!fourDigits.IsFoundIn(number)) return number;
  for (int place = Chars::Length(number) - 3; place > 0; place -= 3) number = Chars::Insert(number, place, ",");
  return number;
}

void QSFraction::SetAnswerText(const std::string& text) {
  if (!selectedField) return;
  std::string typed = Chars::Trim(text);
  selectedField->label->SetText(numberpad->OtherLocale() ? typed : WithThousandsCommas(typed));
  doneButton->SetReady(
      Some(EditableFields(), [](const Ref<QSFractionField>& field, int) { return !field->label->GetText().empty(); }));
}

// --- Marking

// Some children press Return after each number. Until both the numerator and the denominator are filled in, Return
// moves to the next field instead of marking the answer.
bool QSFraction::IsReturnPressedWhileIncomplete() const {
  auto isMissing = [](const Ref<QSFractionField>& field) { return field->label->GetText().empty(); };
  const bool isReturn = InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter);
  return isReturn && (isMissing(numerator) || isMissing(denominator));
}

void QSFraction::CheckAnswer() {
  if (IsReturnPressedWhileIncomplete()) {
    if (selectedField->label->GetText().empty()) return;  // Return was pressed repeatedly
    return selectedField == integer ? AdvanceInput(1) : SwitchToDenominator();
  }
  submitStatus = IsCorrect() ? 1 : -1;
  if (submitStatus == 1 || InAssessment()) return;
  for (const Ref<QSFractionField>& field : Fields()) field->SetTarget(field->Target());
  SetSelectedField(integer->IsStatic() ? selectedField : integer);
  SetAnswerText("");
  answerBox->ShowMistake();
}

bool QSFraction::IsCorrect() const {
  int64_t above = numerator->Number(), below = denominator->Number();
  bool isFraction = equivalentFractions ? above * denominator->Target() == below * numerator->Target()
                                        : above == numerator->Target() && below == denominator->Target();
  return isFraction && integer->Number() == integer->Target() && above + below > 0;
}
