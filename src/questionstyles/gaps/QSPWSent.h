// The child fills the gaps of a paragraph. Each gap has its own choices.
//
// Question fields: `a` is the paragraph, "We {were|was} late." The first choice is the right one. "{{1/2}}" is a
// fraction.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/text/formulas/FormulaText.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/gaps/GapParagraph.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/buttons/CTAButton.h"

class QSPWSent : public QuestionStyle {
 public:
  // A gap, or one of its choices.
  class Space : public Component {
   public:
    Ref<Image> border, background;
    Ref<SceneObject> content;

    const std::optional<std::string>& Value() const { return value; }
    void SetValue(const std::string& newValue);
    void SetSelected(bool selected);

    FIELDS(border, background, content)

   private:
    std::optional<std::string> value;
  };

  Ref<CTAButton> doneButton;
  Ref<SceneObject> spaceTemplate, wordOptionTemplate, options;
  Ref<GapParagraph> paragraph;
  Ref<FormulaText> textFitter;  // measures fractions and other formulas
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void SelectSpace(int index);
  void DoneButtonPressed();

  FIELDS(doneButton, spaceTemplate, wordOptionTemplate, options, paragraph, textFitter, answerBox)
  ACTIONS(DoneButtonPressed)

 private:
  std::vector<Ref<Space>> paragraphSpaces;
  std::vector<std::vector<Ref<Space>>> tileSpaces;  // the choices of each gap
  std::vector<std::string> correctOptions;
  int spaceIndex = 0;

  float WidthInEms(const std::string& choice);  // in multiples of the font size
  float WidestInEms(const std::vector<std::string>& choices);
  void AddChoices(std::vector<std::string> choices, float widestInEms);
  void AddChoice(const std::string& choice, float width);
  void AddSpaces(const std::vector<std::string>& rooms, bool hasFractions);
  void AddSpace(const Rect& room);
  void Choose(const std::string& choice);
  bool AreAllGapsFilled() const;
};
