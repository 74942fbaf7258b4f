// Answers one task of a scrolling lesson as a child would. Each kind of task has its own player, next to its tests:
//
//   class ClockPlayer : public TaskPlayer {
//     bool AnswerWrong() override { SetHands(element->record.finalValue + 60); Check(); return true; }
//     void AnswerRight() override { SetHands(element->record.finalValue); Check(); }
//   };
//   TASK_PLAYER(ClockPlayer, "clock")
//
// A player takes the answer from the record and from what's visible, never from what the task itself has computed, and
// acts only through `app`. The task is in the middle of the view when the player starts. A table's player also fills
// the boxes in the table.
#pragma once

#include <memory>

#include "concepts/scrolling/ScrollingConceptManager.h"
#include "driver/Hand.h"

class TaskPlayer {
 public:
  virtual ~TaskPlayer() = default;
  virtual bool AnswerWrong() = 0;  // makes exactly one mistake; returns false if the task doesn't allow any
  virtual void AnswerRight() = 0;  // must work from any state

  Hand* app = nullptr;
  bool tapsTwice = false;
  Ref<ScrollingConceptManager> page;
  Ref<Layout> layout;
  Ref<Element> element;  // null if the layout is marked as a whole

  using Maker = std::unique_ptr<TaskPlayer> (*)();
  static bool Add(const std::vector<std::string>& types, Maker make);
  static std::unique_ptr<TaskPlayer> Of(const std::string& type);  // returns null if there's no player for this type

 protected:
  void Tap(const Hand::Target& target);  // taps, and waits until everything has stopped moving
  void Check() { Tap(page->toolbox->gradeButton); }
  void Reset() { Tap(page->toolbox->resetButton); }
};

#define TASK_PLAYER(Player, ...)                        \
  [[maybe_unused]] static const bool Player##IsListed = \
      TaskPlayer::Add({__VA_ARGS__}, []() -> std::unique_ptr<TaskPlayer> { return std::make_unique<Player>(); });

// Drags the page, next to its layouts, until the object is in the middle of the space above the toolbox, or until the
// page won't go any further. Returns true if the whole object is then visible.
bool ScrollTo(Hand& app, ScrollingConceptManager& page, const SceneObject& target);
// Waits until the page has loaded, and closes its title dialog. Returns null if it doesn't load.
Ref<ScrollingConceptManager> WaitForLesson(Hand& app);
