#include <algorithm>
#include <cmath>

#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/scenes/HostPage.h"
#include "engine/text/Text.h"
#include "exercise/ExerciseAssets.h"
#include "flow/AppDelegate.h"
#include "flow/session/FlavourConnections.h"
#include "flow/session/HandshakeManager.h"
#include "localisation/Terms.h"
#include "state/SceneParameters.h"

// The results of the sample questions, and the buttons to continue. If a web page controls the app, they hand over to
// that page. Otherwise, they open the whole app. Nothing is recorded.
class SampleContentResultsManager : public Component {
 public:
  Ref<AudioSource> fanfareSound;
  Ref<Image> banner, bannerBorder;
  Ref<SceneObject> accountButtons, startLearningButton;
  Ref<Text> title, trophyScore, score, stars, accuracy, time;
  Color englishBannerColor, englishBannerBorderColor, mathsBannerColor, mathsBannerBorderColor;

  void Start() override {
    const std::vector<QuestionResponse>& responses = SceneParameters::responses;
    correctAnswerCount = int(std::ranges::count_if(responses, &QuestionResponse::IsCorrectOnFirstAttempt));
    SetLabelTexts();
    accountButtons->SetActive(IsControlledByWebPage() && Deployment::Get().hasAccounts);
    startLearningButton->SetActive(!accountButtons->ActiveSelf());
    const bool isEnglish = BuildSettings::IsCurrentProduct(Constants::ENGLISH);
    banner->SetColor(isEnglish ? englishBannerColor : mathsBannerColor);
    bannerBorder->SetColor(isEnglish ? englishBannerBorderColor : mathsBannerBorderColor);
    ReleaseExerciseAssets();
    fanfareSound->Play();
  }

  void CreateAccountClicked() { HandshakeManager::Instance->TriggerModalOnWebpage(correctAnswerCount); }
  void CreateSchoolsAccountClicked() { HandshakeManager::Instance->TriggerSchoolsModalOnWebpage(correctAnswerCount); }
  void StartLearning() {
    if (IsControlledByWebPage()) return CreateAccountClicked();
    if (HostPage::LaunchFullApp()) return;
    AppHooks::LeaveFlavour();
    AppDelegate::Instance->DetermineLoginState();
  }

  FIELDS(fanfareSound, banner, bannerBorder, accountButtons, startLearningButton, title, trophyScore, score, stars,
         accuracy, time, englishBannerColor, englishBannerBorderColor, mathsBannerColor, mathsBannerBorderColor)
  ACTIONS(CreateAccountClicked, CreateSchoolsAccountClicked, StartLearning)

 private:
  int correctAnswerCount = 0;

  static bool IsControlledByWebPage() {
    return HandshakeManager::Instance && HandshakeManager::Instance->receivedFunctionCallFromWeb;
  }

  void SetLabelTexts() {
    const size_t asked = SceneParameters::responses.size();
    int64_t seconds = 0;
    for (const QuestionResponse& response : SceneParameters::responses) seconds += response.timeTaken;
    title->SetText(Format(Terms::titleSampleContentResults(), {{"%d", correctAnswerCount}}));
    trophyScore->SetText(std::to_string(correctAnswerCount));
    stars->SetText(std::to_string(correctAnswerCount));
    score->SetText(fmt::format("{} / {}", correctAnswerCount, asked));
    accuracy->SetText(fmt::format("{}%", asked == 0 ? 0 : std::lrint(float(correctAnswerCount) / asked * 100)));
    time->SetText(Format(Terms::labelShortSeconds(), seconds));
  }
};
COMPONENT(SampleContentResultsManager)
