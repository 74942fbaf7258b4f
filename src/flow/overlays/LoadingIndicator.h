// The overlay that covers the screen while something loads. Show it before a slow step, and hide it when the step is
// over:
//
//   ScopedLoadingOverlay cover({}, true, {Terms::loadingSaving()});   // hides the overlay when it goes out of scope
//   co_await …
//
// Each message is shown to its end, which takes at least 1.6 s. Until then, `Show` does nothing and `Hide` waits.
// There's one exception: when the app starts in a browser, nothing waits for a message while the page's picture still
// covers the app. Each scene can have a style of its own in LoadingStyles.cpp.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/drawing/graphics/Image.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"

struct LoadingStyle;

class LoadingIndicator : public Component {
 public:
  static Ref<LoadingIndicator> Instance;
  static std::map<std::string, Picture> loadedSprites;
  static constexpr char maxPercentage[] = "100%";

  Ref<SceneObject> container;      // covers the screen
  Ref<SceneObject> downloadModal;  // the box that is shown if `isModal` is set
  Ref<Image> customLoadingImage;
  Ref<SceneObject> messageLayerMask;  // the strip that the message slides through
  Ref<Text> messageText, modalMessageText, percentageText;
  Ref<SceneObject> downloadProgress;  // holds the bar and the percentage
  Ref<Image> loadingBar;
  Ref<UIRoundedRect> messageLayerMaskFaderLeft, messageLayerMaskFaderRight;

  // Shows one of the style's own messages, or else of `messages`, or else a default one. Then shows
  // `additionalMessage`, if any.
  void Show(const std::optional<std::string>& indicatorStyle = {}, bool isModal = false,
            const std::vector<std::string>& messages = {}, const std::optional<std::string>& additionalMessage = {},
            bool showLoadingBar = false);
  void Hide();
  bool IsShowing() const { return container->ActiveSelf(); }
  static bool IsHidden() { return !Instance || !Instance->IsShowing(); }  // also true before the overlay exists
  // Waits until the overlay covers the screen. Call it after `Show`, because some styles slide in from the side. All
  // others cover the screen the next time it's drawn.
  Task<void> WaitUntilScreenCovered();
  void ShowProgress(float fraction);  // shows how much has been downloaded, from 0 to 1
  int holds = 0;                      // the current number of ScopedLoadingHold objects

  static std::vector<std::string> GetDefaultLoadingMessages();
  static std::vector<std::string> GetDefaultQuestionLoadingMessages();
  static std::vector<std::string> GetDefaultLearningZoneLoadingMessages();
  static std::string GetRandomReadyToGoLoadingMessage();  // returns a message for `additionalMessage`
  static std::string GetRandomMessage(const std::vector<std::string>& messages);
  static Picture AttemptLoad(const std::string& image);  // returns a star until the picture has been loaded

  void Awake() override;

  FIELDS(container, downloadModal, customLoadingImage, messageLayerMask, messageText, modalMessageText, percentageText,
         downloadProgress, loadingBar, messageLayerMaskFaderLeft, messageLayerMaskFaderRight)

 private:
  struct Request {
    std::optional<std::string> style;
    bool isModal = false;
    std::vector<std::string> messages;
    std::optional<std::string> additionalMessage;
  } request;
  Tween messageSequence, sliding;
  Routine hiding;
  int messageIndex = 0;
  Vec2 containerStartPos;
  bool playInOutAnimation = false;

  void SlideMessages(int count);
  void ShowNextMessage();
  void ApplyStyle(const LoadingStyle& style);
  void SlideHorizontally(float from, float to);
  Routine HideAfterMessage();
  void CancelHide();
};

// Covers the screen while this object exists, unless something else hides the overlay. ScopedLoadingHold prevents that.
class ScopedLoadingOverlay {
 public:
  explicit ScopedLoadingOverlay(const std::optional<std::string>& style = {}, bool isModal = false,
                                const std::vector<std::string>& messages = {},
                                const std::optional<std::string>& additionalMessage = {}) {
    if (LoadingIndicator::Instance) LoadingIndicator::Instance->Show(style, isModal, messages, additionalMessage);
  }
  ~ScopedLoadingOverlay() {
    if (LoadingIndicator::Instance) LoadingIndicator::Instance->Hide();
  }
  ScopedLoadingOverlay(const ScopedLoadingOverlay&) = delete;
};

// Keeps the overlay up for as long as this object exists, even if it's being hidden. A scene load hides its overlay
// after one message, but the new scene may take longer to get ready.
class ScopedLoadingHold {
 public:
  ScopedLoadingHold() {
    if (overlay) ++overlay->holds;
  }
  ~ScopedLoadingHold() {
    if (overlay) --overlay->holds;
  }
  ScopedLoadingHold(const ScopedLoadingHold&) = delete;

 private:
  Ref<LoadingIndicator> overlay = LoadingIndicator::Instance;
};
