// Stars, praise, and the gate that stops the child from leaving a section until its tasks are done.
#include <algorithm>
#include <cmath>

#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "engine/values/Random.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"

static bool IsTableOrInTable(const Element& element) {
  return element.Type() == ConceptConstants::elementTable || element.IsInTableCell();
}

void ScrollingConceptManager::MarkCorrect(Element& element) {
  lastAnswerWasInTable = IsTableOrInTable(element);
  element.markedCorrect = true;
  element.markedIncorrect = false;
  element.SetEnabled(false);
  if (!element.hasBeenAnsweredIncorrectly) StarsOnFirstAttempt++;
  MarkCorrect();
}

void ScrollingConceptManager::MarkCorrect(Layout& layout) {
  if (layout.markedCorrect) return;
  layout.markedCorrect = true;
  lastAnswerWasInTable = false;
  layout.SetEnabled(false);
  if (!layout.hasBeenAnsweredIncorrectly) StarsOnFirstAttempt++;
  MarkCorrect();
}

void ScrollingConceptManager::MarkCorrect() {
  CurrentStars++;
  TotalStars++;
  HideResponse();  // hide the last mistake's message, as no praise replaces it in the help menu or for boxes in tables
  AnimateStar();

  const bool isSectionDone = !sections.empty() && CurrentStars >= sections.front().stars;
  if (isSectionDone) return FinishSection();
  // One answer can earn several stars, and the later ones mustn't hide the Next button.
  if (!toolbox->IsNextButtonVisible()) toolbox->SlideOut();
}

// Opens the gate to the next section.
void ScrollingConceptManager::FinishSection() {
  Destroy(sections.front().image->Child(0));  // the hole in its point on the progress bar
  sections.erase(sections.begin());
  CurrentStars = 0;
  scrollWarning->SetActive(false);
  toolbox->ShowNextButton({this, [this] { NextButtonOnClick(); }});
}

void ScrollingConceptManager::MarkIncorrect(Element& element) {
  lastAnswerWasInTable = IsTableOrInTable(element);
  element.hasBeenAnsweredIncorrectly = true;
  element.markedIncorrect = true;
  MarkIncorrect();
}

void ScrollingConceptManager::MarkIncorrect(Layout& layout) {
  lastAnswerWasInTable = false;
  layout.hasBeenAnsweredIncorrectly = true;
  MarkIncorrect();
}

void ScrollingConceptManager::MarkIncorrect() {
  incorrectSound->Play();
  ShowRandomResponse("messageConceptIncorrect", /*variantCount=*/7, Terms::messageConceptTableIncorrect(),
                     BrandColor::incorrectToastColor);
}

void ScrollingConceptManager::MarkAsIncomplete() {
  ShowResponse(Terms::messageIncompleteConceptInteraction(), BrandColor::incorrectToastColor);
}

// Dims the page, shows a large star, and lets it fly to the star counter.
void ScrollingConceptManager::AnimateStar() {
  if (isHelpMenu) return correctSound->Play();

  starAnimation.Stop();
  PrepareStar();
  auto dim = [this](float from, float to, float seconds) {
    return Tweens::Number(*this, from, to, seconds, [this](float opacity) { starOverlay->SetOpacity(opacity); });
  };
  auto appear = [this] {
    flyingStar->SetActive(true);
    correctSound->Play();
  };
  auto removeOverlay = [this] { starOverlay->object->SetActive(false); };

  constexpr float dimmed = 0.8f;
  constexpr float flightTime = 1;
  starAnimation = TweenSequence(this)
                      .Append(dim(0, dimmed, 0.3f))
                      .Call(this, appear)
                      .Wait(0.5f)
                      .Append(Tweens::ScaleTo(*flyingStar, 0.05f, flightTime))
                      .Join(Tweens::MoveToCanvasPosition(*flyingStar, star->Position(), flightTime))
                      .Join(Tweens::RotateTo(*flyingStar, 10, flightTime))
                      .Call(this, [this] { OnStarArrived(); })
                      .Append(dim(dimmed, 0, 0.5f))
                      .Call(this, removeOverlay);
}

