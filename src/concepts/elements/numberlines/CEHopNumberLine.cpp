#include "concepts/elements/numberlines/CEHopNumberLine.h"

#include "concepts/scrolling/Fraction.h"
#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "concepts/scrolling/around/TBButton.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "engine/values/Chars.h"

class TBHopNumberLine : public ToolboxPanel {
 public:
  std::vector<Ref<TBButton>> Buttons() const { return object->GetAllInSubtree<TBButton>(true); }

  void Show(Element& element) override {
    line = element.object->Get<CEHopNumberLine>();
    line->UpdateHopButtons();
  }
  void TriggerElementAction(int buttonIndex) {
    if (line && line->Page().focusedElement == line.Get()) line->MoveWithHop(buttonIndex);
  }
  Task<void> ShowIcon(Ref<TBButton> button, std::string name, Color colour) {
    Picture icon = co_await Util::LoadConceptImage(name, true);
    button->picture->SetPicture(icon);
    button->picture->SetColor(colour);
    button->picture->object->SetActive(bool(icon));
  }

  ACTIONS(TriggerElementAction)

 private:
  Ref<CEHopNumberLine> line;
};

// A layout that contains its own number line.
class CLHopNumberLine : public Layout {
 public:
  Ref<CEHopNumberLine> hopNumberLine;

  Ref<Element> CreateElement(const CDElement& element, Frame& frame) override {
    if (element.type != hopNumberLine->Type()) return Layout::CreateElement(element, frame);
    hopNumberLine->object->SetActive(true);
    return hopNumberLine;
  }

  FIELDS(hopNumberLine)
};

COMPONENT(TBHopNumberLine)
COMPONENT(CLHopNumberLine)
COMPONENT(NumberLineHop)
COMPONENT(CEHopNumberLine)
ELEMENT_KIND("hopNumberLine", "concepts/CEHopNumberLine")
LAYOUT_KIND("layoutHopNumberLine", "concepts/CLHopNumberLine")
TOOLBOX_PANEL("hopNumberLine", "concepts/TBHopNumberLine")

void NumberLineHop::SetUp(float fromX, float toX, float thickness, Color colour) {
  constexpr int segments = 32;
  constexpr float headLength = 18, headWidth = 11, textRoom = 34;
  const float side = toX >= fromX ? 1 : -1, height = side * std::clamp(std::abs(toX - fromX) / 2, 24.f, 90.f);
  std::vector<Vec2> points;
  for (int i = 0; i <= segments; i++) {
    const float part = float(i) / segments;
    points.emplace_back(Lerp(fromX, toX, part), 4 * height * part * (1 - part));
  }
  const Vec2 tip = points.back(), back = (points[segments - 3] - tip).Normalised(), across(-back.y, back.x);
  arrow->SetPoints({tip + back * headLength + across * headWidth, tip, tip + back * headLength - across * headWidth});
  arc->SetPoints(std::move(points));
  for (const Ref<Line>& part : {arc, arrow}) {
    part->SetWidth(thickness);
    part->SetColor(colour);
  }
  text->object->SetLocalPosition({(fromX + toX) / 2, height + side * textRoom});
}

// If there is nothing to solve, the line shows the answer: first in hops of the first button's size, and then a single
// hop for the rest.
void CEHopNumberLine::SetUpProperties() {
  CENumberLine::SetUpProperties();
  if (!ShowsHops() || !CanHop(Target() - currentValue)) return;
  const double by = HopSizeForButton(0).value_or(0);
  for (int i = 0; i < maxLength && by != 0 && (Target() - currentValue) / by > 1; i++) HopTo(currentValue + by);
  HopTo(Target());
}

void CEHopNumberLine::Reset() {
  for (const Ref<NumberLineHop>& made : object->GetAllInSubtree<NumberLineHop>(true)) Destroy(made->object);
  negativeHopContainer->SetLocalPosition({0, labels->LocalPosition().y - labelsHeight - 12});
  CENumberLine::Reset();
  SetLineSelected(false);
  UpdateHopButtons();
}

void CEHopNumberLine::UpdateLabels() {
  using namespace BrandColor;
  const int start = StartingPosition(), reached = DivisionAtCurrentValue().value_or(0);
  for (int k = 1; k <= NumberOfSteps(); k++) {
    labelList[k - 1]->Show(!record.hideLabels || IsAlwaysLabelled(k) || k == reached, k == reached || k == start,
                           k == start  ? Purple
                           : k > start ? NumberLineGreen
                                       : NumberLineOrange);
  }
}

// Returns the hop's size with its sign, such as "+ 2" or "-1/4".
std::string CEHopNumberLine::FormatSigned(double value, const std::string& fractionText) const {
  const std::string number = Page().ConceptCultureInfo().FormatNumber(Rounded(value), "0.######");
  return (value < 0 ? "" : "+ ") + (record.showFractions ? fractionText : number);
}

