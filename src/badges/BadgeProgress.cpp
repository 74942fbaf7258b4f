#include <algorithm>

#include "badges/BadgeManager.h"
#include "badges/BadgeRules.h"
#include "core/BuildSettings.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "engine/values/culture/Culture.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

namespace BadgeManager {

using State = CurrentStateManager;

// The child whose badges are being updated. Another child may sign in before the update has finished.
struct BadgeOwner {
  int32_t id = -1;
  std::string username;

  static BadgeOwner Now() {
    return UserManager::student ? BadgeOwner{UserManager::student->id, UserManager::student->username} : BadgeOwner();
  }
  bool IsSignedIn() const { return *this == Now(); }
  bool operator==(const BadgeOwner&) const = default;
};

// --- One family

static void MarkAchieved(Json entry, BadgeUpdate& update) {
  entry.Set("achieved", update.now);
  entry.Set("recentlyAchieved", true);
  ++update.newlyAchieved;
  ++badgesEarnedBetweenLZViews;
}

// Resets the number of new badges if another child has signed in since the last update, so that the learning zone
// doesn't announce them to the wrong child.
static void ResetNewBadgeCountIfStudentChanged() {
  static BadgeOwner lastOwner;
  const BadgeOwner owner = BadgeOwner::Now();
  if (owner != lastOwner) badgesEarnedBetweenLZViews = 0;
  lastOwner = owner;
}

static BadgeUpdate BeginUpdate(const std::vector<Badge>& family, const BadgeFacts& facts) {
  const DateTime time = Clock::Local();
  return {.family = family,
          .facts = facts,
          .entries = State::GetJsonPropertyList(StateKeys::badges),
          .now = Culture::Invariant().FormatDate(time),
          .today = Culture::Invariant().FormatDate(time, "yyyy-MM-dd"),
          .weekday = WeekdayOf(time)};
}

// Reads, changes and stores the entries without waiting in between, so that simultaneous updates don't overwrite each
// other's badges. `updateEntry` is a BadgeRule, or a function like one. Returns the number of new badges.
static int AwardEarnedBadges(const std::vector<Badge>& family, const BadgeFacts& facts, auto updateEntry) {
  ResetNewBadgeCountIfStudentChanged();
  CreateRequiredBadgeJsonEntries(family);
  BadgeUpdate update = BeginUpdate(family, facts);
  for (const Badge& badge : family) {
    const Json entry = update.EntryOf(badge.id);
    const bool isFinished = entry.Has("achieved") && !badge.canAchieveMultiple;
    if (entry.IsNull() || isFinished) continue;
    const bool isNewlyEarned = updateEntry(badge, entry, update);
    if (isNewlyEarned) MarkAchieved(entry, update);
  }
  std::ranges::sort(update.entries, {}, [](const Json& entry) { return entry.Get("id", 0); });
  State::SetJsonProperty(StateKeys::badges, update.entries);
  return update.newlyAchieved;
}

static bool JudgeByRule(const Badge& badge, Json entry, BadgeUpdate& update) {
  const BadgeRule rule = RuleOf(badge.typeTag);
  if (!rule) {
    Log::Error("Badge type not recognised");
    return false;
  }
  return rule(badge, entry, update);
}

// Repeats the check until there are no new badges, because earning one may open the next. To be safe, there's a limit
// of one check per badge, plus one.
static Task<int> UpdateBadgesOfType(std::string badgeType, BadgeOwner owner) {
  if (!owner.IsSignedIn() || !CheckBadgesAreLoaded()) co_return 0;
  const std::vector<Badge> family = GetBadgesOfType(badgeType);
  if (family.empty()) co_return 0;
  const BadgeFacts facts = co_await FindBadgeFacts(badgeType, family);
  if (!owner.IsSignedIn()) co_return 0;

  const size_t maxChecks = family.size() + 1;
  int total = 0;
  for (size_t i = 0; i < maxChecks; ++i) {
    const int newBadges = AwardEarnedBadges(family, facts, JudgeByRule);
    if (newBadges == 0) break;
    total += newBadges;
  }
  co_return total;
}

Task<int> UpdateBadgeProgress(std::string badgeType) { return UpdateBadgesOfType(badgeType, BadgeOwner::Now()); }

// --- A challenge that the backend runs

// A milestone only needs stars, which the app can count itself.
static bool JudgeMilestone(const Badge& badge, Json entry, int stars) {
  entry.Set("starsRequired", badge.valueRequired);
  entry.Set("streakRequired", 0);
  entry.Set("milestone", true);
  return UpdateThresholdProgress(entry, stars, badge.valueRequired);
}

static bool JudgeByBackend(const Badge& badge, Json entry, const Json& data) {
  if (!IsRunByBackend(badge.typeTag)) {
    Log::Error("Badge type not recognised (data)");
    return false;
  }
  if (!badge.EndsIn(YearOf(Clock::Local()))) return false;

  const int stars = data.Get("starsEarned", 0);
  entry.Set("registered", data.Get("registered", false));
  entry.Set("starsEarned", stars);
  entry.Set("currentStreak", data.Get("currentStreak", 0));

  const bool isMilestone = badge.valueRequired >= 1;
  if (isMilestone) return JudgeMilestone(badge, entry, stars);

  // For the whole challenge, the backend decides.
  const bool isCompleted = data.Get("completed", false);
  entry.Set("starsRequired", data.Get("starsRequired", 0));
  entry.Set("streakRequired", data.Get("streakRequired", 0));
  entry.Set("progress", isCompleted ? 100 : data.Get("progress", 0));
  return isCompleted;
}

Task<int> UpdateBadgeProgressWithData(std::string badgeType, Json data) {
  if (data.IsNull() || !CheckBadgesAreLoaded()) co_return 0;
  const std::vector<Badge> family = GetBadgesOfType(badgeType);
  if (family.empty()) co_return 0;

  auto judge = [&](const Badge& badge, Json entry, BadgeUpdate&) { return JudgeByBackend(badge, entry, data); };
  const int newBadges = AwardEarnedBadges(family, {}, judge);
  if (newBadges == 0) co_return 0;
  const int openedBadges = co_await UpdateBadgeProgress(badgeType);  // earning a badge may open the next
  co_return newBadges + openedBadges;
}

// --- All families of the product

static std::vector<std::string> BadgeTypesOfProduct() {
  static const std::vector<std::string> ofAll = {
      "ALLROUNDER",    "CLEARTRICKYQUESTIONS", "KUDOSGIVEN", "STREAK",      "TOTALSTARSEARNED", "EARLYBIRD",
      "NOONTIDE",      "AFTERNOONTEA",         "HAWKEYE",    "SECRETAGENT", "NEWSFLASH",        "WEEKDAYSTREAK",
      "WEEKENDSTREAK", "BACKTOSCHOOL"};
  static const std::map<int, std::vector<std::string>> ofProduct = {
      {Constants::MATHS,
       {"ACCESSORIESMATHS", "BAKERYBLASTLEVEL", "HUNGRYDONKEYSTARS", "MATHSEXPLOSIONLEVEL", "MONKEYMANIALEVEL",
        "MOVEXADAY", "NEWTHISWEEKSCOMPLETED", "OLYMPICGOLDADAY", "OLYMPICGOLDNEWTHISWEEK", "OLYMPICGOLDPOWERUP",
        "POWERUPSCOMPLETED", "ROBOTBUILDER", "SUMMERCHALLENGE", "SPRINGCHALLENGE", "AUTUMNCOMPETITION",
        "WINTERCHALLENGE"}},
      {Constants::ENGLISH,
       {"COUNTRIESVISITED", "MOVEXADAY", "NEWTHISWEEKSCOMPLETED", "OLYMPICGOLDADAY", "OLYMPICGOLDNEWTHISWEEK",
        "OLYMPICGOLDPOWERUP", "POWERUPSCOMPLETED", "SOUVENIRSPURCHASED", "SUMMERCHALLENGE", "SPRINGCHALLENGE",
        "WORDSEARCHSTARS", "XWORDSSTARS", "WINTERCHALLENGE"}},
      {Constants::TABLES,
       {"ACCESSORIESTABLES", "MASTEREDTIMESTABLE", "OLYMPICGOLDCHALLENGE", "OLYMPICGOLDLEARN", "SIXTYSECONDHIGHSCORE"}},
      {Constants::SPELL,
       {"NEWWORDSCOMPLETED", "MUDDLEHIGHSCORE", "OLYMPICGOLDNEWWORDS", "OLYMPICGOLDREVISE", "POTIONSPURCHASED",
        "SPACEMANSTARS", "WIZARDTRANSFORMATIONS"}}};
  std::vector<std::string> families = ofAll;
  if (auto own = ofProduct.find(BuildSettings::Instance->productId); own != ofProduct.end())
    families.insert(families.end(), own->second.begin(), own->second.end());
  return families;
}

Task<void> UpdateAllBadgesProgress() {
  const BadgeOwner owner = BadgeOwner::Now();
  for (const std::string& family : BadgeTypesOfProduct()) {
    const bool onlyBackendKnows = family == "SUMMERCHALLENGE" || family == "SPRINGCHALLENGE";
    if (!onlyBackendKnows) co_await UpdateBadgesOfType(family, owner);
  }
}

Task<void> CreateAllRequiredBadgeEntries() {
  const BadgeOwner owner = BadgeOwner::Now();
  if (!CheckBadgesAreLoaded()) co_return;
  for (const std::string& family : BadgeTypesOfProduct()) {
    if (!owner.IsSignedIn()) co_return;
    const bool hasNewEntries = CreateRequiredBadgeJsonEntries(GetBadgesOfType(family));
    if (hasNewEntries) co_await UpdateBadgesOfType(family, owner);
  }
}

}  // namespace BadgeManager
