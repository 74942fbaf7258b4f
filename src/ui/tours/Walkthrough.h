// A guided tour: darkens everything but the objects that a step is about, and explains them in a bubble. Steps wait in
// a queue, and each that was finished is remembered for the child.
//
//   walkthrough->SetUpDismissAction();
//   walkthrough->AddToWalkthroughQueue({.id = "skipButton", .objectsToHighlight = {skip}, .tooltipMessageText = …});
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "ui/tours/Tooltip.h"

struct WalkthroughItem {
  std::string id;                       // under which it is remembered; may be empty
  Ref<SceneObject> tooltipTarget = {};  // none: all that is highlighted
  std::vector<Ref<SceneObject>> objectsToHighlight;
  Tooltip::ArrowDirection tooltipArrowDirection = Tooltip::ArrowDirection::Right;
  Callback<> nextAction = {};  // of the bubble's button; none: the walkthrough's own
  Callback<> onDismiss = {}, onShow = {};
  bool dismissWithTouchstopper = false;  // by a tap anywhere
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

  void SetUpDismissAction();  // steps without an action of their own are dismissed by their button
  void AddToWalkthroughQueue(WalkthroughItem item);
  void Dismiss(bool fadeOut);                        // the present step is done
  void DropAll();                                    // no step is marked as done, and none hears of its end
  static bool IsCompleted(const std::string& id);    // by the signed-in child
  static void MarkCompleted(const std::string& id);  // in its document
  std::deque<WalkthroughItem>& GetWalkthroughQueue() { return walkthroughQueue; }

  void Update() override;

  FIELDS(touchStopper, overlayBottom, roundCorners, overlayLeft, overlayRight, overlayTop, tooltip)

 private:
  std::deque<WalkthroughItem> walkthroughQueue;  // the first one is the present step
  Tween delay, overlaySequence, fading;
  Vec2 screenDimensions;
  int framesToFollow = 0;
  float animationTime = 0.5f;

  void ShowNextWalkthrough(bool resetOverlay);
  void ShowWalkthrough(bool fromUpdate);
  void FrameCutOut(const Rect& cutOut);
  void ShowTooltipAt(const Rect& cutOut, const WalkthroughItem& step, bool fadeIn);
  void EndStep(const WalkthroughItem& step, bool fadeOut);
  void FadeOut();
};
