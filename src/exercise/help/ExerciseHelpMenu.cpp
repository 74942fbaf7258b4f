#include "exercise/help/ExerciseHelpMenu.h"

#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/Util.h"
#include "core/content/AssetManager.h"
#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/ui/Layout.h"
#include "exercise/ExerciseManager.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "localisation/Voices.h"
#include "network/NetworkManager.h"
#include "scheduling/QuestionSchedulerManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(ExerciseHelpMenu)

namespace help {
static bool IsOffline() { return NetworkManager::Instance && !NetworkManager::Instance->internetIsAvailable; }
}  // namespace help

// --- The menu

// The menu's exit button is where the Help button was, so ignore a second tap.
void ExerciseHelpMenu::OnEnable() {
  Input::IgnorePressesFor(0.3);
  exerciseManager->DisableAllKeypadsAndKeyboards();
}

void ExerciseHelpMenu::OnDisable() {
  ++visit;
  StopHintSpeech();
  StopExplanationSpeech();
  if (!exerciseManager) return;
  Input::IgnorePressesFor(0.3);
  exerciseManager->EnableAllKeypadsAndKeyboards();
}

bool ExerciseHelpMenu::ChangeSelection(const std::string& selection) {
  const int64_t questionId = exerciseManager->questionData.id;
  const bool isNew = selection != pastSelection || questionId != pastQuestionId;
  if (isNew) {
    ++visit;
    pastSelection = selection;
    pastQuestionId = questionId;
    StopExplanationSpeech();
    hintModal->SetActive(selection == "hint");
    explanationModal->SetActive(selection == "explanation");
    scrollingExplanationModal->SetActive(selection == "explanationScrolling");
    SetOptionSelected(*hintButton, selection == "hint");
    SetOptionSelected(*explanationButton, selection.contains("explanation"));
    SetOptionSelected(*trickyQuestionsButton, selection == "trickyQuestions");
  }
  object->SetActive(true);
  return isNew;
}

void ExerciseHelpMenu::SetOptionSelected(const Button& option, bool isSelected) const {
  option.object->Find("face")->Get<Graphic>()->SetColor(isSelected ? selectedColor : unselectedColor);
  option.object->Get<Outline>()->SetStyle(isSelected ? OutlineStyle{6, selectedBorderColor}
                                                     : OutlineStyle{3, unselectedBorderColor});
}

// --- The hint

void ExerciseHelpMenu::HintPressed() {
  if (exerciseManager->questionData.StyleCode() != "ws") return ShowHint();
  hintOverride.Call();
  Close();
}

void ExerciseHelpMenu::ShowHint() {
  static const Pattern picture(R"(#(\S+))"), fraction(R"(\{\{(.*?)\/(.*?)\}\})");
  const Question& question = exerciseManager->questionData;
  const bool hasHint = !Chars::IsBlank(question.hint) && question.StyleCode() != "ws";
  if (!ChangeSelection(hasHint ? "hint" : "") || !hasHint) return;

  std::string pictureName;
  const std::string hint = ILocalizationManager::TranslationOf(question.hint);
  const std::string words = picture.Replace(hint, [&](const Pattern::Match& found) {
    if (pictureName.empty()) pictureName = found[1];
    return std::string();
  });
  hintImage->SetPicture(pictureName.empty() ? Picture() : Util::LoadQuestionImage(pictureName));
  hintImage->object->SetActive(bool(hintImage->GetPicture()));

  const std::string text = Chars::Trim(Chars::ReplaceAll(words, "|", "\n"));
  hintTextArea->SetActive(!text.empty());
  if (text.empty()) return;
  const bool isFormula =
      Culture::Invariant().Lower(text).contains(Constants::latexSpecifier) || fraction.IsFoundIn(text);
  latexHintText->SetText(isFormula ? Util::ParseForFormulaText(text) : "");
  latexHintText->object->SetActive(isFormula);
  hintText->SetText(isFormula ? "" : text);
  hintText->object->SetActive(!isFormula);

  hintTextArea->Find("hintSpeaker")->SetActive(ILocalizationManager::HasVoice());
  if (!ILocalizationManager::HasVoice()) return;
  const auto chosen = CurrentStateManager::GetJsonPropertyAs<std::optional<bool>>(StateKeys::autoRead);
  if (chosen.value_or(CurrentStateManager::GetActualAge() < 9)) hintReading = ReadHint(false);
}

Routine ExerciseHelpMenu::ReadHint(bool childAsked) {
  if (exerciseManager->IsReadingAloud()) co_return;
  const std::string key = LocalizedClipName(ILocalizationManager::CurrentLanguage(),
                                            std::to_string(exerciseManager->questionData.id) + "_hint");
  const int thisVisit = visit;
  if (!AssetManager::IsQuestionAudioLoaded(key)) co_await AssetManager::LoadOnDemandQuestionAudio(key);
  if (visit != thisVisit || exerciseManager->IsReadingAloud()) co_return;

  hintAudioSource->clip = AssetManager::GetQuestionAudio(key);
  if (hintAudioSource->clip) {
    exerciseManager->StopTTSCoRoutineIfRunning();  // the question may be between two clips
    hintAudioSource->Play();
  } else if (childAsked && help::IsOffline()) {
    exerciseManager->ShowIconPopup(Terms::messageFeatureUnavailableOffline(), {}, false);
  }
}

void ExerciseHelpMenu::StopHintSpeech() {
  hintReading.Stop();
  if (hintAudioSource) hintAudioSource->Stop();
}

// --- The lesson

