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
  if (std::to_string(number).size() <= maxDigits) value = number;
  isStatic = !isEditable;
  background->object->SetActive(isEditable);
  outline->object->SetActive(isEditable);
  ShowText(isEditable || value == 0 ? "" : std::to_string(value));
}

int FractionInputField::EnteredValue() const { return ParseInt(label->GetText()); }

void FractionInputField::ShowText(const std::string& digits) {
  constexpr float besideTheDigits = 4;
  label->SetText(digits);
  caret->SetAnchoredPosition({digits.empty() ? 0 : label->TextBounds().Right() + besideTheDigits, 0});
}

// Accepts one digit more than the answer has, so that the box doesn't give away the answer's length.
void FractionInputField::AppendValue(char digit) {
  if (label->GetText().size() >= std::min(std::to_string(value).size() + 1, maxDigits)) return;
  ShowText((EnteredValue() == 0 ? "" : label->GetText()) + digit);
}

void FractionInputField::RemoveValue() {
  pendingReset = false;
  if (!IsEmpty()) ShowText(label->GetText().substr(0, label->GetText().size() - 1));
}

void FractionInputField::Clear() {
  if (!isStatic) ShowText("");
}

void FractionInputField::SetSelected(bool isSelected) {
  pendingReset = false;
  background->SetColor(BrandColor::SetSaturation(BrandColor::Yellow, 0.4f));
  outline->object->SetActive(!isStatic);
  outline->SetColor(isSelected ? Color(BrandColor::CTABlue) : BrandColor::Yellow);
  outline->SetRingThickness(isSelected ? 6 : 4);
  caret->SetActive(isSelected);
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
  const bool hasValues = record.tileOptionValues.size() == 3, hasFlags = record.buttonsActive.size() == 3;
  for (size_t i = 0; i < 3; i++)
    Fields()[i]->SetUp(hasValues ? record.tileOptionValues[i] : 0, !hasFlags || record.buttonsActive[i]);
  if (hasValues) integer->object->SetActive(record.tileOptionValues[0] != 0);
  outline->object->SetActive(!IsStatic());
  icon->object->SetActive(!IsStatic());
  SetOutlineAndIcon(BrandColor::LightBlue, BrandColor::BarModelBlue, unansweredSign);

  Ref<CFTableCell> cell = CFTableCell::Of(*this);
  if (!cell) return;
  const Vec2 room = cell->innerFill->object->Size();
  object->SetScale(std::min({1.f, room.x / std::max(Width(), 1.f), room.y / std::max(Height(), 1.f)}));
}

std::vector<Ref<FractionInputField>> CEFractionInput::EditableFields() const {
  std::vector<Ref<FractionInputField>> typed;
  for (const Ref<FractionInputField>& field : Fields()) {
    if (!field->IsStatic()) typed.push_back(field);
  }
  return typed;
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
}

void CEFractionInput::Deselect() {
  if (Ref<FractionInputField> left = std::exchange(selectedField, {})) {
    if (left->pendingReset) left->caret->SetActive(false);
    else left->SetSelected(false);
  }
}

void CEFractionInput::SwitchInput(int offset) {
  const auto typed = EditableFields();
  const auto own = std::ranges::find(typed, selectedField);
  const int count = typed.size();
  if (count > 1 && own != typed.end()) Select(*typed[(own - typed.begin() + offset + count) % count]);
}

void CEFractionInput::AppendDigit(char digit) {
  if (!selectedField) return;
  Page().HideResponse();
  if (selectedField->pendingReset) Select(*selectedField);
  selectedField->AppendValue(digit);
}

void CEFractionInput::DeleteLastDigit() {
  if (!selectedField) return;
  Page().HideResponse();
  selectedField->RemoveValue();
}

// After a mistake, the caret is still in the denominator. If the child then types the whole fraction again, the slash
// tells us that the digits before it belong in the numerator.
void CEFractionInput::SwitchToDenominator() {
  const bool isBelow = selectedField == denominator && !denominator->pendingReset && !denominator->IsEmpty();
  if (isBelow && !numerator->IsStatic()) {
    const std::string written = denominator->label->GetText();
    denominator->Clear();
    numerator->Clear();
    Select(*numerator);
    for (char digit : written) AppendDigit(digit);
  }
  Select(*denominator);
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
  if (Input::WasKeyPressed(Key::Backspace)) DeleteLastDigit();
  else if (Input::WasKeyPressed(Key::Return) || Input::WasKeyPressed(Key::KeypadEnter)) Grade();
  else if (Input::WasKeyPressed(Key::Down)) Select(*denominator);
  else if (Input::WasKeyPressed(Key::Up)) Select(*numerator);
  else if (Input::WasKeyPressed(Key::Left)) Select(*integer);
  else if (Input::WasKeyPressed(Key::Right) && selectedField == integer) SwitchInput(1);
  else if (int offset = TypedKeys::ConsumeTabDirection()) SwitchInput(offset);
}

// --- Marking

bool CEFractionInput::IsCorrect() const {
  const int64_t whole = integer->EnteredValue(), top = numerator->EnteredValue(), bottom = denominator->EnteredValue();
  if (whole == integer->value && top == numerator->value && bottom == denominator->value) return true;
  const int64_t wantedBottom = denominator->value, wantedTop = integer->value * wantedBottom + numerator->value;
  return record.mixedFractions && top != 0 && wantedBottom * (whole * bottom + top) == bottom * wantedTop;
}

void CEFractionInput::Grade() {
  using namespace BrandColor;
  if (markedCorrect || IsStatic()) return;
  if (std::ranges::any_of(EditableFields(), [](const Ref<FractionInputField>& field) { return field->IsEmpty(); }))
    return SwitchInput(1);

  const bool isCorrect = IsCorrect();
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
  for (const Ref<FractionInputField>& field : Fields()) field->Clear();
}
