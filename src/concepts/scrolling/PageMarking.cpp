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
  if (std::exchange(layout.markedCorrect, true)) return;
  lastAnswerWasInTable = false;
  layout.SetEnabled(false);
  if (!layout.hasBeenAnsweredIncorrectly) StarsOnFirstAttempt++;
  MarkCorrect();
}

void ScrollingConceptManager::MarkCorrect() {
  CurrentStars++;
  TotalStars++;
  HideResponse();  // hide an earlier mistake's message, because in the help menu and in tables, no praise replaces it
  AnimateStar();
  if (sections.empty() || CurrentStars < sections.front().stars) {
    // One answer can earn several stars, and the later ones mustn't hide the Next button.
    if (!toolbox->IsNextButtonVisible()) toolbox->SlideOut();
    return;
  }
  Destroy(sections.front().image->Child(0));  // the hole in its point on the progress bar
  sections.erase(sections.begin());
  CurrentStars = 0;
  scrollWarning->SetActive(false);
  toolbox->ShowNextButton({this, [this] { NextButtonOnClick(); }});
}

void ScrollingConceptManager::MarkIncorrect(Element& element) {
  lastAnswerWasInTable = IsTableOrInTable(element);
  element.hasBeenAnsweredIncorrectly = element.markedIncorrect = true;
  MarkIncorrect();
}

void ScrollingConceptManager::MarkIncorrect(Layout& layout) {
  lastAnswerWasInTable = false;
  layout.hasBeenAnsweredIncorrectly = true;
  MarkIncorrect();
}

void ScrollingConceptManager::MarkIncorrect() {
  incorrectSound->Play();
  ShowRandomResponse("messageConceptIncorrect", 7, Terms::messageConceptTableIncorrect(),
                     BrandColor::incorrectToastColor);
}

void ScrollingConceptManager::MarkAsIncomplete() {
  ShowResponse(Terms::messageIncompleteConceptInteraction(), BrandColor::incorrectToastColor);
}

void ScrollingConceptManager::AnimateStar() {
  if (isHelpMenu) return correctSound->Play();
  starAnimation.Stop();
  starOverlay->SetOpacity(0);
  starOverlay->object->SetActive(true);
  starOverlay->catchesTouches = true;  // block touches until the star has arrived
  flyingStar->SetLocalPosition({});
  flyingStar->SetRotation(0);
  flyingStar->SetScale(0.3f);
  flyingStar->SetActive(false);

  auto dim = [this](float from, float to, float seconds) {
    return Tweens::Number(*this, from, to, seconds, [this](float opacity) { starOverlay->SetOpacity(opacity); });
  };
  auto appear = [this] {
    flyingStar->SetActive(true);
    correctSound->Play();
  };
  auto arrive = [this] {
    star->SetActive(true);
    starCounter->SetText("+" + std::to_string(TotalStars));
    flyingStar->SetActive(false);
    starOverlay->catchesTouches = false;
    ShowRandomResponse("messageConceptCorrect", 29, Terms::messageConceptTableCorrect(), BrandColor::correctToastColor);
  };
  starAnimation = TweenSequence(this)
                      .Append(dim(0, 0.8f, 0.3f))
                      .Call(this, appear)
                      .Wait(0.5f)
                      .Append(Tweens::ScaleTo(*flyingStar, 0.05f, 1))
                      .Join(Tweens::MoveToCanvasPosition(*flyingStar, star->Position(), 1))
                      .Join(Tweens::RotateTo(*flyingStar, 10, 1))
                      .Call(this, arrive)
                      .Append(dim(0.8f, 0, 0.5f))
                      .Call(this, [this] { starOverlay->object->SetActive(false); })
                      .Id("starAnimation");
}