// The star starts in the middle of the screen, and is hidden until the page has been dimmed.
void ScrollingConceptManager::PrepareStar() {
  starOverlay->SetOpacity(0);
  starOverlay->object->SetActive(true);
  starOverlay->catchesTouches = true;  // block touches until the star has arrived
  flyingStar->SetLocalPosition({});
  flyingStar->SetRotation(0);
  flyingStar->SetScale(0.3f);
  flyingStar->SetActive(false);
}

void ScrollingConceptManager::OnStarArrived() {
  star->SetActive(true);
  starCounter->SetText("+" + std::to_string(TotalStars));
  flyingStar->SetActive(false);
  starOverlay->catchesTouches = false;
  ShowRandomResponse("messageConceptCorrect", /*variantCount=*/29, Terms::messageConceptTableCorrect(),
                     BrandColor::correctToastColor);
}

// Multiple-choice tasks and drop-down lists near a table don't take the focus from it, so the focus isn't enough.
bool ScrollingConceptManager::HasJustMarkedTable() const {
  return lastAnswerWasInTable && focusedElement && focusedElement->Type() == ConceptConstants::elementTable;
}

// Tells the child whether the answer was right, in one of several wordings. Tables have a message of their own.
void ScrollingConceptManager::ShowRandomResponse(const std::string& termPrefix, int variantCount,
                                                 const std::string& tableMessage, Color color) {
  if (!HasJustMarkedTable()) {
    const int variant = Random::Whole(1, variantCount + 1);
    return ShowResponse(ILocalizationManager::GetTranslation(termPrefix + std::to_string(variant)), color);
  }
  // If the child types into boxes in the table, no message is needed, because each box shows its own result.
  const bool hasSelectedCells = focusedElement->record.userCanSelectCells;
  if (hasSelectedCells) ShowResponse(tableMessage, color);
}

void ScrollingConceptManager::ShowResponse(const std::string& message, Color color) {
  responseMessage->SetText(message);
  responseArea->SetColor(color);
  responseArea->object->SetActive(true);
}

void ScrollingConceptManager::HideResponse() { responseArea->object->SetActive(false); }

float ScrollingConceptManager::ResponseBottom() const {
  return std::abs(responseArea->object->AnchoredPosition().y) + responseArea->object->Height();
}

// --- The gate

// Returns the scroll position at the end of the current section, or 0 if nothing holds the child back.
float ScrollingConceptManager::Gate() const {
  if (sections.empty()) return 0;
  const SectionInfo& current = sections.front();
  const float gate = ScrollPositionAtEndOf(current);
  // Both are the same if the section fits the view exactly, or if the page is too short to scroll.
  const bool isAllInView = gate == StartPoint(current);
  return isAllInView ? 0 : gate;
}

// Returns how far down the page can scroll: far enough beyond the gate to keep the last task clear of the toolbox and
// the warning on top of it. Always leaves room for the toolbox, even if it's hidden, so that the page doesn't jump back
// when the toolbox closes.
float ScrollingConceptManager::MinScrollPosition() const {
  if (sections.empty()) return 0;
  // The top of the page is 1, so this is 1 minus the toolbox's height as a fraction of the scroll range.
  const float oneToolboxBelowTop = ScrollPositionForTop(-toolbox->Height());
  return std::min(Gate() + oneToolboxBelowTop - 1, 1.f);
}

bool ScrollingConceptManager::IsScrolling() const {
  return std::abs(scrollView->Velocity().y) > 0.2f || Input::WheelDelta().y != 0;
}

