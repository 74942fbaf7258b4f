// Answers one task of a scrolling lesson, as a child would. Each kind brings its player, beside its tests:
//
//   class ClockPlayer : public TaskPlayer {
//     bool AnswerWrong() override { SetHands(element->record.finalValue + 60); Check(); return true; }
//     void AnswerRight() override { SetHands(element->record.finalValue); Check(); }
//   };
//   TASK_PLAYER(ClockPlayer, "clock")
//
// It takes the answer from the record and from what is shown, never from what the kind has worked out, and acts only
// through `app`. The task is in the middle of the view when it begins. A table's player fills the table's boxes too.
#pragma once

#include <memory>

#include "concepts/scrolling/ScrollingConceptManager.h"
#include "driver/Hand.h"

class TaskPlayer {
 public:
  virtual ~TaskPlayer() = default;
  virtual bool AnswerWrong() = 0;  // exactly one mistake; false where none can be made
  virtual void AnswerRight() = 0;  // from any state

  Hand* app = nullptr;
  bool tapsTwice = false;
  Ref<ScrollingConceptManager> page;
  Ref<Layout> layout;
  Ref<Element> element;  // empty for a layout that is marked as a whole

  using Maker = std::unique_ptr<TaskPlayer> (*)();
  static bool Add(const std::vector<std::string>& types, Maker make);
  static std::unique_ptr<TaskPlayer> Of(const std::string& type);  // null when there is none

 protected:
  void Tap(const Hand::Target& target);  // and waits for what it sets moving
  void Check() { Tap(page->toolbox->gradeButton); }
  void Reset() { Tap(page->toolbox->resetButton); }
};

#define TASK_PLAYER(Player, ...)                        \
  [[maybe_unused]] static const bool Player##IsListed = \
      TaskPlayer::Add({__VA_ARGS__}, []() -> std::unique_ptr<TaskPlayer> { return std::make_unique<Player>(); });

// Drags the page, beside its layouts, until the object is in the middle of the room above the toolbox, or the page goes
// no further. Says whether all of it can be seen then.
bool ScrollTo(Hand& app, ScrollingConceptManager& page, const SceneObject& target);
// Until the page stands and its title dialog is closed.
Ref<ScrollingConceptManager> WaitForLesson(Hand& app);
