// The page of a scrolling lesson: builds it from its document, counts the stars, and holds the child at each section
// until its tasks are done. One template, "concepts/ScrollingPage", serves the lesson's scene and the help menu. How it
// reads itself aloud: ReadingPage.
//
// Scroll positions run from 1, the top, to 0. Heights on the page count from its upper edge, downwards negative.
#pragma once

#include "concepts/ConceptFeedbackView.h"
#include "concepts/ReportConceptModal.h"
#include "concepts/scrolling/GlossaryData.h"
#include "concepts/scrolling/Layout.h"
#include "concepts/scrolling/around/ConceptTitleModal.h"
#include "concepts/scrolling/around/ReadingPage.h"
#include "concepts/scrolling/around/Toolbox.h"
#include "engine/assets/Catalogue.h"
#include "engine/objects/Layouts.h"
#include "engine/ui/ScrollView.h"
#include "engine/values/culture/Culture.h"
#include "ui/adultcheck/PinModalManager.h"
#include "ui/dialogs/GenericPopup.h"

class CLSection;

class ScrollingConceptManager : public ReadingPage {
 public:
  // The stars that a section still waits for.
  struct SectionInfo {
    int stars = 0;
    float top = 0, bottom = 0;  // heights on the page: where it begins, and of the heading that closes it
    std::string name;           // of that heading
    Ref<SceneObject> image;     // its point on the progress bar
  };

  // --- Parts of the template
  bool isHelpMenu = false;
  Ref<AudioSource> correctSound, incorrectSound;
  Ref<Group> visibleContent;
  Ref<ScrollView> scrollView;
  Ref<SceneObject> viewport, header, footer, highlights, overlayArea, scrollWarning, noLesson;
  Ref<Button> loadQuestionsButton;
  Ref<Text> title, helloLabel;
  Ref<TextSpeaker> titleSpeaker;
  Ref<SceneObject> iconArea, menuButton, menuPanel;
  Ref<Graphic> menuButtonGlow;
  Ref<Toolbox> toolbox;
  Ref<Overlay> numberPad, fractionNumberPad;
  Ref<SceneObject> glossary;
  Ref<Graphic> responseArea;
  Ref<Image> responseIcon;
  Ref<Text> responseMessage;
  Picture iconKM, iconKE, iconKS;
  Ref<SceneObject> scrollbar, progressBar, progressFill, pointLayer;
  Ref<SceneObject> star, flyingStar;
  Ref<Text> starCounter, conceptDetails;
  Ref<Graphic> starOverlay;
  Ref<ChoiceModal> choiceModal;
  Ref<GenericPopup> confirmationPopup;
  Ref<ConceptTitleModal> conceptTitleModal;
  Ref<ReportConceptModal> reportConceptModal;
  Ref<PinModalManager> pinModalManager;
  Ref<ConceptFeedbackView> conceptFeedbackView;
  Template pointTemplate, highlightTemplate, badgeTemplate;

  // --- Loading (PageLoading.cpp)
  ConceptData conceptData;
  bool ConceptLoaded = false;
  double StartTime = 0;         // in game time: while the device sleeps, nobody learns
  std::string country = "eng";  // of the concept's voice and numbers
  bool isUSConcept = false;

  // Ends when the building has begun. A newer load overtakes it.
  Task<void> LoadConcept(int conceptId);
  Task<void> LoadDocument(int conceptId, Task<TextAsset> arriving);
  Culture ConceptCultureInfo() const;
  // "3/4" as a stacked fraction, and back.
  static std::string FormatAsLatex(const std::string& input);
  static std::string FormatAsPlainText(const std::string& input);

  // --- Stars and the gate (PageMarking.cpp)
  int CurrentStars = 0, ConceptStars = 0, TotalStars = 0, StarsOnFirstAttempt = 0, hintsUsed = 0;
  std::vector<SectionInfo> sections;
  bool answeredTable = false;  // the last task that was marked was a table, or a box in one

  void MarkCorrect(Element& element);  // counts each time
  void MarkCorrect(Layout& layout);    // counts once
  void MarkCorrect();
  void MarkIncorrect(Element& element);
  void MarkIncorrect(Layout& layout);
  void MarkIncorrect();
  void MarkAsIncomplete();
  void ShowResponse(const std::string& message, Color color);
  void HideResponse();
  void CheckProgress(bool skipToolboxAnimation);
  void NextButtonOnClick();
  void ScrollUp();
  void ScrollDown();

  // --- Whom the toolbox serves (PageFocus.cpp)
  Ref<Element> focusedElement, prioritisedElement;
  Ref<Layout> focusedLayout, prioritisedLayout;

