// Builds a paged lesson from its document and runs it: in the lesson's own scene, in the exercise's help menu, or as
// the story next to a question.
//
//   <use template="concepts/PagedConcept" name="conceptManager" pageButtonGroup="dots" speaker="speaker"
//        tooltip="tooltip" pickerModal="pickerModal" hasHeaderAndFooter="yes"/>
//   <use template="concepts/PagedPicker" name="pickerModal"/>  <use template="concepts/PagedBubble" name="tooltip"/>
//
//   if (co_await conceptManager->LoadConcept(conceptId, false)) conceptManager->ShowPage(1);
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "concepts/paged/ACUIPickerwheel.h"
#include "concepts/paged/CEStructures.h"
#include "concepts/paged/ConceptTooltip.h"
#include "core/content/LocalContent.h"
#include "engine/audio/AudioSource.h"
#include "engine/objects/Layouts.h"
#include "engine/ui/ScrollView.h"

class ConceptElement;

class PagedConceptManager : public Component {
 public:
  enum class TooltipStyles { CORRECT, INCORRECT, INFO };
  enum class Side { Left, Right, Top, Bottom };

  Ref<AudioSource> correctSound, incorrectSound, tts, eventSound;
  Template boxTemplate, bracketTemplate, fractionTemplate, imageTemplate, jigsawTemplate, lineTemplate, linkingTemplate,
      numberlineTemplate, pageButtonTemplate, pickerWheelTemplate, textTemplate;
  Ref<SceneObject> pageTemplate, pageButtonGroup;
  Ref<Group> canvas;  // invisible, and ignores touches, while a lesson is loading
  Ref<ScrollView> scroll;
  OptionalRef<Button> speaker;
  OptionalRef<ACUIPickerwheel> pickerModal;
  OptionalRef<ConceptTooltip> tooltip;
  OptionalRef<SceneObject> tooltipTarget;
  bool hasHeaderAndFooter = false;  // if false, picker wheels don't open
  // For developers.
  OptionalRef<SceneObject> lowestMarker, highestMarker, conceptDetails;
  OptionalRef<Text> conceptIdText, conceptVersionText, s3BucketText;

  Ref<SceneObject> currentPage;
  std::vector<CEStructures::CEEvent> events;
  std::vector<Ref<Group>> pageButtons;      // the current page's button has opacity 1; pressing a button shows its page
  Callback<> correctEvent, incorrectEvent;  // if not set, the manager shows its own bubble

  // --- Loading (PagedLoading.cpp)
  // Removes the previous lesson. Returns false if there is no usable document, or if another load has started since.
  Task<bool> LoadConcept(int conceptId, bool isComprehension);
  void Clear();  // also cancels a load in progress
  int TotalStars() const { return totalStars; }

  // --- Pages (PagedFitting.cpp)
  int PageCount() const { return int(pages.size()); }
  int PageIndex() const;  // -1 if no page is shown
  void ShowPage(int index);
  void ScaleForMobile();                    // fits the current page into the view
  void RefitPage(const SceneObject& page);  // call this when something on the page has changed its size
  // Returns how far the element reaches in this direction, in its parent's coordinates.
  static float GetOutermostPoint(SceneObject& element, Side direction);

  // --- Events (PagedEvents.cpp)
  void CallEvents(const std::string& tag);  // separate several tags with "|"
  void ShowTooltip(const std::string& text, TooltipStyles style);
  void ShowPickerModal(const Ref<ConceptElement>& pickerWheel);
  int GetNumberOfIncorrectEventsTriggered() const;
  bool CurrentPageHasStarToEarn() const;

  // --- Speech (PagedSpeech.cpp)
  std::vector<std::string> GetAudioKeys(const std::string& spokenText) const;
  void PlayTTS(std::vector<std::string> keys);  // stops whatever is being read
  void StopTTS();
  void PlayCurrentPageTTS();
  void PlayCurrentPageTTSIfAutomatic();

  void OnDisable() override;
  void LateUpdate() override;

  FIELDS(correctSound, incorrectSound, tts, eventSound, boxTemplate, bracketTemplate, fractionTemplate, imageTemplate,
         jigsawTemplate, lineTemplate, linkingTemplate, numberlineTemplate, pageButtonTemplate, pickerWheelTemplate,
         textTemplate, pageTemplate, pageButtonGroup, canvas, scroll, speaker, pickerModal, tooltip, tooltipTarget,
         hasHeaderAndFooter, lowestMarker, highestMarker, conceptDetails, conceptIdText, conceptVersionText,
         s3BucketText)

 private:
  struct Page {
    Ref<SceneObject> object;
    std::optional<Rect> content;  // measured when the page is first shown
  };
  std::vector<Page> pages;
  Vec2 fittedViewSize;
  int loadNumber = 0, totalStars = 0;
  bool isComprehension = false;

  std::string conceptCountry;
  // Each clip's name is its key.
  std::shared_ptr<LocalContent::ClipList> allAudio = std::make_shared<LocalContent::ClipList>();
  Routine audioRoutine;

  void SetUpDeveloperDetails(int conceptId);
  void ListenToSpeaker();
  void SetCanvasEnabled(bool live);
  void Build(const CEStructures::Explanation& document);
  void AddPage(const CEStructures::ACDPage& record);

  float ScaleToFit(const Rect& content) const;
  void SetScrollable(bool canScroll);
  void UpdateBoundsMarkers(const Rect& contentBounds);

  std::vector<Ref<ConceptElement>> CurrentPageElements() const;
  void StartPlaying();
  void RunEvent(CEStructures::CEEvent& event);
  void CelebrateStar(CEStructures::CEEvent& event);
  void ShowMistake();
  void PlayEventAudio(const CEStructures::CEEvent& event);

  std::vector<std::string> AudioKeysInLoadOrder() const;
  Task<void> LoadAudio(std::vector<std::string> keys, ConnectionTracker connection = {});
  void AddPackagedSound(const std::string& key);
  Task<void> LoadAudioSequentially(std::vector<std::string> keys, std::shared_ptr<size_t> triedCount);
  Clip FindClip(const std::string& key) const;
  Routine PlayAudio(std::vector<std::string> keys);
};
