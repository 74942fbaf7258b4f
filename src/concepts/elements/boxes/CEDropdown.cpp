#include "concepts/elements/boxes/CEDropdown.h"

#include <algorithm>

#include "concepts/elements/tables/CFTableCell.h"
#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/objects/Stage.h"
#include "engine/text/formulas/FormulaLayout.h"
#include "engine/values/Chars.h"
#include "engine/values/Random.h"

COMPONENT(CEDropdown)
ELEMENT_KIND("dropdown", "concepts/CEDropdown")

static std::string ToFormulaText(const std::string& text) {
  const bool isFormula = ScrollingConceptManager::FormatAsPlainText(text) != text;
  return isFormula ? text : ScrollingConceptManager::FormatAsLatex(text);
}

void CEDropdown::SetUpProperties() {
  const Ref<CFTableCell> cell = CFTableCell::Of(*this);
  if (cell) {  // only has room for the list
    record.text = "";
    record.hideSpeaker = true;
  } else {
    record.text = ToFormulaText(record.text);
  }
  CEEquationInline::SetUpProperties();
  box->label->SetFontSize(text->FontSize());
  optionLabel->SetFontSize(text->FontSize());
  SetUpOptions();

  if (cell) {
    cell->FitToInnerPanel(*object);
    dropdown->object->SetSize(object->Size());
  } else {
    PlaceInBlank(*dropdown->object, BoxWidth());
  }
  Reset();
}

void CEDropdown::SetUpOptions() {
  std::vector<DropDownOption> options;
  for (const std::string& option : record.dropdownOptions) options.push_back({ToFormulaText(option)});
  if (!options.empty()) finalValue = options.front().text;  // the right one comes first
  Random::Shuffle(options);
  dropdown->SetOptions(options);
}

float CEDropdown::BoxWidth() const {
  constexpr float padding = 16, roomForArrow = 96;
  const float fontSize = text->FontSize();
  float width = 3 * fontSize + padding;  // for the placeholder
  for (const DropDownOption& option : dropdown->Options()) {
    const std::string plain = ScrollingConceptManager::FormatAsPlainText(option.text);
    // If there are still formula commands in the text, don't count their letters.
    const int letterCount = plain.contains('\\') ? 0 : Chars::Length(plain);
    const float generousWidth = fontSize * letterCount + padding;  // letters are much narrower than the font size
    // Short options and fractions may need more than that.
    const float neededWidth = FormulaLayout(option.text, {.size = fontSize}, {}).PreferredSize().x + roomForArrow;
    width = std::max({width, generousWidth, neededWidth});
  }
  return width;
}

// Moves a long list onto the screen if it fits neither below its box nor above it.
static void KeepOnScreen(SceneObject& list) {
  constexpr float margin = 8;
  const auto [bottomLeft, topLeft, topRight, bottomRight] = list.Corners();
  const float hiddenBelow = std::max(margin - bottomLeft.y, 0.f);
  const float hiddenAbove = std::max(topLeft.y + margin - Stage::Size().y, 0.f);
  list.SetPosition(list.Position() + Vec2(0, hiddenBelow - hiddenAbove));
}

void CEDropdown::OnListOpened() {
  Page().HideResponse();  // the message about the last answer may cover the sentence
  box->Show(InputBox::Look::Selected);
  KeepOnScreen(*dropdown->OpenedList());
}

void CEDropdown::OnListClosed() { box->Show(markedIncorrect ? InputBox::Look::Incorrect : InputBox::Look::Normal); }

void CEDropdown::Grade() {
  if (markedCorrect) return;
  const bool isCorrect = dropdown->Chosen() >= 0 && dropdown->ChosenText() == finalValue;
  if (Ref<CFTableCell> cell = CFTableCell::Of(*this)) cell->ShowBoxResult(isCorrect);
  box->Show(isCorrect ? InputBox::Look::Correct : InputBox::Look::Incorrect);
  if (!isCorrect) return Page().MarkIncorrect(*this);
  dropdown->SetEnabled(false);
  Page().MarkCorrect(*this);
}

void CEDropdown::Reset() {
  markedIncorrect = false;
  dropdown->SetChosen(-1);
  box->label->SetText(placeholderText);
  box->Show(InputBox::Look::Normal);
}
