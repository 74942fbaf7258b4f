#include "concepts/elements/Gliding.h"
#include "concepts/elements/tiles/CLSorting.h"
#include "core/colours/BrandColor.h"

COMPONENT(CFSortingTile)

CLSorting& CFSortingTile::SortingLayout() const { return *object->GetInParents<CLSorting>(); }

int CFSortingTile::CategorySelected() const {
  return std::clamp(record.categorySelected, 0, SortingLayout().NumberOfBottomTiles() - 1);
}

// --- Appearance

void CFSortingTile::SetLook(Color fillColor, Color borderColor, bool pressed, float degrees) {
  SetColors(fillColor, borderColor);
  SetDepressed(pressed);
  SetMarksVisible(/*tick=*/false, /*cross=*/false);
  object->SetRotation(degrees);
}

void CFSortingTile::SetSelectedState() {
  using namespace BrandColor;
  constexpr float selectedRotation = 5;
  const bool isHorizontal = SortingLayout().IsLayoutHorizontal();
  if (!selected) SetLook(SortingFillWhite, SortingBorderBlue, /*pressed=*/false);
  else if (isHorizontal) SetLook(SortingFillBlue, SortingBorderSelected, /*pressed=*/true, selectedRotation);
  else SetLook(SetSaturation(SortingBorderBlue, 0.4f), SortingBorderBlue, /*pressed=*/false);
}

// In the horizontal form, also removes the crosses from all other tiles.
void CFSortingTile::SetSelected(bool on) {
  CLSorting& layout = SortingLayout();
  if (on && layout.IsLayoutHorizontal()) PlayTTS();
  if (on) layout.SetAnswerTilesToReadyState();
  else layout.SetAnswerTilesToDefaultState();

  for (const Ref<CFSortingTile>& tile : layout.OptionTiles) {
    const bool isChosen = on && tile == this;
    const bool hasChanged = tile->selected != isChosen;
    tile->selected = isChosen;
    const bool needsNewLook = hasChanged || layout.IsLayoutHorizontal();
    if (needsNewLook && !tile->locked) tile->SetSelectedState();
  }
}

void CFSortingTile::Grade() {
  locked = IsCorrect();
  if (locked) DisableDragging();
  else FlyBack();
  ShowResult(/*isCorrect=*/locked);
}

void CFSortingTile::ShowResult(bool isCorrect) {
  using namespace BrandColor;
  const bool isHorizontal = SortingLayout().IsLayoutHorizontal();
  if (!isHorizontal) SetLook(SortingFillWhite, SetSaturation(isCorrect ? Green : Red, 0.4f), /*pressed=*/false);
  else if (isCorrect) SetLook(SortingFillCorrect, SortingBorderCorrect, /*pressed=*/true);
  else SetLook(SortingFillWhite, SortingBorderBlue, /*pressed=*/true);
  SetMarksVisible(/*tick=*/isCorrect, /*cross=*/!isCorrect);
}

// --- Position

void CFSortingTile::ReparentTo(SceneObject& parent) {
  flight.Stop();
  const Vec2 canvasPosition = object->Position();
  object->SetParent(&parent, SceneObject::Keep::LocalTransform);
  object->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  object->SetAsLastSibling();
  object->SetPosition(canvasPosition);
}

void CFSortingTile::MoveInto(SortingBox& box) {
  bottomIndex = box.index;
  ReparentTo(*box.Content().object);
}

void CFSortingTile::FlyBack() {
  bottomIndex = CLSorting::sortTileToNone;
  ReparentTo(*marker);
  flight = GlideOnPage(*object, Vec2());
}

void CFSortingTile::MoveToStartingCategory() {
  locked = true;
  lockIcon->SetActive(true);
  const Ref<SceneObject> placeholder = marker->Child(0);
  placeholder->SetActive(false);
  DisableDragging();
  MoveInto(*SortingLayout().AnswerTiles[CategorySelected()]);
}

// --- Taps and drags

void CFSortingTile::OnTap() {
  PrioritiseLayout();
  // If another tile is selected, the child wants to put it into this box, which is mostly covered by its tiles.
  const Ref<CFSortingTile> selectedTile = SortingLayout().SelectedTile();
  const bool isOtherSelected = selectedTile && selectedTile != this;
  if (IsSorted() && isOtherSelected) return SortingLayout().SortTile(*selectedTile, bottomIndex);

  if (locked) return PlayTTS();
  if (IsSorted()) return TakeOutOfBox();
  SetSelected(!selected);
}

// Sends the tile back to its start.
void CFSortingTile::TakeOutOfBox() {
  if (SortingLayout().IsLayoutHorizontal()) PlayTTS();
  SortingLayout().SortTile(*this, CLSorting::sortTileToNone);
}

void CFSortingTile::OnBeginDrag(const PointerEvent& event) {
  if (IsSorted()) return TakeOutOfBox();  // and the drag moves nothing else
  SetSelected(true);
  if (!SortingLayout().IsLayoutHorizontal()) PlayTTS();
  isDragging = true;
  dragOffset = object->Position() - event.pressPosition;
  ReparentTo(*SortingLayout().object);
}

void CFSortingTile::OnDrag(const PointerEvent& event) {
  if (!isDragging) return;
  CLSorting& layout = SortingLayout();
  object->SetPosition(event.position + dragOffset);
  layout.ResizeBoxes();  // decide by the boxes that the child aimed at, before one of them makes room
  hoveredBoxIndex = layout.GetClosestAnswerTile(*this);
  layout.ResizeBoxes(hoveredBoxIndex);
  layout.SetAnswerTilesToReadyState(hoveredBoxIndex);
}

void CFSortingTile::OnEndDrag(const PointerEvent& event) {
  if (!isDragging) return;
  isDragging = false;
  SortingLayout().SortTile(*this, hoveredBoxIndex);
}

bool CFSortingTile::HighlightsOnHover() const {
  return SortingLayout().IsLayoutHorizontal() && !selected && !IsSorted() && !locked && !record.correct;
}

void CFSortingTile::OnPointerEnter(const PointerEvent& event) {
  if (HighlightsOnHover()) SetLook(BrandColor::SortingFillBlue, BrandColor::SortingBorderBlue, /*pressed=*/false);
}

void CFSortingTile::OnPointerExit(const PointerEvent& event) {
  if (HighlightsOnHover()) SetSelectedState();
}
