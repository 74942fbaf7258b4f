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
  // Opens the drawer. The learning zone's button is hidden in the layout file until the menu is ready.
  OptionalRef<Button> mainMenuButton;
  bool loaded = false;  // set this to false to make `Load` load the content again

  Task<void> Load();
  virtual Task<void> OnLoad() { return {}; }
  // Called before the menu opens, because the user may be about to leave this view. A view with unsaved changes can
  // override this to ask about them first, and call `leave` afterwards.
  virtual void ConfirmLeave(Callback<> leave) { leave.Call(); }
  // Returns true if the view is open and the drawer is closed. Anything that pops up by itself waits for this.
  bool IsInFront() const;

  FIELDS(mainMenuButton)
  ACTIONS(Load)

 private:
  ResetOnCopy<bool> loading = false;
};
