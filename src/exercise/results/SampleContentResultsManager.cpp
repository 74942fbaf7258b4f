#include <cmath>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/content/AssetManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "flow/session/HandshakeManager.h"
#include "localisation/Terms.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/SceneParameters.h"
#include "state/document/DayAndSeason.h"

// The end of the sample questions on a web page: how they went, and the way to an account. Nothing is recorded.
class SampleContentResultsManager : public Component {
 public:
  Ref<AudioSource> fanfareSound;
  Ref<Image> banner, bannerBorder;
  Ref<Text> title, trophyScore, score, stars, accuracy, time;
  Color englishBannerColor, englishBannerBorderColor, mathsBannerColor, mathsBannerBorderColor;

  void Start() override {
    ShowLabels();
    const bool isEnglish = BuildSettings::IsProduct(Constants::ENGLISH);
    banner->SetColor(isEnglish ? englishBannerColor : mathsBannerColor);
    bannerBorder->SetColor(isEnglish ? englishBannerBorderColor : mathsBannerBorderColor);
    AssessmentManager::ClearConceptCache();
    AssetManager::ReleaseQuestionSprites();
    AssetManager::ReleaseQuestionAudio();
    fanfareSound->Play();
  }

  void CreateAccountClicked() {
    if (HandshakeManager::Instance) HandshakeManager::Instance->TriggerModalOnWebpage(correctAnswerCount);
    OpenUnlessInWebPage(Util::GetParentDashboardUrl() + "/login");
  }
  void CreateSchoolsAccountClicked() {
    if (HandshakeManager::Instance) HandshakeManager::Instance->TriggerSchoolsModalOnWebpage(correctAnswerCount);
    OpenUnlessInWebPage(Constants::teacherLoginUrl());
  }

  FIELDS(fanfareSound, banner, bannerBorder, title, trophyScore, score, stars, accuracy, time, englishBannerColor,
         englishBannerBorderColor, mathsBannerColor, mathsBannerBorderColor)
  ACTIONS(CreateAccountClicked, CreateSchoolsAccountClicked)

 private:
  int correctAnswerCount = 0;

  // A page around the app has dialogs of its own for this.
  static void OpenUnlessInWebPage(const std::string& address) {
    if (!HandshakeManager::Instance || !HandshakeManager::Instance->receivedFunctionCallFromWeb) Util::OpenURL(address);
  }

  void ShowLabels() {
    const size_t asked = SceneParameters::responses.size();
    int64_t seconds = 0;
    for (const QuestionResponse& response : SceneParameters::responses) {
      correctAnswerCount += response.IsCorrect();
      seconds += response.timeTaken;
    }
    title->SetText(Format(Terms::titleSampleContentResults(), {{"%d", correctAnswerCount}}));
    trophyScore->SetText(std::to_string(correctAnswerCount));
    stars->SetText(std::to_string(correctAnswerCount));
    score->SetText(fmt::format("{} / {}", correctAnswerCount, asked));
    accuracy->SetText(fmt::format("{}%", asked == 0 ? 0 : std::lrint(float(correctAnswerCount) / asked * 100)));
    time->SetText(fmt::format("{}s", seconds));
  }
};
COMPONENT(SampleContentResultsManager)
