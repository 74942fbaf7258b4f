// One of the views of the main menu. Its content is loaded when it is first needed:
//
//   class LearningZone : public MainMenuView {
//     Task<void> OnLoad() override;
//   };
//
// The layout file puts it on the view's own object:  <view name="LearnView" component="LearningZone"> … </view>
#pragma once

#include "engine/tasks/Task.h"
#include "engine/widgets/Button.h"
#include "ui/Callback.h"

class MainMenuView : public Component {
 public:
  // Opens the drawer. The learning zone's is hidden in the layout file until the menu is ready.
  Optional<Button> mainMenuButton;
  bool loaded = false;  // cleared, the next Load does everything again

  Task<void> Load();
  virtual Task<void> OnLoad() { return {}; }
  // Before the menu opens, from which everything else is reached. A view with something unsaved asks first.
  virtual void AskToLeave(Callback<> leave) { leave.Call(); }
  // Neither behind the open drawer nor being left: what comes up by itself waits for it.
  bool IsInFront() const;

  FIELDS(mainMenuButton)
  ACTIONS(Load)

 private:
  LeftBehind<bool> loading = false;
};
