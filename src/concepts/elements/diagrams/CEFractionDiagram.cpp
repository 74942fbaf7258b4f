#include "concepts/elements/diagrams/CEFractionDiagram.h"

#include <numeric>

#include "concepts/elements/Swipe.h"
#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "engine/values/Clock.h"
#include "engine/values/Random.h"
#include "localisation/ILocalizationManager.h"

class TBFractionDiagram : public ToolboxPanel {
 public:
  Ref<Image> minusImage, plusImage;
  Picture barSegment, circleSegment;

  void Show(Element& element) override {
    diagram = element.object->Get<CEFractionDiagram>();
    for (const Ref<Image>& image : {minusImage, plusImage})
      image->SetPicture(diagram->IsCircle() ? circleSegment : barSegment);
  }
  void ChangeCurrentValue(bool isPositive) {
    if (diagram && diagram->Page().focusedElement == diagram.Get()) diagram->AddOrRemoveSegment(isPositive);
  }

  FIELDS(minusImage, plusImage, barSegment, circleSegment)
  ACTIONS(ChangeCurrentValue)

 private:
  Ref<CEFractionDiagram> diagram;
};

COMPONENT(TBFractionDiagram)
COMPONENT(DiagramSegment)
COMPONENT(CEFractionDiagram)
ELEMENT_KIND("fractionDiagram", "concepts/CEFractionDiagram")
TOOLBOX_PANEL("fractionDiagram", "concepts/TBFractionDiagram")

static constexpr float diagramRim = 6, fullTurn = 2 * std::numbers::pi_v<float>;

// Returns how far round the circle the point is: 0 is at the top, and 0.25 on the right.
static float TurnTo(Vec2 point) { return std::fmod(std::atan2(point.x, point.y) / fullTurn + 1, 1.f); }

static Rect Grown(const Rect& rect, float margin) {
  return {rect.x - margin, rect.y - margin, rect.width + 2 * margin, rect.height + 2 * margin};
}

bool DiagramSegment::Holds(Vec2 canvasPoint) const {
  const Vec2 point = object->CanvasToLocal(canvasPoint);
  if (IsCell()) return Grown(LocalRect(), diagramRim / 2).Contains(point);
  return TurnTo(point) < share && point.Length() <= object->Width() / 2 + diagramRim;
}

void DiagramSegment::PopulateMesh(Mesh& mesh) {
  if (IsCell()) AddRoundedRect(mesh, {LocalRect(), 6}, CornerSegmentCount(6), color);
  else AddSector(mesh);
}

void DiagramSegment::AddSector(Mesh& mesh) const {
  const float radius = object->Width() / 2;
  const int trianglesInCircle = 4 * CornerSegmentCount(radius);
  const int triangleCount = std::ceil(trianglesInCircle * share);
  const uint32_t middle = mesh.AddVertex({}, color);
  for (int i = 0; i <= triangleCount; i++) {
    const float angle = fullTurn * share * i / triangleCount;
    const uint32_t corner = mesh.AddVertex(Vec2(std::sin(angle), std::cos(angle)) * radius, color);
    if (i > 0) mesh.AddTriangle(middle, corner, corner - 1);
  }
}

// --- Building

int CEFractionDiagram::MaxValue() const {
  if (IsCircle()) return std::clamp(record.maxValue, 2, 16);
  const int count = std::clamp(record.maxValue, 2, 2 * MaxBarColumns());
  return HasTwoRows(count) ? count - count % 2 : count;  // both rows must have the same length
}

bool CEFractionDiagram::HasTwoRows(int count) const {
  return count > MaxBarColumns() || (record.fillByColumn && count % 2 == 0);
}

Color CEFractionDiagram::FillColor() const {
  return IsStatic() ? BrandColor::SetSaturation(BrandColor::Purple, 0.8f) : BrandColor::DarkBlue;
}

void CEFractionDiagram::SetUpProperties() {
  for (const Ref<SceneObject>& old : background->object->Children()) Destroy(old);
  segments.clear();
  const bool hasShape = IsCircle() || record.imageName == ConceptConstants::diagramBar;
  background->object->SetActive(hasShape);
  label->object->SetActive(hasShape && !LabelText().empty());
  if (!hasShape) return;

  CreateSegments();
  SizeBackground();
  background->SetColor(FillColor());
  if (IsCircle()) ArrangeSegmentsInCircle();
  else ArrangeSegmentsInBar();
  SetInputEnabled(!IsStatic());
  Redraw();
}

// As many segments as the record's starting value are shaded and locked. Shuffling puts them in random places.
void CEFractionDiagram::CreateSegments() {
  std::vector<int> order(MaxValue());
  std::iota(order.begin(), order.end(), 0);
  if (record.shuffleValues) Random::Shuffle(order);
  for (int index : order) {
    const Ref<DiagramSegment> segment = Instantiate<DiagramSegment>(segmentTemplate, background->object.Get());
    segment->locked = index < record.startingValue;
    segments.push_back(segment);
  }
}

void CEFractionDiagram::SizeBackground() {
  constexpr float minWidth = 160, minHeight = 96;
  const float labelHeight = label->object->ActiveSelf() ? label->object->Height() : 0;
  Vec2 size(std::max(Width(), minWidth), std::max(Height() - labelHeight, minHeight));
  if (IsCircle()) {
    const float diameter = std::min(size.x, size.y);
    size = {diameter, diameter};
  }

  object->SetSize(size + Vec2(0, labelHeight));
  background->object->SetSize(size);
  background->object->SetLocalPosition({0, labelHeight / 2});
  background->SetRadius(IsCircle() ? size.x / 2 : 2 * diagramRim);
}

