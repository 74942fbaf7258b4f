// Multiple choice: up to four large buttons, in spelling more.
//
// Texts: `a` is the right option, `b`, `c` and `d` are others. In spelling all stand in `a`, with bars between them,
// and "mis" at the front stands for the word itself. Before a bar, `a` may say how wide the buttons are: "wide|Paris".
#pragma once

#include <string>
#include <vector>

#include "engine/input/Pointer.h"
#include "engine/ui/Groups.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/TallStage.h"

class QSMultipleChoice : public QuestionStyle {
 public:
  // On every option: sinks while it is pressed, and answers when it is let go.
  class MCButton : public Component, public HandlesPointerDown, public HandlesPointerUp {
   public:
    Ref<Graphic> border;
    Ref<SceneObject> fill, content, cover;
    Ref<AnswerBox> answerBox;
    Ref<QSMultipleChoice> parent;
    std::string value;

    void OnPointerDown(const PointerEvent& event) override { ShowPressed(true); }
    void OnPointerUp(const PointerEvent& event) override;

    FIELDS(border, fill, content, cover, answerBox)

   private:
    bool isPressed = false;

    void ShowPressed(bool pressed);
  };

  Ref<Grid> layout, layoutWide, layoutWidest;
  Vec2 cellOfTwoPictures, cellOfThreePictures;  // they stand side by side, as high as both rows
  Ref<MCButton> buttonTemplate;
  Ref<TallStage> tallStage;

  void LoadQuestion(const Question& questionData) override;

  FIELDS(layout, layoutWide, layoutWidest, cellOfTwoPictures, cellOfThreePictures, buttonTemplate, tallStage)

 private:
  enum class Width { Regular, Wide, Widest };

  std::string answer;
  bool isOver = false;  // the right one was chosen: a hasty tap on another is no mistake

  Width ChooseWidth(std::vector<std::string>& options) const;  // takes the mark off the first option
  void MakeButtons(const std::vector<std::string>& options, Width width);
  void PlaceButtons(Grid& grid, int columns);
  void Submit(const std::string& value);
};
