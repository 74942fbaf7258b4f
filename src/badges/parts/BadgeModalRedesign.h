// The dialog for an earned badge on the badge page with five headers.
#pragma once

#include <string>

#include "badges/Badge.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "engine/values/Json.h"
#include "engine/widgets/Button.h"

class BadgeModalRedesign : public Component {
 public:
  Ref<Button> closeButton;
  Ref<SceneObject> closeLine;
  Ref<Image> headerBanner, badgeContainer, badgeImage, badgeStatsContainer, badgeStats, dateEarnedContainer,
      timesEarnedContainer, traitContainer, traitImage;
  Ref<Text> badgeName, badgeDescription, dateEarned, timesEarnedText, traitText;

  void ShowPopup(const Badge& badge, const Json& userBadgeInfo, bool showBadgeEarnedBanner);
  void ClosePopup() { object->SetActive(false); }

  void SetTheme();
  std::string GetDateEarnedIso(const Badge& badge, const Json& info);  // the latest date, as it was stored
  std::string GetDateEarnedLocalized(const Badge& badge, const Json& info, const std::string& format);
  std::string GetBadgeDescription(const Badge& badge, const Json& info);

  static Color HeaderBackgroundColor();
  static Color BackgroundColor();
  static Color MainBorderColor();
  static Color TraitBorderColor();

  FIELDS(closeButton, closeLine, headerBanner, badgeContainer, badgeImage, badgeStatsContainer, badgeStats,
         dateEarnedContainer, timesEarnedContainer, traitContainer, traitImage, badgeName, badgeDescription, dateEarned,
         timesEarnedText, traitText)
  ACTIONS(ClosePopup)

 private:
  void ShowTimesEarned(const Badge& badge, const Json& info);
};
