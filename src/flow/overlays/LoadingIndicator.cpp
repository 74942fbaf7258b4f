#include "flow/overlays/LoadingIndicator.h"

#include <cmath>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "engine/assets/Catalogue.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/scenes/DownloadState.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Random.h"
#include "engine/values/culture/Culture.h"
#include "flow/overlays/LoadingStyles.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"

COMPONENT(LoadingIndicator)

Ref<LoadingIndicator> LoadingIndicator::Instance;
std::map<std::string, Picture> LoadingIndicator::loadedSprites;

static constexpr char loadingTweens[] = "loadingIndicator";  // scene loads don't stop tweens with this ID
static constexpr float panelSlideTime = 0.25f;

// --- Pictures

// Waits until the screen has been drawn, because reading a picture would delay it.
static Task<void> PreloadPicture(std::string image) {
  co_await EndOfFrame();
  if (Picture picture = co_await Assets::LoadPictureAsync(image))
    LoadingIndicator::loadedSprites.emplace(image, picture);
}

Picture LoadingIndicator::AttemptLoad(const std::string& image) {
  auto found = loadedSprites.find(image);
  if (found != loadedSprites.end()) return found->second;
  if (!image.empty()) PreloadPicture(image);
  return Assets::LoadPicture("star");
}

static std::vector<std::string> LoadingPicturesOfProduct(int productId) {
  switch (productId) {
    case Constants::MATHS: return {"cake4", "carrot3", "coconut", "bomb2", "robotLoading"};
    case Constants::ENGLISH: return {"xWordsLoading", "wordsearchLoading", "plane"};
    case Constants::TABLES: return {"panda_Happy"};
    case Constants::SPELL: return {"spacemanWaving", "muddleLoading", "cauldron"};
    default: return {};
  }
}

void LoadingIndicator::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
  container->SetActive(false);
  containerStartPos = container->AnchoredPosition();
  for (const std::string& image : LoadingPicturesOfProduct(BuildSettings::Instance->productId)) PreloadPicture(image);
}

// --- Messages

static std::string LoadingTextBeforeLocalisation() {
  const std::string language = Culture::DeviceCultureCode().substr(0, 2);
  if (language == "zh") return "加载中...";
  if (language == "pt") return "Carregando...";
  if (language == "es") return "Cargando...";
  return "Loading...";
}

std::vector<std::string> LoadingIndicator::GetDefaultLoadingMessages() {
  if (!ILocalizationManager::IsLoaded()) return {LoadingTextBeforeLocalisation()};
  return {Terms::loadingDefault(), Terms::loadingGettingReady(), Terms::loadingAlmostReadyToGo()};
}
std::vector<std::string> LoadingIndicator::GetDefaultQuestionLoadingMessages() {
  return {Terms::loadingPreparingYourQuestions(), Terms::loadingYourQuestions(),
          Terms::loadingGettingYourQuestionsReady()};
}
std::vector<std::string> LoadingIndicator::GetDefaultLearningZoneLoadingMessages() {
  return {Terms::loadingPreparingTheLearningZone(), Terms::loadingYourLearningJourney()};
}
std::string LoadingIndicator::GetRandomReadyToGoLoadingMessage() {
  return GetRandomMessage({Terms::loadingNearlyReadyToGo(), Terms::loadingAlmostReadyToGo()});
}
std::string LoadingIndicator::GetRandomMessage(const std::vector<std::string>& messages) {
  return messages.at(Random::Whole(0, int(messages.size())));
}

// --- Showing

void LoadingIndicator::Show(const std::optional<std::string>& indicatorStyle, bool isModal,
                            const std::vector<std::string>& messages,
                            const std::optional<std::string>& additionalMessage, bool showLoadingBar) {
  if (messageSequence.IsRunning()) return;  // each message is shown to its end
  CancelHide();
  request = {indicatorStyle, isModal, messages, additionalMessage};
  messageIndex = 0;
  playInOutAnimation = LoadingStyle::SlidesIn(indicatorStyle);
  downloadModal->SetActive(isModal);
  downloadProgress->SetActive(showLoadingBar);

  if (!IsCoveredByPage()) return SlideMessages(additionalMessage ? 2 : 1);
  // Nobody could read the message, so just place it in the middle.
  ShowNextMessage();
  messageText->object->SetLocalPosition({0, messageText->object->LocalPosition().y});
}