  void UpdateToolbox(bool skipToolboxAnimation);
  void DetermineToolboxDisplay(bool skipToolboxAnimation);
  // One that is far from the middle, or partly behind the toolbox, is scrolled to first, when the finger has lifted.
  // For the element that has the focus already nothing else happens, and `onComplete` is not called.
  void FocusElement(Element& element, Callback<> onComplete = {});
  void PrioritiseElement(Element& element);
  void PrioritiseLayout(Layout& layout);
  // Glides the question of a box up, so that there is room below the box if the gate allows it.
  void RaiseQuestionOf(const Element& element, float roomBelow);
  bool IsScrollingByItself() const { return glide.IsRunning() || focusing.IsRunning(); }
  float WayLeft() const;  // that the page still glides up

  float HeightOnPage(const SceneObject& of, float localY = 0) const { return of.PointTo(*page, {0, localY}).y; }
  float HeightOfSection(const CLSection& section) const;
  float ScrollPositionOf(float heightOnPage) const;  // at which it is at the top; not clamped
  // Scroll positions: where a section begins, and where its closing heading reaches the warning bar. They change with
  // the window.
  float StartPoint(const SectionInfo& section) const;
  float ProgressPoint(const SectionInfo& section) const;

  // --- Leaving (PageLeaving.cpp)
  void LoadQuestionScene(bool showConceptFeedbackView);
  void ExitExplanation();
  void HideExitExplanationPopup();
  void ShowMenu();
  void ReportIssue();

  // --- The glossary (around/PageGlossary.cpp)
  GlossaryData glossaryData;

  Task<void> LoadGlossaryAsync();
  std::string GetKeyStageFromConceptTags() const;                                  // "KS1", "KS2" or "ALL"
  std::vector<GlossaryData::GlossaryTerm> GetEarliestGlossaryDefinitions() const;  // one for each word
  void ShowGlossaryPopup(const GlossaryData::GlossaryTerm& term, SceneObject& word);
  void CloseGlossary();

  void Start() override;
  void LateUpdate() override;
  void OnEnable() override;
  void OnDisable() override;

  FIELDS(isHelpMenu, correctSound, incorrectSound, visibleContent, scrollView, viewport, header, footer, highlights,
         overlayArea, scrollWarning, noLesson, loadQuestionsButton, title, helloLabel, titleSpeaker, iconArea,
         menuButton, menuButtonGlow, menuPanel, toolbox, numberPad, fractionNumberPad, glossary, responseArea,
         responseIcon, responseMessage, iconKM, iconKE, iconKS, scrollbar, progressBar, progressFill, pointLayer, star,
         flyingStar, starCounter, conceptDetails, starOverlay, choiceModal, confirmationPopup, conceptTitleModal,
         reportConceptModal, pinModalManager, conceptFeedbackView, pointTemplate, highlightTemplate, badgeTemplate)
  ACTIONS(CheckProgress, ScrollUp, ScrollDown, LoadQuestionScene, ShowMenu, ExitExplanation, ReportIssue)

 private:
  int loads = 0;
  int unfinishedConcept = 0;  // asked for, and not on the page yet
  float defaultHeaderSize = 0;
  Routine building, focusing;
  Tween glide, starAnimation;
  float glidesTo = 0;

  // PageLoading.cpp
  void BeginLoading();
  void ClearPage();
  void GoWithoutLesson();
  void TakeInput(bool on);

  // PageBuilding.cpp
  Routine ProcessConceptData();
  Ref<Layout> InsertLayout(const CDLayout& record);
  void FillFrame(Layout& layout, Frame& frame);

  // PageSections.cpp
  void FinishPage();
  void CountSections();
  void AddSection(int stars, const CLSection& closing, float& previous);
  void UpdateHeaderSize(const Layout& first);
  void GrowHeader(float extra);
  void CreateHighlightChannels();
  Picture InstantiateExerciseIcon();

  // PageMarking.cpp
  float ReadingLine() const override;
  void AnimateStar();
  void ShowToast(const std::string& family, int count, const std::string& forTables, Color color);
  float ToastRoom() const;  // how far down it reaches
  float Gate() const;
  float LowestPosition() const;
  bool IsMoving() const;
  Tween GlideTo(float position);
  float RestingPosition() const;

  // PageFocus.cpp
  void ChooseTarget(const std::vector<Ref<Element>>& elements, const std::vector<Ref<Layout>>& layouts);
  bool TargetUsesToolbox() const;
  float HighestViewOf(const Element& element) const;
  float ViewOfQuestion(const Element& element, float roomBelow) const;
  Routine ScrollAndFocus(Ref<Element> element, Callback<> onComplete);
  void TakeFocus(Element& element, const Callback<>& onComplete);
};
