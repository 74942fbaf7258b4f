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
  glossaryText->object->Get<LayoutEntry>()->SetPreferredWidth(
      std::clamp(std::ceil(glossaryText->PreferredSize().x), minTextWidth, maxTextWidth));
  glossarySpeaker->SetContentOrHide(term.spokenDefinition);
  glossaryImage->object->SetActive(false);
  PlaceNextTo(word, viewSize);
  if (!Chars::IsBlank(term.image)) pictureLoad = AddPicture(term.image, &word, viewSize);
}

Routine GlossaryPopup::AddPicture(std::string name, Ref<SceneObject> word, Vec2 viewSize) {
  const Picture picture = co_await Util::LoadConceptImage(name, true);
  if (!picture || !word) co_return;
  glossaryImage->SetPicture(picture);
  glossaryImage->object->SetActive(true);
  PlaceNextTo(*word, viewSize);
}

// Places the card below the word and to its right, or if there isn't enough room, above it or to its left.
void GlossaryPopup::PlaceNextTo(const SceneObject& word, Vec2 viewSize) {
  LayoutNow(*object);
  const Vec2 place = word.ConvertPointTo(*object->Parent(), {}), size = object->Size();
  Vec2 offset((size.x - word.Width()) / 2, -(size.y + word.Height()) / 2);
  if (viewSize.x - place.x < size.x) offset.x = -offset.x;
  if (viewSize.y + place.y - word.Height() / 2 < size.y) offset.y = -offset.y;
  object->SetLocalPosition({std::max(place.x + offset.x, size.x / 2), std::min(place.y + offset.y, -size.y / 2)});
}
