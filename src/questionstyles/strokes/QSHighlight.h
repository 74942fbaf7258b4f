// The child paints over words of a paragraph with a finger.
//
// Texts: `a` is the paragraph. What stands in braces must be highlighted, what stands in square brackets may be. "\n"
// breaks the line.
#pragma once

#include <optional>
#include <vector>

#include "engine/text/Text.h"
#include "questionstyles/QuestionStyle.h"
#include "ui/buttons/CTAButton.h"

class QSHighlight : public QuestionStyle {
 public:
  Ref<Text> paragraph;
  Ref<SceneObject> highlights;     // behind the letters, in the paragraph's place
  Ref<CTAButton> doneButton;       // off until something is highlighted
  Ref<SceneObject> spaceTemplate;  // takes the touches of one character; its child is the mark

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer();
  void ResetHighlights();
  void Update() override;

  FIELDS(doneButton, paragraph, highlights, spaceTemplate)
  ACTIONS(CheckAnswer, ResetHighlights)

 private:
  enum class Target { Plain, Highlighted, Either };
  struct Character {
    char32_t code;
    Target target;
  };
  struct Space {
    Ref<SceneObject> mark;
    Target target;
  };
  struct Stroke {
    bool paints;  // or erases
    int lastSpace;
  };
  std::vector<Space> spaces;
  std::optional<Stroke> stroke;

  static std::vector<Character> ReadParagraph(const std::string& marked);
  void AddSpace(size_t place, const Character& character);
  void Paint(int space);
  void ShowDone();
};
