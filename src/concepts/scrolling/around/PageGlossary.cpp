// The glossary: words that the page explains when the child taps them.
#include <fmt/format.h>

#include <algorithm>

#include "concepts/elements/text/GlossaryToggle.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "concepts/scrolling/around/GlossaryPopup.h"
#include "core/BuildSettings.h"
#include "core/helpers/ListQueries.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/Log.h"
#include "network/ConceptDocuments.h"

namespace PageGlossary {

using Term = GlossaryData::GlossaryTerm;

std::string StagesOf(const Term& entry) { return Chars::IsBlank(entry.keyStages) ? "ALL" : entry.keyStages; }

// Returns 0 if the entry doesn't name a key stage.
int EarliestStageOf(const Term& entry) {
  const std::string numbers = Chars::ReplaceAll(Chars::ReplaceAll(StagesOf(entry), "ALL", "KS1, KS2"), "KS", "");
  int earliest = 0;
  for (const std::string& part : Chars::Split(numbers, ", ")) {
    if (int stage = ParseInt(part); stage != 0 && (earliest == 0 || stage < earliest)) earliest = stage;
  }
  return earliest;
}

}  // namespace PageGlossary

Task<void> ScrollingConceptManager::LoadGlossaryAsync() {
  const int load = loads;
  const std::string name = fmt::format("{}_glossary_{}", Util::GetCurriculumForConceptId(conceptData.id),
                                       BuildSettings::Instance->productId);
  const TextAsset document = co_await Util::LoadGlossaryFromS3(name);
  if (!document || load != loads) co_return;
  try {
    glossaryData = FromJson<GlossaryData>(Json::Parse(document.text));
  } catch (const JsonError& problem) {
    Log::Error("The glossary {} is damaged: {}", name, problem.what());
    co_return;
  }
  auto& terms = glossaryData.data;
  terms = ListQuery::OrderBy(terms, [](const PageGlossary::Term& entry) { return Chars::Length(entry.term); });
  for (const std::string& excluded : conceptData.excludedTerms)
    std::erase_if(terms, [&](const PageGlossary::Term& entry) { return entry.term == Chars::Trim(excluded); });
  terms = GetEarliestGlossaryDefinitions();
}

std::string ScrollingConceptManager::GetKeyStageFromConceptTags() const {
  auto hasOneOf = [this](const ConceptConstants::Names& years) {
    return std::ranges::any_of(conceptData.tags, [&](const std::string& tag) { return years.Contains(tag); });
  };
  const bool isFirst = hasOneOf({"EYFS", "Y1", "Y2"}), isSecond = hasOneOf({"Y3", "Y4", "Y5", "Y6", "KS3"});
  return isFirst == isSecond ? "ALL" : isFirst ? "KS1" : "KS2";
}

std::vector<GlossaryData::GlossaryTerm> ScrollingConceptManager::GetEarliestGlossaryDefinitions() const {
  using namespace PageGlossary;
  const std::string stage = GetKeyStageFromConceptTags();
  std::vector<Term> kept;
  for (const Term& entry : glossaryData.data) {
    const std::string stages = StagesOf(entry);
    if (stage != "ALL" && stages != "ALL" && !std::ranges::count(Chars::Split(stages, ", "), stage)) continue;
    auto taken = std::ranges::find(kept, entry.term, &Term::term);
    if (taken == kept.end()) kept.push_back(entry);
    else if (EarliestStageOf(entry) != 0 && EarliestStageOf(entry) < EarliestStageOf(*taken)) *taken = entry;
  }
  return kept;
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
