#include "badges/parts/BadgePages.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "core/BuildSettings.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/SubjectName.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

namespace BadgePages {

std::vector<Json> ReadBadgeEntries() { return CurrentStateManager::GetJsonPropertyList(StateKeys::badges); }

std::vector<Json> EarnedDates(const Json& entry) {
  const Json history = entry["achievedHistory"];
  std::vector<Json> dates = history.Items();
  for (const auto& [name, date] : history.Members()) dates.push_back(date);
  return dates;
}

Task<void> UpdateBadgeEntries() {
  co_await BadgeManager::CreateAllRequiredBadgeEntries();
  co_await BadgeManager::RemoveAllRequiredBadgeEntries();
}

void ClearRecentlyAchieved(const std::vector<Badge>& celebrated) {
  if (celebrated.empty()) return;
  const std::vector<Json> entries = ReadBadgeEntries();
  for (const Badge& badge : celebrated) {
    Json entry = BadgeManager::EntryOf(entries, badge.id);  // objects are shared, so changing it changes `entries`
    if (entry.IsObject()) entry.Remove("recentlyAchieved");
  }
  CurrentStateManager::SetJsonProperty(StateKeys::badges, entries);
  UserManager::SaveStudentSoon();
}

std::optional<std::string> CategoryToCelebrate(const std::vector<Json>& entries) {
  auto isNew = [](const Json& entry) { return entry.Has("recentlyAchieved"); };
  const auto newEntry = std::ranges::find_if(entries, isNew);
  if (newEntry == entries.end()) return {};
  const Badge* badge = Find(newEntry->Get("id", 0));
  return badge ? badge->category : "";
}

const Badge* Find(int32_t badgeId) {
  auto badge = std::ranges::find(BadgeManager::badges, badgeId, &Badge::id);
  return badge == BadgeManager::badges.end() ? nullptr : &*badge;
}

std::string TextOf(const Badge& badge, const char* keySuffix) {
  return ILocalizationManager::GetTranslation(badge.key + keySuffix);
}

int StarTargetOf(const Badge& challenge) {
  if (challenge.typeTag == "SUMMERCHALLENGE") return BadgeManager::StarsRequiredForSummerChallenge();
  if (challenge.typeTag == "SPRINGCHALLENGE") return BadgeManager::StarsRequiredForSpringChallenge();
  return BadgeManager::StarsRequiredForAutumnChallenge();
}

std::string TranslatedSubjectName() { return SubjectName(BuildSettings::Instance->productId); }

std::string DateText(DateTime date, const std::string& format) {
  return ILocalizationManager::CurrentCulture().FormatDateInLocaleOrder(date, format);
}

std::string ProductPictureKey(const std::string& key) {
  return key + std::to_string(BuildSettings::Instance->productId);
}

}  // namespace BadgePages
