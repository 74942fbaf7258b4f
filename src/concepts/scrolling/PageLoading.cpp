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
#include "flow/FlowConnections.h"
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
  if (build.productId == Constants::SPELL) responseIcon->SetPicture(iconKS);
  else if (build.productId == Constants::ENGLISH) responseIcon->SetPicture(iconKE);
  else responseIcon->SetPicture(iconKM);
  conceptDetails->object->SetActive(build.isDevelopmentEnabled);

  if (!isHelpMenu) {  // the help menu is part of the question screen, which sets this hook itself
    AppHooks::StopReadingAloud = [lesson = Ref(this)] {
      if (lesson) lesson->StopReading();
    };
  }

  const bool hasLesson = SceneParameters::conceptId >= 1;
  const bool hasEarnedStars = SceneParameters::conceptStars != 0;
  if (!isHelpMenu && hasLesson && !hasEarnedStars) LoadConcept(SceneParameters::conceptId);
}

// If the help menu was closed before the page was complete, loads the page again.
void ScrollingConceptManager::OnEnable() {
  if (pendingConceptId) LoadConcept(pendingConceptId);
}

void ScrollingConceptManager::OnDisable() { glide.Complete(); }

Task<void> ScrollingConceptManager::LoadConcept(int conceptId) {
  return LoadLesson(conceptId, Util::LoadConceptFromS3(conceptId, /*scrollingConcept=*/true));
}

Task<void> ScrollingConceptManager::LoadLesson(int conceptId, Task<TextAsset> pendingDocument) {
  ++loads;
  const int thisLoad = loads;
  pendingConceptId = conceptId;
  ResetForLoading();
  const TextAsset document = co_await pendingDocument;
  if (thisLoad != loads) co_return;  // another lesson has been asked for in the meantime
  std::optional<ConceptData> lesson = ParseConceptData(document, conceptId);
  if (!lesson) co_return HandleMissingLesson();

  conceptData = std::move(*lesson);
  country = ConceptAudio::GetCountry(conceptId);
  isUSConcept = Util::GetCurriculumForConceptId(std::to_string(conceptId)) == "usa";
  const char* bucketName = BuildSettings::Instance->useTestBuckets ? "STAGE" : "PROD";
  conceptDetails->SetText(fmt::format("{}\n{}\n{}", conceptId, Constants::conceptVersion, bucketName));

  co_await LoadGlossaryAsync();
  if (thisLoad != loads || !object->IsActive()) co_return;  // if the page is hidden, OnEnable will load it again
  ClearPage();
  building = ProcessConceptData();
}

void ScrollingConceptManager::ResetForLoading() {
  building.Stop();
  focusing.Stop();
  glide.Complete();

  ConceptLoaded = false;
  visibleContent->SetOpacity(0);
  SetInputEnabled(false);
  noLessonMessage->SetActive(false);
  const BuildSettings& build = *BuildSettings::Instance;
  menuButton->SetActive(!isHelpMenu && !build.previewExtrasBuild && !build.sampleQuestionsBuild);
  helloLabel->object->SetActive(!isHelpMenu);
  helloLabel->SetText(FormatWithName(Terms::messageHi(), UserManager::DisplayName()));

  sections.clear();
  CurrentStars = 0;
  ResetSpeech();
  star->SetActive(false);
}

void ScrollingConceptManager::ClearPage() {
  CloseGlossary();
  for (const Ref<Layout>& layout : page->GetAllInSubtree<Layout>(true)) Destroy(layout->object);
  for (const Ref<SceneObject>& child : overlayArea->Children()) {
    if (auto overlay = child->Get<Overlay>()) overlay->SetActive(false);
  }
  if (defaultHeaderSize == 0) defaultHeaderSize = header->Height();
  header->SetHeight(defaultHeaderSize);  // the last lesson may have needed a taller header
  SizeScrollbar();
}

void ScrollingConceptManager::SizeScrollbar() {
  // The bar is in the middle of the screen, so it must leave the height of the response free at both ends.
  constexpr float maxBarLength = 575, arrowsRoom = 288;
  const float lengthBelowResponse = 0.95f * (object->Height() - 2 * ResponseBottom());
  const float lengthBetweenArrows = object->Height() - arrowsRoom;
  scrollbar->SetHeight(std::min({lengthBelowResponse, lengthBetweenArrows, maxBarLength}));
  LayoutNow(*scrollbar);
}

void ScrollingConceptManager::HandleMissingLesson() {
  pendingConceptId = 0;
  if (isHelpMenu) return noLessonMessage->SetActive(true);
  SceneParameters::conceptStars = 0;
  SceneParameters::conceptTimeTaken = 0;
  SceneParameters::LoadSceneWithExistingParameters("Questions");
}

void ScrollingConceptManager::SetInputEnabled(bool on) {
  visibleContent->catchesTouches = on;
  visibleContent->interactable = on;
}

Culture ScrollingConceptManager::ConceptCultureInfo() const {
  if (country == "usa") return Culture("en-US");
  if (country == "esp") return Culture("es-ES");
  if (country == "br") return Culture("pt-BR");
  return Culture("en-GB");
}

std::string ScrollingConceptManager::FormatAsLatex(const std::string& input) {
  static const Pattern fraction(R"((\d+) *\/ *(\d+))");
  auto toStacked = [](const Pattern::Match& found) { return "\\(\\cfrac {" + found[1] + "}{" + found[2] + "}\\)"; };
  std::string text = fraction.Replace(input, toStacked);
  text = Chars::ReplaceAll(text, "$", "\\$");
  return Chars::ReplaceAll(text, "%", "\\%");
}

std::string ScrollingConceptManager::FormatAsPlainText(const std::string& input) {
  static const Pattern stackedFraction(R"(\\\( *\\cfrac *\{(\d+)\} *\{(\d+)\} *\\\))");
  std::string text = stackedFraction.Replace(input, "$1/$2");
  text = Chars::ReplaceAll(text, "\\$", "$");
  return Chars::ReplaceAll(text, "\\%", "%");
}
