// What children see of each other: a friend's row on the leaderboard and their events, but never their document,
// because that contains the token.
#include <algorithm>
#include <map>

#include "engine/values/Chars.h"
#include "engine/values/JsonRecords.h"
#include "services/Operations.h"

namespace Services {

constexpr int maxFeedEvents = 100;

// Returns the caller and their friends, sorted by name. Friends are the other children in the family and in the class,
// but children who are hidden from their class neither see it nor are seen.
static std::vector<Account> CircleOf(const Call& call, bool withFamily, bool withClass) {
  constexpr int nobodysId = 0;
  const Account& child = call.caller;
  const bool seesClass = withClass && !child.hidden_from_class;
  const int familyId = withFamily ? child.family_id.value_or(nobodysId) : nobodysId;
  const int classId = seesClass ? child.class_id.value_or(nobodysId) : nobodysId;
  return call.store.Rows<Account>(
      "WHERE type = ? AND (id = ? OR family_id = ? OR (class_id = ? AND hidden_from_class = 0)) "
      "ORDER BY first_name, id",
      UserType::Child, child.id, familyId, classId);
}

static std::vector<Account> RequestedCircle(const Call& call) {
  return CircleOf(call, call.Flag("with_family"), call.Flag("with_class"));
}

// --- Leaderboards

// Returns only the objects of a list, because a mistake in one child's document could make the reply unreadable for the
// whole class.
static Json ObjectsOf(const Json& list) {
  Json objects = Json::List();
  for (const Json& item : list.Items()) {
    if (item.IsObject()) objects.Add(item);
  }
  return objects;
}

// Returns what friends see of the child's character, which differs between products. Texts and objects of the wrong
// type become null, because a mistake in one child's document could make the reply unreadable for the whole class.
static Json CharacterOf(const Product& product, const Json& section) {
  auto textOrNull = [&](const char* member) { return section[member].IsString() ? section[member] : Json(); };
  auto objectOrNull = [&](const char* member) { return section[member].IsObject() ? section[member] : Json(); };
  const std::string_view productName = product.section;
  if (productName == "english") return Json::Object({{"countriesVisited", objectOrNull("countriesVisited")}});

  Json character = Json::Object({{"accessoryIsOnScreen", objectOrNull("accessoryIsOnScreen")}});
  if (productName == "maths") {
    character.Set("currentPet", textOrNull("pet"));
    character.Set("robotHeadColour", section["robotHeadColour"]);  // the app accepts any type here
  }
  if (productName == "tables") character.Set("timesTables", objectOrNull("timesTablesData"));
  if (productName == "spell") character.Set("currentWizard", textOrNull("currentWizard"));
  return character;
}

// Returns the leaderboard row, but with "days" instead of the last week's stars, which depend on when somebody asks.
static Json StandingOf(const Product& product, const Json& section) {
  Json days = Json::List();
  for (const Json& day : section["workDuringWeek"].Items()) {
    days.Add(Json::Object({{"start", day.Get<int64_t>("unixTimestamp", 0)}, {"stars", day.Get("points", 0)}}));
  }
  return Json::Object({{"days", days},
                       {"all_time_stars", section.Get("totalStarsEarned", 0)},
                       {"current_streak", RecordValue(section, "currentStreak")},
                       {"longest_streak", RecordValue(section, "longestStreak")},
                       {"records", ObjectsOf(section["records"])},
                       {"badges", ObjectsOf(section["badges"])},
                       {std::string(product.section) + "LeaderboardData", CharacterOf(product, section)}});
}

void StoreStanding(Call& call, const Product& product, const Json& section) {
  call.store.Execute("DELETE FROM Standing WHERE child_id = ? AND product_id = ?", call.caller.id, product.id);
  call.store.Insert(Standing{call.caller.id, product.id, StandingOf(product, section).Write()});
}

static int64_t StarsOfLastSevenDays(const Json& days, DateTime now) {
  const int64_t today = ToUnixSeconds(StartOfDay(now));
  const int64_t firstDay = ToUnixSeconds(StartOfDay(now) - std::chrono::days(6));
  int64_t stars = 0;
  for (const Json& day : days.Items()) {
    const int64_t start = day.Get<int64_t>("start", 0);
    const bool isThisWeek = firstDay <= start && start <= today;
    if (isThisWeek) stars += day.Get("stars", 0);
  }
  return std::clamp<int64_t>(stars, 0, INT32_MAX);
}

static bool IsAboutStreak(const Json& record) { return record.Get("recordID", "").ends_with("Streak"); }

static int64_t LatestStreakRecord(const Json& records) {
  int64_t latest = 0;
  for (const Json& record : records.Items()) {
    if (IsAboutStreak(record)) latest = std::max(latest, record.Get<int64_t>("date", 0));
  }
  return latest;
}

// Two products share a streak, but only the one that the child has used last knows its latest state. If that's the
// other product, copies the streak from there into the row.
static void CopyStreakFromTwin(Json& row, const Json& twin) {
  const bool isTwinNewer = LatestStreakRecord(twin["records"]) > LatestStreakRecord(row["records"]);
  if (!isTwinNewer) return;

  Json records = Json::List();
  for (const Json& record : row["records"].Items()) {
    if (!IsAboutStreak(record)) records.Add(record);
  }
  for (const Json& record : twin["records"].Items()) {
    if (IsAboutStreak(record)) records.Add(record);
  }
  row.Set("current_streak", twin["current_streak"]);
  row.Set("longest_streak", twin["longest_streak"]);
  row.Set("records", records);
}

// Returns the first letter of the last name, because the app shows no more. Children who signed up with a class code
// only gave one name, which is stored as both, so they have no initial.
static std::string LastNameInitial(const Account& child) {
  const std::string lastName = Chars::Trim(child.last_name);
  const bool hasOneName = lastName == Chars::Trim(child.first_name);
  return hasOneName ? "" : Chars::Part(lastName, 0, 1);
}

// Returns the other product with the same streak.
static const Product& TwinOf(const Product& product) {
  return *std::ranges::find_if(products, [&](const Product& other) {
    return other.id != product.id && other.streakSubject == product.streakSubject;
  });
}

static Json LeaderboardRow(const Call& call, const Product& product, const Account& child) {
  auto standingIn = [&](const Product& each) {
    return call.store.FirstRow<Standing>("WHERE child_id = ? AND product_id = ?", child.id, each.id);
  };
  const std::optional<Standing> standing = standingIn(product);
  Json row = standing ? Json::Parse(standing->json) : StandingOf(product, Json::Object());
  const std::optional<Standing> twin = standingIn(TwinOf(product));
  if (twin) CopyStreakFromTwin(row, Json::Parse(twin->json));

  row.Set("id", child.id);
  row.Set("first_name", child.first_name);
  row.Set("last_name", LastNameInitial(child));
  row.Set("seven_days_stars", StarsOfLastSevenDays(row["days"], call.now));
  row.Remove("days");
  return row;
}

Json GetLeaderboardData(Call& call) {
  const Product& product = call.ProductFromId();
  Json rows = Json::List();
  for (const Account& child : RequestedCircle(call)) JsonRecords::Put(rows, LeaderboardRow(call, product, child));
  return rows;
}

// --- The feed

static Json EventRecord(Call& call, std::string_view locale, const FeedEvent& event) {
  const Account child = call.store.Find<Account>(event.user_id).value();
  const auto likes = call.store.Query<int32_t>("SELECT child_id FROM EventLike WHERE event_id = ?", event.id);
  return Json::Object({{"id", event.id},
                       {"user_id", child.id},
                       {"family_id", ToJson(child.family_id)},
                       {"product_id", event.product_id},
                       {"created_at", event.created_at},
                       {"tag", event.tag},
                       {"message", NewsSentence(locale, child.first_name, event)},
                       {"likes", ToJson(likes)}});
}

Json GetEvents(Call& call) {
  Json childIds = Json::List();
  for (const Account& child : RequestedCircle(call)) childIds.Add(child.id);
  const auto latestEvents = call.store.Rows<FeedEvent>(
      "WHERE user_id IN (SELECT value FROM json_each(?)) AND product_id = ? ORDER BY created_at DESC, id DESC LIMIT ?",
      childIds.Write(), call.ProductFromId().id, maxFeedEvents);

  const std::string_view locale = LocaleOfCaller(call);
  Json events = Json::List();
  for (const FeedEvent& event : latestEvents) events.Add(EventRecord(call, locale, event));
  return events;
}

static bool IsFriend(const Call& call, int otherId) {
  if (otherId == call.caller.id) return false;
  const std::vector<Account> circle = CircleOf(call, /*withFamily=*/true, /*withClass=*/true);
  return std::ranges::count(circle, otherId, &Account::id) > 0;
}

Json LikeEvent(Call& call) {
  const int childId = call.caller.id;
  const auto event = call.store.Find<FeedEvent>(call.Whole("event_id"));
  if (!event || !IsFriend(call, event->user_id)) throw Refusal("No friend has this event");
  const auto earlierLike = call.store.FirstRow<Like>("WHERE event_id = ? AND child_id = ?", event->id, childId);
  // If this succeeded, the app would count the like towards the child's badge again.
  if (earlierLike) throw Refusal("The event has already been liked");
  call.store.Insert(Like{event->id, childId});
  return "";
}

}  // namespace Services
