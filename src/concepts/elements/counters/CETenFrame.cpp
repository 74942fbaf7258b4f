#include "concepts/elements/counters/CETenFrame.h"

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/content/AssetManager.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/input/SecondTap.h"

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
  auto pictureOf = [](const std::string& name) {
    return name.empty() ? Picture() : AssetManager::GetConceptSprite(name);
  };
  const Picture starting = pictureOf(record.startingCounterImageName),
                surplus = pictureOf(record.surplusCounterImageName);
  for (const Ref<TenFrameCell>& cell : cells) {
    cell->face->SetOpacity(record.invisible ? 0 : 1);
    if (starting) cell->startingCounter->SetPicture(starting);
    if (surplus) cell->surplusCounter->SetPicture(surplus);
  }
  Reset();
  if (!IsStatic()) return;
  // If there is nothing to solve, the frame shows the answer. Without a final value, it only shows the counters.
  for (int i = FinalValue(); i > 0 && i < StartingCounterQuantity(); i++) Put(i, TenFrameCell::Holds::CrossedOut);
  DisableInput();
}

void CETenFrame::Reset() {
  using enum TenFrameCell::Holds;
  const int starting = StartingCounterQuantity(), all = starting + SurplusCounterQuantity();
  for (int i = 0; i < int(cells.size()); i++) Put(i, i < starting ? Starting : i < all ? Surplus : Nothing);
}

void CETenFrame::Put(int index, TenFrameCell::Holds what) {
  using enum TenFrameCell::Holds;
  TenFrameCell& cell = *cells[index];
  cell.holds = what;
  cell.startingCounter->object->SetActive(what == Starting);
  cell.surplusCounter->object->SetActive(what == Surplus || what == CrossedOut);
  cell.strikeThrough->SetActive(what == CrossedOut && !record.hideStrikethroughs);
}

void CETenFrame::ShowOrHideStrikeThroughTenFrame(int cell) {
  using enum TenFrameCell::Holds;
  Input::IgnoreSecondTapOn(cells[cell]->object);  // a second tap would undo the first
  const bool isStarting = cell < StartingCounterQuantity();
  if (IsAdditionTask() && !isStarting) Put(cell, cells[cell]->holds == Surplus ? Nothing : Surplus);
  if (!IsAdditionTask() && isStarting) Put(cell, cells[cell]->holds == Starting ? CrossedOut : Starting);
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

// Returns how far the element's centre can be from the centre of its frame.
Vec2 CETenFrame::MaxOffsetFromCentre() const {
  const float turn = Rotation() * std::numbers::pi_v<float> / 180;
  const float along = std::abs(std::cos(turn)), across = std::abs(std::sin(turn));
  const Vec2 size = object->Size() * object->Scale(), room = Parent()->object->Size();
  return {std::max(0.f, room.x - along * size.x - (1 - along) * size.y) / 2,
          std::max(0.f, room.y - across * size.x - (1 - across) * size.y) / 2};
}

void CETenFrame::SetX(float x) {
  object->SetLocalPosition({std::nearbyint(std::clamp(x, -MaxOffsetFromCentre().x, MaxOffsetFromCentre().x)), -Y()});
}

void CETenFrame::SetY(float y) {
  object->SetLocalPosition({X(), std::nearbyint(std::clamp(-y, -MaxOffsetFromCentre().y, MaxOffsetFromCentre().y))});
}
