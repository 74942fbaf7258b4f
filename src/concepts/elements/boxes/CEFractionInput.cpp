#include "concepts/elements/boxes/CEFractionInput.h"

#include <algorithm>

#include "concepts/elements/boxes/NumberPad.h"
#include "concepts/elements/tables/CFTableCell.h"
#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"

COMPONENT(FractionInputField)
COMPONENT(CEFractionInput)
ELEMENT_KIND("fractionInput", "concepts/CEFractionInput")

// --- One box

void FractionInputField::SetUp(int number, bool isEditable) {
  const bool isValid = std::to_string(number).size() <= maxDigits;  // a longer number wouldn't fit into the box
  if (isValid) value = number;
  isStatic = !isEditable;
  background->object->SetActive(isEditable);
  outline->object->SetActive(isEditable);

  const bool isBlank = isEditable || value == 0;  // a fixed 0 isn't written, but still counts as 0
  ShowText(isBlank ? "" : std::to_string(value));
}

int FractionInputField::EnteredValue() const { return ParseInt(label->GetText()); }

void FractionInputField::ShowText(const std::string& digits) {
  constexpr float besideTheDigits = 4;
  label->SetText(digits);
  caret->SetAnchoredPosition({digits.empty() ? 0 : label->TextBounds().Right() + besideTheDigits, 0});
}

// Accepts one digit more than the answer has, so that the box doesn't give away the answer's length.
void FractionInputField::AppendValue(char digit) {
  const size_t answerLength = std::to_string(value).size();
  const size_t maxLength = std::min(answerLength + 1, maxDigits);
  std::string digits = label->GetText();
  if (digits.size() >= maxLength) return;
  if (EnteredValue() == 0) digits.clear();  // no leading zeros
  ShowText(digits + digit);
}

void FractionInputField::RemoveValue() {
  pendingReset = false;
  if (!IsEmpty()) ShowText(label->GetText().substr(0, label->GetText().size() - 1));
}

void FractionInputField::Clear() {
  if (!isStatic) ShowText("");
}

void FractionInputField::SetSelected(bool isSelected) {
  ClearResult();
  outline->SetColor(isSelected ? Color(BrandColor::CTABlue) : BrandColor::Yellow);
  outline->SetRingThickness(isSelected ? 6 : 4);
  caret->SetActive(isSelected);
}

// Forgets that the last answer was wrong, and removes its colour.
void FractionInputField::ClearResult() {
  pendingReset = false;
  background->SetColor(BrandColor::SetSaturation(BrandColor::Yellow, 0.4f));
  outline->object->SetActive(!isStatic);
}

void FractionInputField::ShowResultColor(const Color& fill) {
  background->SetColor(fill);
  outline->object->SetActive(false);
}

void FractionInputField::OnPointerClick(const PointerEvent& event) {
  object->GetInParents<CEFractionInput>()->Select(*this);
}

// --- The fraction

void CEFractionInput::SetUpProperties() {
  SetUpFields();
  outline->object->SetActive(!IsStatic());
  icon->object->SetActive(!IsStatic());
  SetOutlineAndIcon(BrandColor::LightBlue, BrandColor::BarModelBlue, unansweredSign);

  const Ref<CFTableCell> cell = CFTableCell::Of(*this);
  if (cell) FitToPanel(*cell);
}

// The record lists the integer, the numerator and the denominator. By default, they are 0 and can be edited.
void CEFractionInput::SetUpFields() {
  const std::vector<int>& numbers = record.tileOptionValues;
  const std::vector<bool>& editableFlags = record.buttonsActive;
  const size_t fieldCount = Fields().size();
  const bool hasNumbers = numbers.size() == fieldCount;
  const bool hasFlags = editableFlags.size() == fieldCount;
  for (size_t i = 0; i < fieldCount; i++) {
    const int number = hasNumbers ? numbers[i] : 0;
    const bool isEditable = !hasFlags || editableFlags[i];
    Fields()[i]->SetUp(number, isEditable);
  }
  if (hasNumbers) integer->object->SetActive(numbers[0] != 0);
}

