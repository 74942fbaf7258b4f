// The overlay that covers the screen while something loads. Whoever starts a slow step shows it, and hides it when the
// step is over:
//
//   LoadingCover cover({}, true, {Terms::loadingSaving()});   // hidden on every way out
//   co_await …
//
// A message, once begun, is shown to its end: 1.6 s or more. Until then another `Show` does nothing, and `Hide` waits.
// Only below the picture that a browser's page shows at the start, nothing waits for a message.
// The styles, by the name of the scene that loads, are in LoadingStyles.cpp.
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

class LoadingIndicator : public Component {
 public:
  static Ref<LoadingIndicator> Instance;
  static std::map<std::string, Picture> loadedSprites;
  static constexpr char maxPercentage[] = "100%";

  Ref<SceneObject> container;      // covers the screen
  Ref<SceneObject> downloadModal;  // the box of the modal form
  Ref<Image> customLoadingImage;
  Ref<SceneObject> messageLayerMask;  // the strip that the message slides through
  Ref<Text> messageText, modalMessageText, percentageText;
  Ref<SceneObject> downloadProgress;  // holds the bar and the percentage
  Ref<Image> loadingBar;
  Ref<UIRoundedRect> messageLayerMaskFaderLeft, messageLayerMaskFaderRight;

  // The messages are the style's own, unless given. One of them is shown, then the additional message, if any.
  void Show(const std::optional<std::string>& indicatorStyle = {}, bool isModal = false,
            const std::vector<std::string>& messages = {}, const std::optional<std::string>& additionalMessage = {},
            bool showLoadingBar = false);
  void Hide();
  bool IsShowing() const { return container->ActiveSelf(); }
  // After `Show`: some styles bring the panel in from the side. All others cover the screen from the next picture on.
  Task<void> UntilItCovers();
  void ShowProgress(float part);  // of a download, from 0 to 1
  int holds = 0;                  // LoadingHolds that live

  static std::vector<std::string> GetDefaultLoadingMessages();
  static std::vector<std::string> GetDefaultQuestionLoadingMessages();
  static std::vector<std::string> GetDefaultLearningZoneLoadingMessages();
  static std::string GetRandomReadyToGoLoadingMessage();  // as an additional message
  static std::string GetRandomMessage(const std::vector<std::string>& messages);
  static Picture AttemptLoad(const std::string& image);  // the star while it isn't there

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

  void ShowMessage(int index);
  void ShowColour(const Color& panel);
  void Slide(float from, float to);
  Routine HideAfterMessage();
  void StopHiding();
};

// Covers the screen for as long as it lives.
class LoadingCover {
 public:
  explicit LoadingCover(const std::optional<std::string>& style = {}, bool isModal = false,
                        const std::vector<std::string>& messages = {},
                        const std::optional<std::string>& additionalMessage = {}) {
    if (LoadingIndicator::Instance) LoadingIndicator::Instance->Show(style, isModal, messages, additionalMessage);
  }
  ~LoadingCover() {
    if (LoadingIndicator::Instance) LoadingIndicator::Instance->Hide();
  }
  LoadingCover(const LoadingCover&) = delete;
};

// Keeps an overlay that is being hidden: the load of a scene hides its own after one message, and what the new scene
// prepares may take longer.
class LoadingHold {
 public:
  LoadingHold() {
    if (overlay) ++overlay->holds;
  }
  ~LoadingHold() {
    if (overlay) --overlay->holds;
  }
  LoadingHold(const LoadingHold&) = delete;

 private:
  Ref<LoadingIndicator> overlay = LoadingIndicator::Instance;
};
