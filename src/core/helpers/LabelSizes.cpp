#include <algorithm>
#include <climits>
#include <cmath>

#include "core/Util.h"
#include "engine/text/Text.h"
#include "engine/text/formulas/FormulaText.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Chars.h"
#include "engine/widgets/Button.h"

float Util::GetWidthOfText(Text& text) { return text.PreferredSize().x; }
void Util::SimulatePress(Button& button) { button.Press(); }
bool Util::IsTweening(const EngineObject& target) { return Tweens::IsTweening(target); }
bool Util::IsTweening(const std::string& id) { return Tweens::IsRunning(id); }

// Remembers a label's original range of font sizes, because SetFontSizeToSmallestInChildren replaces it with the common
// size.
class FittingSizes : public Component {
 public:
  float smallest = 0, largest = 0;
};
COMPONENT(FittingSizes)

static Ref<FittingSizes> GetOriginalFontSizes(Text& label) {
  if (Ref<FittingSizes> kept = label.object->Get<FittingSizes>()) return kept;
  Ref<FittingSizes> sizes = label.object->Add<FittingSizes>();
  sizes->largest = label.FontSize();
  sizes->smallest = label.ShrinkTo() > 0 ? label.ShrinkTo() : label.FontSize();
  return sizes;
}

static int ResetAndFitFontSize(Text& label) {
  Ref<FittingSizes> sizes = GetOriginalFontSizes(label);
  label.SetFontSize(sizes->largest);
  label.SetShrinkTo(sizes->smallest);
  return int(Chars::IsBlank(label.GetText()) ? sizes->largest : label.EffectiveFontSize());
}

int Util::SetFontSizeToSmallestInChildren(SceneObject& container) {
  int smallest = INT_MAX;
  for (const Ref<SceneObject>& child : container.Children()) {
    Ref<Text> label = child->GetInSubtree<Text>(true);
    if (!label) continue;
    Ref<FormulaText> formula = child->GetInSubtree<FormulaText>(true);
    bool holdsFormula = formula && !Chars::IsBlank(formula->GetText());
    if (holdsFormula) label->SetText(ParseFromFormulaText(formula->GetText()));
    smallest = std::min(smallest, ResetAndFitFontSize(*label));
    if (holdsFormula) label->object->SetActive(false);
  }
  if (smallest == INT_MAX) return 0;

  for (const Ref<SceneObject>& child : container.Children()) {
    if (Ref<Text> label = child->GetInSubtree<Text>(true)) {
      Ref<FittingSizes> sizes = GetOriginalFontSizes(*label);
      label->SetShrinkTo(0);
      label->SetFontSize(std::clamp(smallest, int(sizes->smallest), int(sizes->largest)));
    }
    if (Ref<FormulaText> formula = child->GetInSubtree<FormulaText>(true)) formula->SetFontSize(smallest);
  }
  return smallest;
}
