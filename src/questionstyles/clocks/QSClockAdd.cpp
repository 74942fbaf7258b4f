#include "questionstyles/clocks/QSClockAdd.h"

#include <set>
#include <stdexcept>
#include <utility>

#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/tasks/Waits.h"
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

static Ref<Text> LabelOf(const SceneObject& segment) { return segment.GetInSubtree<Text>(); }
static Ref<SceneObject> CaretOf(const SceneObject& segment) { return segment.Find("label/Caret"); }

static void ShowCaretIfItFits(const SceneObject& segment) {
  const bool fits = LabelOf(segment)->GetText() != "VIII";  // which leaves no room
  CaretOf(segment)->SetActive(fits);
}

}  // namespace clocks

QUESTION_STYLE(QSClockAdd, {"clockadd", clocks::PaleBlueTheme})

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

  for (const Ref<SceneObject>& segment : labels->Children()) {
    const bool isBlank = missingHours.contains(segment->name);
    unknownHours.erase(segment->name);
    segment->Get<Outline>()->SetEnabled(false);
    segment->Get<Button>()->SetEnabled(isBlank);
    segment->Get<Graphic>()->SetOpacity(isBlank ? 1 : 0);
    segment->Find("Underline")->SetActive(isBlank);
    clocks::LabelOf(*segment)->SetText(isBlank ? "" : Numeral(*segment));
    if (!isBlank) continue;
    segment->Get<Button>()->onClick.Add(this, [this, segment] { Select(segment); });
    inputs.push_back(segment);
  }
  for (const std::string& text : unknownHours) Log::Warning("Question {}: \"{}\" is not an hour", question.id, text);
}

std::string QSClockAdd::Numeral(const SceneObject& segment) const {
  return useRoman ? clocks::romanValues.at(segment.SiblingIndex()) : segment.name;
}

// --- Choosing a blank

void QSClockAdd::Select(const Ref<SceneObject>& segment) {
  Deselect();
  hasAutoAdvanced = false;
  selectedHour = segment;
  segment->Get<Outline>()->SetEnabled(true);
  segment->Find("Underline")->SetActive(true);
  clocks::ShowCaretIfItFits(*segment);
  popup->object->Get<Outline>()->SetEnabled(true);
}

void QSClockAdd::Deselect() {
  popup->object->Get<Outline>()->SetEnabled(false);
  if (!selectedHour) return;
  selectedHour->Get<Outline>()->SetEnabled(false);
  clocks::CaretOf(*selectedHour)->SetActive(false);
  selectedHour = {};
}

void QSClockAdd::SelectNeighbouringBlank(int direction) {
  const int selectedIndex = selectedHour ? int(std::ranges::find(inputs, selectedHour) - inputs.begin()) : -1;
  const int nextIndex = clocks::AbsMod(selectedIndex + direction, int(inputs.size()));
  Select(inputs[nextIndex]);
}

// Tab selects the next blank, and Shift+Tab the previous one.
void QSClockAdd::Update() {
  const bool isTabPressed = InputUtil::GetKeyDown(Key::Tab);
  if (!isTabPressed || inputs.empty() || isTabBlocked || !IsKeyboardInteractionEnabled()) return;

  // If the child has just filled in a blank, the next one is already selected, so Tab doesn't have to do anything.
  const bool isBack = Input::IsShiftHeld();
  const bool isAlreadyThere = hasAutoAdvanced && !isBack;
  hasAutoAdvanced = false;
  if (!isAlreadyThere) SelectNeighbouringBlank(isBack ? -1 : 1);

  isTabBlocked = true;
  After(15 / 60.0, this, [this] { isTabBlocked = false; });
}

// --- Typing

void QSClockAdd::AdvanceToNextBlank() {
  SelectNeighbouringBlank(1);
  hasAutoAdvanced = clocks::LabelOf(*selectedHour)->GetText().empty();
}

// Goes on to the next blank once the text is as long as the right number.
void QSClockAdd::TypeKey(const std::string& key) {
  constexpr size_t maxDigits = 2;
  if (!selectedHour) return;
  hasAutoAdvanced = false;
  std::string text = clocks::LabelOf(*selectedHour)->GetText();
  const bool isAccepted = useRoman ? clocks::IsNumber(text + key) : text.size() < maxDigits;
  if (isAccepted) text += key;

  selectedHour->Find("Underline")->SetActive(false);
  ShowTypedText(text);

  const bool isComplete = text.size() == Numeral(*selectedHour).size();
  if (isComplete) AdvanceToNextBlank();
}

void QSClockAdd::DeleteLastDigit() {
  if (!selectedHour) return;
  std::string text = clocks::LabelOf(*selectedHour)->GetText();
  if (!text.empty()) text.pop_back();
  if (text.empty()) selectedHour->Find("Underline")->SetActive(true);
  ShowTypedText(text);
}

void QSClockAdd::ShowTypedText(const std::string& text) {
  clocks::LabelOf(*selectedHour)->SetText(text);
  clocks::ShowCaretIfItFits(*selectedHour);
  auto isEmpty = [](const Ref<SceneObject>& blank) { return clocks::LabelOf(*blank)->GetText().empty(); };
  doneButton->SetReady(std::ranges::none_of(inputs, isEmpty));
}

void QSClockAdd::CheckAnswer() {
  auto showsItsHour = [](const Ref<SceneObject>& blank) {
    const int hour = blank->SiblingIndex() + 1;
    return clocks::ToDecimal(clocks::LabelOf(*blank)->GetText()) == hour;
  };
  const bool isCorrect = std::ranges::all_of(inputs, showsItsHour);
  SubmitAndShakeIfWrong(*this, isCorrect, *doneButton->object);
  if (isCorrect) doneButton->SetReady(false);
}
