#include "concepts/ConceptFeedbackView.h"

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/helpers/StringExtensions.h"
#include "engine/scenes/Scenes.h"
#include "localisation/Terms.h"
#include "network/NetworkManager.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"

COMPONENT(ConceptFeedbackView)

static constexpr char pagedConceptSceneName[] = "ConceptExplanation";
static constexpr char scrollingConceptSceneName[] = "ScrollingConceptExplanation";

void ConceptFeedbackView::Start() {
  feedbackInput->SetMaxLength(characterLimit);
  dictionaries->LoadBadWords(/*loadForbiddenWords=*/true);
}

void ConceptFeedbackView::Show(int hints) {
  hintsUsed = hints;
  object->SetActive(true);
}

void ConceptFeedbackView::TogglePressed() {
  for (size_t i = 0; i < ratingToggles.size(); i++) {
    UpdateToggleLook(*ratingToggles[i]);
    if (ratingToggles[i]->IsOn()) selectedRating = i + 1;
  }
  if (IsRatingSelected()) ShowButtons();
  if (messageView->IsHidden()) {  // otherwise, the title asks for a message
    title->SetText(IsRatingSelected() ? Terms::titleThankYou() : Terms::titleHowDoYouFeelAboutThatLesson());
  }
}

// The selected toggle looks pressed: it's lower, and hides the edge below it.
void ConceptFeedbackView::UpdateToggleLook(const Toggle& toggle) const {
  constexpr float rim = 6, edge = 6;
  const bool isSelected = toggle.IsOn();
  const float sunkBy = isSelected ? edge : 0;

  const Ref<SceneObject> border = toggle.object->Find("Border");
  border->Get<Graphic>()->SetColor(isSelected ? activeBorderColor : inactiveBorderColor);
  border->SetOffsetsFromAnchors({.top = sunkBy});

  const Ref<SceneObject> fill = toggle.object->Find("Fill");
  Edges fillOffsets = fill->OffsetsFromAnchors();
  fillOffsets.top = rim + sunkBy;
  fillOffsets.bottom = rim + edge - sunkBy;
  fill->SetOffsetsFromAnchors(fillOffsets);
  toggle.object->Find("Icon")->Get<Graphic>()->SetColor(isSelected ? activeIconColor : inactiveIconColor);
}

void ConceptFeedbackView::ShowButtons() {
  skipButton->SetActive(false);
  buttonView->Show();
}

void ConceptFeedbackView::ShowMessageView() {
  const bool canSkipRating = !IsRatingSelected();
  messageView->Show();
  messageButton->SetActive(false);
  secondaryButton->object->SetActive(canSkipRating);
  ShowButtons();
  title->SetText(Terms::titleTellUsMore());

  for (const Ref<Toggle>& toggle : ratingToggles) {
    toggle->object->SetSize(smallToggleSize);
    toggle->object->Find("Icon")->SetSize(smallToggleIconSize);
  }
  feedbackInput->BeginEditing();
}

bool ConceptFeedbackView::HasBadWord() const { return ReportContainsBadWord(feedbackInput->GetText(), dictionaries); }

void ConceptFeedbackView::ValidateFeedback() {
  const bool isBad = HasBadWord();
  const bool isFull = Chars::Length(feedbackInput->GetText()) >= characterLimit;
  std::string message;
  if (isBad) message = Terms::errorMessageWordCantBeUsed();
  else if (isFull) message = Terms::errorMessageRunOutOfSpace();

  primaryButton->SetInteractable(!isBad);
  errorMessage->SetText(message);
  errorMessage->object->Parent()->SetActive(isBad || isFull);
}

void ConceptFeedbackView::GoToQuestions() {
  if (isLeaving) return;
  isLeaving = true;
  if (!BuildSettings::Instance->ignoreConceptFeedback) Send();
  SceneParameters::LoadSceneWithExistingParameters("Questions");
}

static std::string FormOfCurrentLesson() {
  if (Scenes::Active() == pagedConceptSceneName) return "Paged";
  if (Scenes::Active() == scrollingConceptSceneName) return "Scrolling";
  return "Unknown";
}

// Doesn't wait for the reply, because nothing uses it.
void ConceptFeedbackView::Send() const {
  const auto& student = UserManager::student;
  const int studentId = student ? student->id : -1;
  const std::string apiToken = student ? student->api_token : "";
  // A bad word disables the Continue button, but the child can still leave with Skip.
  const std::string message = HasBadWord() ? "" : feedbackInput->GetText();
  NetworkManager::Instance->SubmitConceptFeedback(studentId, apiToken, SceneParameters::conceptId,
                                                  FormOfCurrentLesson(), hintsUsed, selectedRating, message,
                                                  Util::GetCurrentAppVersion(), Util::GetPlatformName());
}
