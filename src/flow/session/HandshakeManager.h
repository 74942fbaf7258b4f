// The bridge to a web page that embeds the app. The page can sign users in, choose what they play, and find out how it
// went. docs/embedding.md describes the page's side.
//
// Anyone who can call these functions can sign users in. So layouts and links can't call them, and the app only talks
// to pages that are listed in the deployment settings. Without such a page around the app, the calls to it do nothing.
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

  void Begin();  // called when the app starts
  // Returns true if the page around the app may be one that is allowed to control it. Only then does the app wait for
  // the page.
  static bool CanBeControlledByHostPage();

  // --- From the page. `data` is one of the records below, as JSON.
  Task<void> AttemptHandshake();  // tells the page that the app is ready, and starts without it if it doesn't reply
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
  void CloseAppWrapper() { SendCallToHostPage("CloseAppWrapper"); }
  void TriggerModalOnWebpage(int stars) { SendCallToHostPage("TriggerModalOnWebpage", {{"stars", stars}}); }
  void TriggerSchoolsModalOnWebpage(int stars) {
    SendCallToHostPage("TriggerSchoolsModalOnWebpage", {{"stars", stars}});
  }
  void SwitchAppWrapper(const std::string& username, const std::string& apiToken, const std::string& userId,
                        const std::string& userType, const std::string& product);
  void NotifyLearningZoneHasLoaded() { SendCallToHostPage("NotifyLearningZoneHasLoaded"); }
  void NotifyExerciseHasEnded(const std::string& exercise, int correct, int questions);

  struct WebLoginResponse {
    std::string username;  // for a parent, the ID
    std::string apiToken;
    // Can replace a child's `username` and `apiToken`, except in SwitchAppWebLogin. Each token only works once.
    std::string loginToken;
    int32_t userType = 0;  // Constants::UserTypes; all but Parent count as students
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
  bool hasBegunSignIn = false;  // with details from the surrounding page
  bool receivedFunctionCallFromWeb = false;
  std::vector<Question> questionList;
  bool obtainedQuestions = false;  // questionList is ready
  int conceptId = -1;

  void Awake() override;
  void Update() override;  // handles messages from the page

 private:
  using Members = std::initializer_list<std::pair<std::string_view, Json>>;
  static void SendCallToHostPage(const char* call, Members data = {});
  Task<void> StartWithoutHostPage();
  void PrepareSignIn(const std::string& data);
  Task<void> WaitForNewQuestions();
  Task<void> ContinueWithoutQuestions();

  // The data of the page's latest sign-in. A double click sends the same data twice. Then both replies count, because a
  // login token only works the first time.
  std::string latestSignIn;
};
