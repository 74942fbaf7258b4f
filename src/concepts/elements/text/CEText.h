// Text in a lesson, with a button that reads it aloud. Also the base class of sentences with other elements in them.
#pragma once

#include "concepts/scrolling/Element.h"
#include "concepts/scrolling/GlossaryData.h"
#include "concepts/scrolling/around/TextSpeaker.h"
#include "engine/objects/Layouts.h"
#include "engine/text/TextGraphic.h"

class CEText : public Element {
 public:
  Ref<SceneObject> textArea;  // leaves room for the speaker
  Ref<TextGraphic> text;      // a Text, or the FormulaText of a derived kind
  Ref<TextSpeaker> speaker;
  OptionalRef<SceneObject> overlay;  // contains the glossary toggles
  Template spaceTemplate;            // for a glossary toggle

  static void ApplyFontStyle(TextGraphic& text, int bits);  // `bits` are those of CDElement::fontStyle

  std::string Type() const override { return ConceptConstants::elementText; }
  bool Ungraded() const override { return true; }
  void SetUpProperties() override;
  void ApplyGlossaryTerms() override;
  void SetX(float x) override;
  void SetY(float y) override;

  bool HideSpeaker() const;
  // On a tile or in a table cell, text with a speaker always starts at the left edge. In a sorting box's title, it's
  // always centred.
  bool ShouldLockPosition() const;

  FIELDS(textArea, text, speaker, overlay, spaceTemplate)

 protected:
  // Places the toggle over the letters from `first` to `last`, which must be on the same line.
  void PlaceOverText(SceneObject& toggle, const Rect& first, const Rect& last) const;

 private:
  void SetUpText();
  void SetUpSpeaker();
  void AddGlossaryToggles(const std::vector<GlossaryData::GlossaryTerm>& terms);
};
