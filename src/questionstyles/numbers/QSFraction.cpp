#include "questionstyles/numbers/QSFraction.h"

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/ListQueries.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Pattern.h"
#include "questionstyles/numbers/ThousandsCommas.h"
#include "ui/keys/InputUtil.h"

COMPONENT(QSFractionField)
QUESTION_STYLE(QSFraction, {"fraction"})

// --- One field

void QSFractionField::SetSelected(bool selected) {
  isSelected = selected;
  cursor->SetActive(selected);
  background->SetColor(selected ? Palette::primary : Palette::Current().ink.WithAlpha(0.22f));
  const bool isFilled = !label->GetText().empty();
  face->SetColor(selected || isFilled ? Palette::surface : Palette::Current().soft);
}

void QSFractionField::SetStatic(bool given) {
  isStatic = given;
  background->SetEnabled(!given);
  face->SetEnabled(!given);
  ResetText();
}

void QSFractionField::SetTarget(int number) {
  target = number;
  ResetText();
}

void QSFractionField::ResetText() { label->SetText(isStatic ? std::to_string(target) : ""); }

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
  UpdateDoneButton();
}

void QSFraction::ReadFraction(const std::string& text) {
  static const Pattern mixedNumber(R"((s*\d+) +s*\d+.*)");

  // "1 s3/4" has the parts "1", "s3" and "4". The s means that the child doesn't type the 3, because it's given.
  const bool hasWhole = mixedNumber.IsFoundIn(text);
  const std::string whole = hasWhole ? mixedNumber.Replace(text, "$1") : "s0";
  const std::string above = Pattern(R"((s*\d+ +)?(s*\d+).*)").Replace(text, "$2");
  const std::string below = Pattern(R"(.*\/ *(s*\d+).*)").Replace(text, "$1");
  const std::array numbers = {whole, above, below};

  // If every number were given, there would be nothing to type, so the child types them all.
  auto isGiven = [](const std::string& number) { return number.contains('s'); };
  const bool areAllGiven = std::ranges::all_of(numbers, isGiven);
  const std::vector<Ref<QSFractionField>> fields = Fields();
  for (size_t i = 0; i < numbers.size(); ++i) {
    fields[i]->SetStatic(isGiven(numbers[i]) && !areAllGiven);
    fields[i]->SetTarget(ParseInt(Chars::ReplaceAll(numbers[i], "s", "")));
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
  for (const Ref<QSFractionField>& other : Fields()) other->SetSelected(other == field);
  selectedField = field;
  UpdateArrow();
}

Ref<QSFractionField> QSFraction::EditableFieldAtOffset(int offset) const {
  const std::vector<Ref<QSFractionField>> fields = EditableFields();
  const int count = int(fields.size());
  const int selectedIndex = selectedField ? int(std::ranges::find(fields, selectedField) - fields.begin()) : -1;
  return fields[(selectedIndex + offset + count) % count];
}

void QSFraction::AdvanceInput(int increment) { SetSelectedField(EditableFieldAtOffset(increment)); }

// The whole number is on the left, and the numerator is above the denominator.
void QSFraction::UpdateArrow() {
  constexpr float left = 0, down = 90, right = 180, up = 270;
  const Ref<QSFractionField> next = EditableFieldAtOffset(1);
  const bool hasOtherField = next != selectedField;
  arrow->GetInParents<Button>()->object->SetActive(hasOtherField);

  float rotation = up;
  if (selectedField == integer) rotation = right;
  else if (next == integer) rotation = left;
  else if (next == denominator) rotation = down;
  arrow->SetRotation(rotation);
}

// On a physical keyboard, the child can type 1 3/4 with a space and a slash. Tab selects the next field.
void QSFraction::Update() {
  if (!numberpad->keypadEnabled) return;
  const std::string typed = InputUtil::GetInputString();
  const bool leavesInteger = typed.contains(' ') && selectedField == integer;
  if (typed.contains('/')) SwitchToDenominator();
  else if (leavesInteger) SetSelectedField(numerator);

  if (!InputUtil::GetKeyDown(Key::Tab)) return;
  const bool isBack = Input::IsShiftHeld();
  AdvanceInput(isBack ? -1 : 1);
}

// After a mistake, the cursor may still be in the denominator when the child types the whole fraction again. Then the
// number typed there becomes the numerator.
void QSFraction::SwitchToDenominator() {
  const bool isNumeratorMissing = !numerator->IsStatic() && numerator->label->GetText().empty();
  if (selectedField == denominator && isNumeratorMissing) {
    const std::string typed = denominator->label->GetText();
    SetAnswerText("");
    SetSelectedField(numerator);
    SetAnswerText(typed);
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

void QSFraction::SetAnswerText(const std::string& text) {
  if (!selectedField) return;
  const std::string typed = Chars::Trim(text);
  const std::string withoutCommas = Chars::ReplaceAll(typed, ",", "");
  selectedField->label->SetText(numberpad->OtherLocale() ? typed : numbers::WithThousandsCommas(withoutCommas));
  UpdateDoneButton();
}

void QSFraction::UpdateDoneButton() {
  auto isFilled = [](const Ref<QSFractionField>& field) { return !field->label->GetText().empty(); };
  doneButton->SetReady(std::ranges::any_of(EditableFields(), isFilled));
}

// --- Marking

// Some children press Return after each number. Until both the numerator and the denominator are filled in, Return
// moves to the next field instead of marking the answer.
bool QSFraction::IsReturnPressedWhileIncomplete() const {
  auto isMissing = [](const Ref<QSFractionField>& field) { return field->label->GetText().empty(); };
  const bool isReturn = InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter);
  return isReturn && (isMissing(numerator) || isMissing(denominator));
}

void QSFraction::LeaveFieldOnReturn() {
  const bool isFieldEmpty = selectedField->label->GetText().empty();
  if (isFieldEmpty) return;  // the child has pressed Return twice
  if (selectedField == integer) AdvanceInput(1);
  else SwitchToDenominator();
}

void QSFraction::CheckAnswer() {
  if (IsReturnPressedWhileIncomplete()) return LeaveFieldOnReturn();

  MarkAnswer(IsCorrect());
  if (!ShouldShowMistake()) return;
  for (const Ref<QSFractionField>& field : Fields()) field->ResetText();
  const bool startsWithInteger = !integer->IsStatic();
  SetSelectedField(startsWithInteger ? integer : selectedField);  // also recolours the emptied fields
  UpdateDoneButton();
  answerBox->ShowMistake();
}

bool QSFraction::IsCorrect() const {
  const int64_t above = numerator->Number();
  const int64_t below = denominator->Number();
  const bool isSameFraction = above == numerator->Target() && below == denominator->Target();
  const bool isEquivalent = above * denominator->Target() == below * numerator->Target();
  const bool isFractionCorrect = equivalentFractions ? isEquivalent : isSameFraction;
  const bool isIntegerCorrect = integer->Number() == integer->Target();
  const bool isEmpty = above + below <= 0;  // 0/0 would count as equivalent
  return isFractionCorrect && isIntegerCorrect && !isEmpty;
}
