#include "concepts/elements/diagrams/CEFractionDiagram.h"

#include <numeric>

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

bool DiagramSegment::Holds(Vec2 canvasPoint) const {
  const Vec2 point = object->CanvasToLocal(canvasPoint);
  if (share == 0) return RoundedRect(LocalRect()).Grown(diagramRim / 2).rect.Contains(point);
  const float turn = std::fmod(std::atan2(point.x, point.y) / fullTurn + 1, 1.f);
  return turn < share && point.Length() <= object->Width() / 2 + diagramRim;
}

void DiagramSegment::PopulateMesh(Mesh& mesh) {
  if (share == 0) return AddRoundedRect(mesh, {LocalRect(), 6}, CornerSegmentCount(6), color);
  const float radius = object->Width() / 2;
  const int steps = std::ceil(CornerSegmentCount(radius) * 4 * share);
  const uint32_t middle = mesh.AddVertex({}, color);
  for (int i = 0; i <= steps; i++) {
    const float angle = fullTurn * share * i / steps;
    const uint32_t corner = mesh.AddVertex(Vec2(std::sin(angle), std::cos(angle)) * radius, color);
    if (i > 0) mesh.AddTriangle(middle, corner, corner - 1);
  }
}

// --- Building

int CEFractionDiagram::MaxValue() const {
  if (IsCircle()) return std::clamp(record.maxValue, 2, 16);
  const int count = std::clamp(record.maxValue, 2, 2 * MaxBarColumns());
  return count > MaxBarColumns() ? count - count % 2 : count;  // both rows must have the same length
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

  std::vector<int> order(MaxValue());
  std::iota(order.begin(), order.end(), 0);
  if (record.shuffleValues) Random::Shuffle(order);
  for (int place : order) {
    segments.push_back(Instantiate<DiagramSegment>(segmentTemplate, background->object.Get()));
    segments.back()->locked = place < record.startingValue;
  }

  const float labelRoom = label->object->ActiveSelf() ? label->object->Height() : 0;
  Vec2 size(std::max(Width(), 160.f), std::max(Height() - labelRoom, 96.f));
  if (IsCircle()) size.x = size.y = std::min(size.x, size.y);
  object->SetSize(size + Vec2(0, labelRoom));
  background->object->SetSize(size);
  background->object->SetLocalPosition({0, labelRoom / 2});
  background->SetRadius(IsCircle() ? size.x / 2 : 2 * diagramRim);
  background->SetColor(FillColor());
  if (IsCircle()) ArrangeSegmentsInCircle();
  else ArrangeSegmentsInBar();
  SetInputEnabled(!IsStatic());
  Redraw();
}

void CEFractionDiagram::ArrangeSegmentsInCircle() {
  const float across = background->object->Width() - 2 * diagramRim;
  for (size_t i = 0; i < segments.size(); i++) {
    segments[i]->share = 1.f / segments.size();
    segments[i]->object->SetSize({across, across});
    segments[i]->object->SetRotation(-360.f * i / segments.size());
    Ref<Graphic> divider = Instantiate<Graphic>(circleLineTemplate, background->object.Get());
    divider->SetColor(FillColor());
    divider->object->SetHeight(across / 2 + 2);
    divider->object->SetRotation(segments[i]->object->Rotation());
  }
}

void CEFractionDiagram::ArrangeSegmentsInBar() {
  const int count = segments.size();
  const int rows = count > MaxBarColumns() || (record.fillByColumn && count % 2 == 0) ? 2 : 1, columns = count / rows;
  const Rect room = RoundedRect(background->object->LocalRect()).Grown(-diagramRim / 2).rect;
  const Vec2 pitch(room.width / columns, room.height / rows);
  for (int i = 0; i < count; i++) {
    segments[i]->object->SetSize(pitch - Vec2(diagramRim, diagramRim));
    segments[i]->object->SetLocalPosition(
        {room.Left() + (i % columns + 0.5f) * pitch.x, room.Top() - (i / columns + 0.5f) * pitch.y});
  }
}

// --- Showing

int CEFractionDiagram::CurrentValue() const {
  return std::ranges::count_if(segments, [](const Ref<DiagramSegment>& part) { return part->locked || part->filled; });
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
  for (const Ref<DiagramSegment>& part : segments) {
    const Color colour = part->locked ? FillColor() : part->filled ? Color(record.userFillColor) : Color();
    part->SetColor(BrandColor::SetSaturation(colour, fillSaturation));
  }
  label->SetText(LabelText());
}

// --- Shading

void CEFractionDiagram::SetInputEnabled(bool on) {
  if (background) background->object->Get<PointerEvents>()->SetEnabled(on);
}

void CEFractionDiagram::BeginTogglingSegments() {
  Page().PrioritiseElement(*this);
  for (const Ref<DiagramSegment>& part : segments) part->draggedOver = false;
}

// Toggles each part at most once per gesture.
void CEFractionDiagram::ToggleSegmentAt(Vec2 canvasPoint) {
  auto part = std::ranges::find_if(segments, [&](const Ref<DiagramSegment>& one) { return one->Holds(canvasPoint); });
  if (part == segments.end() || (*part)->locked || std::exchange((*part)->draggedOver, true)) return;
  (*part)->filled = !(*part)->filled;
  Redraw();
}

// A quick second tap belongs to the same gesture as the first, so it can't undo the first, but it can toggle another
// part.
void CEFractionDiagram::OnTap(const PointerEvent& event) {
  const double sinceLast = Clock::Now() - std::exchange(lastTapTime, Clock::Now());
  if (sinceLast * 1000 > ConceptConstants::doubleClickDelay) BeginTogglingSegments();
  ToggleSegmentAt(event.position);
}

void CEFractionDiagram::OnBeginDrag(const PointerEvent& event) {
  BeginTogglingSegments();
  ToggleSegmentAt(lastDragPosition = event.pressPosition);
}

// A fast finger can cross several parts between two events.
void CEFractionDiagram::OnDrag(const PointerEvent& event) {
  const int steps = 1 + Distance(lastDragPosition, event.position) / 16;
  for (int i = 1; i <= steps; i++) ToggleSegmentAt(Lerp(lastDragPosition, event.position, float(i) / steps));
  lastDragPosition = event.position;
}

void CEFractionDiagram::AddOrRemoveSegment(bool isPositive) {
  std::vector<Ref<DiagramSegment>> open = segments;
  std::erase_if(open, [&](const Ref<DiagramSegment>& part) { return part->locked || part->filled == isPositive; });
  if (open.empty() || markedCorrect) return;
  (isPositive ? open.front() : open.back())->filled = isPositive;
  Redraw();
}

void CEFractionDiagram::Grade() {
  if (Ungraded() || markedCorrect) return;
  if (CurrentValue() == record.finalValue) Page().MarkCorrect(*this);
  else Page().MarkIncorrect(*this);
}

void CEFractionDiagram::Reset() {
  for (const Ref<DiagramSegment>& part : segments) part->filled = false;
  Redraw();
}
