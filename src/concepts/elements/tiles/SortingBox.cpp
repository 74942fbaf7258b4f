#include "concepts/elements/tiles/CLSorting.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"

COMPONENT(SortingBox)

CLSorting& SortingBox::Sorting() const { return *object->GetInParents<CLSorting>(); }
LinearGroup& SortingBox::Content() const { return *(Sorting().IsLayoutHorizontal() ? horizontalFormContent : content); }
int SortingBox::MaxTiles() const { return Sorting().IsLayoutHorizontal() ? 7 : 5; }

void SortingBox::Resize(Vec2 size) {
  object->SetSize(size);
  FitTitle(size.x);
  DrawDottedBorder(size);
}

void SortingBox::FitTitle(float width) {
  constexpr float margin = 14, speakerTouchHeight = 84;
  const float titleWidth = title->GetSizeOfLargestElement({}).x + margin;
  title->object->SetScale(std::min(1.f, width / titleWidth));
  // Keeps the speaker large enough to tap when the title is scaled down.
  const Ref<TextSpeaker> speaker = title->object->GetInSubtree<TextSpeaker>();
  if (speaker) speaker->object->SetHeight(speakerTouchHeight / title->object->Scale().y);
}

// The border is around the space for the tiles, below the title.
void SortingBox::DrawDottedBorder(Vec2 size) {
  constexpr float inset = 14, radius = 20;
  const float heightBelowTitle = size.y - title->Height() - 1.5f * inset;
  const Vec2 bottomLeft(inset - size.x / 2, inset - size.y / 2);
  const Rect dottedArea(bottomLeft.x, bottomLeft.y, size.x - 2 * inset, heightBelowTitle);
  std::vector<Vec2> outline = OutlineOf(RoundedRect(dottedArea, radius), 4);
  outline.push_back(outline.front());  // closes the line
  dottedBorder->SetPoints(outline);
}

void SortingBox::SetDefaultState() {
  dottedBorder->object->SetActive(false);
  fill->SetColor(BrandColor::SortingFillWhite);
}

void SortingBox::SetReadyState() {
  dottedBorder->object->SetActive(true);
  fill->SetColor(BrandColor::SortingFillWhite);
}

void SortingBox::SetHoverState() {
  dottedBorder->object->SetActive(true);
  fill->SetColor(FillColor);
}

void SortingBox::OnPointerClick(const PointerEvent& event) {
  Ref<CFSortingTile> tile = Sorting().SelectedTile();
  if (!tile) return;
  Sorting().Page().PrioritiseLayout(Sorting());
  Sorting().SortTile(*tile, index);
}

void SortingBox::OnPointerEnter(const PointerEvent& event) {
  if (Sorting().SelectedTile()) Sorting().SetAnswerTilesToReadyState(index);
}

void SortingBox::OnPointerExit(const PointerEvent& event) {
  if (Sorting().SelectedTile()) Sorting().SetAnswerTilesToReadyState();
}
