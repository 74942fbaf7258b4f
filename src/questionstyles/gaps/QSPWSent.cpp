#include "questionstyles/gaps/QSPWSent.h"

#include <algorithm>

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Pattern.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/gaps/GapText.h"
#include "questionstyles/parts/Entries.h"

QUESTION_STYLE(QSPWSent, {"pwsent"})
using PWSentSpace = QSPWSent::Space;
COMPONENT(PWSentSpace)

// Turns "{{1/2}}" into "[[1§2]]", so that GapText doesn't take a fraction for a gap.
static std::string EscapeFractions(const std::string& text) {
  return Pattern(R"(\{\{([^{}|]*?)/([^{}|]*?)\}\})").Replace(text, "[[$1§$2]]");
}
static bool HasEscapedFraction(const std::string& text) { return text.contains("§"); }
// Replaces "[[1§2]]". In the replacement, $1 and $2 stand for the two numbers.
static std::string UnescapeFractions(const std::string& text, const char* replacement) {
  return Pattern(R"(\[\[([^[]*?)§(.*?)]])").Replace(text, replacement);
}

// Returns "were" and "was" for "were|was", and "{{1/2}}" for "[[1§2]]". Any other braces and slashes are dropped.
static std::vector<std::string> ChoicesOfGap(const std::string& gap) {
  const std::string withoutMarks = Pattern("[{}/]").Replace(gap, "");
  std::vector<std::string> choices = SplitList(withoutMarks, "|");
  for (std::string& choice : choices) choice = UnescapeFractions(choice, "{{$1/$2}}");
  return choices;
}

void QSPWSent::Space::SetValue(const std::string& newValue) {
  value = newValue;
  for (const Ref<TextGraphic>& label : object->GetAllInSubtree<TextGraphic>()) label->SetText("");
  LoadContent(*content, newValue);
}

void QSPWSent::Space::SetSelected(bool selected) {
  const Color colour = QTemplate::IsAboutNumbers() ? BrandColor::LightBlue : BrandColor::Purple;
  border->SetColor(colour);
  background->SetColor(BrandColor::SetSaturation(colour, selected ? 0.4f : 0));
}

// --- Loading

void QSPWSent::LoadQuestion(const Question& question) {
  const std::string escapedText = EscapeFractions(Chars::ReplaceAll(question.a, "\\n", ""));
  GapText text(escapedText);
  // Accept a text that was written without any gaps, but not a blank one. Done is then enabled from the start.
  const bool needsGaps = !text.gaps.empty() || Chars::IsBlank(escapedText);
  if (needsGaps) text.RemoveEmptyGaps(question.id, "|/{");

  std::vector<std::string> rooms;
  for (const std::string& gap : text.gaps) {
    const std::vector<std::string> choices = ChoicesOfGap(gap);
    const float widestInEms = WidestInEms(choices);
    correctOptions.push_back(choices.at(0));
    AddChoices(choices, widestInEms);
    rooms.push_back(GapParagraph::Room(widestInEms + 1.5f * GapParagraph::margin));
  }
  for (const std::string& words : text.between) paragraph->between.push_back(UnescapeFractions(words, "$1/$2"));

  AddSpaces(rooms, HasEscapedFraction(escapedText));
  if (!paragraphSpaces.empty()) SelectSpace(0);
  doneButton->SetInteractable(AreAllGapsFilled());
}

float QSPWSent::WidthInEms(const std::string& choice) {
  const bool hasFormula = choice.contains("{{") || choice.contains("\\latex");
  if (!hasFormula) return GapParagraph::WidthInEms(choice);
  textFitter->SetText(Util::ParseForFormulaText(choice));
  return textFitter->PreferredSize().x / textFitter->FontSize();
}

float QSPWSent::WidestInEms(const std::vector<std::string>& choices) {
  float widest = 0;
  for (const std::string& choice : choices) widest = std::max(widest, WidthInEms(choice));
  return widest;
}

