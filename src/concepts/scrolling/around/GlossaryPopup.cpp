#include "concepts/scrolling/around/GlossaryPopup.h"

#include <algorithm>
#include <cmath>

#include "core/Util.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"

COMPONENT(GlossaryPopup)

void GlossaryPopup::Show(const GlossaryData::GlossaryTerm& term, SceneObject& word, Vec2 viewSize) {
  pictureLoad.Stop();
  object->SetActive(true);
  glossaryText->SetText(term.definition);
  const float textWidth = std::clamp(std::ceil(glossaryText->PreferredSize().x), minTextWidth, maxTextWidth);
  glossaryText->object->Get<LayoutEntry>()->SetPreferredWidth(textWidth);
  glossarySpeaker->SetContentOrHide(term.spokenDefinition);
  glossaryImage->object->SetActive(false);

  PlaceNextTo(word, viewSize);
  if (!Chars::IsBlank(term.image)) pictureLoad = AddPicture(term.image, &word, viewSize);
}

Routine GlossaryPopup::AddPicture(std::string name, Ref<SceneObject> word, Vec2 viewSize) {
  const Picture picture = co_await Util::LoadConceptImage(name, /*scrollingConcept=*/true);
  if (!picture || !word) co_return;
  glossaryImage->SetPicture(picture);
  glossaryImage->object->SetActive(true);
  PlaceNextTo(*word, viewSize);
}

// Places the card below the word, starting at its left edge. If there isn't enough room, the card is above the word, or
// ends at the word's right edge.
void GlossaryPopup::PlaceNextTo(const SceneObject& word, Vec2 viewSize) {
  LayoutNow(*object);
  const Vec2 size = object->Size();
  const Vec2 wordCentre = word.ConvertPointTo(*object->Parent(), {});
  const float roomToRight = viewSize.x - wordCentre.x;
  const float roomBelow = viewSize.y + wordCentre.y - word.Height() / 2;  // y is 0 at the top, and negative below

  // From the word's centre to the card's, with the same left edge, and with the card right above the word.
  const float toRight = (size.x - word.Width()) / 2;
  const float upwards = (size.y + word.Height()) / 2;
  const Vec2 offset(roomToRight < size.x ? -toRight : toRight, roomBelow < size.y ? upwards : -upwards);
  const Vec2 position = wordCentre + offset;
  // The card mustn't stick out of the view at the left or at the top.
  object->SetLocalPosition({std::max(position.x, size.x / 2), std::min(position.y, -size.y / 2)});
}
