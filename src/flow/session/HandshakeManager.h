// The bridge to a web page that shows the app inside itself: the page signs users in, hands over what to play, and
// hears how it went. docs/embedding.md tells it from the page's side.
//
// Whoever reaches the entry points can sign users in. So they are no layout actions, no link leads here, and only pages
// that stand in the deployment settings are heard or answered. Without such a page the calls to it do nothing.
#pragma once

#include <string>
#include <vector>

#include "data/records/Question.h"
#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"
#include "engine/values/Json.h"

class HandshakeManager : public Component {
 public:
  static Ref<HandshakeManager> Instance;

  void Begin();  // the start of the app
  // Any page can show the app inside itself. Only for one that may speak does the child wait.
  static bool MayBeDirected();

  // --- From the page. `data` is one of the records below, as JSON.
  Task<void> AttemptHandshake();  // says that the app listens, and after a while lets it start by itself
  Task<void> WebLogin(std::string data);
  void SwitchAppWebLogin(const std::string& data);
  Task<void> SwitchUser(std::string data);
  Task<void> NoLogin();
  void ClassCode();
  Task<void> ReceiveQuestionData(std::string data);
  Task<void> ReceiveConceptData(std::string data);
  void StopAllAudio();
  void EnableAppKeyboardInput(const std::string& status) {}

  // --- To the page
  void CloseAppWrapper() { Tell("CloseAppWrapper"); }
  void TriggerModalOnWebpage(int stars) { Tell("TriggerModalOnWebpage", {{"stars", stars}}); }
  void TriggerSchoolsModalOnWebpage(int stars) { Tell("TriggerSchoolsModalOnWebpage", {{"stars", stars}}); }
  void SwitchAppWrapper(const std::string& username, const std::string& apiToken, const std::string& userId,
                        const std::string& userType, const std::string& product);
  void NotifyLearningZoneHasLoaded() { Tell("NotifyLearningZoneHasLoaded"); }
  void NotifyExerciseHasEnded(const std::string& exercise, int correct, int questions);

  struct WebLoginResponse {
    std::string username;  // of a parent the id
    std::string apiToken;
    std::string loginToken;  // for one sign-in, in place of the two
    int32_t userType = 0;    // Constants::UserTypes; all but Parent are students
    RECORD(username, apiToken, loginToken, userType)
  };
  struct QuestionDataResponse {
    std::vector<int64_t> questionIDs;
    bool autoLoadNextScene = false, enableCheat = false;
    int32_t productId = 0;
    RECORD(questionIDs, autoLoadNextScene, enableCheat, productId)
  };
  struct ConceptDataResponse {
    int32_t conceptId = 0, productId = 0;
    bool autoLoadNextScene = false, enableCheat = false, enableDevConcepts = false, allQuestions = false;
    RECORD(conceptId, productId, autoLoadNextScene, enableCheat, enableDevConcepts, allQuestions)
  };

  Task<void> AuthenticateStudent(WebLoginResponse data);
  Task<void> LoadQuestionScene();
  Task<void> LoadConceptExplanationScene();

  bool loginAttempted = false;
  bool receivedFunctionCallFromWeb = false;
  std::vector<Question> questionList;
  bool obtainedQuestions = false;  // questionList is ready
  int conceptId = -1;

  void Awake() override;
  void Update() override;  // hears the page

 private:
  using Members = std::initializer_list<std::pair<std::string_view, Json>>;
  static void Tell(const char* call, Members data = {});
  Task<void> StartByItself();
  void BeginSignIn();
  Task<void> UntilQuestionsCanBeShown();
};
