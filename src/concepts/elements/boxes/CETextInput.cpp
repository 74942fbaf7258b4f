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
  constexpr float digitWidth = 0.75f;  // in units of the font size
  constexpr float aroundTheDigits = 80;
  if (record.spokenText.empty()) record.spokenText = record.text;  // the base class gives it to the speaker
  CEEquationInline::SetUpProperties();
  textInput->record = record;  // the sentence's record also contains the answer
  textInput->sentence = this;
  textInput->SetUpProperties();
  const int maxDigits = textInput->maxValue;
  PlaceInBlank(*textInput->object, digitWidth * text->FontSize() * maxDigits + aroundTheDigits);
}

// --- Setting up

TypedNumber CETextInput::Number() const { return TypedNumber(Page().ConceptCultureInfo()); }
std::string CETextInput::DecimalSeparator() const { return Page().ConceptCultureInfo().DecimalSeparator(); }

void CETextInput::SetUpProperties() {
  ReadValuesFromRecord();
  if (sentence) {
    box->label->SetFontSize(sentence->text->FontSize());
  } else {
    CEText::ApplyFontStyle(*box->label, record.fontStyle);
    const Ref<CFTableCell> cell = CFTableCell::Of(*this);
    if (cell) cell->FitToInnerPanel(*object);
    else object->SetWidth(std::max(box->label->FontSize() * maxValue + textInputRectPadding, minWidth));
  }
  ShowStartingValue();
  SetSelectedState();
}

void CETextInput::ReadValuesFromRecord() {
  // The record contains each value as text, or if that's empty, as a whole number.
  auto read = [&](const std::string& text, int number) {
    const std::string value = text.empty() ? std::to_string(number) : text;
    return Number().Normalised(value).value_or("");
  };
  startingValue = read(record.firstValue, record.startingValue);
  finalValue = read(record.targetValue, record.finalValue);

  const bool hasOwnLimit = record.maxValue >= 1;
  if (sentence) maxValue = 1;  // the blank is only as wide as its answer
  else if (hasOwnLimit) maxValue = std::min(record.maxValue, ConceptConstants::maxTextInputDigits);
  const int neededDigits = std::max(int(startingValue.size()), int(finalValue.size()));
  maxValue = std::max(maxValue, neededDigits);
}

// --- Display

void CETextInput::ShowText(const std::string& shown) {
  constexpr float besideTheDigits = 4;
  box->label->SetText(shown);
  caret->SetLocalPosition({shown.empty() ? 0 : box->label->TextBounds().Right() + besideTheDigits, 0});
}

void CETextInput::ShowStartingValue() {
  const bool isGiven = Decimal::Parse(startingValue, 0) != 0;
  if (isGiven) return ShowText(Number().Written(startingValue));
  if (!sentence) return ShowText(textInputPlaceholder);
  const size_t placeholderLength = std::clamp<size_t>(finalValue.size(), 1, 3);
  ShowText(std::string(placeholderLength, '?'));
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

// Returns the boxes that the Tab key can reach, in reading order.
static std::vector<Ref<Element>> InputsInReadingOrder(const Layout& layout) {
  auto isReachable = [](const Ref<Element>& element) {
    return ConceptConstants::tabSwitchElements.Contains(element->Type()) && !element->markedCorrect &&
           !element->IsStatic();
  };
  std::vector<Ref<Element>> inputs;
  for (const Ref<Frame>& frame : layout.object->GetAllInSubtree<Frame>())
    std::ranges::copy_if(frame->content, std::back_inserter(inputs), isReachable);
  auto rowThenX = [](const Ref<Element>& input) {
    const Vec2 position = input->object->Position();
    return std::pair(-std::round(position.y), position.x);  // heights in the same row may differ slightly
  };
  return ListQuery::OrderBy(inputs, rowThenX);
}

void CETextInput::SwitchInput(int offset) {
  const std::vector<Ref<Element>> inputs = InputsInReadingOrder(*object->GetInParents<Layout>());
  auto isThisOrItsSentence = [&](const Ref<Element>& input) { return object->IsInSubtreeOf(*input->object); };
  const auto current = std::ranges::find_if(inputs, isThisOrItsSentence);
  const int count = inputs.size();
  if (current == inputs.end() || count < 2) return;

  Page().numberPad->Hide();
  const int index = current - inputs.begin();
  const int wrappedIndex = (index + offset + count) % count;
  inputs[wrappedIndex]->SelectInput();
}

// --- Typing

void CETextInput::AppendValue(const std::string& value) {
  if (!IsSelected()) return;
  Page().HideResponse();
  const bool isPlaceholder = Shown().contains('?');
  const bool replacesText = textToReset || isPlaceholder;
  const std::string before = replacesText ? "" : Shown();
  textToReset = false;
  if (replacesText) SetSelectedState();  // the box may still be marked as wrong
  ShowText(Number().WithKeyAppended(before, value, maxValue));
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
  const std::string typed = TypedKeys::Digits(".");
  for (char key : typed) AppendValue(key == '.' ? DecimalSeparator() : std::string(1, key));

  auto wasPressed = [](Key key, Key keypadKey) { return Input::WasKeyPressed(key) || Input::WasKeyPressed(keypadKey); };
  if (wasPressed(Key::Minus, Key::KeypadMinus)) {
    AppendValue("-");
  } else if (wasPressed(Key::Point, Key::KeypadPoint)) {
    const bool hasTypedPoint = typed.contains('.');  // on some keyboards, this key types a comma instead
    if (!hasTypedPoint) AppendValue(DecimalSeparator());
  } else if (Input::WasKeyPressed(Key::Backspace)) {
    RemoveValue();
    if (!IsSelected()) SelectInput();  // deleting a wrong number deselects the box, but the child wants to type on
  } else if (wasPressed(Key::Return, Key::KeypadEnter)) {
    Grade();
  } else {
    const int tabDirection = TypedKeys::ConsumeTabDirection();
    if (tabDirection != 0) SwitchInput(tabDirection);
  }
}

// --- Marking

void CETextInput::Grade() {
  const bool isAnswered = !Shown().empty() && Shown() != "-" && !Shown().contains('?');
  if (markedCorrect || !isAnswered) return;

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
  textToReset = false;
  markedIncorrect = false;
  Page().numberPad->Hide();
  ShowStartingValue();
  SetSelectedState();
}
