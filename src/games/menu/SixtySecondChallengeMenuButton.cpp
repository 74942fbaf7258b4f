// The challenge button in the main menu's drawer. In the times tables app, it replaces the games button.
#include "core/BuildSettings.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "localisation/terms/numbergames.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "ui/dialogs/OkPopup.h"

class SixtySecondChallengeMenuButton : public Component {
 public:
  OptionalRef<OkPopup> challengeLockedPopup;  // in the main menu
  Event<> onOpenAllowed;                      // in the main menu, this calls OpenChallenge

  void MenuButtonOnClick() {
    const Json tables = CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData);
    if (tables.IsNull()) return ShowLockedPopup(Terms::messageYouMustLearnTablesBeforeSixtySecond());
    for (int table = 1; table <= 12; ++table) {
      if (!tables[std::to_string(table)].Get("locked", true)) return onOpenAllowed.Call();
    }
    ShowLockedPopup(Terms::messageOpenATableFirst());
  }
  void OpenChallenge() { SceneParameters::LoadScene("SixtySecondChallenge", {.exercise = ExerciseNames::challenge}); }

  void Start() override { object->SetActive(BuildSettings::IsCurrentProduct(Constants::TABLES)); }

  FIELDS(challengeLockedPopup, onOpenAllowed)
  ACTIONS(MenuButtonOnClick, OpenChallenge)

 private:
  void ShowLockedPopup(const std::string& reason) {
    challengeLockedPopup->ShowPopup(
        {.title = Format(Terms::messageXLocked(), Terms::labelChallenge()), .message = reason});
  }
};
COMPONENT(SixtySecondChallengeMenuButton)
