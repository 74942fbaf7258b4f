// Scrolls the page, and stops it just beyond the gate: the end of the first section whose tasks aren't all done.
#include <algorithm>
#include <cmath>

#include "concepts/scrolling/ScrollingConceptManager.h"
#include "concepts/scrolling/layouts/CLSection.h"

// A hidden break has no position of its own, so use the bottom edge of whatever is above it.
float ScrollingConceptManager::SectionPageY(const CLSection& section) const {
  if (!section.IsBreak()) return PageY(*section.object, section.object->LocalRect().Top());
  for (int i = section.object->SiblingIndex() - 1; i >= 0; i--) {
    Ref<SceneObject> above = page->Child(i);
    if (above->ActiveSelf() && above != highlights) return PageY(*above, above->LocalRect().Bottom());
  }
  return 0;
}

float ScrollingConceptManager::ScrollPositionForTop(float pageY) const {
  float range = page->Height() - viewport->Height();
  return range > 0 ? pageY / range + 1 : 1;
}

float ScrollingConceptManager::StartPoint(const SectionInfo& section) const {
  return std::clamp(ScrollPositionForTop(section.top), 0.f, 1.f);
}

float ScrollingConceptManager::ScrollPositionAtEndOf(const SectionInfo& section) const {
  return ScrollPositionForTop(section.bottom + viewport->Height() - scrollWarning->Height());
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

// --- Gliding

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
