// Messages between the app and the web page around it. In both directions, they look like this:
//
//   {"call": "WebLogin", "data": {"username": "sam7", "apiToken": "…", "userType": 4}}
#include <algorithm>
#include <map>
#include <set>

#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "engine/scenes/HostPage.h"
#include "engine/values/Log.h"
#include "flow/AppDelegate.h"
#include "flow/session/HandshakeManager.h"

namespace page_messages {

using Entry = void (*)(HandshakeManager& app, const std::string& data);

const std::map<std::string, Entry> entries = {
    {"AttemptHandshake", [](HandshakeManager& app, const std::string&) { app.AttemptHandshake(); }},
    {"WebLogin", [](HandshakeManager& app, const std::string& data) { app.WebLogin(data); }},
    {"SwitchAppWebLogin", [](HandshakeManager& app, const std::string& data) { app.SwitchAppWebLogin(data); }},
    {"SwitchUser", [](HandshakeManager& app, const std::string& data) { app.SwitchUser(data); }},
    {"NoLogin", [](HandshakeManager& app, const std::string&) { app.NoLogin(); }},
    {"ClassCode", [](HandshakeManager& app, const std::string&) { app.ClassCode(); }},
    {"ReceiveQuestionData", [](HandshakeManager& app, const std::string& data) { app.ReceiveQuestionData(data); }},
    {"ReceiveConceptData", [](HandshakeManager& app, const std::string& data) { app.ReceiveConceptData(data); }},
    {"LoadQuestionScene", [](HandshakeManager& app, const std::string&) { app.LoadQuestionScene(); }},
    {"LoadConceptExplanationScene",
     [](HandshakeManager& app, const std::string&) { app.LoadConceptExplanationScene(); }},
    {"StopAllAudio", [](HandshakeManager& app, const std::string&) { app.StopAllAudio(); }},
    {"EnableAppKeyboardInput",
     [](HandshakeManager& app, const std::string& data) { app.EnableAppKeyboardInput(data); }},
};

// The calls that turn a small flavour into the whole app.
const std::set<std::string> signIns = {"WebLogin", "SwitchAppWebLogin", "SwitchUser", "ClassCode"};

// Handles a message from the page, but never logs its content, which may include a token.
void HandlePageMessage(HandshakeManager& app, const HostPage::Message& message) {
  const bool isAllowed = std::ranges::count(Deployment::Get().embeddingPages, message.origin) > 0;
  if (!isAllowed)
    return Log::Warning("Ignoring a message from a web page that is not in the deployment's embeddingPages");

  try {
    const Json content = Json::Parse(message.text);
    const auto entry = entries.find(content.Get("call", ""));
    if (entry == entries.end()) return Log::Warning("The web page made a call that the app doesn't know");
    if (signIns.contains(entry->first)) {
      const bool isLaunching = HostPage::LaunchFullApp(message);
      if (isLaunching) return;  // the whole app will handle the message
    }
    entry->second(app, content["data"].Write());
  } catch (const JsonError& error) {
    Log::Warning("The web page's message can't be read: {}", error.what());
  }
}

}  // namespace page_messages

void HandshakeManager::Begin() {
  if (const auto first = HostPage::TakeHandedOverMessage()) page_messages::HandlePageMessage(*this, *first);
  if (!receivedFunctionCallFromWeb) AttemptHandshake();
}

void HandshakeManager::Update() {
  if (!AppDelegate::Instance || !AppDelegate::Instance->isReady) return;
  while (auto message = HostPage::TakeMessage()) page_messages::HandlePageMessage(*this, *message);
}

// Sends a message to each allowed page. The browser only delivers it if the page around the app has that origin.
void HandshakeManager::SendCallToHostPage(const char* call, Members data) {
  if (!HostPage::Exists()) return;
  const std::string text = Json::Object({{"call", call}, {"data", Json::Object(data)}}).Write();
  for (const std::string& page : Deployment::Get().embeddingPages) HostPage::Send(page, text);
}

void HandshakeManager::SwitchAppWrapper(const std::string& username, const std::string& apiToken,
                                        const std::string& userId, const std::string& userType,
                                        const std::string& product) {
  SendCallToHostPage("SwitchAppWrapper", {{"username", username},
                                          {"apiToken", apiToken},
                                          {"userId", userId},
                                          {"userType", userType},
                                          {"product", product}});
}

void HandshakeManager::NotifyExerciseHasEnded(const std::string& exercise, int correct, int questions) {
  SendCallToHostPage("NotifyExerciseHasEnded", {{"productId", BuildSettings::Instance->productId},
                                                {"exercise", exercise},
                                                {"correct", correct},
                                                {"questions", questions}});
}