void CEFractionDiagram::ArrangeSegmentsInCircle() {
  const float diameter = background->object->Width() - 2 * diagramRim;
  for (size_t i = 0; i < segments.size(); i++) {
    DiagramSegment& segment = *segments[i];
    segment.share = 1.f / segments.size();
    segment.object->SetSize({diameter, diameter});
    segment.object->SetRotation(-360.f * i / segments.size());

    const Ref<Graphic> divider = Instantiate<Graphic>(circleLineTemplate, background->object.Get());
    divider->SetColor(FillColor());
    divider->object->SetHeight(diameter / 2 + 2);
    divider->object->SetRotation(segment.object->Rotation());
  }
}

void CEFractionDiagram::ArrangeSegmentsInBar() {
  const int count = segments.size();
  const int rows = HasTwoRows(count) ? 2 : 1;
  const int columns = count / rows;

  const Rect area = Grown(background->object->LocalRect(), -diagramRim / 2);
  const Vec2 pitch(area.width / columns, area.height / rows);
  for (int i = 0; i < count; i++) {
    const int column = i % columns;
    const int row = i / columns;
    segments[i]->object->SetSize(pitch - Vec2(diagramRim, diagramRim));
    segments[i]->object->SetLocalPosition(
        {area.Left() + (column + 0.5f) * pitch.x, area.Top() - (row + 0.5f) * pitch.y});
  }
}

// --- Showing

int CEFractionDiagram::CurrentValue() const {
  auto isShaded = [](const Ref<DiagramSegment>& segment) { return segment->locked || segment->filled; };
  return std::ranges::count_if(segments, isShaded);
}

std::string CEFractionDiagram::LabelText() const {
  using namespace ConceptConstants;
  const Culture& culture = ILocalizationManager::CurrentCulture();
  const Decimal amount = Decimal(CurrentValue()) / MaxValue();

  if (record.textType == labelFraction) return fmt::format("\\[{{{}}}\\over{{{}}}\\]", CurrentValue(), MaxValue());
  if (record.textType == labelDecimal) return culture.FormatNumber(amount, "0.###");
  if (record.textType == labelNumerator) return std::to_string(CurrentValue());
  if (record.textType == labelPercentage) return culture.FormatNumber(amount * 100, "0.#") + "\\%";
  return "";
}

void CEFractionDiagram::Redraw() {
  constexpr float fillSaturation = 0.5f;
  for (const Ref<DiagramSegment>& segment : segments) {
    Color colour = {1, 1, 1};  // an empty segment is white
    if (segment->locked) colour = FillColor();
    else if (segment->filled) colour = record.userFillColor;
    segment->SetColor(BrandColor::SetSaturation(colour, fillSaturation));
  }
  label->SetText(LabelText());
}

// --- Shading

void CEFractionDiagram::SetInputEnabled(bool on) {
  if (background) background->object->Get<PointerEvents>()->SetEnabled(on);
}

void CEFractionDiagram::BeginTogglingSegments() {
  Page().PrioritiseElement(*this);
  for (const Ref<DiagramSegment>& segment : segments) segment->draggedOver = false;
}

// Toggles each segment at most once per gesture.
void CEFractionDiagram::ToggleSegmentAt(Vec2 canvasPoint) {
  auto isTouched = [&](const Ref<DiagramSegment>& segment) { return segment->Holds(canvasPoint); };
  const auto touched = std::ranges::find_if(segments, isTouched);
  if (touched == segments.end()) return;
  DiagramSegment& segment = **touched;
  if (segment.locked || segment.draggedOver) return;
  segment.draggedOver = true;
  segment.filled = !segment.filled;
  Redraw();
}

// A quick second tap belongs to the same gesture as the first, so it can't undo the first, but it can toggle another
// segment.
void CEFractionDiagram::OnTap(const PointerEvent& event) {
  const double milliseconds = (Clock::Now() - lastTapTime) * 1000;
  const bool isNewGesture = milliseconds > ConceptConstants::doubleClickDelay;
  lastTapTime = Clock::Now();
  if (isNewGesture) BeginTogglingSegments();
  ToggleSegmentAt(event.position);
}

void CEFractionDiagram::OnBeginDrag(const PointerEvent& event) {
  BeginTogglingSegments();
  lastDragPosition = event.pressPosition;
  ToggleSegmentAt(lastDragPosition);
}

void CEFractionDiagram::OnDrag(const PointerEvent& event) {
  for (Vec2 position : PointsOnSwipe(lastDragPosition, event.position)) ToggleSegmentAt(position);
  lastDragPosition = event.position;
}

// Fills the first free segment, or empties the last filled one.
void CEFractionDiagram::AddOrRemoveSegment(bool isPositive) {
  if (markedCorrect) return;
  auto canChange = [&](const Ref<DiagramSegment>& segment) {
    return !segment->locked && segment->filled != isPositive;
  };
  std::vector<Ref<DiagramSegment>> candidates;
  std::ranges::copy_if(segments, std::back_inserter(candidates), canChange);
  if (candidates.empty()) return;
  const Ref<DiagramSegment> changed = isPositive ? candidates.front() : candidates.back();
  changed->filled = isPositive;
  Redraw();
}

void CEFractionDiagram::Grade() {
  if (Ungraded() || markedCorrect) return;
  if (CurrentValue() == record.finalValue) Page().MarkCorrect(*this);  // also disables the element and its input
  else Page().MarkIncorrect(*this);
}

void CEFractionDiagram::Reset() {
  for (const Ref<DiagramSegment>& segment : segments) segment->filled = false;
  Redraw();
}
