// Shows a badge for each times table, which lights up once the child has mastered the table. Only the tables app has a
// button that opens this.
#pragma once

#include <string>
#include <vector>

#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"

class TablesBadge : public Component {
 public:
  Ref<Button> button;
  Ref<Image> back, inner;  // the inner one has a shadow
  Ref<Shadow> cross;
  Ref<Text> label;
  std::string table;
  Color backColor, crossShadowColor, innerColor, innerShadowColor;  // from the layout, for a mastered table

  void Paint(Color newBackColor, Color newCrossShadowColor, Color newInnerColor, Color newInnerShadowColor,
             Color newLabelColor);

  void Awake() override;

  FIELDS(button, back, inner, cross, label, table)
};

class TablesBadges : public Component {
 public:
  OptionalRef<SceneObject> openButton;
  Ref<SceneObject> badgeInfoPopup;
  Ref<SceneObject> badgeInfoPicture;  // contains a copy of the badge
  std::vector<Ref<TablesBadge>> badges;
  Ref<Text> badgeInfoText;
  Color blankBackColor, blankCrossShadowColor, blankInnerColor, blankInnerShadowColor, blankLabelColor,
      activeLabelColor;

  void InitialiseBadges();
  void UnlockBadge(TablesBadge& badge);
  void LockBadge(TablesBadge& badge);
  void BadgeOnClick(const std::string& table);
  void Close() { object->SetActive(false); }

  void Awake() override;

  FIELDS(openButton, badgeInfoPopup, badgeInfoPicture, badges, badgeInfoText, blankBackColor, blankCrossShadowColor,
         blankInnerColor, blankInnerShadowColor, blankLabelColor, activeLabelColor)
  ACTIONS(InitialiseBadges, Close)
};
