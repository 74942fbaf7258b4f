#include "concepts/elements/text/CEEquationInline.h"

#include <fmt/format.h>

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/Layout.h"
#include "core/helpers/StringExtensions.h"
#include "engine/text/formulas/FormulaText.h"

COMPONENT(CEEquationInline)
ELEMENT_KIND("equationInline", "concepts/CEEquationInline")

// Centres text between left and right, and keeps its height: "top left" becomes "top".
static TextAlign CentredInItsRow(TextAlign align) {
  switch (align) {
    case TextAlign::TopLeft:
    case TextAlign::Top:
    case TextAlign::TopRight: return TextAlign::Top;
    case TextAlign::Left:
    case TextAlign::Centre:
    case TextAlign::Right: return TextAlign::Centre;
    default: return TextAlign::Bottom;
  }
}

void CEEquationInline::SetUpProperties() {
  constexpr float minTitleSize = 24;
  CEText::SetUpProperties();
  const bool isTitleOfSortingBox = !IsInSortingFrame() && Parent()->Parent()->Type() == ConceptConstants::layoutSorting;
  if (!isTitleOfSortingBox) return;
  text->SetShrinkTo(minTitleSize);
  text->SetAlign(CentredInItsRow(text->Align()));
}

void CEEquationInline::PlaceInBlank(SceneObject& box, float width) {
  const bool hasBlank = text->GetText().contains(controlCharacters);
  box.SetActive(hasBlank);
  if (!hasBlank) return;

  const std::string gap = fmt::format("\\gap{{{} {}}}", std::ceil(width), PageMetrics::answerBoxHeight);
  text->SetText(ReplaceOnce(text->GetText(), controlCharacters, gap));
  const std::vector<Rect>& gaps = text->object->Get<FormulaText>()->Gaps();
  if (gaps.empty()) return;
  box.SetSize({width, PageMetrics::answerBoxHeight});
  box.SetLocalPosition(text->object->ConvertPointTo(*box.Parent(), gaps.front().Centre()));
}