// Adds the buttons for a new gap. All get the width that the widest choice needs, if there's room for that.
void QSPWSent::AddChoices(std::vector<std::string> choices, float widestInEms) {
  constexpr float padding = 96, gap = 24;
  const float letterSize = wordOptionTemplate->GetInSubtree<Text>(true)->FontSize();
  const float neededWidth = std::max(wordOptionTemplate->Width(), widestInEms * letterSize + padding);
  const float availableWidth = options->Width() / float(choices.size()) - gap;
  const float width = std::min(neededWidth, availableWidth);

  Shuffle(choices);
  tileSpaces.emplace_back();
  for (const std::string& choice : choices) AddChoice(choice, width);
}

// Adds a button for the last gap.
void QSPWSent::AddChoice(const std::string& choice, float width) {
  const Ref<SceneObject> option = Duplicate(*wordOptionTemplate, options.Get());
  option->name = "WordOption: " + choice;
  option->SetWidth(width);
  option->Get<Button>()->onClick.Add(this, [this, choice] { Choose(choice); });
  const Ref<Space> space = option->Get<Space>();
  space->SetValue(choice);
  tileSpaces.back().push_back(space);
}

// Fractions need more room between the lines, and higher boxes.
void QSPWSent::AddSpaces(const std::vector<std::string>& rooms, bool hasFractions) {
  if (hasFractions) paragraph->Label()->SetLineHeight(2.4f);
  paragraph->ChooseFontSize(rooms);
  const float extraHeight = (hasFractions ? 0.9f : 0.1f) * paragraph->FontSize();
  for (const Rect& room : paragraph->Show(rooms)) {
    AddSpace({room.x, room.y - extraHeight / 2, room.width, room.height + extraHeight});
  }
}

void QSPWSent::AddSpace(const Rect& room) {
  const int index = int(paragraphSpaces.size());
  const Ref<SceneObject> box = Duplicate(*spaceTemplate, paragraph->object.Get());
  const Ref<Space> space = box->Get<Space>();
  box->name = "Space" + std::to_string(index);
  box->SetSize({room.width, std::max(room.height, spaceTemplate->Height())});
  box->SetLocalPosition(room.Centre());
  space->border->object->SetHeight(room.height);

  for (const Ref<TextGraphic>& label : box->GetAllInSubtree<TextGraphic>(true)) {
    label->SetFontSize(paragraph->FontSize());
  }
  box->Get<Button>()->onClick.Add(this, [this, index] { SelectSpace(index); });
  paragraphSpaces.push_back(space);
}

// --- Playing

// Also shows the choices for this gap.
void QSPWSent::SelectSpace(int index) {
  spaceIndex = std::clamp(index, 0, int(paragraphSpaces.size()) - 1);
  for (int gap = 0; gap < std::ssize(paragraphSpaces); ++gap) {
    const bool isSelected = gap == spaceIndex;
    paragraphSpaces[gap]->SetSelected(isSelected);
    for (const Ref<Space>& option : tileSpaces[gap]) {
      const bool isChosen = option->Value() == paragraphSpaces[gap]->Value();
      option->object->SetActive(isSelected);
      option->SetSelected(isChosen);
    }
  }
}

void QSPWSent::Choose(const std::string& choice) {
  paragraphSpaces[spaceIndex]->SetValue(choice);
  const bool hasNextGap = spaceIndex + 1 < std::ssize(paragraphSpaces);
  if (hasNextGap) Input::IgnorePressesFor(0.3);           // a double tap would fill the next gap, too
  SelectSpace(hasNextGap ? spaceIndex + 1 : spaceIndex);  // after the last gap, this only highlights the choice
  doneButton->SetInteractable(AreAllGapsFilled());
}

bool QSPWSent::AreAllGapsFilled() const {
  return Every(paragraphSpaces, [](const Ref<Space>& space, int) { return space->Value().has_value(); });
}

void QSPWSent::DoneButtonPressed() {
  if (!AreAllGapsFilled()) return;
  auto isCorrect = [this](const Ref<Space>& space, int gap) { return space->Value() == correctOptions[gap]; };
  MarkAnswer(Every(paragraphSpaces, isCorrect));
  if (ShouldShowMistake()) answerBox->ShowMistake();
}
