// The twelve times tables as buttons. On the exercise intro, the child chooses one to practise, and can't tap locked
// ones. In the grown-ups' settings, a tap locks or unlocks a table.
#pragma once

#include <string>
#include <vector>

#include "engine/drawing/graphics/Group.h"
#include "ui/buttons/HoverButton.h"
#include "ui/dialogs/AnimatedPopup.h"

// The object's name is the number of its table.
class TablesButton : public HoverButton {
 public:
  static constexpr Color32 lockedColor{105, 229, 155, 255};

  Ref<SceneObject> lockIcon, masteredIcon;

  const std::string& Table() const { return object->name; }
  bool IsPreExercise() const;
  bool Locked() const { return locked; }
  void SetLocked(bool value);
  bool Mastered() const { return mastered; }
  void SetMastered(bool value);

  FIELDS(lockIcon, masteredIcon)

 private:
  bool locked = false, mastered = false;
};

class TablesSelection : public Component {
 public:
  std::vector<Ref<TablesButton>> tablesButtons;
  bool isPreExercise = true;

  void CheckForLockedTables();  // if all tables are locked, unlocks all of them
  void CheckForMasteredTables();
  void UnlockAllTables();
  void RestrictTablesButtonOnClick(const Ref<TablesButton>& selectedTablesButton);
  // Opens the exercise intro with this table.
  void SelectTablesForExercisePressed(const Ref<TablesButton>& selectedTablesButton);

  void Start() override;

  FIELDS(tablesButtons, isPreExercise)

 private:
  Ref<TablesButton> ButtonOf(const std::string& table) const;
};

// TablesSelection as a dialog.
class TablesSelectionModal : public AnimatedPopup {
 public:
  Ref<Group> background;
  Ref<SceneObject> modal;

  void ShowPopup();

  FIELDS(background, modal)
  ACTIONS(ShowPopup, ClosePopup)

 protected:
  SceneObject& Card() const override { return *modal; }
  void SetBackgroundFade(float fraction) override { background->SetOpacity(0.6f * fraction); }
};
