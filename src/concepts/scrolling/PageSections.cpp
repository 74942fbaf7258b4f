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

// Breaks only say where a section ends, so they take up no space on the page.
static void HideBreaks(const SceneObject& page) {
  for (const Ref<CLSection>& section : page.GetAllInSubtree<CLSection>())
    if (section->IsBreak()) section->object->SetActive(false);
}

// All headings of a lesson show the same character.
static void ShowRandomCharacter(const SceneObject& page) {
  constexpr const char* characters[] = {"Maths", "English", "Tables", "Spell"};
  const char* character = characters[RandomGenerator().Whole(0, std::size(characters))];
  for (const Ref<CLSection>& heading : page.GetAllInSubtree<CLSection>()) heading->ShowCharacter(character);
}

void ScrollingConceptManager::ShowBuiltPage() {
  HideBreaks(*page);
  ShowRandomCharacter(*page);
  ShowTitle();
  LayoutNow(*viewport);  // sections and highlights need the final positions
  scrollView->SetVerticalPosition(1);
  CreateSections();
  CreateHighlightChannels();

  HideResponse();
  visibleContent->SetOpacity(1);
  SetInputEnabled(true);
  StartTime = Clock::Now();
  const Callback<> startReading(this, [this] { beginTTS = true; });
  const Picture icon = InstantiateExerciseIcon();  // also adds it to the header
  conceptTitleModal->ShowPopup(conceptData.title, conceptData.spokenTitle, startReading, icon);

  ConceptLoaded = true;
  pendingConceptId = 0;
  hintsUsed = 0;
  CheckProgress(/*skipToolboxAnimation=*/true);
}

void ScrollingConceptManager::ShowTitle() {
  title->SetText(conceptData.title);
  titleSpeaker->content = Chars::IsBlank(conceptData.spokenTitle) ? conceptData.title : conceptData.spokenTitle;
  titleSpeaker->played = false;
}

// --- Sections

// A section ends where the next one begins. Lessons end with a break, so this includes the last section.
void ScrollingConceptManager::CreateSections() {
  for (const Ref<SceneObject>& point : pointLayer->Children()) Destroy(point);
  ConceptStars = 0;

  int stars = 0;  // in the current section
  bool isFirstLayout = true;
  for (const Ref<Layout>& layout : page->GetAllInSubtree<Layout>(true)) {
    const Ref<CLSection> nextSection = layout->object->Get<CLSection>();
    if (nextSection) {
      if (stars > 0 && !isHelpMenu) AddSection(stars, *nextSection);
      stars = 0;
      continue;
    }
    if (isFirstLayout) UpdateHeaderSize(*layout);
    isFirstLayout = false;
    stars += layout->TaskCount();
  }
}

void ScrollingConceptManager::AddSection(int stars, const CLSection& nextSection) {
  const bool isFirst = sections.empty();
  // The first section must fill the screen, or the page would start beyond its gate.
  if (isFirst) GrowHeader(SectionPageY(nextSection) + viewport->Height());

  const float top = isFirst ? 0 : sections.back().bottom;
  const float bottom = SectionPageY(nextSection);
  const Ref<SceneObject> point = Instantiate(pointTemplate, pointLayer.Get());
  sections.push_back({.stars = stars, .top = top, .bottom = bottom, .name = nextSection.object->name, .image = point});
  const float progress = std::clamp(ScrollPositionAtEndOf(sections.back()), 0.f, 1.f);
  point->SetLocalPosition({0, (progress - pointLayer->Pivot().y) * progressBar->Height()});
  ConceptStars += stars;
}

// Adds space above the first task if it's nearer to the top of the page than the toolbox is high. With today's header,
// which is taller than the toolbox, that never happens.
void ScrollingConceptManager::UpdateHeaderSize(const Layout& first) {
  Ref<Element> highest;
  for (const Ref<Element>& element : first.object->GetAllInSubtree<Element>()) {
    const bool needsToolbox =
        element->UsesToolbox() && !element->IsStatic() && (!element->Ungraded() || element->AllowReset());
    if (!needsToolbox) continue;
    const bool isHighest = !highest || element->Y() < highest->Y();
    if (isHighest) highest = element;
  }
  if (!highest) return;

  const float distanceFromTop = std::abs(PageY(*highest->object));
  GrowHeader((toolbox->Height() - distanceFromTop) * 1.5f);
}

void ScrollingConceptManager::GrowHeader(float extra) {
  if (extra <= 0) return;
  header->SetHeight(header->Height() + extra);
  LayoutNow(*viewport);
}

// --- Highlights and the badge

// Creates the hidden patches that a highlighted phrase lights up. There is one channel for each colour.
void ScrollingConceptManager::CreateHighlightChannels() {
  for (const Ref<SceneObject>& channel : highlights->Children()) Destroy(channel);
  if (!conceptData.highlights) return;
  for (CDHighlight& highlight : *conceptData.highlights) {
    const bool isKnownColor = BrandColor::highlightColors.Find(highlight.color);
    if (!isKnownColor) highlight.color = "blue";
  }

  for (const auto& [name, color] : BrandColor::highlightColors) {
    const Ref<SceneObject> channel = SceneObject::Create(name, highlights.Get());
    for (const CDHighlight& highlight : *conceptData.highlights) {
      if (highlight.color == name) AddHighlight(*channel, highlight, color);
    }
  }
}

void ScrollingConceptManager::AddHighlight(SceneObject& channel, const CDHighlight& highlight, Color color) {
  const Ref<Graphic> patch = Instantiate<Graphic>(highlightTemplate, &channel);
  patch->SetColor(color);
  patch->object->name = highlight.color;
  patch->object->SetSize({float(highlight.width), float(highlight.height)});
  patch->object->SetLocalPosition({float(highlight.x), HighlightPageY(highlight)});
  patch->object->SetActive(false);
}

// In the document, positions include the height of breaks, which are hidden here.
float ScrollingConceptManager::HighlightPageY(const CDHighlight& highlight) const {
  float y = highlight.y - header->Height();
  for (const Ref<CLSection>& section : page->GetAllInSubtree<CLSection>(true)) {
    const bool isHiddenAbove = section->IsBreak() && SectionPageY(*section) > y;
    if (isHiddenAbove) y += PageMetrics::spacing + section->Height();
  }
  return y;
}

// Returns the exercise's icon, or an empty picture if it has none. Outside the help menu, also adds it to the header.
Picture ScrollingConceptManager::InstantiateExerciseIcon() {
  for (const Ref<SceneObject>& badge : iconArea->Children()) Destroy(badge);
  const ExerciseKind exercise = SceneParameters::exercise;
  const bool hasIcon = exercise == ExerciseNames::addedExtra || exercise == ExerciseNames::newThisWeek ||
                       exercise == ExerciseNames::powerUp;
  if (!hasIcon) return {};

  const Picture icon = Util::LoadImage("exercises/" + exercise.Name());
  if (isHelpMenu) return icon;
  const Ref<Graphic> badge = Instantiate<Graphic>(badgeTemplate, iconArea.Get());
  badge->SetColor(BrandColor::GetExerciseColors(exercise.Name()).secondary);
  badge->object->GetInDirectChild<Image>()->SetPicture(icon);
  return icon;
}
