#include "concepts/elements/boxes/CETextInput.h"

#include <algorithm>

#include "concepts/elements/boxes/NumberPad.h"
#include "concepts/elements/tables/CFTableCell.h"
#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/helpers/ListQueries.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Decimal.h"

COMPONENT(CETextInput)
COMPONENT(CETextInputInline)
ELEMENT_KIND("textInput", "concepts/CETextInput")
ELEMENT_KIND("textInputInline", "concepts/CETextInputInline")

void CETextInputInline::SetUpProperties() {
  constexpr float digitWidth = 0.75f, aroundTheDigits = 80;
  if (record.spokenText.empty()) record.spokenText = record.text;
  CEEquationInline::SetUpProperties();
  textInput->record = record;
  textInput->sentence = this;
  textInput->SetUpProperties();
  PlaceInBlank(*textInput->object, digitWidth * text->FontSize() * textInput->maxValue + aroundTheDigits);
}

// --- Setting up

TypedNumber CETextInput::Number() const { return TypedNumber(Page().ConceptCultureInfo()); }
std::string CETextInput::DecimalSeparator() const { return Page().ConceptCultureInfo().DecimalSeparator(); }

void CETextInput::SetUpProperties() {
  ReadValuesFromRecord();
  if (!sentence) CEText::ApplyFontStyle(*box->label, record.fontStyle);
  if (sentence) {
    box->label->SetFontSize(sentence->text->FontSize());
  } else if (Ref<CFTableCell> cell = CFTableCell::Of(*this)) {
    cell->FitToInnerPanel(*object);
  } else {
    object->SetWidth(std::max(box->label->FontSize() * maxValue + textInputRectPadding, minWidth));
  }
  ShowStartingValue();
  SetSelectedState();
}

// `maxValue` is how many characters the child can type. It's always enough for the answer.
void CETextInput::ReadValuesFromRecord() {
  auto read = [&](const std::string& written, int whole) {
    return Number().Normalised(written.empty() ? std::to_string(whole) : written).value_or("");
  };
  startingValue = read(record.firstValue, record.startingValue);
  finalValue = read(record.targetValue, record.finalValue);
  if (sentence) maxValue = 1;
  else if (record.maxValue >= 1) maxValue = std::min(record.maxValue, ConceptConstants::maxTextInputDigits);
  maxValue = std::max({maxValue, int(startingValue.size()), int(finalValue.size())});
}

// --- Display

void CETextInput::ShowText(const std::string& shown) {
  constexpr float besideTheDigits = 4;
  box->label->SetText(shown);
  caret->SetLocalPosition({shown.empty() ? 0 : box->label->TextBounds().Right() + besideTheDigits, 0});
}

void CETextInput::ShowStartingValue() {
  if (Decimal::Parse(startingValue, 0) != 0) ShowText(Number().Written(startingValue));
  else ShowText(sentence ? std::string(std::clamp<size_t>(finalValue.size(), 1, 3), '?') : textInputPlaceholder);
}

void CETextInput::SetSelectedState() {
  box->Show(IsSelected() ? InputBox::Look::Selected : InputBox::Look::Normal);
  if (Ref<CFTableCell> cell = CFTableCell::Of(*this)) cell->SetSelectedState();
}

// --- Selecting

void CETextInput::SelectInput() {
  if (markedCorrect) return;
  Page().PrioritiseElement(CFTableCell::TableOrSelf(*this));
  Page().numberPad->object->Get<NumberPad>()->SetActiveTextInput(*this);
  caret->SetActive(true);
  SetSelectedState();
}

void CETextInput::Deselect() {
  caret->SetActive(false);
  if (box->Shown() == InputBox::Look::Selected) SetSelectedState();
}

void CETextInput::SwitchInput(int offset) {
  std::vector<Ref<Element>> inputs;
  for (const Ref<Frame>& frame : object->GetInParents<Layout>()->object->GetAllInSubtree<Frame>()) {
    std::ranges::copy_if(frame->content, std::back_inserter(inputs), [](const Ref<Element>& other) {
      return ConceptConstants::tabSwitchElements.Contains(other->Type()) && !other->markedCorrect && !other->IsStatic();
    });
  }
  inputs = ListQuery::OrderBy(inputs, [](const Ref<Element>& input) {
    return std::pair(-std::round(input->object->Position().y), input->object->Position().x);
  });
  auto own =
      std::ranges::find_if(inputs, [&](const Ref<Element>& input) { return object->IsInSubtreeOf(*input->object); });
  const int count = inputs.size();
  if (own == inputs.end() || count < 2) return;
  Page().numberPad->Hide();
  inputs[(own - inputs.begin() + offset + count) % count]->SelectInput();
}

// --- Typing

void CETextInput::AppendValue(const std::string& value) {
  if (!IsSelected()) return;
  Page().HideResponse();
  if (std::exchange(textToReset, false) || Shown().contains('?')) {
    ShowText("");
    SetSelectedState();
  }
  ShowText(Number().WithKeyAppended(Shown(), value, maxValue));
}

void CETextInput::RemoveValue() {
  if (!IsSelected()) return;
  Page().HideResponse();
  if (textToReset) Reset();
  else ShowText(Number().WithoutLastCharacter(Shown()));
}

void CETextInput::Update() {
  if (IsSelected()) HandleKeyboardInput();
}

void CETextInput::HandleKeyboardInput() {
  for (char key : TypedKeys::Digits(".")) AppendValue(key == '.' ? DecimalSeparator() : std::string(1, key));
  if (Input::WasKeyPressed(Key::Minus) || Input::WasKeyPressed(Key::KeypadMinus)) AppendValue("-");
  else if (Input::WasKeyPressed(Key::Point) || Input::WasKeyPressed(Key::KeypadPoint))
    // This key may type a comma, which Digits leaves out. If it typed a point, the second separator is ignored.
    AppendValue(DecimalSeparator());
  else if (Input::WasKeyPressed(Key::Backspace)) {
    RemoveValue();
    if (!IsSelected()) SelectInput();  // deleting a wrong number deselects the box, but the child wants to type on
  } else if (Input::WasKeyPressed(Key::Return) || Input::WasKeyPressed(Key::KeypadEnter)) Grade();
  else if (int offset = TypedKeys::ConsumeTabDirection()) SwitchInput(offset);
}

// --- Marking

void CETextInput::Grade() {
  if (markedCorrect || Shown().empty() || Shown() == "-" || Shown().contains('?')) return;
  const bool isCorrect = Number().Parse(Shown()) == Decimal::Parse(finalValue, 0);
  if (Ref<CFTableCell> cell = CFTableCell::Of(*this)) cell->ShowBoxResult(isCorrect);
  box->Show(isCorrect ? InputBox::Look::Correct : InputBox::Look::Incorrect);
  if (sentence) sentence->markedCorrect = isCorrect;
  textToReset = !isCorrect;
  if (!isCorrect) return Page().MarkIncorrect(*this);
  Page().numberPad->Hide();
  Page().MarkCorrect(*this);
}

void CETextInput::Reset() {
  if (markedCorrect) return;
  textToReset = markedIncorrect = false;
  Page().numberPad->Hide();
  ShowStartingValue();
  SetSelectedState();
}
