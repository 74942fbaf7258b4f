// A text whose underlined phrases light up parts of the page at a tap.
#pragma once

#include "concepts/elements/text/CEText.h"

class HighlightToggle : public Component {
 public:
  std::string color;  // "blue" or "orange"
  Ref<Graphic> background, underline;

  void Toggle();  // the rectangles of its colour in its own section

  FIELDS(background, underline)
  ACTIONS(Toggle)

 private:
  std::vector<Ref<SceneObject>> InOwnSection(const SceneObject& channel) const;
};

class CEHighlight : public CEText {
 public:
  Ref<SceneObject> underlay;
  Template toggleAreaTemplate;

  std::string Type() const override { return ConceptConstants::elementHighlight; }
  void SetUpProperties() override;
  void ApplyGlossaryTerms() override;

  FIELDS(underlay, toggleAreaTemplate)

 private:
  struct Phrase {
    size_t first, end;  // visible characters
    std::string color;
  };
  std::vector<Phrase> phrases;

  void FindPhrases();
  void MarkPhrases();
  void GenerateTouchSpaces();
};
