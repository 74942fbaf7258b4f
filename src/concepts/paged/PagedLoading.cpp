// Loads a concept's document and builds its pages.
#include "concepts/ConceptAudio.h"
#include "concepts/paged/PageBuilder.h"
#include "concepts/paged/PagedConceptManager.h"
#include "core/BuildSettings.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Log.h"
#include "network/ConceptDocuments.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(PagedConceptManager)

using CEStructures::Explanation;

// If this device knows that the child has completed the lessons' walkthrough, saves that to their state, so that their
// other devices know about it, too.
static void MigrateWalkthroughFlag() {
  const std::string student = UserManager::student ? std::to_string(UserManager::student->id) : "";
  if (StoredSettings::GetNumber(student + "walkthroughconceptExplanation") != 1) return;
  Json completed = CurrentStateManager::GetJsonProperty(StateKeys::walkthroughsCompleted);
  if (completed.Has("conceptExplanation")) return;
  if (!completed.IsObject()) completed = Json::Object();
  completed.Set("conceptExplanation", 1);
  CurrentStateManager::SetJsonProperty(StateKeys::walkthroughsCompleted, completed);
}

static std::optional<Explanation> ParseExplanation(const std::string& text, int conceptId) {
  try {
    auto document = FromJson<Explanation>(Json::Parse(text));
    if (!document.pages.empty()) return document;
    Log::Error("The lesson of concept {} has no pages", conceptId);
  } catch (const JsonError& error) {
    Log::Error("The lesson of concept {} can't be read: {}", conceptId, error.what());
  }
  return {};
}

Task<bool> PagedConceptManager::LoadConcept(int conceptId, bool comprehension) {
  Clear();
  const int thisLoad = loadNumber;
  isComprehension = comprehension;
  conceptCountry = ConceptAudio::GetCountry(conceptId);
  SetUpDeveloperDetails(conceptId);
  MigrateWalkthroughFlag();
  ListenToSpeaker();

  const TextAsset text = co_await Util::LoadConceptFromS3(conceptId, /*scrollingConcept=*/false);
  if (thisLoad != loadNumber || !text) co_return false;
  const auto document = ParseExplanation(text.text, conceptId);
  if (!document) co_return false;
  Build(*document);
  const int storyPage = PageCount() - 1;  // in a lesson with a story, the story is the last page
  ShowPage(isComprehension ? storyPage : 0);

  // Waits five seconds at most. On a slow network, the rest loads while the child is playing.
  co_await Util::AwaitWithTimeOut(this, [load = LoadAudio(AudioKeysInLoadOrder())] { return !load.IsRunning(); }, 5);
  if (thisLoad != loadNumber) co_return false;
  SetCanvasEnabled(true);
  PlayCurrentPageTTSIfAutomatic();
  co_return true;
}

void PagedConceptManager::Clear() {
  ++loadNumber;
  StopTTS();
  SetCanvasEnabled(false);
  if (pickerModal) pickerModal->Hide();

  scroll->content = pageTemplate;
  for (const Page& page : std::exchange(pages, {})) Destroy(page.object);
  for (const Ref<Group>& button : std::exchange(pageButtons, {}))
    if (button) Destroy(button->object);
  events.clear();
  totalStars = 0;
}

void PagedConceptManager::SetCanvasEnabled(bool live) {
  canvas->SetOpacity(live ? 1 : 0);
  canvas->interactable = live;
  canvas->catchesTouches = live;
}

void PagedConceptManager::SetUpDeveloperDetails(int conceptId) {
  if (!conceptDetails) return;
  conceptDetails->SetActive(BuildSettings::Instance->isDevelopmentEnabled);
  conceptVersionText->SetText(std::string(Constants::conceptVersionFallback));  // the format of paged lessons
  conceptIdText->SetText(std::to_string(conceptId));
  s3BucketText->SetText(BuildSettings::Instance->useTestBuckets ? "STAGE" : "PROD");
}

void PagedConceptManager::ListenToSpeaker() {
  if (!speaker) return;
  speaker->onClick.RemoveListenersOf(this);  // of the last lesson
  speaker->onClick.Add(this, [this] { PlayCurrentPageTTS(); });
}

void PagedConceptManager::Build(const Explanation& document) {
  events = document.events;
  for (CEStructures::CEEvent& event : events) event.spokenTextKeys = GetAudioKeys(event.spokenText);
  totalStars = int(std::ranges::count_if(events, &CEStructures::CEEvent::earnStar));
  for (const CEStructures::ACDPage& page : document.pages) AddPage(page);
}

void PagedConceptManager::AddPage(const CEStructures::ACDPage& record) {
  const int index = PageCount();
  const Ref<SceneObject> page = Duplicate(*pageTemplate);
  page->name = "Page" + std::to_string(index + 1);
  pages.push_back({page});
  paged::BuildPage(*this, *page, record);

  const Ref<SceneObject> button = Instantiate(pageButtonTemplate, pageButtonGroup.Get());
  button->name = page->name;
  button->Get<Button>()->onClick.Add(this, [this, index] {
    const bool arePagesVisible = canvas->interactable;  // they aren't while waiting for their speech
    if (arePagesVisible) ShowPage(index);
  });
  pageButtons.push_back(button->Get<Group>());
}
