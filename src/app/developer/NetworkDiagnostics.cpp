#include "app/developer/NetworkDiagnostics.h"

#include <fmt/format.h>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "flow/AppDelegate.h"
#include "localisation/Terms.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"

COMPONENT(NetworkDiagnostics)

void NetworkDiagnostics::Start() {
  backButton->Initialise(Terms::labelBack(), CTAButton::ButtonIcon::ArrowLeft);
  RunConnectionTests();
}

Task<void> NetworkDiagnostics::RunConnectionTests() {
  // Creating the tasks starts all checks at the same time.
  const std::vector<Task<Failure>> checks = {
      TestConnectionApi(),   TestConnectionGraphQl(),    TestConnectionCatalogue(),   TestConnectionLessons(),
      TestConnectionAudio(), TestConnectionAudioSpell(), TestConnectionAudioLessons()};
  for (const Task<Failure>& check : checks) {
    const Failure failure = co_await check;
    if (failure) errors.push_back(*failure);
  }
  if (errors.empty()) resultsContainerSuccess->SetActive(true);
  else ShowErrors();
}

void NetworkDiagnostics::ShowErrors() {
  resultsContainerError->SetActive(true);
  for (size_t i = 0; i < errors.size(); ++i) {
    Ref<SceneObject> row = Duplicate(*networkErrorRow);
    row->Find("ErrorNumber")->Get<Text>()->SetText(std::to_string(i + 1));
    row->Find("ErrorText")->Get<Text>()->SetText(errors[i]);
    row->SetActive(true);
  }
}

void NetworkDiagnostics::OnBackButtonPressed() {
  if (UserManager::student) SceneParameters::LoadScene("MainMenu");
  else AppDelegate::Instance->DetermineLoginState();
}

// --- The checks

Task<NetworkDiagnostics::Failure> NetworkDiagnostics::Check(std::function<WebRequest()> makeRequest,
                                                            Ref<SceneObject> successImage, Ref<SceneObject> failImage) {
  WebReply reply;
  try {
    reply = co_await Web::Send(makeRequest());
  } catch (const std::exception& error) {
    reply.error = error.what();
  }

  if (reply.Succeeded()) {
    successImage->SetActive(true);
    co_return std::nullopt;
  }
  failImage->SetActive(true);
  co_return fmt::format("{} ({})", reply.error, reply.status);
}

static std::function<WebRequest()> FileRequest(std::string (*folder)(), const char* file) {
  return [=] { return WebRequest::Get(folder() + "/" + file); };
}

static std::string ContentCatalogueUrl() {
  const Deployment& deployment = Deployment::Get();
  const bool isTest = BuildSettings::Instance->useTestBuckets;
  return Deployment::Address(isTest ? deployment.contentTestCatalogue : deployment.contentCatalogue, "");
}

static WebRequest QuestionsRequest() {
  constexpr char query[] = R"(query ($id: ID!) {
  concept: conceptById(id: $id) {
    questions {
      id
      concept_id
      question_number
      question
      question_type
      a
      b
      c
      d
      show_hide
      hint
      updated_at
    }
  }
})";
  const Deployment& deployment = Deployment::Get();
  Json request = Json::Object({{"query", query}, {"variables", Json::Object({{"id", 1001}})}});
  return WebRequest::PostJson(Deployment::Address(deployment.contentApi, "/graphql"), request.WriteIndented(),
                              {{"Content-Type", "application/json"},
                               {"Accept", "application/json"},
                               {"Authorization", "Bearer " + deployment.contentApiToken}});
}

Task<NetworkDiagnostics::Failure> NetworkDiagnostics::TestConnectionApi() {
  auto makeRequest = [] { return WebRequest::Get(BuildSettings::Instance->internetConnectivityUrl); };
  return Check(makeRequest, successImageApi, failImageApi);
}
Task<NetworkDiagnostics::Failure> NetworkDiagnostics::TestConnectionGraphQl() {
  return Check(QuestionsRequest, successImageGraphQl, failImageGraphQl);
}
Task<NetworkDiagnostics::Failure> NetworkDiagnostics::TestConnectionCatalogue() {
  return Check(FileRequest(ContentCatalogueUrl, "network_diagnostics.txt"), successImageCatalogue, failImageCatalogue);
}
Task<NetworkDiagnostics::Failure> NetworkDiagnostics::TestConnectionLessons() {
  return Check(FileRequest(Constants::ConceptBucket, "network_diagnostics.txt"), successImageLessons, failImageLessons);
}
Task<NetworkDiagnostics::Failure> NetworkDiagnostics::TestConnectionAudio() {
  return Check(FileRequest(Constants::TTSBucket, "network_diagnostics.mp3"), successImageAudio, failImageAudio);
}
Task<NetworkDiagnostics::Failure> NetworkDiagnostics::TestConnectionAudioSpell() {
  return Check(FileRequest(Constants::TTSBucketSpell, "network_diagnostics.mp3"), successImageKelvraSpellAudio,
               failImageKelvraSpellAudio);
}
Task<NetworkDiagnostics::Failure> NetworkDiagnostics::TestConnectionAudioLessons() {
  return Check(FileRequest(Constants::TTSConceptBucket, "network_diagnostics.mp3"), successImageLessonsAudio,
               failImageLessonsAudio);
}
