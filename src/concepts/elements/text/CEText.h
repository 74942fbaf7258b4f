// A text of a lesson with its speaker. The kinds that are sentences with something in them derive from it.
#pragma once

#include "concepts/scrolling/Element.h"
#include "concepts/scrolling/around/TextSpeaker.h"
#include "engine/objects/Layouts.h"
#include "engine/text/TextGraphic.h"

class CEText : public Element {
 public:
  Ref<SceneObject> textArea;  // leaves room for the speaker
  Ref<TextGraphic> text;      // a Text, or the FormulaText of a derived kind
  Ref<TextSpeaker> speaker;
  Optional<SceneObject> overlay;  // for the glossary's toggles
  Template spaceTemplate;         // of one

  static void ShowFontStyle(TextGraphic& text, int bits);  // of a record

  std::string Type() const override { return ConceptConstants::elementText; }
  bool Ungraded() const override { return true; }
  void SetUpProperties() override;
  void ApplyGlossaryTerms() override;
  void SetX(float x) override;
  void SetY(float y) override;

  bool HideSpeaker() const;
  // On a tile or in a cell, a text with a speaker keeps to the left edge.
  bool ShouldLockPosition() const;

  FIELDS(textArea, text, speaker, overlay, spaceTemplate)

 protected:
  // Over the letters from the first to the last, which stand in one line.
  void LayOver(SceneObject& toggle, const Rect& first, const Rect& last) const;

 private:
  void SetUpLetters();
  void SetUpSpeaker();
};
