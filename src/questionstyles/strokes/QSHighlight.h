// The child highlights words in a paragraph with a finger.
//
// Question fields: `a` is the paragraph. Text in braces must be highlighted, and text in square brackets may be. "\n"
// is a line break.
#pragma once

#include <optional>
#include <vector>

#include "engine/text/Text.h"
#include "questionstyles/QuestionStyle.h"
#include "ui/buttons/CTAButton.h"

class QSHighlight : public QuestionStyle {
 public:
  Ref<Text> paragraph;
  Ref<SceneObject> highlights;     // behind the letters, at the paragraph's position
  Ref<CTAButton> doneButton;       // disabled while nothing is highlighted, unless that's right
  Ref<SceneObject> spaceTemplate;  // catches the touches for one character; its child is the mark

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
    bool paints;  // false if it erases
    int lastSpace;
  };
  std::vector<Space> spaces;
  std::optional<Stroke> stroke;

  static std::vector<Character> ParseParagraph(const std::string& marked);
  void AddHighlightArea(size_t characterIndex, const Character& character);
  void ListenToSpace(SceneObject& space, int index);
  void Paint(int space);
  void UpdateDoneButton();
};
