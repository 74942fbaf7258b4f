// A card that explains a glossary term, next to the word. Its parent's origin must be at the view's top left corner.
#pragma once

#include "concepts/scrolling/GlossaryData.h"
#include "concepts/scrolling/around/TextSpeaker.h"
#include "engine/text/TextGraphic.h"

class GlossaryPopup : public Component {
 public:
  static constexpr float minTextWidth = 280, maxTextWidth = 560;

  Ref<TextGraphic> glossaryText;
  Ref<TextSpeaker> glossarySpeaker;
  Ref<Image> glossaryImage;

  void Show(const GlossaryData::GlossaryTerm& term, SceneObject& word, Vec2 viewSize);

  FIELDS(glossaryText, glossarySpeaker, glossaryImage)

 private:
  Routine pictureLoad;

  Routine AddPicture(std::string name, Ref<SceneObject> word, Vec2 viewSize);
  void PlaceNextTo(const SceneObject& word, Vec2 viewSize);
};
