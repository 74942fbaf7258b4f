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

static Ref<Text> LabelOf(const SceneObject& segment) { return segment.GetInSubtree<Text>(); }
static Ref<SceneObject> CaretOf(const SceneObject& segment) { return segment.Find("label/Caret"); }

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
  std::set<std::string> blanks;
  for (const std::string& blank : Chars::Split(question.a, ",")) blanks.insert(Chars::Trim(blank));
  for (const Ref<SceneObject>& segment : labels->Children()) {
    const bool isBlank = blanks.erase(segment->name);
    segment->Get<Outline>()->SetEnabled(false);
    segment->Get<Button>()->SetEnabled(isBlank);
    segment->Get<Graphic>()->SetOpacity(isBlank ? 1 : 0);
    segment->Find("Underline")->SetActive(isBlank);
    clocks::LabelOf(*segment)->SetText(isBlank ? "" : Numeral(*segment));
    if (!isBlank) continue;
    segment->Get<Button>()->onClick.Add(this, [this, segment] { Select(segment); });
    inputs.push_back(segment);
  }
  for (const std::string& blank : blanks) Log::Warning("Question {}: \"{}\" is not an hour", question.id, blank);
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
  clocks::CaretOf(*segment)->SetActive(clocks::LabelOf(*segment)->GetText() != "VIII");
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
  const int place = selectedHour ? int(std::ranges::find(inputs, selectedHour) - inputs.begin()) : -1;
  Select(inputs[clocks::AbsMod(place + direction, int(inputs.size()))]);
}

void QSClockAdd::Update() {
  if (inputs.empty() || isTabBlocked || !InputUtil::GetKeyDown(Key::Tab) || !IsKeyboardInteractionEnabled()) return;
  const bool isBack = Input::IsShiftHeld();
  if (!std::exchange(hasAutoAdvanced, false) || isBack) SelectNeighbouringBlank(isBack ? -1 : 1);
  isTabBlocked = true;
  After(15 / 60.0, this, [this] { isTabBlocked = false; });
}

// --- Typing

void QSClockAdd::TypeKey(const std::string& key) {
  if (!selectedHour) return;
  hasAutoAdvanced = false;
  std::string text = clocks::LabelOf(*selectedHour)->GetText();
  if (useRoman ? clocks::ToDecimal(text + key) != 0 : text.size() < 2) text += key;
  selectedHour->Find("Underline")->SetActive(false);
  ShowTypedText(text);
  if (text.size() != Numeral(*selectedHour).size()) return;
  SelectNeighbouringBlank(1);
  hasAutoAdvanced = clocks::LabelOf(*selectedHour)->GetText().empty();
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
  clocks::CaretOf(*selectedHour)->SetActive(text != "VIII");  // VIII leaves no room for the caret
  doneButton->SetReady(std::ranges::none_of(
      inputs, [](const Ref<SceneObject>& blank) { return clocks::LabelOf(*blank)->GetText().empty(); }));
}

void QSClockAdd::CheckAnswer() {
  const bool isCorrect = std::ranges::all_of(inputs, [](const Ref<SceneObject>& blank) {
    return clocks::ToDecimal(clocks::LabelOf(*blank)->GetText()) == blank->SiblingIndex() + 1;
  });
  SubmitAndShakeIfWrong(*this, isCorrect, *doneButton->object);
  if (isCorrect) doneButton->SetReady(false);
}
