// Tracing words on the board with a finger.
#include <algorithm>

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "engine/values/culture/Culture.h"
#include "games/muddle/Muddle.h"

COMPONENT(MuddleTile)

// A tap doesn't start a word, but the tile wobbles and there's a sound.
void MuddleTile::OnPointerClick(const PointerEvent&) {
  if (!muddle->interactionEnabled || Tweens::IsTweening(*object)) return;
  Tweens::PunchRotation(*object, 10, 0.4f);
  muddle->muddleAudio->tileSounds.front()->Play();
}

void MuddleTile::OnBeginDrag(const PointerEvent& event) { muddle->BeginTrace(this, event.pressPosition); }
void MuddleTile::OnDrag(const PointerEvent& event) { muddle->UpdateTrace(event.position); }
void MuddleTile::OnEndDrag(const PointerEvent&) { muddle->EndTrace(); }

void Muddle::BeginTrace(const Ref<MuddleTile>& tile, Vec2 finger) {
  if (showIcon.IsRunning()) showIcon.Complete();  // so that the child doesn't have to wait for it
  if (!interactionEnabled) return;

  dragging = true;
  lastFinger = finger;
  activeTiles = {tile};
  muddleAudio->tileSounds.front()->Play();
  currentHintText->object->SetActive(false);
  ReadCurrentWord();
  RedrawTrace();
}

void Muddle::UpdateTrace(Vec2 finger) {
  if (!dragging) return;
  const Vec2 previousFinger = std::exchange(lastFinger, finger);
  for (const auto& tile : wordgames::TilesAlongLine(board, previousFinger, finger)) {
    const size_t lengthBefore = currentWord.size();
    const bool hasChanged = MoveTraceTo(tile);
    if (!hasChanged) continue;
    ReadCurrentWord();
    RedrawTrace();
    PlayNote(lengthBefore);
  }
}

// The longer the word, the higher the note. A letter has the same note when it's removed as when it was added.
void Muddle::PlayNote(size_t lengthBefore) {
  const auto& notes = muddleAudio->tileSounds;
  const size_t note = std::min({lengthBefore, currentWord.size(), notes.size() - 1});
  notes[note]->Play();
}

// Adds the tile to the trace, or removes the last tile if the finger has gone back to the one before.
bool Muddle::MoveTraceTo(const Ref<MuddleTile>& tile) {
  const bool goesBack = activeTiles.size() > 1 && tile == activeTiles[activeTiles.size() - 2];
  if (goesBack) {
    activeTiles.pop_back();
    return true;
  }

  const bool isNew = std::ranges::count(activeTiles, tile) == 0;
  if (!isNew || !wordgames::AreNeighbours(activeTiles.back()->cell, tile->cell)) return false;
  activeTiles.push_back(tile);
  return true;
}

void Muddle::EndTrace() {
  if (!dragging) return;
  DeactivateAllTiles();
  CheckWord();
}

void Muddle::ReadCurrentWord() {
  currentWord.clear();
  for (const auto& tile : activeTiles) currentWord += Culture::Invariant().Upper(tile->tileLabel->GetText());
  currentWordText->SetText(Culture::Invariant().Lower(currentWord));
}

// The trace is green if the word is valid, otherwise yellow.
void Muddle::RedrawTrace() {
  const Color traceColor = WordIsValid() ? BrandColor::SetSaturation(BrandColor::Green, 0.8f) : BrandColor::Yellow;
  for (const auto& tile : board) {
    const bool isTraced = std::ranges::count(activeTiles, tile) > 0;
    const bool wasTraced = tile->border->ActiveSelf();
    if (!isTraced && !wasTraced) continue;

    const bool isLast = isTraced && tile == activeTiles.back();
    tile->border->SetActive(isTraced);
    tile->tileBackground->SetColor(isTraced ? traceColor : Palette::surface);
    Tweens::StopTweensOf(*tile->look);
    Tweens::ScaleTo(*tile->look, isLast ? 1.1f : 1, 0.2f);
  }
  traceLine->Clear();
  for (const auto& tile : activeTiles) traceLine->Add(tile->object->ConvertPointTo(*traceLine->object, {}));
}

// Removes the trace. The word stays until it has been checked.
void Muddle::DeactivateAllTiles() {
  dragging = false;
  activeTiles.clear();
  RedrawTrace();
}
