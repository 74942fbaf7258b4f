// Starts the scene and loads the lesson's document.
#include <fmt/format.h>

#include "concepts/ConceptAudio.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/ui/Layout.h"
#include "engine/values/Clock.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/Log.h"
#include "engine/values/Pattern.h"
#include "localisation/Terms.h"
#include "network/ConceptDocuments.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"

COMPONENT(ScrollingConceptManager)

static std::optional<ConceptData> ParseConceptData(const TextAsset& document, int conceptId) {
  if (!document) return {};
  try {
    return FromJson<ConceptData>(Json::Parse(document.text));
  } catch (const JsonError& problem) {
    Log::Error("The lesson of concept {} is damaged: {}", conceptId, problem.what());
    return {};
  }
}

void ScrollingConceptManager::Start() {
  ReadingPage::Start();
  const BuildSettings& build = *BuildSettings::Instance;
  StartTime = Clock::Now();  // set again once the page has been built, but the child may leave before that
  responseIcon->SetPicture(build.productId == Constants::SPELL     ? iconKS
                           : build.productId == Constants::ENGLISH ? iconKE
                                                                   : iconKM);
  conceptDetails->object->SetActive(build.isDevelopmentEnabled);
  if (isHelpMenu || SceneParameters::conceptId < 1 || SceneParameters::conceptStars != 0) return;
  LoadConcept(SceneParameters::conceptId);
}

// If the help menu was closed before the page was complete, loads the page again.
void ScrollingConceptManager::OnEnable() {
  if (pendingConceptId) LoadConcept(pendingConceptId);
}

void ScrollingConceptManager::OnDisable() { glide.Complete(); }

Task<void> ScrollingConceptManager::LoadConcept(int conceptId) {
  return LoadLessonDocument(conceptId, Util::LoadConceptFromS3(conceptId, true));
}

Task<void> ScrollingConceptManager::LoadLessonDocument(int conceptId, Task<TextAsset> pendingDocument) {
  const int load = ++loads;
  pendingConceptId = conceptId;
  ResetForLoading();
  TextAsset document = co_await pendingDocument;
  if (load != loads) co_return;
  std::optional<ConceptData> read = ParseConceptData(document, conceptId);
  if (!read) co_return HandleMissingLesson();

  conceptData = std::move(*read);
  country = ConceptAudio::GetCountry(conceptId);
  isUSConcept = Util::GetCurriculumForConceptId(std::to_string(conceptId)) == "usa";
  conceptDetails->SetText(fmt::format("{}\n{}\n{}", conceptId, Constants::conceptVersion,
                                      BuildSettings::Instance->useTestBuckets ? "STAGE" : "PROD"));
  co_await LoadGlossaryAsync();
  if (load != loads || !object->IsActive()) co_return;
  ClearPage();
  building = ProcessConceptData();
}

void ScrollingConceptManager::ResetForLoading() {
  const BuildSettings& build = *BuildSettings::Instance;
  building.Stop();
  focusing.Stop();
  glide.Complete();
  ConceptLoaded = false;
  visibleContent->SetOpacity(0);
  SetInputEnabled(false);
  noLessonMessage->SetActive(false);
  menuButton->SetActive(!isHelpMenu && !build.previewExtrasBuild && !build.sampleQuestionsBuild);
  helloLabel->object->SetActive(!isHelpMenu);
  helloLabel->SetText(FormatWithName(Terms::messageHi(), UserManager::DisplayName()));

  sections.clear();
  CurrentStars = 0;
  ResetSpeech();
  star->SetActive(false);
}

void ScrollingConceptManager::ClearPage() {
  constexpr float maxBarLength = 575, arrowsRoom = 288;
  CloseGlossary();
  for (const Ref<Layout>& layout : page->GetAllInSubtree<Layout>(true)) Destroy(layout->object);
  for (const Ref<SceneObject>& child : overlayArea->Children()) {
    if (auto overlay = child->Get<Overlay>()) overlay->SetActive(false);
  }
  if (defaultHeaderSize == 0) defaultHeaderSize = header->Height();
  header->SetHeight(defaultHeaderSize);
  scrollbar->SetHeight(
      std::min({0.95f * (object->Height() - 2 * ResponseBottom()), object->Height() - arrowsRoom, maxBarLength}));
  LayoutNow(*scrollbar);
}

void ScrollingConceptManager::HandleMissingLesson() {
  pendingConceptId = 0;
  if (isHelpMenu) return noLessonMessage->SetActive(true);
  SceneParameters::conceptStars = SceneParameters::conceptTimeTaken = 0;
  SceneParameters::LoadSceneWithExistingParameters("Questions");
}

void ScrollingConceptManager::SetInputEnabled(bool on) {
  visibleContent->catchesTouches = visibleContent->interactable = on;
}

Culture ScrollingConceptManager::ConceptCultureInfo() const {
  return Culture(country == "usa" ? "en-US" : country == "esp" ? "es-ES" : country == "br" ? "pt-BR" : "en-GB");
}

std::string ScrollingConceptManager::FormatAsLatex(const std::string& input) {
  static const Pattern fraction(R"((\d+) *\/ *(\d+))");
  std::string text = fraction.Replace(
      input, [](const Pattern::Match& found) { return "\\(\\cfrac {" + found[1] + "}{" + found[2] + "}\\)"; });
  return Chars::ReplaceAll(Chars::ReplaceAll(text, "$", "\\$"), "%", "\\%");
}

std::string ScrollingConceptManager::FormatAsPlainText(const std::string& input) {
  static const Pattern fraction(R"(\\\( *\\cfrac *\{(\d+)\} *\{(\d+)\} *\\\))");
  return Chars::ReplaceAll(Chars::ReplaceAll(fraction.Replace(input, "$1/$2"), "\\$", "$"), "\\%", "%");
}
