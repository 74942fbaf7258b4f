// Marks the child's answers: stars, praise, and the message after a mistake.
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
  const bool isFirstMistake = !element.hasBeenAnsweredIncorrectly;  // the open hint may still help the child
  if (!isFirstMistake) toolbox->CloseOutdatedHint();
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
