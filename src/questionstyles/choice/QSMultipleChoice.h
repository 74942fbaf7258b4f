// Multiple choice with up to four large buttons, or more in spelling.
//
// Question fields: `a` is the right option; `b`, `c` and `d` are the others. In spelling, `a` has all options,
// separated by bars, and "mis" as the first one stands for the word itself. In other products, `a` may start with the
// width of the buttons: "wide|Paris".
#pragma once

#include <string>
#include <vector>

#include "engine/input/Pointer.h"
#include "engine/ui/Groups.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/StackedLayout.h"

class QSMultipleChoice : public QuestionStyle {
 public:
  // One option. The button sinks while it's pressed, and submits its answer when it's released.
  class MCButton : public Component, public HandlesPointerDown, public HandlesPointerUp {
   public:
    Ref<Graphic> border;
    Ref<SceneObject> fill, content, cover;
    Ref<AnswerBox> answerBox;
    Ref<QSMultipleChoice> parent;
    std::string value;

    void OnPointerDown(const PointerEvent& event) override { SetPressed(true); }
    void OnPointerUp(const PointerEvent& event) override;

    FIELDS(border, fill, content, cover, answerBox)

   private:
    bool isPressed = false;

    void SetPressed(bool pressed);
  };

  Ref<Grid> layout, layoutWide, layoutWidest;
  Vec2 twoPictureCellSize, threePictureCellSize;  // two or three pictures share one row, which is taller
  Ref<MCButton> buttonTemplate;
  Ref<StackedLayout> stackedLayout;

  void LoadQuestion(const Question& questionData) override;

  FIELDS(layout, layoutWide, layoutWidest, twoPictureCellSize, threePictureCellSize, buttonTemplate, stackedLayout)

 private:
  enum class Width { Regular, Wide, Widest };

  std::string answer;
  bool isSolved = false;  // the right option has been chosen, so ignore hasty taps on others

  static Width TakeWidth(std::vector<std::string>& options);
  static std::optional<Width> TakeRequestedWidth(std::string& firstOption);
  static Width WidthForLengthOf(const std::vector<std::string>& options);
  void MakeButtons(const std::vector<std::string>& options, Width width);
  Ref<Grid> GridFor(Width width) const;
  void AddButtons(Grid& grid, const std::vector<std::string>& options);
  void SetUpStackedLayout(const Ref<Grid>& grid);
  void ArrangeButtons(Grid& grid, int columns);
  bool Submit(const std::string& value);
};
