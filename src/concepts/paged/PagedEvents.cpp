// Handles the events that elements trigger with their tags.
#include <set>

#include "concepts/paged/PagedConceptManager.h"
#include "concepts/paged/TagLists.h"
#include "concepts/paged/elements/ConceptElement.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"
#include "localisation/Terms.h"

using CEStructures::CEEvent;

std::vector<Ref<ConceptElement>> PagedConceptManager::CurrentPageElements() const {
  return currentPage ? currentPage->GetAllInSubtree<ConceptElement>(true) : std::vector<Ref<ConceptElement>>();
}

// Every visit to a page starts afresh. Only stars and solved tasks are kept.
void PagedConceptManager::StartPlaying() {
  auto waitsForEvent = [&](const std::string& tag) {
    return std::ranges::count(events, tag, &CEEvent::showElementTag);
  };
  for (const Ref<ConceptElement>& element : CurrentPageElements()) {
    element->StartOver();
    element->SetVisible(std::ranges::none_of(paged::SplitList(element->eventTag), waitsForEvent));
  }
  PlayCurrentPageTTSIfAutomatic();
}

void PagedConceptManager::CallEvents(const std::string& tag) {
  for (CEEvent& event : events)
    if (paged::HaveCommonTag(event.eventTag, tag)) RunEvent(event);
}

void PagedConceptManager::RunEvent(CEEvent& event) {
  event.hasBeenTriggered = true;
  if (event.earnStar) {
    correctSound->Play();
    if (correctEvent) {
      event.earnStar = false;
      correctEvent.Call();
    } else {
      ShowTooltip(Terms::tooltipCorrect(), TooltipStyles::CORRECT);
    }
  }
  if (event.markIncorrect) {
    incorrectSound->Play();
    if (incorrectEvent) incorrectEvent.Call();
    else ShowTooltip(Terms::tooltipIncorrect(), TooltipStyles::INCORRECT);
  }
  for (const Ref<ConceptElement>& element : CurrentPageElements()) {
    auto isNamed = [&](const std::string& part) { return !part.empty() && element->eventTag.contains(part); };
    if (isNamed(event.hideElementTag)) element->SetVisible(false);
    else if (isNamed(event.showElementTag)) element->SetVisible(true);
  }
  PlayEventAudio(event);
}

// If the event has a sound, plays that instead of speech.
void PagedConceptManager::PlayEventAudio(const CEEvent& event) {
  static const Pattern sound(R"re(.*audio src="(.*)")re");
  if (event.spokenText.empty()) return;
  StopTTS();
  if (const auto named = sound.Find(event.spokenText)) eventSound->PlayOneShot(Util::LoadAudioClip((*named)[1]));
  else PlayTTS(event.spokenTextKeys);
}

bool PagedConceptManager::CurrentPageHasStarToEarn() const {
  std::set<std::string> tags;
  for (const Ref<ConceptElement>& element : CurrentPageElements()) {
    if (!element->object->ActiveSelf()) continue;  // its picture is missing, so the child can't tap it
    for (auto& tag : paged::SplitList(element->eventTag + "|" + element->rightEventTag + "|" + element->wrongEventTag))
      tags.insert(tag);
  }
  return std::ranges::any_of(events,
                             [&](const CEEvent& event) { return event.earnStar && tags.contains(event.eventTag); });
}

int PagedConceptManager::GetNumberOfIncorrectEventsTriggered() const {
  return int(std::ranges::count_if(events, [](const CEEvent& event) {
    return event.hasBeenTriggered && Culture::Invariant().Lower(event.eventTag).contains("incorrect");
  }));
}

void PagedConceptManager::ShowTooltip(const std::string& text, TooltipStyles style) {
  if (!tooltip) return;
  const Color base = style == TooltipStyles::CORRECT     ? BrandColor::Green
                     : style == TooltipStyles::INCORRECT ? BrandColor::Red
                                                         : BrandColor::Yellow;
  const Color fill = BrandColor::SetSaturation(base, style == TooltipStyles::INFO ? 0.5f : 0.1f);
  tooltip->arrowFill->SetColor(fill);
  tooltip->boxFill->SetColor(fill);
  tooltip->text->SetColor(BrandColor::SetShade(base, 0.6f));
  if (tooltipTarget) tooltip->ShowTooltip(tooltipTarget, text);
  else
    tooltip->ShowTooltip(object->ConvertPointTo(*tooltip->object->Parent(),
                                                {object->LocalRect().Centre().x, object->LocalRect().Bottom()}),
                         text);
}

void PagedConceptManager::ShowPickerModal(const Ref<ConceptElement>& pickerWheel) {
  if (hasHeaderAndFooter && pickerModal) pickerModal->ShowPickerWheel(pickerWheel);
}