void CEFractionInput::FitToPanel(const CFTableCell& cell) {
  const Vec2 panelSize = cell.innerFill->object->Size();
  const float scaleToWidth = panelSize.x / std::max(Width(), 1.f);
  const float scaleToHeight = panelSize.y / std::max(Height(), 1.f);
  object->SetScale(std::min({1.f, scaleToWidth, scaleToHeight}));
}

std::vector<Ref<FractionInputField>> CEFractionInput::EditableFields() const {
  std::vector<Ref<FractionInputField>> editable;
  for (const Ref<FractionInputField>& field : Fields()) {
    if (!field->IsStatic()) editable.push_back(field);
  }
  return editable;
}

void CEFractionInput::SetOutlineAndIcon(const Color& outlineColor, const Color& iconColor, const Picture& picture) {
  outline->SetColor(outlineColor);
  icon->SetColor(iconColor);
  sign->SetPicture(picture);
}

// --- Selecting and typing

void CEFractionInput::SelectInput() {
  if (!selectedField && !IsStatic()) Select(*EditableFields().front());
}

void CEFractionInput::Select(FractionInputField& field) {
  if (markedCorrect || field.IsStatic()) return;
  if (!selectedField) Page().PrioritiseElement(CFTableCell::TableOrSelf(*this));
  Page().fractionNumberPad->object->Get<FractionNumberPad>()->SetActiveTextInput(*this);

  selectedField = &field;
  if (field.pendingReset) field.Clear();
  for (const Ref<FractionInputField>& each : Fields()) each->SetSelected(each == selectedField);
  SetOutlineAndIcon(BrandColor::Yellow, BrandColor::BarModelBlue, unansweredSign);
  if (const Ref<CFTableCell> cell = CFTableCell::Of(*this)) cell->SetSelectedState();
}

void CEFractionInput::Deselect() {
  const Ref<FractionInputField> left = std::exchange(selectedField, {});
  if (!left) return;
  if (left->pendingReset) left->caret->SetActive(false);  // the field keeps the colour that marks the mistake
  else left->SetSelected(false);
}

void CEFractionInput::SwitchInput(int offset) {
  const auto editable = EditableFields();
  const auto selected = std::ranges::find(editable, selectedField);
  const int count = editable.size();
  if (count < 2 || selected == editable.end()) return;
  const int index = selected - editable.begin();
  const int wrappedIndex = (index + offset + count) % count;
  Select(*editable[wrappedIndex]);
}

void CEFractionInput::AppendDigit(char digit) {
  if (!selectedField) return;
  Page().HideResponse();
  if (selectedField->pendingReset) Select(*selectedField);  // clears the wrong number
  selectedField->AppendValue(digit);
}

void CEFractionInput::DeleteLastDigit() {
  if (!selectedField) return;
  Page().HideResponse();
  selectedField->RemoveValue();
  // The child is correcting it, so the cross goes. The other boxes stay marked, and the next one selected is cleared.
  selectedField->SetSelected(true);
  SetOutlineAndIcon(BrandColor::Yellow, BrandColor::BarModelBlue, unansweredSign);
  if (const Ref<CFTableCell> cell = CFTableCell::Of(*this)) cell->SetSelectedState();
}

// The digits before a slash are the numerator, even if the child has typed them into the denominator. That happens if
// they type the whole fraction again after a mistake, because the caret is still in the denominator.
void CEFractionInput::SwitchToDenominator() {
  const bool hasTypedBelow = selectedField == denominator && !denominator->pendingReset && !denominator->IsEmpty();
  if (hasTypedBelow && !numerator->IsStatic()) MoveTypedDigitsToNumerator();
  Select(*denominator);
}