Task<void> ExerciseHelpMenu::OpenExplanation() {
  const int conceptId = exerciseManager->questionData.concept_id, thisVisit = visit;
  if (conceptId == 0) co_return;
  StopHintSpeech();
  const bool isScrolling = co_await QuestionSchedulerManager::IsScrollingConcept(conceptId);
  if (visit != thisVisit) co_return;
  exerciseManager->StopTTSCoRoutineIfRunning();
  co_await (isScrolling ? ShowScrollingExplanation() : ShowExplanation());
}

Task<void> ExerciseHelpMenu::ShowScrollingExplanation() {
  if (!ChangeSelection("explanationScrolling")) co_return;
  if (!scrollingConceptManager) {
    scrollingConceptManager = Instantiate<ScrollingConceptManager>(scrollingPage, scrollingExplanationModal.Get());
    scrollingConceptManager->isHelpMenu = true;
    // By default, this button would start the exercise again.
    scrollingConceptManager->loadQuestionsButton->onClick.RemoveAllListeners();
    scrollingConceptManager->loadQuestionsButton->onClick.Add(this, [this] { Close(); });
  }
  LayoutNow(*scrollingExplanationModal);
  co_await scrollingConceptManager->LoadConcept(exerciseManager->questionData.concept_id);
}

Task<void> ExerciseHelpMenu::ShowExplanation() {
  if (exerciseManager->questionData.question_type.empty() || !ChangeSelection("explanation")) co_return;
  const int conceptId = exerciseManager->questionData.concept_id, thisVisit = visit;
  conceptTitle->SetText("");
  for (const Ref<CTAButton>& button : {nextButton, previousButton}) button->SetInteractable(false);
  co_await conceptManager->LoadConcept(conceptId, false);
  if (visit != thisVisit) co_return;
  if (conceptManager->pageButtons.empty()) {
    ChangeSelection("");
    exerciseManager->ShowIconPopup(
        help::IsOffline() ? Terms::messageFeatureUnavailableOffline() : Terms::messageSorryThereWasAnError(), {},
        false);
    co_return;
  }
  for (const Ref<Group>& dot : conceptManager->pageButtons)
    dot->object->Get<Button>()->onClick.Add(this, [this] { RefreshNavigationButtons(); });
  RefreshNavigationButtons();

  const auto taught = co_await QuestionDAO::Instance->GetConceptFromId(conceptId);
  if (taught && visit == thisVisit) conceptTitle->SetText(taught->title);
}

void ExerciseHelpMenu::ChangePage(int offset) {
  if (conceptManager->PageCount() == 0) return;
  Input::IgnorePressesFor(0.3);  // a second tap would skip a page
  conceptManager->ShowPage(std::clamp(PageIndex() + offset, 0, conceptManager->PageCount() - 1));
  RefreshNavigationButtons();
}

void ExerciseHelpMenu::NextPagePressed() {
  if (PageIndex() + 1 < conceptManager->PageCount()) ChangePage(1);
  else Close();
}

void ExerciseHelpMenu::RefreshNavigationButtons() {
  const bool hasLaterPage = PageIndex() + 1 < conceptManager->PageCount();
  nextButton->label->SetText(hasLaterPage ? Terms::labelNext() + " >" : Terms::buttonGotIt());
  nextButton->SetInteractable(true);
  previousButton->SetInteractable(PageIndex() > 0);
}

void ExerciseHelpMenu::StopExplanationSpeech() {
  if (conceptManager) conceptManager->StopTTS();
  if (scrollingConceptManager) scrollingConceptManager->ttsAudioSource->Stop();
}

// --- Saving the question for later

void ExerciseHelpMenu::OfferToSaveAsTricky() {
  StopHintSpeech();
  ChangeSelection("trickyQuestions");
  const bool isKept = SceneParameters::exercise == ExerciseNames::trickyQuestions;
  const Callback<> close(this, [this] { Close(); });
  auto keep = [this, index = exerciseManager->questionIndex, id = exerciseManager->questionData.id] {
    AddToTrickyQuestions(index, id);
  };
  const Callback<> takeOut(this, [this, id = exerciseManager->questionData.id] { RemoveFromTrickyQuestions(id); });
  exerciseManager->choiceModal->ShowPopup(
      {.title = isKept ? Terms::titleLeaveInTrickyQuestions() : Terms::messageAddToTrickyQuestions(),
       .message =
           isKept ? Terms::messageDoYouWantToKeepTrickyQuestion() : Terms::messageDoYouWantToSaveTrickyQuestion(),
       .primaryLabel = isKept ? Terms::buttonKeepInTrickyQs() : Terms::buttonAddToTrickyQs(),
       .secondaryLabel = isKept ? Terms::buttonDontKeep() : Terms::buttonDontAdd(),
       .titleIcon = ChoiceModal::TitleIcon::Warning,
       .titleIconColour = ChoiceModal::IconColour::Yellow,
       .primaryButtonOnClick = {this, keep},
       .secondaryButtonOnClick = isKept ? takeOut : close,
       .closeButtonOnClick = close,
       .ignoreBackgroundOnClick = true});
}

void ExerciseHelpMenu::AddToTrickyQuestions(int questionIndex, int64_t questionId) {
  Close();
  exerciseManager->SaveAsTricky(questionIndex, questionId);
}

// The question stays in the current exercise, so the child can still answer it.
void ExerciseHelpMenu::RemoveFromTrickyQuestions(int64_t questionId) {
  auto kept = CurrentStateManager::GetJsonPropertyList(StateKeys::trickyQuestions);
  std::erase(kept, questionId);
  CurrentStateManager::SetJsonProperty(StateKeys::trickyQuestions, kept);
  UserManager::SaveStudentSoon();
  Close();
}
