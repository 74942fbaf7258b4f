// A button that scrolls to one section of the badge page.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"

class BadgeJumpLink : public Component {
 public:
  enum class Type { InProgress, MyBadges, LockedBadges };

  Ref<Button> button;
  Ref<Image> fill, icon, outline;
  Ref<Text> text;
  Type type = Type::InProgress;
  OptionalRef<SceneObject> sectionTitle;

  static Color ToggleColor();
  void Select(bool selected);
  bool IsSelected() const { return isSelected; }
  void Jump();

  void Start() override;

  FIELDS(button, fill, icon, outline, text, type, sectionTitle)
  ACTIONS(Jump)

 private:
  bool isSelected = false;
};
