// The glossary: words that the page explains when the child taps them.
#include <fmt/format.h>

#include <algorithm>

#include "concepts/elements/text/GlossaryToggle.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "concepts/scrolling/around/GlossaryPopup.h"
#include "core/BuildSettings.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/Log.h"
#include "network/ConceptDocuments.h"

namespace PageGlossary {

using Term = GlossaryData::GlossaryTerm;

std::string StagesOf(const Term& entry) { return Chars::IsBlank(entry.keyStages) ? "ALL" : entry.keyStages; }

// Returns 1 for "KS1, KS2", or nothing if the entry doesn't name a key stage.
std::optional<int> EarliestStageOf(const Term& entry) {
  const std::string stages = Chars::ReplaceAll(StagesOf(entry), "ALL", "KS1, KS2");
  const std::string numbers = Chars::ReplaceAll(stages, "KS", "");
  std::optional<int> earliest;
  for (const std::string& number : Chars::Split(numbers, ", ")) {
    const int stage = ParseInt(number);
    const bool isValid = stage != 0;
    if (isValid && (!earliest || stage < *earliest)) earliest = stage;
  }
  return earliest;
}

}  // namespace PageGlossary

Task<void> ScrollingConceptManager::LoadGlossaryAsync() {
  const int thisLoad = loads;
  const std::string name = fmt::format("{}_glossary_{}", Util::GetCurriculumForConceptId(conceptData.id),
                                       BuildSettings::Instance->productId);
  const TextAsset document = co_await Util::LoadGlossaryFromS3(name);
  if (!document || thisLoad != loads) co_return;
  try {
    glossaryData = FromJson<GlossaryData>(Json::Parse(document.text));
  } catch (const JsonError& problem) {
    Log::Error("The glossary {} is damaged: {}", name, problem.what());
    co_return;
  }

  for (const std::string& excluded : conceptData.excludedTerms) {
    auto isExcluded = [&](const PageGlossary::Term& entry) { return entry.term == Chars::Trim(excluded); };
    std::erase_if(glossaryData.data, isExcluded);
  }
  glossaryData.data = GetEarliestGlossaryDefinitions();
}

std::string ScrollingConceptManager::GetKeyStageFromConceptTags() const {
  auto hasOneOf = [this](const ConceptConstants::Names& years) {
    return std::ranges::any_of(conceptData.tags, [&](const std::string& tag) { return years.Contains(tag); });
  };
  const bool isForFirst = hasOneOf({"EYFS", "Y1", "Y2"});
  const bool isForSecond = hasOneOf({"Y3", "Y4", "Y5", "Y6", "KS3"});
  if (isForFirst == isForSecond) return "ALL";
  return isForFirst ? "KS1" : "KS2";
}

// If a word has several definitions that suit this lesson's key stage, returns the one for the youngest children.
std::vector<GlossaryData::GlossaryTerm> ScrollingConceptManager::GetEarliestGlossaryDefinitions() const {
  using namespace PageGlossary;
  const std::string lessonStage = GetKeyStageFromConceptTags();
  auto isForLesson = [&](const Term& entry) {
    const std::string stages = StagesOf(entry);
    if (lessonStage == "ALL" || stages == "ALL") return true;
    return std::ranges::count(Chars::Split(stages, ", "), lessonStage) > 0;
  };

  std::vector<Term> definitions;
  for (const Term& entry : glossaryData.data) {
    if (!isForLesson(entry)) continue;
    const auto sameWord = std::ranges::find(definitions, entry.term, &Term::term);
    if (sameWord == definitions.end()) {
      definitions.push_back(entry);
      continue;
    }
    const std::optional<int> stage = EarliestStageOf(entry);
    const bool isEarlier = stage && stage < EarliestStageOf(*sameWord);
    if (isEarlier) *sameWord = entry;
  }
  return definitions;
}

void ScrollingConceptManager::ShowGlossaryPopup(const GlossaryData::GlossaryTerm& term, SceneObject& word) {
  scrollView->Stop();
  glossary->Get<GlossaryPopup>()->Show(term, word, viewport->Size());
}

void ScrollingConceptManager::CloseGlossary() {
  if (!glossary->ActiveSelf()) return;
  for (const Ref<GlossaryToggle>& toggle : page->GetAllInSubtree<GlossaryToggle>()) toggle->SetOn(false);
  glossary->SetActive(false);
}
