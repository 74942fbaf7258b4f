#include "questionstyles/gaps/QSPWSent.h"

#include <algorithm>

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Pattern.h"
#include "questionstyles/gaps/GapText.h"

QUESTION_STYLE(QSPWSent, {"pwsent"})
using PWSentSpace = QSPWSent::Space;
COMPONENT(PWSentSpace)

// Hides the braces of fractions, so that GapText doesn't take them for gaps.
static std::string EscapeFractions(const std::string& text) {
  return Pattern(R"(\{\{([^{}|]*?)/([^{}|]*?)\}\})").Replace(text, "[[$1§$2]]");
}
static std::string UnescapeFractions(const std::string& text, const char* replacement) {
  return Pattern(R"(\[\[([^[]*?)§(.*?)]])").Replace(text, replacement);
}

static std::vector<std::string> ChoicesOfGap(const std::string& gap) {
  std::vector<std::string> choices;
  for (const std::string& choice : Chars::Split(Pattern("[{}/]").Replace(gap, ""), "|"))
    if (!Chars::IsBlank(choice)) choices.push_back(UnescapeFractions(Chars::Trim(choice), "{{$1/$2}}"));
  return choices;
}

void QSPWSent::Space::SetValue(const std::string& content) {
  value = content;
  for (const Ref<TextGraphic>& label : object->GetAllInSubtree<TextGraphic>()) label->SetText("");
  LoadContent(*object->Find("Content"), content);
}

void QSPWSent::Space::SetSelected(bool selected) {
  const Color fill = BuildSettings::Instance->productId % 2 ? BrandColor::LightBlue : BrandColor::Purple;
  object->Find("Border")->Get<Image>()->SetColor(fill);
  object->Find("Border/Background")->Get<Image>()->SetColor(BrandColor::SetSaturation(fill, selected ? 0.4f : 0));
}

// --- Loading

void QSPWSent::LoadQuestion(const Question& question) {
  const std::string written = EscapeFractions(Chars::ReplaceAll(question.a, "\\n", ""));
  GapText text(written);
  if (!text.gaps.empty() || Chars::IsBlank(written)) text.RemoveEmptyGaps(question.id, "|/{");

  std::vector<std::string> rooms;
  for (const std::string& gap : text.gaps)
    rooms.push_back(GapParagraph::Room(AddChoices(ChoicesOfGap(gap)) + 1.5f * GapParagraph::margin));
  for (const std::string& words : text.between) paragraph->between.push_back(UnescapeFractions(words, "$1/$2"));
  const bool hasFractions = written.contains("§");
  if (hasFractions) paragraph->Label()->SetLineHeight(2.4f);
  paragraph->ChooseFontSize(rooms);
  for (Rect room : paragraph->Show(rooms)) {
    const float more = (hasFractions ? 0.9f : 0.1f) * paragraph->FontSize();
    AddSpace({room.x, room.y - more / 2, room.width, room.height + more});
  }
  if (!paragraphSpaces.empty()) SelectSpace(0);
  doneButton->SetInteractable(AreAllGapsFilled());
}

float QSPWSent::WidthInEms(const std::string& choice) {
  if (!choice.contains("{{") && !choice.contains("\\latex")) return GapParagraph::WidthInEms(choice);
  textFitter->SetText(Util::ParseForFormulaText(choice));
  return textFitter->PreferredSize().x / textFitter->FontSize();
}

// Returns the width of the widest choice.
float QSPWSent::AddChoices(std::vector<std::string> choices) {
  constexpr float padding = 96, gap = 24;
  correctOptions.push_back(choices.at(0));
  float widest = 0;
  for (const std::string& choice : choices) widest = std::max(widest, WidthInEms(choice));
  const float letterSize = wordOptionTemplate->GetInSubtree<Text>(true)->FontSize();
  const float width = std::min(std::max(wordOptionTemplate->Width(), widest * letterSize + padding),
                               options->Width() / float(choices.size()) - gap);
  tileSpaces.emplace_back();
  for (const std::string& choice : Shuffle(choices)) {
    Ref<SceneObject> option = Duplicate(*wordOptionTemplate, options.Get());
    option->name = "WordOption: " + choice;
    option->SetWidth(width);
    option->Get<Button>()->onClick.Add(this, [this, choice] { Choose(choice); });
    tileSpaces.back().push_back(option->Add<Space>());
    tileSpaces.back().back()->SetValue(choice);
  }
  return widest;
}

void QSPWSent::AddSpace(const Rect& room) {
  const int index = int(paragraphSpaces.size());
  Ref<SceneObject> space = Duplicate(*spaceTemplate, paragraph->object.Get());
  space->name = "Space" + std::to_string(index);
  space->SetSize({room.width, std::max(room.height, spaceTemplate->Height())});
  space->SetLocalPosition(room.Centre());
  space->Find("Border")->SetHeight(room.height);
  for (const Ref<TextGraphic>& label : space->GetAllInSubtree<TextGraphic>(true))
    label->SetFontSize(paragraph->FontSize());
  space->Get<Button>()->onClick.Add(this, [this, index] { SelectSpace(index); });
  paragraphSpaces.push_back(space->Add<Space>());
}

// --- Playing

void QSPWSent::SelectSpace(int index) {
  spaceIndex = std::clamp(index, 0, int(paragraphSpaces.size()) - 1);
  for (int gap = 0; gap < std::ssize(paragraphSpaces); ++gap) {
    paragraphSpaces[gap]->SetSelected(gap == spaceIndex);
    for (const Ref<Space>& option : tileSpaces[gap]) {
      option->object->SetActive(gap == spaceIndex);
      option->SetSelected(option->Value() == paragraphSpaces[gap]->Value());
    }
  }
}

void QSPWSent::Choose(const std::string& choice) {
  paragraphSpaces[spaceIndex]->SetValue(choice);
  // The next gap is about to be selected, and a double tap would fill it, too.
  if (spaceIndex + 1 < std::ssize(paragraphSpaces)) Input::IgnorePressesFor(0.3);
  SelectSpace(spaceIndex + 1);
  doneButton->SetInteractable(AreAllGapsFilled());
}

bool QSPWSent::AreAllGapsFilled() const {
  return Every(paragraphSpaces, [](const Ref<Space>& space, int) { return space->Value().has_value(); });
}

void QSPWSent::DoneButtonPressed() {
  if (!AreAllGapsFilled()) return;
  auto isCorrect = [this](const Ref<Space>& space, int gap) { return space->Value() == correctOptions[gap]; };
  submitStatus = Every(paragraphSpaces, isCorrect) ? 1 : -1;
  if (submitStatus == -1 && !InAssessment()) answerBox->ShowMistake();
}