// Each message slides in from the right, waits in the middle, and slides out to the left.
void LoadingIndicator::SlideMessages(int count) {
  SceneObject& text = *messageText->object;
  TweenSequence sequence(this);
  sequence.Call(this, [this] { ShowNextMessage(); })
      .Wait(playInOutAnimation ? panelSlideTime : 0)
      .Append(Tweens::MoveLocalXTo(text, 0, 0.35f))
      .Wait(0.75f)
      .Append(Tweens::MoveLocalXTo(text, -messageLayerMask->Width(), 0.25f))
      .Wait(0.25f)
      .Loop(count)
      .Id(loadingTweens);
  messageSequence = sequence;
}

Task<void> LoadingIndicator::WaitUntilScreenCovered() {
  // The panel starts to slide in with the first message.
  auto hasSlidIn = [this] { return messageIndex > 0 && !sliding.IsRunning(); };
  if (playInOutAnimation) co_await Until(hasSlidIn);
}

static std::string PickLoadingMessage(const LoadingStyle& style, const std::vector<std::string>& callersMessages) {
  if (!style.messages.empty()) return LoadingIndicator::GetRandomMessage(style.messages);
  if (!callersMessages.empty()) return LoadingIndicator::GetRandomMessage(callersMessages);
  return LoadingIndicator::GetRandomMessage(style.defaultMessages);
}

void LoadingIndicator::ShowNextMessage() {
  const bool isFirst = messageIndex == 0;
  const bool isAdditional = messageIndex == 1 && request.additionalMessage;
  ++messageIndex;

  const LoadingStyle style = LoadingStyle::Of(request.style, request.isModal);
  const std::string message = isAdditional ? *request.additionalMessage : PickLoadingMessage(style, request.messages);

  messageText->SetText(message);
  messageText->object->SetLocalPosition({messageLayerMask->Width(), messageText->object->LocalPosition().y});
  messageText->object->SetActive(!request.isModal);
  modalMessageText->SetText(message);

  ApplyStyle(style);
  container->SetActive(true);
  if (isFirst && playInOutAnimation) SlideHorizontally(container->Width(), 0);
}

void LoadingIndicator::ApplyStyle(const LoadingStyle& style) {
  messageText->SetColor(style.lightText ? Color32{255, 255, 255} : Color32{13, 13, 13});
  messageText->object->Get<Outline>()->SetEnabled(style.lightText);  // some panels are bright
  customLoadingImage->SetPicture(AttemptLoad(style.picture));

  container->Get<Image>()->SetColor(style.panel);
  const Color strip = request.isModal ? BrandColor::SetAlpha(style.panel, 0) : style.panel;
  messageLayerMask->Get<Image>()->SetColor(strip);
  messageLayerMaskFaderLeft->SetColor(strip);
  messageLayerMaskFaderRight->SetColor(strip);
}

void LoadingIndicator::ShowProgress(float fraction) {
  loadingBar->SetFill(fraction);
  const int percentage = int(std::nearbyint(fraction * 100));
  percentageText->SetText(fraction >= 1 ? maxPercentage : std::to_string(percentage) + "%");
}

// Slides the panel. `from` and `to` are distances from its normal position.
void LoadingIndicator::SlideHorizontally(float from, float to) {
  sliding.Stop();
  container->SetAnchoredPosition(containerStartPos + Vec2(from, 0));
  sliding = Tweens::MoveAnchoredXTo(*container, containerStartPos.x + to, panelSlideTime).Id(loadingTweens);
}

// --- Hiding

void LoadingIndicator::Hide() {
  if (!hiding.IsRunning()) hiding = HideAfterMessage();
}

Routine LoadingIndicator::HideAfterMessage() {
  co_await messageSequence;
  co_await Until([this] { return holds == 0; });
  if (playInOutAnimation) {
    SlideHorizontally(0, -container->Width());
    co_await sliding;
  }
  container->SetActive(false);
  container->SetAnchoredPosition(containerStartPos);
  messageText->object->SetActive(false);
}

// Cancels hiding when the overlay is shown again, because whoever showed it will also hide it.
void LoadingIndicator::CancelHide() {
  hiding.Stop();
  sliding.Stop();
  container->SetAnchoredPosition(containerStartPos);
}
