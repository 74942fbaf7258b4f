// The speech bubble of the product's character. Shows one short message at a time, until the next scene.
//
//   if (AvatarMessageManager::Instance) AvatarMessageManager::Instance->Show(AvatarMessageManager::Type::GrownUps);
//
// Views with a message call `UpdateForView` when their visibility changes. The bubble appears once the view is fully
// visible, and disappears with it.
#pragma once

#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/View.h"
#include "engine/widgets/Button.h"
#include "ui/dialogs/GenericPopup.h"

class AvatarMessageManager : public Component {
 public:
  enum class Type { GrownUps, Offline, WelcomeBack };
  static Ref<AvatarMessageManager> Instance;
  static constexpr float animationTime = 0.25f;

  Type currentType = Type::GrownUps;
  Ref<Button> messageAreaButton;  // covers the bubble
  Ref<GenericPopup> popup;
  Ref<SceneObject> content;
  Ref<Image> speechBubble;
  Ref<Graphic> speechBubbleTail;
  Ref<Text> messageText;
  Color mathsColor = Color::Hex(0xB3F0FF), englishColor = Color::Hex(0xD6C5EB), tablesColor = Color::Hex(0xB4F2CD),
        spellColor = Color::Hex(0xFFD7B3), errorColor = Color::Hex(0xFEB3C0);

  void Show(Type type);
  void Hide(bool animate);
  static void UpdateForView(const View& view, float visibility, Type type);
  Color GetProductColour() const;
  void ShowOfflinePopup();

  void Awake() override;
  void Update() override;

  FIELDS(messageAreaButton, popup, content, speechBubble, speechBubbleTail, messageText)

 private:
  Tween scaling;
};
