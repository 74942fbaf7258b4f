#include "login/parts/AvatarMessageManager.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "flow/overlays/ProductLogo.h"
#include "localisation/Terms.h"
#include "login/parts/BesideCharacter.h"
#include "ui/dialogs/ModalBackdrop.h"

COMPONENT(AvatarMessageManager)

Ref<AvatarMessageManager> AvatarMessageManager::Instance;

void AvatarMessageManager::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
  Hide(/*animate=*/false);
  Scenes::loaded.Add(this, [this](const std::string&) { Hide(/*animate=*/false); });
}

Color AvatarMessageManager::GetProductColour() const {
  switch (BuildSettings::Instance->productId) {
    case Constants::ENGLISH: return englishColor;
    case Constants::TABLES: return tablesColor;
    case Constants::SPELL: return spellColor;
    default: return mathsColor;
  }
}

// In builds for testers, says which server can't be reached.
static std::string OfflineText() {
  const bool isForTesters = BuildSettings::Instance->enableAccessCodes;
  return isForTesters ? StoredSettings::GetText("server", "LIVE") : Terms::labelYouAreOffline();
}

static std::string TextOfMessage(AvatarMessageManager::Type type) {
  switch (type) {
    case AvatarMessageManager::Type::GrownUps: return Terms::labelThisPageIsForGrownUps();
    case AvatarMessageManager::Type::WelcomeBack: return Terms::labelWelcomeBack();
    default: return OfflineText();
  }
}

void AvatarMessageManager::Show(Type type) {
  currentType = type;
  const bool isOffline = type == Type::Offline;
  const Color color = isOffline ? errorColor : GetProductColour();
  speechBubble->SetColor(color);
  speechBubbleTail->SetColor(color);
  messageText->SetText(TextOfMessage(type));

  messageAreaButton->SetPressable(isOffline);
  messageAreaButton->onClick.RemoveAllListeners();
  if (isOffline) messageAreaButton->onClick.Add(this, [this] { ShowOfflinePopup(); });

  scaling.Stop();
  if (!BesideCharacter::HasRoom()) return;  // the character isn't there to say it
  content->SetActive(true);
  ProductLogo::AnimateTalking();
  if (content->Scale().x < 1) scaling = Tweens::ScaleTo(*content, 1, animationTime);
}

void AvatarMessageManager::Hide(bool animate) {
  if (!content->ActiveSelf()) return;
  scaling.Stop();
  if (animate) {
    scaling = Tweens::ScaleTo(*content, 0, animationTime).Then(this, [this] { content->SetActive(false); });
  } else {
    content->SetScale(0);
    content->SetActive(false);
  }
}

// Returns true if a dialog covers the bubble. The sign-up card doesn't, as it's next to the bubble.
static bool IsCovered(const SceneObject& bubble) {
  if (Stage::Scene().GetInSubtree<AnimatedPopup>()) return true;
  return std::ranges::any_of(Stage::Scene().GetAllInSubtree<ModalBackdrop>(), [&](const Ref<ModalBackdrop>& cover) {
    return cover->object->CanvasBounds().Contains(bubble.CanvasCentre());
  });
}

// Hides the bubble while something covers it. This object outlives the scenes and is drawn on top of them, dialogs
// included.
void AvatarMessageManager::Update() {
  if (!BesideCharacter::HasRoom()) Hide(/*animate=*/false);  // the window has become narrow
  if (!content->ActiveSelf()) return;
  const bool isCovered = IsCovered(*content);
  const Ref<Group> group = content->Get<Group>();
  group->SetOpacity(isCovered ? 0 : 1);
  group->catchesTouches = !isCovered;
}

void AvatarMessageManager::UpdateForView(const View& view, float visibility, Type type) {
  if (!Instance) return;
  if (view.IsHiding()) Instance->Hide(/*animate=*/true);
  else if (visibility == 1) Instance->Show(type);
}

void AvatarMessageManager::ShowOfflinePopup() {
  popup->ShowPopup({.title = Terms::titleDeviceOffline(), .message = Terms::messageDeviceOffline()});
}
