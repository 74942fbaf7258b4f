#include "concepts/elements/counters/CETenFrame.h"

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/content/AssetManager.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/input/IgnoredInput.h"

COMPONENT(TenFrameCell)
COMPONENT(CETenFrame)
ELEMENT_KIND("tenFrame", "concepts/CETenFrame")

int CETenFrame::SurplusCounterQuantity() const {
  return std::clamp(record.surplusCounterQuantityTenFrame, 0, MaxValue() - StartingCounterQuantity());
}

void CETenFrame::SetUpProperties() {
  twentyFrame->SetActive(record.twentyFrame);
  object->SetWidth(record.twentyFrame ? selectionWidthTwenty : selectionWidthTen);
  SetX(record.x);
  for (const Ref<Grid>& grid : grids) grid->SetFillsByColumn(record.fillByColumn);
  for (const Ref<SceneObject>& background : backgrounds) background->SetActive(!record.invisible);
  for (const Ref<TenFrameCell>& cell : cells) cell->face->SetOpacity(record.invisible ? 0 : 1);
  SetPictures();
  Reset();

  if (!IsStatic()) return;
  ShowAnswer();
  DisableInput();
}

void CETenFrame::SetPictures() {
  auto pictureOf = [](const std::string& name) {
    return name.empty() ? Picture() : AssetManager::GetConceptSprite(name);
  };
  const Picture startingPicture = pictureOf(record.startingCounterImageName);
  const Picture surplusPicture = pictureOf(record.surplusCounterImageName);
  for (const Ref<TenFrameCell>& cell : cells) {
    if (startingPicture) cell->startingCounter->SetPicture(startingPicture);
    if (surplusPicture) cell->surplusCounter->SetPicture(surplusPicture);
  }
}

// Crosses out the counters that the answer takes away. Without a final value, the frame only shows its counters.
void CETenFrame::ShowAnswer() {
  if (FinalValue() == 0) return;
  for (int i = FinalValue(); i < StartingCounterQuantity(); i++) Put(i, TenFrameCell::Holds::CrossedOut);
}

void CETenFrame::Reset() {
  using enum TenFrameCell::Holds;
  const int startingCount = StartingCounterQuantity();
  const int totalCount = startingCount + SurplusCounterQuantity();
  for (int i = 0; i < int(cells.size()); i++) {
    if (i < startingCount) Put(i, Starting);
    else if (i < totalCount) Put(i, Surplus);
    else Put(i, Nothing);
  }
}

void CETenFrame::Put(int index, TenFrameCell::Holds what) {
  using enum TenFrameCell::Holds;
  TenFrameCell& cell = *cells[index];
  const bool hasSurplusLook = what == Surplus || what == CrossedOut;  // crossing a counter out also changes its picture
  cell.holds = what;
  cell.startingCounter->object->SetActive(what == Starting);
  cell.surplusCounter->object->SetActive(hasSurplusLook);
  cell.strikeThrough->SetActive(what == CrossedOut && !record.hideStrikethroughs);
}

// Called when the child taps a cell. To add, they fill or empty the free cells. To take away, they cross out the
// starting counters.
void CETenFrame::ShowOrHideStrikeThroughTenFrame(int cell) {
  using enum TenFrameCell::Holds;
  Input::IgnoreSecondTapOn(cells[cell]->object);  // a second tap would undo the first
  const bool isStarting = cell < StartingCounterQuantity();
  const TenFrameCell::Holds held = cells[cell]->holds;
  if (IsAdditionTask() && !isStarting) Put(cell, held == Surplus ? Nothing : Surplus);
  if (!IsAdditionTask() && isStarting) Put(cell, held == Starting ? CrossedOut : Starting);
}

int CETenFrame::CurrentValue() const {
  using enum TenFrameCell::Holds;
  return std::ranges::count_if(cells, [this](const Ref<TenFrameCell>& cell) {
    return cell->holds == Starting || (cell->holds == Surplus && IsAdditionTask());
  });
}

void CETenFrame::Grade() {
  if (Ungraded()) return;
  if (CurrentValue() != FinalValue()) return Page().MarkIncorrect(*this);
  DisableInput();
  Page().MarkCorrect(*this);
}

void CETenFrame::DisableInput() { object->Get<Group>()->catchesTouches = false; }

// --- Position

// Returns how far the element's centre can be from the centre of its frame. The size of a rotated element is only exact
// at right angles.
Vec2 CETenFrame::MaxOffsetFromCentre() const {
  const float angle = Rotation() * std::numbers::pi_v<float> / 180;
  const float widthFractionOnX = std::abs(std::cos(angle));  // the height counts for the rest
  const float widthFractionOnY = std::abs(std::sin(angle));
  const Vec2 size = object->Size() * object->Scale();
  const Vec2 frameSize = Parent()->object->Size();
  const float freeX = frameSize.x - widthFractionOnX * size.x - (1 - widthFractionOnX) * size.y;
  const float freeY = frameSize.y - widthFractionOnY * size.x - (1 - widthFractionOnY) * size.y;
  return {std::max(0.f, freeX) / 2, std::max(0.f, freeY) / 2};
}

void CETenFrame::SetX(float x) {
  const float maxOffset = MaxOffsetFromCentre().x;
  object->SetLocalPosition({std::nearbyint(std::clamp(x, -maxOffset, maxOffset)), -Y()});
}

void CETenFrame::SetY(float y) {
  const float maxOffset = MaxOffsetFromCentre().y;
  object->SetLocalPosition({X(), std::nearbyint(std::clamp(-y, -maxOffset, maxOffset))});
}
