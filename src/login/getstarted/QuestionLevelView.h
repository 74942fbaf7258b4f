// Asks for the school year before the sample questions. There's no Next button, because tapping a year is enough.
// Only tests open this page.
#pragma once

#include <string>
#include <vector>

#include "engine/objects/Layouts.h"
#include "engine/values/Json.h"
#include "login/signup/SignUpView.h"

class QuestionLevelButton : public Component {
 public:
  struct Colors {
    Color fill, border, text;
  };
  Ref<Graphic> fill, border;
  Ref<Text> label;
  int Level = 0;

  void Show(const std::string& text, const Colors& colors, Vec2 size);

  FIELDS(fill, border, label)
};

class QuestionLevelView : public SignUpView {
 public:
  using ButtonColors = QuestionLevelButton::Colors;
  static constexpr size_t buttonPerRow = 3;
  static constexpr Vec2 buttonSize = {373, 112};

  Template buttonTemplate;
  std::vector<Ref<SceneObject>> gridRows;
  Ref<Text> messageText;
  std::vector<Ref<QuestionLevelButton>> buttons;

  bool ShowNextButton() const override { return false; }
  std::string BackButtonText() const override;
  std::string ParameterName() const override { return "question_level_view"; }
  std::string ViewName() const override { return "Question Level"; }

  void Initialise() override;
  void NextButtonOnClick() override;
  static Json GetYearGroups();  // returns those of the child's curriculum: {"2": "Year 2", …}; may be empty
  void QuestionLevelButtonOnClick(int level);

  FIELDS(buttonTemplate, gridRows, messageText)

 private:
  void AddButton(size_t index, int level, const std::string& label);
};