Ref<NumberLineHop> CEHopNumberLine::CreateHop(float toX, double value, bool incomplete) {
  using namespace BrandColor;
  constexpr float defaultThickness = 6;
  // Indexed by direction, size, and whether the hop is a preview.
  constexpr Color colours[2][2][2] = {
      {{NumberLineOrange, NumberLineTranslucentOrange}, {NumberLineDarkOrange, NumberLineTranslucentDarkOrange}},
      {{NumberLineGreen, NumberLineTranslucentGreen}, {NumberLineDarkGreen, NumberLineTranslucentDarkGreen}}};
  const float fromX = DivisionToX(ValueToDivision(currentValue));
  const bool forward = toX >= fromX;
  auto made = Instantiate<NumberLineHop>(hop, (forward ? positiveHopContainer : negativeHopContainer).Get());
  made->object->SetAsFirstSibling();
  made->SetUp(fromX, toX, defaultThickness * (value == 0 ? 1 : std::clamp(std::abs(step / value), 1.0, 2.0)),
              colours[forward][Rounded(value) > Rounded(step)][incomplete]);
  made->text->SetText(Page().FormatAsLatex(FormatSigned(value, Fraction::RealToFraction(value).ToString())));
  made->text->SetFontSize(record.showFractions ? 24 : 30);
  return made;
}

void CEHopNumberLine::HopTo(double destination) {
  if (markedCorrect || Rounded(destination) == Rounded(currentValue)) return;
  CreateHop(DivisionToX(ValueToDivision(destination)), destination - currentValue, false);
  currentValue = destination;
  UpdateLabels();
  UpdateHopButtons();
}

// --- Hops with the buttons

std::optional<double> CEHopNumberLine::HopSizeForButton(int index) const {
  if (record.freeformHops || index < 0 || index >= std::ssize(record.hops) || record.hops[index].empty()) return {};
  return Read(record.hops[index]);
}

// The child can't hop onto the ends of the line, or beyond them.
bool CEHopNumberLine::CanHop(double by) const {
  const Decimal division = Rounded(ValueToDivision(currentValue + by));
  return division > 0 && division < NumberOfSteps() + 1;
}

void CEHopNumberLine::UpdateHopButtons() {
  using namespace BrandColor;
  if (Page().focusedElement != this) return;
  Ref<TBHopNumberLine> panel = Page().toolbox->Panel<TBHopNumberLine>(Type());
  for (const Ref<TBButton>& button : panel->Buttons()) {
    const std::optional<double> by = HopSizeForButton(button->buttonIndex);
    button->object->SetActive(by.has_value());
    if (!by) continue;
    const std::string written = Chars::ReplaceAll(record.hops[button->buttonIndex], "+", "");
    button->SetPlainText(FormatSigned(*by, record.mixedFractions ? Fraction(written).ToMixed() : written));
    button->SetInteractable(CanHop(*by));
    const bool forward = (*by < 0) == (step < 0), isSmall = Rounded(*by) <= Rounded(step);
    if (forward && isSmall) panel->ShowIcon(button, "HopSmall", NumberLineGreen);
    else if (forward) panel->ShowIcon(button, "HopLarge", NumberLineDarkGreen);
    else if (isSmall) panel->ShowIcon(button, "NegativeHopSmall", NumberLineOrange);
    else panel->ShowIcon(button, "NegativeHopLarge", NumberLineDarkOrange);
  }
}

void CEHopNumberLine::MoveWithHop(int buttonIndex) {
  if (auto by = HopSizeForButton(buttonIndex); by && CanHop(*by)) HopTo(currentValue + *by);
}

// --- Free hops

void CEHopNumberLine::SetLineSelected(bool on) {
  lineSelected = on;
  SetLineAndStepColour(on ? BrandColor::NumberLineLightPurple : BrandColor::NumberLinePurple);
}

std::optional<double> CEHopNumberLine::DestinationAt(float x) const {
  constexpr double snap = 0.08;
  double division = XToDivision(x);
  if (division <= 0 || division >= NumberOfSteps() + 1) return {};
  if (std::abs(division - std::round(division)) < snap) division = std::round(division);
  const double value = DivisionToValue(division);
  if (!record.showFractions) return Rounded(value).Round(decimalPlaces).ToDouble();
  const double unit = 1.0 / (stepDenominator > 1 ? stepDenominator : 10);
  return currentValue + std::nearbyint((value - currentValue) / unit) * unit;
}

void CEHopNumberLine::MoveWithPointer(const PointerEvent& event) {
  SetLineSelected(false);
  if (auto destination = DestinationAt(axis->CanvasToLocal(event.position).x)) HopTo(*destination);
}

void CEHopNumberLine::OnPointerDown(const PointerEvent& event) {
  Element::OnPointerDown(event);
  wasSelected = lineSelected;
  if (IsDraggable() && event.hit == touchArea) SetLineSelected(true);
}

// The first tap selects the line, and the second one hops. The hop waits until the finger lifts, because a press may
// become a drag.
void CEHopNumberLine::OnTap(const PointerEvent& event) {
  if (wasSelected) MoveWithPointer(event);
}

void CEHopNumberLine::OnDrag(const PointerEvent& event) {
  if (incompleteHop) Destroy(incompleteHop->object);
  if (!lineSelected) return;
  const float x = axis->CanvasToLocal(event.position).x;
  if (auto destination = DestinationAt(x)) incompleteHop = CreateHop(x, *destination - currentValue, true);
  else SetLineSelected(false);
}

void CEHopNumberLine::OnEndDrag(const PointerEvent& event) {
  if (incompleteHop) Destroy(incompleteHop->object);
  if (lineSelected) MoveWithPointer(event);
}
