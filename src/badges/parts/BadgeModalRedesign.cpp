#include "badges/parts/BadgeModalRedesign.h"

#include "badges/parts/BadgePages.h"
#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "localisation/Format.h"
#include "localisation/ILocalizationManager.h"

COMPONENT(BadgeModalRedesign)

static Color BadgeTint(int englishTint, int otherTint) {
  return BrandColor::GetProductTint(BuildSettings::IsCurrentProduct(Constants::ENGLISH) ? englishTint : otherTint);
}
Color BadgeModalRedesign::HeaderBackgroundColor() { return BadgeTint(70, 70); }
Color BadgeModalRedesign::BackgroundColor() { return BadgeTint(90, 80); }
Color BadgeModalRedesign::MainBorderColor() { return BadgeTint(70, 10); }
Color BadgeModalRedesign::TraitBorderColor() { return BadgeTint(60, 60); }

void BadgeModalRedesign::SetTheme() {
  headerBanner->SetColor(HeaderBackgroundColor());
  badgeStatsContainer->SetColor(HeaderBackgroundColor());
  dateEarnedContainer->SetColor(BackgroundColor());
  timesEarnedContainer->SetColor(BackgroundColor());
  badgeContainer->SetColor(MainBorderColor());
  badgeStats->SetColor(MainBorderColor());
  traitContainer->SetColor(TraitBorderColor());
}

void BadgeModalRedesign::ShowPopup(const Badge& badge, const Json& userBadgeInfo, bool showBadgeEarnedBanner) {
  SetTheme();
  headerBanner->object->SetActive(showBadgeEarnedBanner);
  closeLine->SetActive(!showBadgeEarnedBanner);
  Util::LoadSpriteToImage(badge.key, badgeImage);
  Util::LoadSpriteToImage("badgeTrait" + FirstToUpper(badge.trait), traitImage);

  ShowTimesEarned(badge, userBadgeInfo);
  dateEarned->SetText(GetDateEarnedLocalized(badge, userBadgeInfo, "d MMM yyyy"));
  badgeName->SetText(BadgePages::TextOf(badge, "Name"));
  traitText->SetText(ILocalizationManager::GetTranslation(badge.trait));
  badgeDescription->SetText(GetBadgeDescription(badge, userBadgeInfo));
  object->SetActive(true);
}

void BadgeModalRedesign::ShowTimesEarned(const Badge& badge, const Json& info) {
  timesEarnedContainer->object->SetActive(badge.canAchieveMultiple);
  const size_t timesEarned = info.Has("achievedHistory") ? BadgePages::EarnedDates(info).size() : 1;
  timesEarnedText->SetText(std::to_string(timesEarned));
}

static DateTime ParseEarnedDate(const std::string& text) { return ParseDateTime(text).value_or(earliestDateTime); }

std::string BadgeModalRedesign::GetDateEarnedIso(const Badge& badge, const Json& info) {
  std::string latest = info.Get("achieved", "");
  if (!badge.canAchieveMultiple) return latest;
  for (const Json& entry : BadgePages::EarnedDates(info)) {
    const std::string date = entry.As<std::string>();
    if (ParseEarnedDate(date) > ParseEarnedDate(latest)) latest = date;
  }
  return latest;
}

std::string BadgeModalRedesign::GetDateEarnedLocalized(const Badge& badge, const Json& info,
                                                       const std::string& format) {
  return BadgePages::DateText(ParseEarnedDate(GetDateEarnedIso(badge, info)), format);
}

std::string BadgeModalRedesign::GetBadgeDescription(const Badge& badge, const Json& info) {
  const std::string date = GetDateEarnedLocalized(badge, info, "d MMM yyyy");
  return Format(BadgePages::TextOf(badge, "Earned"), {{"%d", date}, {"%p", BadgePages::TranslatedSubjectName()}});
}
