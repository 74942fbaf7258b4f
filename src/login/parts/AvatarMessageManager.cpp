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
#include "ui/dialogs/CoversScreen.h"

COMPONENT(AvatarMessageManager)

Ref<AvatarMessageManager> AvatarMessageManager::Instance;

void AvatarMessageManager::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
  Hide(false);
  Scenes::loaded.Add(this, [this](const std::string&) { Hide(false); });
}

Color AvatarMessageManager::GetProductColour() const {
  switch (BuildSettings::Instance->productId) {
    case Constants::ENGLISH: return englishColor;
    case Constants::TABLES: return tablesColor;
    case Constants::SPELL: return spellColor;
    default: return mathsColor;
  }
}

static std::string TextOfMessage(AvatarMessageManager::Type type) {
  switch (type) {
    case AvatarMessageManager::Type::GrownUps: return Terms::labelThisPageIsForGrownUps();
    case AvatarMessageManager::Type::WelcomeBack: return Terms::labelWelcomeBack();
    case AvatarMessageManager::Type::Offline: break;
  }
  // Testers see with which server they have no connection.
  return BuildSettings::Instance->enableAccessCodes ? StoredSettings::GetText("server", "LIVE")
                                                    : Terms::labelYouAreOffline();
}

void AvatarMessageManager::Show(Type type) {
  currentType = type;
  const bool isOffline = type == Type::Offline;
  const Color color = isOffline ? errorColor : GetProductColour();
  speechBubble->SetColor(color);
  speechBubbleTail->SetColor(color);
  messageText->SetText(TextOfMessage(type));

  messageAreaButton->SetPressable(isOffline);
  messageAreaButton->onClick.RemoveAll();
  if (isOffline) messageAreaButton->onClick.Add(this, [this] { ShowOfflinePopup(); });

  scaling.Stop();
  if (!BesideCharacter::HasRoomForBoth()) return;  // nobody is there who could say it
  content->SetActive(true);
  ProductLogo::SayNewText();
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

// A dialog lies over it; the card of the sign-up stands beside it.
static bool IsCovered(const SceneObject& bubble) {
  if (Stage::Scene().GetBelow<AnimatedPopup>()) return true;
  return std::ranges::any_of(Stage::Scene().GetAllBelow<CoversScreen>(), [&](const Ref<CoversScreen>& cover) {
    return cover->object->BoxOnCanvas().Contains(bubble.MiddleOnCanvas());
  });
}

// This object outlives the scenes and lies above them, but not above their dialogs.
void AvatarMessageManager::Update() {
  if (!BesideCharacter::HasRoomForBoth()) Hide(false);  // the window has become narrow
  if (!content->ActiveSelf()) return;
  const bool isCovered = IsCovered(*content);
  const Ref<Group> group = content->Get<Group>();
  group->SetOpacity(isCovered ? 0 : 1);
  group->catchesTouches = !isCovered;
}

void AvatarMessageManager::Follow(const View& view, float visibility, Type type) {
  if (!Instance) return;
  if (view.IsHiding()) Instance->Hide(true);
  else if (visibility == 1) Instance->Show(type);
}

void AvatarMessageManager::ShowOfflinePopup() {
  popup->ShowPopup({.title = Terms::titleDeviceOffline(), .message = Terms::messageDeviceOffline()});
}
