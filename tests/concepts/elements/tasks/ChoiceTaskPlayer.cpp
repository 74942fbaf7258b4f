#include "concepts/scrolling/TaskPlayer.h"

class ChoiceTaskPlayer : public TaskPlayer {
  bool AnswerWrong() override {
    auto wrong = std::ranges::find_if(layout->frames, [](const Ref<Frame>& option) { return !option->record.correct; });
    if (wrong == layout->frames.end()) return false;
    Tap(*wrong);
    return true;
  }

  void AnswerRight() override {
    for (const Ref<Frame>& option : layout->frames) {
      if (option->record.correct) Tap(option);
    }
  }
};
TASK_PLAYER(ChoiceTaskPlayer, "multipleChoice2", "multipleChoice3", "multipleChoice4", "multipleChoice5",
            "multipleChoice6")
