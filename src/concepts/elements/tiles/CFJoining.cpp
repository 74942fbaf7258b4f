#include "concepts/elements/tiles/CLJoining.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "engine/values/Chars.h"

COMPONENT(CFJoining)

CLJoining& CFJoining::JoiningLayout() const { return *object->GetInParents<CLJoining>(); }
bool CFJoining::IsLayoutHorizontal() const { return JoiningLayout().IsLayoutHorizontal(); }
std::string CFJoining::Key() const { return Chars::ReplaceAll(object->name, "Frame", ""); }

// --- Appearance

// If the tiles are in columns, also hides the tick or cross. If they are in rows, a cross stays until the tile is right
// or has been reset.
void CFJoining::SetLook(Color fillColor, Color borderColor, bool pressed) {
  SetColors(fillColor, borderColor);
  SetDepressed(pressed);
  lineSource->SetColor(borderColor);
  if (connectingLine) connectingLine->SetColor(borderColor);
  if (IsLayoutHorizontal()) SetMarksVisible(/*tick=*/false, /*cross=*/false);
}

void CFJoining::SetSelectedState() {
  if (!selected) return SetLook(BrandColor::JoiningFillWhite, BorderColor, /*pressed=*/false);
  const Color selectedBorder = IsLayoutHorizontal() ? Color(BrandColor::JoiningBorderBlue) : BorderColor;
  SetLook(FillColor, selectedBorder, /*pressed=*/true);
}

void CFJoining::SetJoinedState() { SetLook(BrandColor::JoiningFillWhite, BorderColor, /*pressed=*/true); }

void CFJoining::MarkTileAsCorrect() {
  using namespace BrandColor;
  correct = true;
  if (IsLayoutHorizontal()) SetLook(JoiningFillCorrect, JoiningBorderCorrect, /*pressed=*/true);
  else SetLook(SetSaturation(Green, 0.4f), Green, /*pressed=*/true);
  if (connectingLine) connectingLine->SetKind(LineKind::Solid);
  const bool showsMark = !isInGroup1;  // one mark is enough for a pair
  SetMarksVisible(/*tick=*/showsMark, /*cross=*/false);
  DisableDragging();
}

void CFJoining::MarkTileAsIncorrect() {
  if (IsLayoutHorizontal()) SetLook(BrandColor::JoiningFillWhite, BrandColor::JoiningBorderBlue, /*pressed=*/true);
  const bool showsMark = !isInGroup1;  // one mark is enough for a pair
  SetMarksVisible(/*tick=*/false, /*cross=*/showsMark);
}

// --- Selection

void CFJoining::SelectTile() {
  selected = true;
  JoiningLayout().currentSelection = this;
  SetSelectedState();
}

void CFJoining::DeselectTile() {
  selected = false;
  if (IsLayoutHorizontal() && attachedToTile) SetJoinedState();
  else SetSelectedState();
}

void CFJoining::OnTap() {
  if (correct) return;
  CLJoining& layout = JoiningLayout();
  PrioritiseLayout();
  PlayTTS();

  if (selected) {
    DeselectTile();
    layout.currentSelection = nullptr;
  } else if (!layout.currentSelection) {
    layout.DetachTiles(*this);  // must come first, because it deselects the tile
    SelectTile();
  } else if (layout.currentSelection->isInGroup1 != isInGroup1) {
    layout.AttachTiles(*layout.currentSelection, *this);
  }
}

void CFJoining::OnBeginDrag(const PointerEvent& event) {
  if (selected) return;  // it's already waiting for a partner
  CLJoining& layout = JoiningLayout();
  PlayTTS();
  if (layout.currentSelection) layout.currentSelection->DeselectTile();
  layout.DetachTiles(*this);
  SelectTile();
}

void CFJoining::OnDrag(const PointerEvent& event) {
  JoiningLayout().DrawLine(*JoiningLayout().dragLine, *this, event.position);
}

void CFJoining::OnEndDrag(const PointerEvent& event) {
  CLJoining& layout = JoiningLayout();
  layout.dragLine->object->SetActive(false);
  Ref<CFJoining> partner = layout.NearestPartner(*this, event.position);
  if (!partner) return;
  layout.AttachTiles(*this, *partner);
  playAttachedToAudio = true;
}

// Reads the partner aloud once the tile itself has been read.
void CFJoining::Update() {
  if (!playAttachedToAudio) return;
  const ScrollingConceptManager& page = JoiningLayout().Page();
  const bool isReading = page.loadingTTS || page.ttsAudioSource->IsPlaying();
  if (isReading) return;
  playAttachedToAudio = false;
  if (attachedToTile) attachedToTile->PlayTTS();
}

void CFJoining::OnPointerEnter(const PointerEvent& event) {
  if (IsLayoutHorizontal() && !correct) SetLook(FillColor, BorderColor, /*pressed=*/false);
}

void CFJoining::OnPointerExit(const PointerEvent& event) {
  if (!IsLayoutHorizontal() || correct) return;
  if (attachedToTile) SetJoinedState();
  else SetSelectedState();
}
