// Before the challenge, the child chooses between multiplying and dividing.
#include "games/challenge/SixtySecondChallenge.h"
#include "games/sums/Sums.h"
#include "localisation/Terms.h"
#include "state/SceneParameters.h"

class SixtySecondChallengeIntro : public Component {
 public:
  Ref<Button> multiplyButton, divideButton;
  Ref<CTAButton> startButton;
  Ref<SixtySecondChallenge> sixtySecondChallenge;

  void GameModeButtonOnClick(const std::string& mode) {
    sixtySecondChallenge->gameMode = mode;
    multiplyButton->object->Find("face/chosen")->SetActive(mode == Sums::multiply);
    divideButton->object->Find("face/chosen")->SetActive(mode == Sums::divide);
  }
  void LoadMainMenu() { SceneParameters::LoadScene("MainMenu"); }

  void Start() override {
    startButton->Initialise(Terms::labelStartExercise(), CTAButton::ButtonIcon::None,
                            CTAButton::ButtonIcon::ArrowRight);
    GameModeButtonOnClick(Sums::multiply);
  }

  FIELDS(multiplyButton, divideButton, startButton, sixtySecondChallenge)
  ACTIONS(GameModeButtonOnClick, LoadMainMenu)
};
COMPONENT(SixtySecondChallengeIntro)
