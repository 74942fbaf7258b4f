#include "concepts/elements/text/CEEquationInline.h"

#include <fmt/format.h>

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/Layout.h"
#include "core/helpers/StringExtensions.h"
#include "engine/text/formulas/FormulaText.h"

COMPONENT(CEEquationInline)
ELEMENT_KIND("equationInline", "concepts/CEEquationInline")

void CEEquationInline::SetUpProperties() {
  constexpr float minTitleSize = 24;
  CEText::SetUpProperties();
  if (IsInSortingFrame() || Parent()->Parent()->Type() != ConceptConstants::layoutSorting) return;
  text->SetShrinkTo(minTitleSize);
  text->SetAlign(TextAlign(int(text->Align()) / 3 * 3 + 1));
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
