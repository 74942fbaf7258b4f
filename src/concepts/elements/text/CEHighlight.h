// Text with underlined phrases. Tapping a phrase highlights parts of the page.
#pragma once

#include "concepts/elements/text/CEText.h"

class HighlightToggle : public Component {
 public:
  std::string color;  // "blue" or "orange"
  Ref<Graphic> background, underline;

  void Toggle();  // shows or hides the highlights of its colour, in its own section

  FIELDS(background, underline)
  ACTIONS(Toggle)

 private:
  std::vector<Ref<SceneObject>> HighlightsInOwnSection(const SceneObject& channel) const;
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
    size_t first, end;  // as indices of visible characters
    std::string color;
  };
  std::vector<Phrase> phrases;

  void FindPhrases();
  void AddPhrases(const std::u32string& visibleText, const std::u32string& wanted, const std::string& color);
  void UnderlinePhrases();
  void GenerateTouchSpaces();
};
