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

// On every visit to a page, resets unfinished jigsaws, and hides the elements that an event will show. Keeps all other
// answers.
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
  if (event.earnStar) CelebrateStar(event);
  if (event.markIncorrect) ShowMistake();
  for (const Ref<ConceptElement>& element : CurrentPageElements()) {
    // An event can name several elements by a part of their tags, such as "box" for "box1" and "box2".
    auto isNamed = [&](const std::string& partOfTag) {
      return !partOfTag.empty() && element->eventTag.contains(partOfTag);
    };
    if (isNamed(event.hideElementTag)) element->SetVisible(false);
    else if (isNamed(event.showElementTag)) element->SetVisible(true);
  }
  PlayEventAudio(event);
}

void PagedConceptManager::CelebrateStar(CEEvent& event) {
  correctSound->Play();
  const bool areStarsCounted = bool(correctEvent);  // only in the lesson's own scene
  if (!areStarsCounted) return ShowTooltip(Terms::tooltipCorrect(), TooltipStyles::CORRECT);
  event.earnStar = false;  // the child can only earn it once
  correctEvent.Call();
}

void PagedConceptManager::ShowMistake() {
  incorrectSound->Play();
  if (incorrectEvent) incorrectEvent.Call();
  else ShowTooltip(Terms::tooltipIncorrect(), TooltipStyles::INCORRECT);
}

// If the event has a sound, plays that instead of speech.
void PagedConceptManager::PlayEventAudio(const CEEvent& event) {
  static const Pattern sound(R"re(.*audio src="(.*)")re");
  if (event.spokenText.empty()) return;
  StopTTS();
  const auto match = sound.Find(event.spokenText);
  if (match) eventSound->PlayOneShot(Util::LoadAudioClip((*match)[1]));
  else PlayTTS(event.spokenTextKeys);
}

bool PagedConceptManager::CurrentPageHasStarToEarn() const {
  std::set<std::string> tagsOnPage;
  for (const Ref<ConceptElement>& element : CurrentPageElements()) {
    if (!element->object->ActiveSelf()) continue;  // its picture is missing, so the child can't tap it
    for (const std::string& tags : {element->eventTag, element->rightEventTag, element->wrongEventTag}) {
      for (const std::string& tag : paged::SplitList(tags)) tagsOnPage.insert(tag);
    }
  }
  return std::ranges::any_of(
      events, [&](const CEEvent& event) { return event.earnStar && tagsOnPage.contains(event.eventTag); });
}

// An event's `markIncorrect` only decides whether the child is told about the mistake.
int PagedConceptManager::GetNumberOfIncorrectEventsTriggered() const {
  auto costsStar = [](const CEEvent& event) {
    return Culture::Invariant().Lower(event.eventTag).contains("incorrect");
  };
  return int(
      std::ranges::count_if(events, [&](const CEEvent& event) { return event.hasBeenTriggered && costsStar(event); }));
}

static void PaintBubble(const ConceptTooltip& bubble, PagedConceptManager::TooltipStyles style) {
  using enum PagedConceptManager::TooltipStyles;
  Color base = BrandColor::Yellow;
  if (style == CORRECT) base = BrandColor::Green;
  if (style == INCORRECT) base = BrandColor::Red;
  const Color fill = BrandColor::SetSaturation(base, style == INFO ? 0.5f : 0.1f);
  bubble.arrowFill->SetColor(fill);
  bubble.boxFill->SetColor(fill);
  bubble.text->SetColor(BrandColor::SetShade(base, 0.6f));
}

void PagedConceptManager::ShowTooltip(const std::string& text, TooltipStyles style) {
  if (!tooltip) return;
  PaintBubble(*tooltip, style);
  if (tooltipTarget) return tooltip->ShowTooltip(tooltipTarget, text);
  const Rect area = object->LocalRect();
  const Vec2 middleOfBottomEdge(area.Centre().x, area.Bottom());
  tooltip->ShowTooltip(object->ConvertPointTo(*tooltip->object->Parent(), middleOfBottomEdge), text);
}

void PagedConceptManager::ShowPickerModal(const Ref<ConceptElement>& pickerWheel) {
  if (hasHeaderAndFooter && pickerModal) pickerModal->ShowPickerWheel(pickerWheel);
}
