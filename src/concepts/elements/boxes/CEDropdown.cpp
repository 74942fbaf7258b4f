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
  return ScrollingConceptManager::FormatAsPlainText(text) == text ? ScrollingConceptManager::FormatAsLatex(text) : text;
}

void CEDropdown::SetUpProperties() {
  Ref<CFTableCell> cell = CFTableCell::Of(*this);
  record.text = cell ? "" : ToFormulaText(record.text);
  record.hideSpeaker |= bool(cell);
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
  if (!options.empty()) finalValue = options.front().text;
  Random::Shuffle(options);
  dropdown->SetOptions(options);
}

float CEDropdown::BoxWidth() const {
  constexpr float padding = 16, besideTheLabel = 96;
  const float size = text->FontSize();
  float width = 3 * size + padding;
  for (const DropDownOption& option : dropdown->Options()) {
    const std::string plain = ScrollingConceptManager::FormatAsPlainText(option.text);
    // If there are still formula commands in the text, don't count their letters.
    const int letters = plain.contains('\\') ? 0 : Chars::Length(plain);
    const float drawn = FormulaLayout(option.text, {.size = size}, {}).PreferredSize().x;
    width = std::max({width, size * letters + padding, drawn + besideTheLabel});
  }
  return width;
}

// Keeps a long list on screen if it fits neither below its box nor above it.
void CEDropdown::OnListOpened() {
  constexpr float margin = 8;
  Page().HideResponse();  // the message about the last answer may cover the sentence
  box->Show(InputBox::Look::Selected);
  SceneObject& list = *dropdown->OpenedList();
  const float under = margin - list.Corners()[0].y, over = list.Corners()[1].y + margin - Stage::Size().y;
  list.SetPosition(list.Position() + Vec2(0, std::max(under, 0.f) - std::max(over, 0.f)));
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