// Called whenever the page has scrolled. Stops it at the gate, and updates everything that depends on what's in view.
void ScrollingConceptManager::CheckProgress(bool skipToolboxAnimation) {
  constexpr float rounding = 1e-5f;
  const bool isBeyondGate = !sections.empty() && scrollView->Position().y < MinScrollPosition() - rounding;
  scrollWarning->SetActive(isBeyondGate && !glide.IsRunning());  // during a glide, it wasn't the child who scrolled
  if (isBeyondGate) {
    scrollView->Stop();
    scrollView->SetVerticalPosition(MinScrollPosition());
  } else if (IsScrolling()) {
    CloseGlossary();
    HideUnusedNumberPads();
  }

  // While the page is gliding to a task, the toolbox serves that task, even if part of it is still out of view.
  if (!focusing.IsRunning()) prioritisedElement = nullptr;
  prioritisedLayout = nullptr;
  UpdateToolbox(skipToolboxAnimation);
  if (ConceptLoaded) ScheduleTTS();
  UpdateProgressBar();
}

// The page can scroll a little beyond the gate, but the progress bar stops there.
void ScrollingConceptManager::UpdateProgressBar() {
  const float reached = std::clamp(std::max(Gate(), scrollView->Position().y), 0.f, 1.f);
  progressFill->SetOffsetsFromAnchors({.bottom = reached * progressBar->Height()});
}

void ScrollingConceptManager::HideUnusedNumberPads() {
  const std::string focusedType = focusedElement ? focusedElement->Type() : "";
  if (focusedType != ConceptConstants::elementFractionInput) fractionNumberPad->Hide();
  if (focusedType != ConceptConstants::elementTextInput) numberPad->Hide();
}

// The warning is only shown for a moment, so texts behind it count as visible.
float ScrollingConceptManager::LowestVisibleY() const {
  constexpr int bottomLeft = 0, topLeft = 1;
  const float toolboxTop = toolbox->object->Corners()[topLeft].y;
  const float warningBottom = scrollWarning->Corners()[bottomLeft].y;
  return std::max(toolboxTop, warningBottom);
}

// Keeps the warning on top of the toolbox.
void ScrollingConceptManager::LateUpdate() {
  const Vec2 position(0, toolbox->object->AnchoredPosition().y + toolbox->Height());
  if (position != scrollWarning->AnchoredPosition()) scrollWarning->SetAnchoredPosition(position);
}

void ScrollingConceptManager::NextButtonOnClick() {
  HideResponse();
  toolbox->SlideOut();
  GlideTo(sections.empty() ? 0 : StartPoint(sections.front()));
}

float ScrollingConceptManager::FinalScrollPosition() const {
  return IsAutoScrolling() ? std::max(glideTarget, MinScrollPosition()) : scrollView->Position().y;
}

float ScrollingConceptManager::RemainingScroll() const {
  return (scrollView->Position().y - FinalScrollPosition()) * (page->Height() - viewport->Height());
}

Tween ScrollingConceptManager::GlideTo(float position) {
  using ConceptConstants::scrollTime;
  glide.Stop();
  glideTarget = position;
  CloseGlossary();
  scrollView->Stop();
  scrollView->vertical = false;
  IgnoreTapsDuringGlideTo(position);

  auto scrollTo = [this](float current) { scrollView->SetVerticalPosition(current); };
  auto allowScrolling = [this] { scrollView->vertical = true; };
  glide = Tweens::Number(*this, scrollView->Position().y, position, scrollTime, scrollTo).Then(this, allowScrolling);
  return glide;
}

// A quick tap mustn't hit anything that's moving past or has only just stopped. The toolbox and the number pads don't
// move, so they still accept taps.
void ScrollingConceptManager::IgnoreTapsDuringGlideTo(float position) {
  constexpr float timeAfterStop = 0.3f;
  constexpr float rounding = 0.001f;
  const float distance = std::max(position, MinScrollPosition()) - scrollView->Position().y;
  const bool moves = std::abs(distance) > rounding;
  if (moves) Input::IgnorePressesFor(ConceptConstants::scrollTime + timeAfterStop, overlayArea);
}

void ScrollingConceptManager::ScrollUp() { scrollView->SetVelocity({0, -object->Height()}); }
void ScrollingConceptManager::ScrollDown() { scrollView->SetVelocity({0, object->Height()}); }