void CEFractionInput::MoveTypedDigitsToNumerator() {
  const std::string typed = denominator->label->GetText();
  denominator->Clear();
  numerator->Clear();
  Select(*numerator);
  for (char digit : typed) AppendDigit(digit);
}

void CEFractionInput::Update() {
  if (!selectedField) return;
  const bool hasFocus = Page().focusedElement == &CFTableCell::TableOrSelf(*this) || Page().IsAutoScrolling();
  if (hasFocus) HandleKeyboardInput();
  else Page().fractionNumberPad->Hide();
}

void CEFractionInput::HandleKeyboardInput() {
  for (char key : TypedKeys::Digits("/ ")) {  // mixed numbers are typed as "1 3/4"
    if (key == '/') SwitchToDenominator();
    else if (key != ' ') AppendDigit(key);
    else if (selectedField == integer && !integer->IsEmpty()) SwitchInput(1);
  }

  if (Input::WasKeyPressed(Key::Backspace)) return DeleteLastDigit();
  if (Input::WasKeyPressed(Key::Return) || Input::WasKeyPressed(Key::KeypadEnter)) return Grade();
  if (Input::WasKeyPressed(Key::Down)) return Select(*denominator);
  if (Input::WasKeyPressed(Key::Up)) return Select(*numerator);
  if (Input::WasKeyPressed(Key::Left)) return Select(*integer);
  if (Input::WasKeyPressed(Key::Right) && selectedField == integer) return SwitchInput(1);
  const int tabDirection = TypedKeys::ConsumeTabDirection();
  if (tabDirection != 0) SwitchInput(tabDirection);
}

// --- Marking

bool CEFractionInput::IsCorrect() const {
  const int64_t whole = integer->EnteredValue();
  const int64_t top = numerator->EnteredValue();
  const int64_t bottom = denominator->EnteredValue();
  const bool isExactAnswer = whole == integer->value && top == numerator->value && bottom == denominator->value;
  if (isExactAnswer) return true;

  const bool acceptsEqualFractions = record.mixedFractions && top != 0;
  if (!acceptsEqualFractions) return false;
  // Compares both as improper fractions: a/b equals c/d if a × d equals b × c.
  const int64_t answerBottom = denominator->value;
  const int64_t answerTop = integer->value * answerBottom + numerator->value;
  const int64_t improperTop = whole * bottom + top;
  return improperTop * answerBottom == bottom * answerTop;
}

void CEFractionInput::Grade() {
  using namespace BrandColor;
  if (markedCorrect || IsStatic()) return;
  const bool hasEmptyField =
      std::ranges::any_of(EditableFields(), [](const Ref<FractionInputField>& field) { return field->IsEmpty(); });
  if (hasEmptyField) return SwitchInput(1);  // there is more to type, so go on to the next box

  const bool isCorrect = IsCorrect();
  if (const Ref<CFTableCell> cell = CFTableCell::Of(*this)) cell->ShowBoxResult(isCorrect);
  if (isCorrect) Page().fractionNumberPad->Hide();
  for (const Ref<FractionInputField>& field : Fields()) {
    field->ShowResultColor(isCorrect ? SetSaturation(Green, 0.6f) : SetSaturation(Grey, 0.1f));
    field->pendingReset = !isCorrect;
  }
  const Color tint = isCorrect ? Green : SetSaturation(Red, 0.4f);
  SetOutlineAndIcon(tint, tint, isCorrect ? correctSign : incorrectSign);
  if (isCorrect) Page().MarkCorrect(*this);
  else Page().MarkIncorrect(*this);
}

void CEFractionInput::Reset() {
  if (markedCorrect) return;
  markedIncorrect = false;
  for (const Ref<FractionInputField>& field : Fields()) {
    field->Clear();
    field->SetSelected(field == selectedField);
  }
  SetOutlineAndIcon(selectedField ? BrandColor::Yellow : BrandColor::LightBlue, BrandColor::BarModelBlue,
                    unansweredSign);
}
