#include <algorithm>
#include <optional>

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
  const Ref<FittingSizes> remembered = label.object->Get<FittingSizes>();
  if (remembered) return remembered;
  const Ref<FittingSizes> sizes = label.object->Add<FittingSizes>();
  const bool canShrink = label.ShrinkTo() > 0;
  sizes->largest = label.FontSize();
  sizes->smallest = canShrink ? label.ShrinkTo() : label.FontSize();
  return sizes;
}

static int ResetAndFitFontSize(Text& label) {
  const Ref<FittingSizes> sizes = GetOriginalFontSizes(label);
  label.SetFontSize(sizes->largest);
  label.SetShrinkTo(sizes->smallest);
  const bool isBlank = Chars::IsBlank(label.GetText());
  return int(isBlank ? sizes->largest : label.EffectiveFontSize());
}

// Hides the label, because the formula is shown instead. Returns the largest size at which its plain text would fit.
static int FitFormulaFontSize(const FormulaText& formula, Text& label) {
  label.SetText(Util::ParseFromFormulaText(formula.GetText()));
  const int size = ResetAndFitFontSize(label);
  label.object->SetActive(false);
  return size;
}

// Gives the labels their original range of sizes again. Returns the largest size at which every one of them fits, or
// nullopt if there are none.
static std::optional<int> ResetAndFindCommonFontSize(const SceneObject& container) {
  std::optional<int> commonSize;
  for (const Ref<SceneObject>& child : container.Children()) {
    const Ref<Text> label = child->GetInSubtree<Text>(true);
    if (!label) continue;
    const Ref<FormulaText> formula = child->GetInSubtree<FormulaText>(true);
    const bool showsFormula = formula && !Chars::IsBlank(formula->GetText());
    const int size = showsFormula ? FitFormulaFontSize(*formula, *label) : ResetAndFitFontSize(*label);
    commonSize = std::min(commonSize.value_or(size), size);
  }
  return commonSize;
}

int Util::SetFontSizeToSmallestInChildren(SceneObject& container) {
  const std::optional<int> commonSize = ResetAndFindCommonFontSize(container);
  if (!commonSize) return 0;

  for (const Ref<SceneObject>& child : container.Children()) {
    const Ref<Text> label = child->GetInSubtree<Text>(true);
    if (label) {
      const Ref<FittingSizes> sizes = GetOriginalFontSizes(*label);
      label->SetShrinkTo(0);
      // Another label may be allowed to shrink further than this one.
      label->SetFontSize(std::clamp(*commonSize, int(sizes->smallest), int(sizes->largest)));
    }
    const Ref<FormulaText> formula = child->GetInSubtree<FormulaText>(true);
    if (formula) formula->SetFontSize(*commonSize);
  }
  return *commonSize;
}
