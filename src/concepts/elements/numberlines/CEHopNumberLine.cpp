#include "concepts/elements/numberlines/CEHopNumberLine.h"

#include "concepts/scrolling/Fraction.h"
#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "concepts/scrolling/around/TBButton.h"
#include "core/colours/BrandColor.h"
#include "engine/assets/Catalogue.h"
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

// Returns a parabola that reaches `height` in the middle.
static std::vector<Vec2> PointsOfArc(float fromX, float toX, float height) {
  constexpr int segments = 32;
  std::vector<Vec2> points;
  for (int i = 0; i <= segments; i++) {
    const float fraction = float(i) / segments;
    const float y = 4 * height * fraction * (1 - fraction);
    points.emplace_back(Lerp(fromX, toX, fraction), y);
  }
  return points;
}

void NumberLineHop::SetUp(float fromX, float toX, float thickness, Color colour) {
  constexpr float textDistance = 34;
  const float side = toX >= fromX ? 1 : -1;  // hops to the left are below the line, so they curve downwards
  const float height = side * std::clamp(std::abs(toX - fromX) / 2, 24.f, 90.f);
  std::vector<Vec2> points = PointsOfArc(fromX, toX, height);
  PlaceArrowhead(points);
  arc->SetPoints(std::move(points));

  for (const Ref<Line>& line : {arc, arrow}) {
    line->SetWidth(thickness);
    line->SetColor(colour);
  }
  text->object->SetLocalPosition({(fromX + toX) / 2, height + side * textDistance});
}

// The arrowhead is at the end of the arc, and points in the direction of its last three segments.
void NumberLineHop::PlaceArrowhead(const std::vector<Vec2>& arcPoints) {
  constexpr float headLength = 18, headWidth = 11;
  constexpr int segmentsAtEnd = 3;
  const Vec2 tip = arcPoints.back();
  const Vec2 earlierPoint = arcPoints[arcPoints.size() - 1 - segmentsAtEnd];
  const Vec2 backwards = (earlierPoint - tip).Normalised();
  const Vec2 across(-backwards.y, backwards.x);
  const Vec2 headBase = tip + backwards * headLength;
  arrow->SetPoints({headBase + across * headWidth, tip, headBase - across * headWidth});
}

// If there is nothing to solve, the line shows the answer: first in hops of the first button's size, and then a single
// hop for the rest.
void CEHopNumberLine::SetUpProperties() {
  CENumberLine::SetUpProperties();
  if (!ShowsHops() || !CanHop(Target() - currentValue)) return;

  const double hopSize = HopSizeForButton(0).value_or(0);
  auto isHopShortOfTarget = [&] { return hopSize != 0 && (Target() - currentValue) / hopSize > 1; };
  // The record's hops may be tiny, so there are only as many as a line can have divisions.
  for (int i = 0; i < maxLength && isHopShortOfTarget(); i++) HopTo(currentValue + hopSize);
  HopTo(Target());
}

void CEHopNumberLine::Reset() {
  constexpr float belowLabels = 12;
  for (const Ref<NumberLineHop>& made : object->GetAllInSubtree<NumberLineHop>(true)) Destroy(made->object);
  negativeHopContainer->SetLocalPosition({0, labels->LocalPosition().y - labelsHeight - belowLabels});
  CENumberLine::Reset();
  SetLineSelected(false);
  UpdateHopButtons();
}

void CEHopNumberLine::UpdateLabels() {
  using namespace BrandColor;
  const int start = StartingPosition();
  const int reached = DivisionAtCurrentValue().value_or(0);
  for (int division = 1; division <= NumberOfSteps(); division++) {
    const bool isStart = division == start;
    const bool isReached = division == reached;
    const bool isReadable = !record.hideLabels || IsAlwaysLabelled(division) || isReached;
    Color colour = division > start ? NumberLineGreen : NumberLineOrange;
    if (isStart) colour = Purple;
    labelList[division - 1]->Show(isReadable, isReached || isStart, colour);
  }
}

std::string CEHopNumberLine::FormatSigned(double value, const std::string& fractionText) const {
  std::string text = fractionText;
  if (!record.showFractions) text = Page().ConceptCultureInfo().FormatNumber(Rounded(value), "0.######");
  const bool hasMinus = value < 0;
  return hasMinus ? text : "+ " + text;
}

namespace {

struct HopLook {
  bool isForward = false, isLarge = false;

  Color Colour() const;
  Color PreviewColour() const;
  Picture Icon() const;
};

Color HopLook::Colour() const {
  using namespace BrandColor;
  if (isForward) return isLarge ? NumberLineDarkGreen : NumberLineGreen;
  return isLarge ? NumberLineDarkOrange : NumberLineOrange;
}

Color HopLook::PreviewColour() const {
  using namespace BrandColor;
  if (isForward) return isLarge ? NumberLineTranslucentDarkGreen : NumberLineTranslucentGreen;
  return isLarge ? NumberLineTranslucentDarkOrange : NumberLineTranslucentOrange;
}

Picture HopLook::Icon() const {
  if (isForward) return Assets::LoadPicture(isLarge ? "Scrolling/hoplarge" : "Scrolling/hopsmall");
  return Assets::LoadPicture(isLarge ? "Scrolling/negativehoplarge" : "Scrolling/negativehopsmall");
}

}  // namespace

