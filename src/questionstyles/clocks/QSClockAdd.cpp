#include "questionstyles/clocks/QSClockAdd.h"

#include <set>
#include <stdexcept>
#include <utility>

#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/values/Log.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/keys/InputUtil.h"

namespace clocks {

static QuestionTheme PaleBlueTheme(const Question&) {
  return {.textColor = BrandColor::Black,
          .background = BrandColor::SetSaturation(BrandColor::GetBackgroundColor(Constants::MATHS), 0.2f)};
}

static int ToDecimal(const std::string& text) {
  const auto numeral = std::ranges::find(romanValues, text);
  return numeral == romanValues.end() ? ParseInt(text) : int(numeral - romanValues.begin()) + 1;
}

static bool IsNumber(const std::string& text) { return ToDecimal(text) != 0; }

}  // namespace clocks

COMPONENT(QSClockAddSegment)
QUESTION_STYLE(QSClockAdd, {"clockadd", clocks::PaleBlueTheme})

// --- One segment

void QSClockAddSegment::SetSelected(bool selected) {
  object->Get<Outline>()->SetEnabled(selected);
  if (!selected) return caret->SetActive(false);
  underline->SetActive(true);  // until the child types
  ShowCaretIfItFits();
}

void QSClockAddSegment::SetText(const std::string& text) {
  label->SetText(text);
  ShowCaretIfItFits();
}

void QSClockAddSegment::ShowCaretIfItFits() {
  const bool fits = label->GetText() != "VIII";  // which leaves no room
  caret->SetActive(fits);
}

// --- Loading

void QSClockAdd::LoadQuestion(const Question& question) {
  useRoman = question.c == "roman";
  popup = useRoman ? romanKeypad : digitKeypad;
  popup->object->SetActive(true);
  popup->numberOverride = {this, [this](const std::string& key) { TypeKey(key); }};
  popup->backspaceOverride = {this, [this] { DeleteLastDigit(); }};
  popup->doneButton = doneButton->button;

  doneButton->SetMainColour(Palette::Current().speaker);
  doneButton->SetReady(false);
  doneButton->button->onClick.Add(this, [this] { CheckAnswer(); });

  clock->Show(clocks::Time::Read(question.b));
  SetUpSegments(question);
  if (inputs.empty()) throw std::invalid_argument("there is no hour to fill in");
  Select(inputs.front());
}

void QSClockAdd::SetUpSegments(const Question& question) {
  std::set<std::string> missingHours;
  for (const std::string& hour : Chars::Split(question.a, ",")) missingHours.insert(Chars::Trim(hour));
  std::set<std::string> unknownHours = missingHours;

  for (const Ref<QSClockAddSegment>& segment : labels->GetAllInSubtree<QSClockAddSegment>()) {
    const std::string hour = std::to_string(segment->Hour());
    SetUpSegment(segment, missingHours.contains(hour));
    unknownHours.erase(hour);
  }
  for (const std::string& text : unknownHours) Log::Warning("Question {}: \"{}\" is not an hour", question.id, text);
}

void QSClockAdd::SetUpSegment(const Ref<QSClockAddSegment>& segment, bool isBlank) {
  const SceneObject& button = *segment->object;
  button.Get<Outline>()->SetEnabled(false);
  button.Get<Button>()->SetEnabled(isBlank);
  button.Get<Graphic>()->SetOpacity(isBlank ? 1 : 0);
  segment->underline->SetActive(isBlank);
  segment->label->SetText(isBlank ? "" : Numeral(segment->Hour()));
  if (!isBlank) return;
  button.Get<Button>()->onClick.Add(this, [this, segment] { Select(segment); });
  inputs.push_back(segment);
}

std::string QSClockAdd::Numeral(int hour) const {
  return useRoman ? clocks::romanValues.at(hour - 1) : std::to_string(hour);
}

// --- Choosing a blank

void QSClockAdd::Select(const Ref<QSClockAddSegment>& segment) {
  Deselect();
  hasAutoAdvanced = false;
  selectedHour = segment;
  segment->SetSelected(true);
  popup->object->Get<Outline>()->SetEnabled(true);
}

void QSClockAdd::Deselect() {
  popup->object->Get<Outline>()->SetEnabled(false);
  if (selectedHour) selectedHour->SetSelected(false);
  selectedHour = {};
}

// If no blank is selected, selects the first one, or the last but one if the direction is -1.
void QSClockAdd::SelectNeighbouringBlank(int direction) {
  const int selectedIndex = selectedHour ? int(std::ranges::find(inputs, selectedHour) - inputs.begin()) : -1;
  const int nextIndex = clocks::AbsMod(selectedIndex + direction, int(inputs.size()));
  Select(inputs[nextIndex]);
}

// Tab selects the next blank, and Shift+Tab the previous one.
void QSClockAdd::Update() {
  const bool isTabPressed = InputUtil::GetKeyDown(Key::Tab);
  if (!isTabPressed || inputs.empty() || keypressDelay.IsOn() || !IsKeyboardInteractionEnabled()) return;

  // If the child has just filled in a blank, the next one is already selected, so Tab doesn't have to do anything.
  const bool isBack = Input::IsShiftHeld();
  const bool isAlreadyThere = hasAutoAdvanced && !isBack;
  hasAutoAdvanced = false;
  if (!isAlreadyThere) SelectNeighbouringBlank(isBack ? -1 : 1);
  keypressDelay.Begin();
}

// --- Typing

void QSClockAdd::AdvanceToNextBlank() {
  SelectNeighbouringBlank(1);
  hasAutoAdvanced = selectedHour->IsEmpty();
}

// Goes on to the next blank once the text is as long as the right number.
void QSClockAdd::TypeKey(const std::string& key) {
  constexpr size_t maxDigits = 2;
  if (!selectedHour) return;
  hasAutoAdvanced = false;
  std::string text = selectedHour->label->GetText();
  const bool isAccepted = useRoman ? clocks::IsNumber(text + key) : text.size() < maxDigits;
  if (isAccepted) text += key;

  selectedHour->underline->SetActive(false);
  ShowTypedText(text);

  const bool isComplete = text.size() == Numeral(selectedHour->Hour()).size();
  if (isComplete) AdvanceToNextBlank();
}

void QSClockAdd::DeleteLastDigit() {
  if (!selectedHour) return;
  std::string text = selectedHour->label->GetText();
  if (!text.empty()) text.pop_back();
  if (text.empty()) selectedHour->underline->SetActive(true);
  ShowTypedText(text);
}

void QSClockAdd::ShowTypedText(const std::string& text) {
  selectedHour->SetText(text);
  const bool isAnyEmpty = std::ranges::any_of(inputs, [](const auto& blank) { return blank->IsEmpty(); });
  doneButton->SetReady(!isAnyEmpty);
}

void QSClockAdd::CheckAnswer() {
  auto showsItsHour = [](const Ref<QSClockAddSegment>& blank) {
    return clocks::ToDecimal(blank->label->GetText()) == blank->Hour();
  };
  const bool isCorrect = std::ranges::all_of(inputs, showsItsHour);
  SubmitAndShakeIfWrong(*this, isCorrect, *doneButton->object);
  if (isCorrect) doneButton->SetReady(false);
}
