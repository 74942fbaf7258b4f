// What a word of the glossary means, on a card beside the word. Its parent has its origin at the view's upper left.
#pragma once

#include "concepts/scrolling/GlossaryData.h"
#include "concepts/scrolling/around/TextSpeaker.h"
#include "engine/text/TextGraphic.h"

class GlossaryPopup : public Component {
 public:
  static constexpr float narrowestText = 280, widestText = 560;

  Ref<TextGraphic> glossaryText;
  Ref<TextSpeaker> glossarySpeaker;
  Ref<Image> glossaryImage;

  void Show(const GlossaryData::GlossaryTerm& term, SceneObject& word, Vec2 viewSize);

  FIELDS(glossaryText, glossarySpeaker, glossaryImage)

 private:
  Routine pictureLoad;

  Routine AddPicture(std::string name, Ref<SceneObject> word, Vec2 viewSize);
  void PlaceAt(const SceneObject& word, Vec2 viewSize);
};
