#include "exercise/help/ExerciseHelpMenu.h"

#include "concepts/AutoRead.h"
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

// The menu's exit button and the Help button are in the same place, so a second tap would undo the first.
static constexpr double secondTapTime = 0.3;

void ExerciseHelpMenu::OnEnable() {
  Input::IgnorePressesFor(secondTapTime);
  exerciseManager->DisableAllKeypadsAndKeyboards();
}

void ExerciseHelpMenu::OnDisable() {
  ++visit;
  StopHintSpeech();
  StopExplanationSpeech();
  if (!exerciseManager) return;
  Input::IgnorePressesFor(secondTapTime);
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
    ShowPanel(selection);
  }
  object->SetActive(true);
  return isNew;
}

void ExerciseHelpMenu::ShowPanel(const std::string& selection) {
  hintModal->SetActive(selection == "hint");
  explanationModal->SetActive(selection == "explanation");
  scrollingExplanationModal->SetActive(selection == "explanationScrolling");
  SetOptionSelected(*hintButton, selection == "hint");
  SetOptionSelected(*explanationButton, selection.contains("explanation"));
  SetOptionSelected(*trickyQuestionsButton, selection == "trickyQuestions");
}

void ExerciseHelpMenu::SetOptionSelected(const Button& option, bool isSelected) const {
  const OutlineStyle selectedOutline = {6, selectedBorderColor};
  const OutlineStyle unselectedOutline = {3, unselectedBorderColor};
  option.object->Find("face")->Get<Graphic>()->SetColor(isSelected ? selectedColor : unselectedColor);
  option.object->Get<Outline>()->SetStyle(isSelected ? selectedOutline : unselectedOutline);
}

// --- The hint

void ExerciseHelpMenu::HintPressed() {
  if (!IsWordSearch()) return ShowHint();
  hintOverride.Call();
  Close();
}

// A word search has its own hint, which highlights a letter instead of showing a text.
bool ExerciseHelpMenu::IsWordSearch() const { return exerciseManager->questionData.StyleCode() == "ws"; }

void ExerciseHelpMenu::ShowHint() {
  const Question& question = exerciseManager->questionData;
  const bool hasHint = !Chars::IsBlank(question.hint) && !IsWordSearch();
  const bool isNewSelection = ChangeSelection(hasHint ? "hint" : "");
  if (!isNewSelection || !hasHint) return;

  // Shows the first picture, and the text without the names of any pictures.
  static const Pattern picture(R"(#(\S+))");
  const std::string hint = ILocalizationManager::TranslationOf(question.hint);
  const std::optional<Pattern::Match> firstPicture = picture.Find(hint);
  const std::string words = picture.Replace(hint, "");
  ShowHintPicture(firstPicture ? (*firstPicture)[1] : "");
  ShowHintText(Chars::Trim(Chars::ReplaceAll(words, "|", "\n")));
}

void ExerciseHelpMenu::ShowHintPicture(const std::string& name) {
  hintImage->SetPicture(name.empty() ? Picture() : Util::LoadQuestionImage(name));
  hintImage->object->SetActive(bool(hintImage->GetPicture()));
}

// Also reads the text aloud if the child's hints are read automatically.
void ExerciseHelpMenu::ShowHintText(const std::string& text) {
  hintTextArea->SetActive(!text.empty());
  if (text.empty()) return;

  static const Pattern fraction(R"(\{\{(.*?)\/(.*?)\}\})");
  const bool hasLatex = Culture::Invariant().Lower(text).contains(Constants::latexSpecifier);
  const bool isFormula = hasLatex || fraction.IsFoundIn(text);
  latexHintText->SetText(isFormula ? Util::ParseForFormulaText(text) : "");
  latexHintText->object->SetActive(isFormula);
  hintText->SetText(isFormula ? "" : text);
  hintText->object->SetActive(!isFormula);

  const bool hasVoice = ILocalizationManager::HasVoice();
  hintSpeaker->SetActive(hasVoice);
  if (hasVoice && IsAutoReadOn()) hintReading = ReadHint(/*childAsked=*/false);
}

Routine ExerciseHelpMenu::ReadHint(bool childAsked) {
  if (exerciseManager->IsReadingAloud()) co_return;

  const std::string clip = std::to_string(exerciseManager->questionData.id) + "_hint";
  const std::string key = LocalizedClipName(ILocalizationManager::CurrentLanguage(), clip);
  const int thisVisit = visit;
  if (!AssetManager::IsQuestionAudioLoaded(key)) co_await AssetManager::LoadOnDemandQuestionAudio(key);
  if (visit != thisVisit || exerciseManager->IsReadingAloud()) co_return;

  hintAudioSource->clip = AssetManager::GetQuestionAudio(key);
  if (hintAudioSource->clip) {
    exerciseManager->StopTTSCoRoutineIfRunning();  // the question may be between two clips
    hintAudioSource->Play();
  } else if (childAsked && help::IsOffline()) {
    exerciseManager->ShowIconPopup(Terms::messageFeatureUnavailableOffline(), {}, /*ignoreBackgroundOnClick=*/false);
  }
}

