// The page of a scrolling lesson. It's built from a document, counts the stars, and keeps the child in each section
// until its tasks are done. Both the lesson's scene and the help menu use the template "concepts/ScrollingPage". The
// base class, ReadingPage, reads the page aloud.
//
// Scroll positions go from 1 at the top to 0 at the bottom. Heights on the page are 0 at the top and negative below.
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
  // A section whose tasks aren't all done yet.
  struct SectionInfo {
    int stars = 0;
    float top = 0, bottom = 0;  // heights on the page: the section's start, and the heading that ends it
    std::string name;           // the name of that heading
    Ref<SceneObject> image;     // its point on the progress bar
  };

  // --- Parts of the template
  bool isHelpMenu = false;
  Ref<AudioSource> correctSound, incorrectSound;
  Ref<Group> visibleContent;
  Ref<ScrollView> scrollView;
  Ref<SceneObject> viewport, header, footer, highlights, overlayArea, scrollWarning, noLessonMessage;
  Ref<Button> loadQuestionsButton;
  Ref<Text> title, helloLabel;
  Ref<TextSpeaker> titleSpeaker;
  Ref<SceneObject> iconArea, menuButton, menuPanel, reportButton;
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
  double StartTime = 0;         // in game time, which doesn't count while the device is asleep
  std::string country = "eng";  // decides the concept's voice and number format
  bool isUSConcept = false;

  // Returns once the page has started building. A newer load cancels this one.
  Task<void> LoadConcept(int conceptId);
  Task<void> LoadLesson(int conceptId, Task<TextAsset> pendingDocument);
  Culture ConceptCultureInfo() const;
  // Converts "3/4" to a stacked fraction, and back.
  static std::string FormatAsLatex(const std::string& input);
  static std::string FormatAsPlainText(const std::string& input);

  // --- Stars and praise (PageMarking.cpp)
  int CurrentStars = 0, ConceptStars = 0, TotalStars = 0, StarsOnFirstAttempt = 0, hintsUsed = 0;
  std::vector<SectionInfo> sections;
  bool lastAnswerWasInTable = false;  // true if the last task to be marked was a table, or a box in one

  void MarkCorrect(Element& element);  // adds a star each time
  void MarkCorrect(Layout& layout);    // only adds a star the first time
  void MarkCorrect();
  void MarkIncorrect(Element& element);
  void MarkIncorrect(Layout& layout);
  void MarkIncorrect();
  void MarkAsIncomplete();
  void ShowResponse(const std::string& message, Color color);
  void HideResponse();

  // --- Scrolling, and the gate at the end of the section (PageScrolling.cpp)
  void CheckProgress(bool skipToolboxAnimation);
  void NextButtonOnClick();
  void ScrollUp();
  void ScrollDown();
  bool IsAutoScrolling() const { return glide.IsRunning() || focusing.IsRunning(); }
  float RemainingScroll() const;  // returns how far up the page still has to glide

  float PageY(const SceneObject& of, float localY = 0) const { return of.ConvertPointTo(*page, {0, localY}).y; }
  float SectionPageY(const CLSection& section) const;
  // Returns the scroll position with this height at the top of the view. It isn't clamped.
  float ScrollPositionForTop(float pageY) const;
  // Scroll positions of the section's start, and of the point where its closing heading reaches the warning bar. They
  // depend on the size of the window.
  float StartPoint(const SectionInfo& section) const;
  float ScrollPositionAtEndOf(const SectionInfo& section) const;

  // --- The task that the toolbox serves (PageFocus.cpp)
  Ref<Element> focusedElement, prioritisedElement;
  Ref<Layout> focusedLayout, prioritisedLayout;

  void UpdateToolbox(bool skipToolboxAnimation);
  void DetermineToolboxDisplay(bool skipToolboxAnimation);
  // Gives the element the focus, so that the toolbox serves it. If the element is far from the middle of the view, or
  // partly behind the toolbox, first scrolls to it, once the finger has lifted. Doesn't change the focus or call
  // `onComplete` if the element already has the focus and isn't hidden, or if that finger scrolls the page.
  void FocusElement(Element& element, Callback<> onComplete = {});
  void PrioritiseElement(Element& element);
  void PrioritiseLayout(Layout& layout);
  // Scrolls the question of a box up to make room below the box, as far as the gate allows.
  void ScrollToQuestionOf(const Element& element, float roomBelow);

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
         overlayArea, scrollWarning, noLessonMessage, loadQuestionsButton, title, helloLabel, titleSpeaker, iconArea,
         menuButton, menuButtonGlow, menuPanel, reportButton, toolbox, numberPad, fractionNumberPad, glossary,
         responseArea, responseIcon, responseMessage, iconKM, iconKE, iconKS, scrollbar, progressBar, progressFill,
         pointLayer, star, flyingStar, starCounter, conceptDetails, starOverlay, choiceModal, confirmationPopup,
         conceptTitleModal, reportConceptModal, pinModalManager, conceptFeedbackView, pointTemplate, highlightTemplate,
         badgeTemplate)
  ACTIONS(CheckProgress, ScrollUp, ScrollDown, LoadQuestionScene, ShowMenu, ExitExplanation, ReportIssue)

 private:
  int loads = 0;
  int pendingConceptId = 0;  // the concept that was asked for but isn't on the page yet, or 0
  float defaultHeaderSize = 0;
  Routine building, focusing;
  Tween glide, starAnimation;
  float glideTarget = 0;

  // PageLoading.cpp
  void ResetForLoading();
  void ClearPage();
  void SizeScrollbar();
  void HandleMissingLesson();
  void SetInputEnabled(bool on);

  // PageLeaving.cpp
  void StoreResult() const;

  // PageBuilding.cpp
  Routine ProcessConceptData();
  Ref<Layout> InsertLayout(const CDLayout& record);
  void FillFrame(Layout& layout, Frame& frame);

  // PageSections.cpp
  void ShowBuiltPage();
  void ShowTitle();
  void CreateSections();
  void AddSection(int stars, const CLSection& nextSection);
  void UpdateHeaderSize(const Layout& first);
  void GrowHeader(float extra);
  void CreateHighlightChannels();
  void AddHighlight(SceneObject& channel, const CDHighlight& highlight, Color color);
  float HighlightPageY(const CDHighlight& highlight) const;
  Picture InstantiateExerciseIcon();

  // PageMarking.cpp
  void FinishSection();
  void AnimateStar();
  void PrepareStar();
  void OnStarArrived();
  bool HasJustMarkedTable() const;
  void ShowRandomResponse(const std::string& termPrefix, int variantCount, const std::string& tableMessage,
                          Color color);
  float ResponseBottom() const;  // returns the distance from the top of the view to the bottom of the message

  // PageScrolling.cpp
  float LowestVisibleY() const override;
  float Gate() const;
  float MinScrollPosition() const;
  bool IsScrolling() const;
  void HideUnusedNumberPads();  // keeps the pad for the focused box, unless that's in a table
  void UpdateProgressBar();
  Tween GlideTo(float position);
  void IgnoreTapsDuringGlideTo(float position);
  float FinalScrollPosition() const;  // returns where the page will be when it has stopped gliding

  // PageFocus.cpp
  void ChooseToolboxTarget(const std::vector<Ref<Element>>& elements, const std::vector<Ref<Layout>>& layouts);
  void DropClosedFocus(const std::vector<Ref<Element>>& openElements, const std::vector<Ref<Layout>>& openLayouts);
  bool TargetUsesToolbox() const;
  bool IsEndHidden(const Element& element) const;  // behind the toolbox, or below the view
  float MaxViewTopShowingEndOf(const Element& element) const;
  float ViewTopForQuestion(const Element& element, float roomBelow) const;
  float ViewTopForFocus(const Element& element) const;
  Routine ScrollAndFocus(Ref<Element> element, Callback<> onComplete);
  void SetFocus(Element& element);
};