// While the child drags, the arrow ends at the finger, so `toX` may not match the value.
Ref<NumberLineHop> CEHopNumberLine::CreateHop(float toX, double value, bool incomplete) {
  constexpr float normalThickness = 6;
  const float fromX = DivisionToX(ValueToDivision(currentValue));
  const HopLook look{.isForward = toX >= fromX, .isLarge = IsLarge(value)};
  // Hops shorter than a step have a thicker line.
  const double thickening = value == 0 ? 1 : std::clamp(std::abs(step / value), 1.0, 2.0);

  const Ref<SceneObject> container = look.isForward ? positiveHopContainer : negativeHopContainer;
  const Ref<NumberLineHop> newHop = Instantiate<NumberLineHop>(hop, container.Get());
  newHop->object->SetAsFirstSibling();
  newHop->SetUp(fromX, toX, normalThickness * thickening, incomplete ? look.PreviewColour() : look.Colour());
  newHop->text->SetText(Page().FormatAsLatex(FormatSigned(value, Fraction::RealToFraction(value).ToString())));
  newHop->text->SetFontSize(record.showFractions ? 24 : 30);
  return newHop;
}

void CEHopNumberLine::HopTo(double destination) {
  const bool isThere = Rounded(destination) == Rounded(currentValue);
  if (markedCorrect || isThere) return;
  CreateHop(DivisionToX(ValueToDivision(destination)), destination - currentValue, /*incomplete=*/false);
  currentValue = destination;
  UpdateLabels();
  UpdateHopButtons();
}

// --- Hops with the buttons

std::optional<double> CEHopNumberLine::HopSizeForButton(int index) const {
  const bool hasHop = index >= 0 && index < std::ssize(record.hops) && !record.hops[index].empty();
  if (record.freeformHops || !hasHop) return {};
  return Read(record.hops[index]);
}

// The child can't hop onto the ends of the line, or beyond them.
bool CEHopNumberLine::CanHop(double by) const {
  const Decimal division = Rounded(ValueToDivision(currentValue + by));
  return division > 0 && division < NumberOfSteps() + 1;
}

void CEHopNumberLine::UpdateHopButtons() {
  if (Page().focusedElement != this) return;
  const Ref<TBHopNumberLine> panel = Page().toolbox->Panel<TBHopNumberLine>(Type());
  for (const Ref<TBButton>& button : panel->Buttons()) {
    const std::optional<double> hopSize = HopSizeForButton(button->buttonIndex);
    button->object->SetActive(hopSize.has_value());
    if (!hopSize) continue;

    const std::string written = Chars::ReplaceAll(record.hops[button->buttonIndex], "+", "");
    const std::string fraction = record.mixedFractions ? Fraction(written).ToMixed() : written;
    button->SetPlainText(FormatSigned(*hopSize, fraction));
    button->SetInteractable(CanHop(*hopSize));

    const bool hasSignOfStep = (*hopSize < 0) == (step < 0);
    const HopLook look{.isForward = hasSignOfStep, .isLarge = IsLarge(*hopSize)};
    button->picture->SetPicture(look.Icon());
    button->picture->SetColor(look.Colour());
    button->picture->object->SetActive(true);
  }
}

void CEHopNumberLine::MoveWithHop(int buttonIndex) {
  const std::optional<double> hopSize = HopSizeForButton(buttonIndex);
  if (hopSize && CanHop(*hopSize)) HopTo(currentValue + *hopSize);
}

// --- Free hops

void CEHopNumberLine::SetLineSelected(bool on) {
  lineSelected = on;
  SetLineAndStepColour(on ? BrandColor::NumberLineLightPurple : BrandColor::NumberLinePurple);
}

std::optional<double> CEHopNumberLine::DestinationAt(float x) const {
  constexpr double snapDistance = 0.08;
  double division = XToDivision(x);
  const bool isOnLine = division > 0 && division < NumberOfSteps() + 1;
  if (!isOnLine) return {};
  if (std::abs(division - std::round(division)) < snapDistance) division = std::round(division);
  const double value = DivisionToValue(division);
  return record.showFractions ? NearestFractionTo(value) : Rounded(value).Round(decimalPlaces).ToDouble();
}

// Returns the nearest value that's a whole number of the smallest hops away. If the line only has whole numbers, the
// smallest hop is a tenth.
double CEHopNumberLine::NearestFractionTo(double value) const {
  const double smallestHop = 1.0 / (stepDenominator > 1 ? stepDenominator : 10);
  const double wantedHop = value - currentValue;
  return currentValue + std::nearbyint(wantedHop / smallestHop) * smallestHop;
}

void CEHopNumberLine::MoveWithPointer(const PointerEvent& event) {
  SetLineSelected(false);
  const std::optional<double> destination = DestinationAt(axis->CanvasToLocal(event.position).x);
  if (destination) HopTo(*destination);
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
  const std::optional<double> destination = DestinationAt(x);
  if (destination) incompleteHop = CreateHop(x, *destination - currentValue, /*incomplete=*/true);
  else SetLineSelected(false);
}

void CEHopNumberLine::OnEndDrag(const PointerEvent& event) {
  if (incompleteHop) Destroy(incompleteHop->object);
  if (lineSelected) MoveWithPointer(event);
}