void ExerciseHelpMenu::StopHintSpeech() {
  hintReading.Stop();
  if (hintAudioSource) hintAudioSource->Stop();
}

// --- The lesson

Task<void> ExerciseHelpMenu::OpenExplanation() {
  const int conceptId = exerciseManager->questionData.concept_id;
  const int thisVisit = visit;
  if (conceptId == 0) co_return;

  StopHintSpeech();
  const bool isScrolling = co_await QuestionSchedulerManager::IsScrollingConcept(conceptId);
  if (visit != thisVisit) co_return;  // the menu has closed, or shows something else by now
  exerciseManager->StopTTSCoRoutineIfRunning();
  if (isScrolling) co_await ShowScrollingExplanation();
  else co_await ShowExplanation();
}

Task<void> ExerciseHelpMenu::ShowScrollingExplanation() {
  const bool isNewSelection = ChangeSelection("explanationScrolling");
  if (!isNewSelection) co_return;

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

void ExerciseHelpMenu::ShowExplanationError() {
  ChangeSelection("");
  const std::string message =
      help::IsOffline() ? Terms::messageFeatureUnavailableOffline() : Terms::messageSorryThereWasAnError();
  exerciseManager->ShowIconPopup(message, {}, /*ignoreBackgroundOnClick=*/false);
}

Task<void> ExerciseHelpMenu::ShowExplanation() {
  if (exerciseManager->questionData.question_type.empty()) co_return;
  const bool isNewSelection = ChangeSelection("explanation");
  if (!isNewSelection) co_return;

  const int conceptId = exerciseManager->questionData.concept_id;
  const int thisVisit = visit;
  conceptTitle->SetText("");
  nextButton->SetInteractable(false);
  previousButton->SetInteractable(false);
  const bool hasLoaded = co_await conceptManager->LoadConcept(conceptId, /*isComprehension=*/false);
  // If the menu has closed, or shows something else by now, the lesson is loaded again when the child comes back to it.
  if (visit != thisVisit) co_return;

  if (!hasLoaded) {
    ShowExplanationError();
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
  const int lastPage = conceptManager->PageCount() - 1;
  conceptManager->ShowPage(std::clamp(PageIndex() + offset, 0, lastPage));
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

  const int questionIndex = exerciseManager->questionIndex;
  const int64_t questionId = exerciseManager->questionData.id;
  auto add = [this, questionIndex, questionId] { AddToTrickyQuestions(questionIndex, questionId); };
  auto remove = [this, questionId] { RemoveFromTrickyQuestions(questionId); };
  auto close = [this] { Close(); };
  ChoiceModal::Content content = {.titleIcon = ChoiceModal::TitleIcon::Warning,
                                  .titleIconColour = ChoiceModal::IconColour::Yellow,
                                  .primaryButtonOnClick = {this, add},
                                  .closeButtonOnClick = {this, close},
                                  .ignoreBackgroundOnClick = true};
  const bool isSaved = SceneParameters::exercise == ExerciseNames::trickyQuestions;
  if (isSaved) {
    content.title = Terms::titleLeaveInTrickyQuestions();
    content.message = Terms::messageDoYouWantToKeepTrickyQuestion();
    content.primaryLabel = Terms::buttonKeepInTrickyQs();
    content.secondaryLabel = Terms::buttonDontKeep();
    content.secondaryButtonOnClick = {this, remove};
  } else {
    content.title = Terms::messageAddToTrickyQuestions();
    content.message = Terms::messageDoYouWantToSaveTrickyQuestion();
    content.primaryLabel = Terms::buttonAddToTrickyQs();
    content.secondaryLabel = Terms::buttonDontAdd();
    content.secondaryButtonOnClick = {this, close};
  }
  exerciseManager->choiceModal->ShowPopup(content);
}

void ExerciseHelpMenu::AddToTrickyQuestions(int questionIndex, int64_t questionId) {
  Close();
  exerciseManager->SaveAsTricky(questionIndex, questionId);
}

// The question stays in the current exercise, so the child can still answer it.
void ExerciseHelpMenu::RemoveFromTrickyQuestions(int64_t questionId) {
  auto trickyQuestions = CurrentStateManager::GetJsonPropertyList(StateKeys::trickyQuestions);
  std::erase(trickyQuestions, questionId);
  CurrentStateManager::SetJsonProperty(StateKeys::trickyQuestions, trickyQuestions);
  UserManager::SaveStudentSoon();
  Close();
}
