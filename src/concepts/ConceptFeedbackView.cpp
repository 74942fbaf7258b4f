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
  dictionaries->LoadBadWords(true);
}

void ConceptFeedbackView::Show(int hints) {
  hintsUsed = hints;
  object->SetActive(true);
}

void ConceptFeedbackView::TogglePressed() {
  for (const Ref<Toggle>& toggle : ratingToggles) {
    UpdateToggleLook(*toggle);
    if (toggle->IsOn()) selectedRating = toggle->object->SiblingIndex() + 1;
  }
  if (IsRatingSelected()) ShowButtons();
  if (messageView->IsHidden()) {
    title->SetText(IsRatingSelected() ? Terms::titleThankYou() : Terms::titleHowDoYouFeelAboutThatLesson());
  }
}

// The selected toggle looks pressed.
void ConceptFeedbackView::UpdateToggleLook(const Toggle& toggle) const {
  const bool on = toggle.IsOn();
  auto border = toggle.object->Find("Border"), fill = toggle.object->Find("Fill");
  border->Get<Graphic>()->SetColor(on ? activeBorderColor : inactiveBorderColor);
  border->SetOffsetsFromAnchors({0, 0, on ? 6.f : 0.f, 0});
  fill->SetOffsetsFromAnchors(
      {fill->OffsetsFromAnchors().left, fill->OffsetsFromAnchors().right, on ? 12.f : 6.f, on ? 6.f : 12.f});
  toggle.object->Find("Icon")->Get<Graphic>()->SetColor(on ? activeIconColor : inactiveIconColor);
}

void ConceptFeedbackView::ShowButtons() {
  skipButton->SetActive(false);
  buttonView->Show();
}

void ConceptFeedbackView::ShowMessageView() {
  messageView->Show();
  messageButton->SetActive(false);
  secondaryButton->object->SetActive(!IsRatingSelected());
  ShowButtons();
  title->SetText(Terms::titleTellUsMore());
  for (const Ref<Toggle>& toggle : ratingToggles) {
    toggle->object->SetSize(smallToggleSize);
    toggle->object->Find("Icon")->SetSize(smallToggleIconSize);
  }
  feedbackInput->BeginEditing();
}

bool ConceptFeedbackView::HasBadWord() const { return ContainsBadWord(feedbackInput->GetText(), dictionaries); }

void ConceptFeedbackView::ValidateFeedback() {
  const bool isBad = HasBadWord();
  const bool isFull = Chars::Length(feedbackInput->GetText()) >= characterLimit;
  primaryButton->SetInteractable(!isBad);
  errorMessage->SetText(isBad ? Terms::errorMessageWordCantBeUsed() : isFull ? Terms::errorMessageRunOutOfSpace() : "");
  errorMessage->object->Parent()->SetActive(isBad || isFull);
}

void ConceptFeedbackView::GoToQuestions() {
  if (std::exchange(isLeaving, true)) return;
  if (!BuildSettings::Instance->ignoreConceptFeedback) Send();
  SceneParameters::LoadSceneWithExistingParameters("Questions");
}

// Doesn't wait for the reply, because nothing uses it.
void ConceptFeedbackView::Send() const {
  const std::string& scene = Scenes::Active();
  const char* type = scene == pagedConceptSceneName       ? "Paged"
                     : scene == scrollingConceptSceneName ? "Scrolling"
                                                          : "Unknown";
  const auto& student = UserManager::student;
  NetworkManager::Instance->SubmitConceptFeedback(student ? student->id : -1, student ? student->api_token : "",
                                                  SceneParameters::conceptId, type, hintsUsed, selectedRating,
                                                  HasBadWord() ? "" : feedbackInput->GetText(),
                                                  Util::GetCurrentAppVersion(), Util::GetPlatformName());
}