// Shows nothing for the boxes in a table, because they show their own result. Multiple-choice tasks and drop-down lists
// near a table don't take the focus from it, so we also need `lastAnswerWasInTable`.
void ScrollingConceptManager::ShowRandomResponse(const std::string& termPrefix, int variantCount,
                                                 const std::string& tableMessage, Color color) {
  if (!lastAnswerWasInTable || !focusedElement || focusedElement->Type() != ConceptConstants::elementTable)
    ShowResponse(ILocalizationManager::GetTranslation(termPrefix + std::to_string(Random::Whole(1, variantCount + 1))),
                 color);
  else if (focusedElement->record.userCanSelectCells) ShowResponse(tableMessage, color);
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

float ScrollingConceptManager::Gate() const {
  if (sections.empty()) return 0;
  const float gate = ScrollPositionAtEndOf(sections[0]);
  return gate == StartPoint(sections[0]) ? 0 : gate;
}

// Returns how far down the page can scroll: far enough beyond the gate to keep the last task clear of the toolbox and
// the warning on top of it. Always leaves room for the toolbox, even if it's hidden, so that the page doesn't jump back
// when the toolbox closes.
float ScrollingConceptManager::MinScrollPosition() const {
  if (sections.empty()) return 0;
  return std::min(Gate() + ScrollPositionForTop(-toolbox->Height()) - 1, 1.f);
}

bool ScrollingConceptManager::IsScrolling() const {
  return std::abs(scrollView->Velocity().y) > 0.2f || Input::WheelDelta().y != 0;
}

void ScrollingConceptManager::CheckProgress(bool skipToolboxAnimation) {
  constexpr float rounding = 1e-5f;
  const bool isHeld = !sections.empty() && scrollView->Position().y < MinScrollPosition() - rounding;
  scrollWarning->SetActive(isHeld && !glide.IsRunning());
  if (isHeld) {
    scrollView->Stop();
    scrollView->SetVerticalPosition(MinScrollPosition());
  } else if (IsScrolling()) {
    const std::string type = focusedElement ? focusedElement->Type() : "";
    CloseGlossary();
    if (type != ConceptConstants::elementFractionInput) fractionNumberPad->Hide();
    if (type != ConceptConstants::elementTextInput) numberPad->Hide();
  }
  // While the page is gliding to a task, the toolbox serves that task, even if part of it is still out of view.
  if (!focusing.IsRunning()) prioritisedElement = nullptr;
  prioritisedLayout = nullptr;
  UpdateToolbox(skipToolboxAnimation);
  if (ConceptLoaded) ScheduleTTS();
  float reached = std::clamp(std::max(Gate(), scrollView->Position().y), 0.f, 1.f);
  progressFill->SetOffsetsFromAnchors({.bottom = reached * progressBar->Height()});
}

float ScrollingConceptManager::LowestVisibleY() const {
  return std::max(toolbox->object->Corners()[1].y, scrollWarning->Corners()[0].y);
}

// Keeps the warning on top of the toolbox.
void ScrollingConceptManager::LateUpdate() {
  Vec2 place(0, toolbox->object->AnchoredPosition().y + toolbox->Height());
  if (place != scrollWarning->AnchoredPosition()) scrollWarning->SetAnchoredPosition(place);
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
  glide.Stop();
  glideTarget = position;
  CloseGlossary();
  scrollView->Stop();
  scrollView->vertical = false;
  // Ignore taps for a moment, so that a quick one doesn't hit anything that's moving past or has only just stopped. The
  // toolbox and the number pads don't move, so they still accept taps.
  constexpr float tapsOn = 0.3f;
  const float way = std::max(position, MinScrollPosition()) - scrollView->Position().y;
  if (std::abs(way) > 0.001f) Input::IgnorePressesFor(ConceptConstants::scrollTime + tapsOn, overlayArea);
  glide = Tweens::Number(*this, scrollView->Position().y, position, ConceptConstants::scrollTime, [this](float now) {
            scrollView->SetVerticalPosition(now);
          }).Then(this, [this] { scrollView->vertical = true; });
  return glide;
}

void ScrollingConceptManager::ScrollUp() { scrollView->SetVelocity({0, -object->Height()}); }
void ScrollingConceptManager::ScrollDown() { scrollView->SetVelocity({0, object->Height()}); }
