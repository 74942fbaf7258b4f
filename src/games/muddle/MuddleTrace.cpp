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
  if (showIcon.IsRunning()) showIcon.Complete();
  if (!interactionEnabled) return;
  dragging = true;
  lastFinger = finger;
  activeTiles = {tile};
  muddleAudio->tileSounds.front()->Play();
  currentHintText->object->SetActive(false);
  RedrawTrace();
}

void Muddle::UpdateTrace(Vec2 finger) {
  if (!dragging) return;
  for (const auto& tile : wordgames::TilesAlongLine(board, std::exchange(lastFinger, finger), finger)) {
    const size_t lengthBefore = currentWord.size();
    if (activeTiles.size() > 1 && tile == activeTiles[activeTiles.size() - 2]) activeTiles.pop_back();
    else if (std::ranges::count(activeTiles, tile) == 0 &&
             wordgames::DirectionIndexBetween(activeTiles.back()->cell, tile->cell) >= 0)
      activeTiles.push_back(tile);
    else continue;
    RedrawTrace();
    const auto& notes = muddleAudio->tileSounds;
    notes[std::min({lengthBefore, currentWord.size(), notes.size() - 1})]->Play();
  }
}

void Muddle::EndTrace() {
  if (!dragging) return;
  DeactivateAllTiles();
  CheckWord();
}

// The trace is green if the word is valid, otherwise yellow.
void Muddle::RedrawTrace() {
  if (dragging) {
    currentWord.clear();
    for (const auto& tile : activeTiles) currentWord += Culture::Invariant().Upper(tile->tileLabel->GetText());
    currentWordText->SetText(Culture::Invariant().Lower(currentWord));
  }
  const Color traced = WordIsValid() ? BrandColor::SetSaturation(BrandColor::Green, 0.8f) : BrandColor::Yellow;
  for (const auto& tile : board) {
    const bool isTraced = std::ranges::count(activeTiles, tile) > 0;
    if (!isTraced && !tile->border->ActiveSelf()) continue;
    tile->border->SetActive(isTraced);
    tile->tileBackground->SetColor(isTraced ? traced : Palette::surface);
    Tweens::StopTweensOf(*tile->look);
    Tweens::ScaleTo(*tile->look, isTraced && tile == activeTiles.back() ? 1.1f : 1, 0.2f);
  }
  traceLine->Clear();
  for (const auto& tile : activeTiles) traceLine->Add(tile->object->ConvertPointTo(*traceLine->object, {}));
}

void Muddle::DeactivateAllTiles() {
  dragging = false;
  activeTiles.clear();
  RedrawTrace();
}
