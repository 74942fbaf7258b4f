// A guided tour. Each step darkens everything except the objects that it explains in a bubble. Steps wait in a queue,
// and the finished ones are remembered for each child.
//
//   walkthrough->SetUpDismissAction();
//   walkthrough->AddToWalkthroughQueue({.id = "skipButton", .objectsToHighlight = {skip}, .tooltipMessageText = …});
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "ui/tours/Tooltip.h"

struct WalkthroughItem {
  std::string id;                       // for remembering that the step is done; may be empty
  Ref<SceneObject> tooltipTarget = {};  // by default, everything that is highlighted
  std::vector<Ref<SceneObject>> objectsToHighlight;
  Tooltip::ArrowDirection tooltipArrowDirection = Tooltip::ArrowDirection::Right;
  Callback<> nextAction = {};  // called by the bubble's button; by default, the dismissAction below
  Callback<> onDismiss = {}, onShow = {};
  bool dismissWithTouchstopper = false;  // a tap anywhere ends the step
  bool showNextButton = true;
  float delayInSeconds = 0;
  std::string tooltipMessageText = {}, tooltipTitleText = {};
};

class Walkthrough : public Component {
 public:
  Callback<> dismissAction;
  Callback<> onFinalDismiss;  // after the last step
  Ref<Button> touchStopper;
  Ref<SceneObject> overlayBottom, roundCorners, overlayLeft, overlayRight, overlayTop;
  Ref<Tooltip> tooltip;

  void SetUpDismissAction();  // call this first, so that the button ends steps without a nextAction
  void AddToWalkthroughQueue(WalkthroughItem item);
  void Dismiss(bool fadeOut);                        // ends the current step
  void CancelAll();                                  // marks no step as done and calls no callbacks
  static bool IsCompleted(const std::string& id);    // by the signed-in child
  static void MarkCompleted(const std::string& id);  // in the child's document
  std::deque<WalkthroughItem>& GetWalkthroughQueue() { return walkthroughQueue; }

  void Update() override;

  FIELDS(touchStopper, overlayBottom, roundCorners, overlayLeft, overlayRight, overlayTop, tooltip)

 private:
  std::deque<WalkthroughItem> walkthroughQueue;  // the first item is the current step
  Tween delay, overlaySequence, fading;
  Vec2 screenDimensions;
  int framesToRealign = 0;
  float animationTime = 0.5f;

  void ShowNextWalkthrough(bool resetOverlay);
  void MoveOverlayOffScreen();
  void BeginStep();
  bool AlignStep(bool fadeIn);
  void AnimateOverlayAround(const Rect& cutOut);
  void UpdateTouchStopper();
  void ShowTooltipAt(const Rect& cutOut, const WalkthroughItem& step, bool fadeIn);
  void EndStep(const WalkthroughItem& step, bool fadeOut);
  void FadeOut();
};
