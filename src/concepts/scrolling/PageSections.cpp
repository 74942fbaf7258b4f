// Finishes the page once all layouts are there: the sections with their stars, the highlights and the title.
#include <algorithm>

#include "concepts/scrolling/ScrollingConceptManager.h"
#include "concepts/scrolling/layouts/CLSection.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"
#include "engine/values/Clock.h"
#include "engine/values/Random.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"

void ScrollingConceptManager::ShowBuiltPage() {
  const char* const characters[] = {"Maths", "English", "Tables", "Spell"};
  const char* character = characters[RandomGenerator().Whole(0, std::size(characters))];
  for (const Ref<CLSection>& section : page->GetAllInSubtree<CLSection>()) {
    if (section->IsBreak()) section->object->SetActive(false);
    else section->ShowCharacter(character);
  }
  title->SetText(conceptData.title);
  titleSpeaker->content = Chars::IsBlank(conceptData.spokenTitle) ? conceptData.title : conceptData.spokenTitle;
  titleSpeaker->played = false;
  LayoutNow(*viewport);
  scrollView->SetVerticalPosition(1);
  CreateSections();
  CreateHighlightChannels();

  HideResponse();
  visibleContent->SetOpacity(1);
  SetInputEnabled(true);
  StartTime = Clock::Now();
  conceptTitleModal->ShowPopup(conceptData.title, conceptData.spokenTitle, {this, [this] { beginTTS = true; }},
                               InstantiateExerciseIcon());
  ConceptLoaded = true;
  pendingConceptId = hintsUsed = 0;
  CheckProgress(true);
}

float ScrollingConceptManager::ScrollPositionForTop(float pageY) const {
  float range = page->Height() - viewport->Height();
  return range > 0 ? pageY / range + 1 : 1;
}

// --- Sections

void ScrollingConceptManager::CreateSections() {
  for (const Ref<SceneObject>& point : pointLayer->Children()) Destroy(point);
  ConceptStars = 0;
  int pending = 0;
  float previous = 0;
  bool isFirst = true;
  for (const Ref<Layout>& layout : page->GetAllInSubtree<Layout>(true)) {
    if (auto section = layout->object->Get<CLSection>()) {
      if (pending > 0 && !isHelpMenu) AddSection(pending, *section, previous);
      pending = 0;
      continue;
    }
    if (std::exchange(isFirst, false)) UpdateHeaderSize(*layout);
    pending += layout->TaskCount();
  }
}

void ScrollingConceptManager::AddSection(int stars, const CLSection& nextSection, float& previousBottom) {
  // The first section must fill the screen, or the page would start beyond its gate.
  if (sections.empty()) GrowHeader(SectionPageY(nextSection) + viewport->Height());
  float height = SectionPageY(nextSection);
  Ref<SceneObject> point = Instantiate(pointTemplate, pointLayer.Get());
  sections.push_back({stars, std::exchange(previousBottom, height), height, nextSection.object->name, point});
  float progress = std::clamp(ScrollPositionAtEndOf(sections.back()), 0.f, 1.f);
  point->SetLocalPosition({0, (progress - pointLayer->Pivot().y) * progressBar->Height()});
  ConceptStars += stars;
}

float ScrollingConceptManager::StartPoint(const SectionInfo& section) const {
  return std::clamp(ScrollPositionForTop(section.top), 0.f, 1.f);
}

float ScrollingConceptManager::ScrollPositionAtEndOf(const SectionInfo& section) const {
  return ScrollPositionForTop(section.bottom + viewport->Height() - scrollWarning->Height());
}

// A hidden break has no position of its own, so use the bottom edge of whatever is above it.
float ScrollingConceptManager::SectionPageY(const CLSection& section) const {
  if (!section.IsBreak()) return PageY(*section.object, section.object->LocalRect().Top());
  for (int i = section.object->SiblingIndex() - 1; i >= 0; i--) {
    Ref<SceneObject> above = page->Child(i);
    if (above->ActiveSelf() && above != highlights) return PageY(*above, above->LocalRect().Bottom());
  }
  return 0;
}

// Adds space above a task at the very top of the page. Otherwise, it would be too high up for the toolbox to serve it,
// however far the child scrolls.
void ScrollingConceptManager::UpdateHeaderSize(const Layout& first) {
  Ref<Element> highest;
  for (const Ref<Element>& element : first.object->GetAllInSubtree<Element>()) {
    bool isOpen = element->UsesToolbox() && !element->IsStatic() && (!element->Ungraded() || element->AllowReset());
    if (isOpen && (!highest || element->Y() < highest->Y())) highest = element;
  }
  if (highest) GrowHeader((toolbox->Height() - std::abs(PageY(*highest->object))) * 1.5f);
}

void ScrollingConceptManager::GrowHeader(float extra) {
  if (extra <= 0) return;
  header->SetHeight(header->Height() + extra);
  LayoutNow(*viewport);
}

// --- Highlights and the badge

void ScrollingConceptManager::CreateHighlightChannels() {
  for (const Ref<SceneObject>& channel : highlights->Children()) Destroy(channel);
  if (!conceptData.highlights) return;
  for (CDHighlight& highlight : *conceptData.highlights) {
    if (!BrandColor::highlightColors.Find(highlight.color)) highlight.color = "blue";
  }
  // In the document, positions include the height of breaks, which are hidden here.
  auto heightOf = [&](const CDHighlight& highlight) {
    float y = highlight.y - header->Height();
    for (const Ref<CLSection>& section : page->GetAllInSubtree<CLSection>(true)) {
      if (section->IsBreak() && SectionPageY(*section) > y) y += PageMetrics::spacing + section->Height();
    }
    return y;
  };
  for (const auto& [name, color] : BrandColor::highlightColors) {
    Ref<SceneObject> channel = SceneObject::Create(name, highlights.Get());
    for (const CDHighlight& highlight : *conceptData.highlights) {
      if (highlight.color != name) continue;
      Ref<Graphic> patch = Instantiate<Graphic>(highlightTemplate, channel.Get());
      patch->SetColor(color);
      patch->object->name = name;
      patch->object->SetSize({float(highlight.width), float(highlight.height)});
      patch->object->SetLocalPosition({float(highlight.x), heightOf(highlight)});
      patch->object->SetActive(false);
    }
  }
}

Picture ScrollingConceptManager::InstantiateExerciseIcon() {
  for (const Ref<SceneObject>& badge : iconArea->Children()) Destroy(badge);
  const ExerciseKind exercise = SceneParameters::exercise;
  if (exercise != ExerciseNames::addedExtra && exercise != ExerciseNames::newThisWeek &&
      exercise != ExerciseNames::powerUp)
    return {};
  Picture icon = Util::LoadImage("exercises/" + exercise.Name());
  if (isHelpMenu) return icon;
  Ref<Graphic> badge = Instantiate<Graphic>(badgeTemplate, iconArea.Get());
  badge->SetColor(BrandColor::GetExerciseColors(exercise.Name()).secondary);
  badge->object->GetInDirectChild<Image>()->SetPicture(icon);
  return icon;
}
