// Stores a child's work: their document and attempts. Also answers what the learning zone asks for when it opens.
#include <algorithm>
#include <map>
#include <set>
#include <utility>
#include <vector>

#include "engine/values/JsonRecords.h"
#include "services/Operations.h"

namespace Services {

// --- The document

// Returns the stars earned, and how many of them are spent. Neither number ever goes down.
static std::pair<int64_t, int64_t> Progress(const Json& section) {
  const int64_t earned = section.Get<int64_t>("totalStarsEarned", 0);
  const int64_t left = section.Get<int64_t>("points", earned);
  return {earned, std::max<int64_t>(0, earned - left)};
}

// Returns true if this copy of a section wins over the other one, by the same rule as when the app merges two copies.
static bool IsAhead(const Json& section, const Json& other) {
  auto rank = [](const Json& copy) { return std::pair(Progress(copy), copy.Get<int64_t>("saveTimestampUnix", 0)); };
  return rank(section) > rank(other);
}

static int64_t TimeOf(const Json& dayOrExercise) { return dayOrExercise.Get<int64_t>("unixTimestamp", 0); }

// What a copy of a section knows about the child's work.
struct KnownWork {
  std::set<int64_t> exerciseTimes;   // also of runs that a better one has replaced
  std::map<int64_t, int> gameStars;  // by day
};

static KnownWork KnownWorkIn(const Json& section) {
  KnownWork known;
  for (const Json& day : section["workDuringWeek"].Items()) {
    known.gameStars[TimeOf(day)] = day.Get("pointsOnGames", 0);
    for (const Json& exercise : day["exercises"].Items()) {
      known.exerciseTimes.insert(TimeOf(exercise));
      // A better run replaces earlier ones, and lists their times.
      for (const Json& replaced : exercise["replacedTimes"].Items())
        known.exerciseTimes.insert(replaced.As<int64_t>(0));
    }
  }
  return known;
}

// Returns true if the stored copy has exercises or game stars that the sender doesn't know. Ignores days that the
// sender may have forgotten: apps only keep today and the 27 days before, and a clock may be up to a week ahead.
static bool LacksWork(const Json& section, const Json& kept, int64_t now) {
  constexpr int64_t recentSeconds = (27 - 7) * 86400;
  KnownWork known = KnownWorkIn(section);
  auto isUnknown = [&](const Json& exercise) {
    return TimeOf(exercise) > 0 && !known.exerciseTimes.contains(TimeOf(exercise));
  };
  for (const Json& day : kept["workDuringWeek"].Items()) {
    const bool isRecent = TimeOf(day) >= now - recentSeconds;
    if (!isRecent) continue;
    const bool hasMoreGameStars = day.Get("pointsOnGames", 0) > known.gameStars[TimeOf(day)];
    if (hasMoreGameStars || std::ranges::any_of(day["exercises"].Items(), isUnknown)) return true;
  }
  return false;
}

// Returns true if the app has merged the stored copy into its own, and then forgotten work because its clock is weeks
// ahead. For example, in April, a tablet that thinks it's June forgets even this week's work. But it still knows the
// stars that each device has earned, at least as many as the stored copy.
static bool HasMergedWithClockAhead(const Json& section, const Json& kept, int64_t now) {
  constexpr int64_t week = 7 * 86400;
  const bool isClockAhead = section.Get<int64_t>("saveTimestampUnix", 0) > now + week;
  if (!isClockAhead) return false;
  for (const auto& [device, stars] : kept["starsByDevice"].Members()) {
    const bool hasMerged = section["starsByDevice"].Get<int64_t>(device, 0) >= stars.As<int64_t>(0);
    if (!hasMerged) return false;
  }
  return true;
}

// Returns true if the child has worked on another device while this app was left open or had no network. The section
// that it sends is then ignored. Work that only this app knows isn't lost: the app sends it again once it has merged
// both copies, at its next sign-in or when the child is back on the path.
static bool IsOutdated(const Json& section, const Json& kept, int64_t now) {
  if (IsAhead(kept, section)) return true;
  return LacksWork(section, kept, now) && !HasMergedWithClockAhead(section, kept, now);
}

// Returns a streak's last day and its length, to compare two copies. The last day is today at most, because a clock may
// have been ahead. A lost streak is stored with yesterday as its last day. Takes the day before that, because another
// device may know a longer streak up to then, which can still continue. On Friday:
//   five days, including today     Friday, 5
//   lost, stored with Thursday     Wednesday, 1
//   three days, dated next Monday  Friday, 3
static std::pair<int64_t, int64_t> Reached(const Json& streak, int64_t today) {
  const int64_t lastDay = std::min(today, streak.Get<int64_t>("workLastDone", 0));
  const int64_t length = streak.Get("currentStreak", 0);
  const bool isLost = length <= 0;
  return {isLost ? lastDay - 1 : lastDay, std::max<int64_t>(1, length)};
}

// Two products share the streak of a subject and its savers. Puts the stored streak of the other subject back into
// `universal`. Does the same for the saving product's own subject if the stored streak is newer, because the child has
// used the subject's other product since.
static void KeepNewerStreaks(const Product& saving, Json& universal, const Json& kept, int64_t today) {
  for (const std::string subject : {"Maths", "English"}) {
    const std::string streak = "streak" + subject;
    const bool isStoredNewer = Reached(universal[streak], today) < Reached(kept[streak], today);
    const bool keepsStored = subject != saving.streakSubject || isStoredNewer;
    if (!keepsStored) continue;
    for (const std::string& name : {streak, "streakSaver" + subject}) {
      if (kept.Has(name)) universal.Set(name, kept[name]);
    }
  }
}

// Puts the stored curriculum back into `universal` if it was chosen later, as the app does.
static void KeepLatestCurriculum(Json& universal, const Json& kept) {
  constexpr const char* chosenAt = "countryCodeTimestamp";
  const bool isStoredNewer = universal.Get<int64_t>(chosenAt, 0) < kept.Get<int64_t>(chosenAt, 0);
  if (!isStoredNewer) return;
  for (const char* name : {"countryCode", chosenAt}) universal.Set(name, kept[name]);
}

// Each product sends the whole document, but its copies of the other products' sections may be old. In that case, puts
// the stored sections back into `document`. Returns the products whose sections were sent and stay.
static std::vector<Product> KeepNewerSections(const Product& saving, Json& document, const Json& stored, int64_t now) {
  std::vector<Product> updated;
  for (const Product& product : products) {
    const Json sent = document[product.section];
    const Json kept = stored[product.section];
    const bool isNewer = IsAhead(sent, kept) && !IsOutdated(sent, kept, now);
    const bool replacesStored = product.id == saving.id || !kept.IsObject() || isNewer;
    if (sent.IsObject() && replacesStored) updated.push_back(product);
    else if (kept.IsObject()) document.Set(product.section, kept);
  }
  return updated;
}

Json UpdateStudent(Call& call) {
  const Product& saving = call.ProductFromId();
  Json document = Members::Parse(call.Text("current_state"), "current_state").json;
  const auto row = call.store.Find<Document>(call.caller.id);
  const Json stored = row ? Json::Parse(row->json) : Json::Object();
  const int64_t now = ToUnixSeconds(call.now);

  const bool isIgnored = IsOutdated(document[saving.section], stored[saving.section], now);
  if (isIgnored) return "";
  StoreNews(call, saving, stored[saving.section], document[saving.section]);
  const std::vector<Product> updated = KeepNewerSections(saving, document, stored, now);
  for (const Product& product : updated) StoreStanding(call, product, document[product.section]);

  Json universal = document["universal"];  // changing it changes the document
  const Json storedUniversal = stored["universal"];
  if (universal.IsObject()) {
    KeepNewerStreaks(saving, universal, storedUniversal, now / 86400);
    KeepLatestCurriculum(universal, storedUniversal);
  }
  call.store.InsertOrReplace(Document{call.caller.id, document.Write()});
  return "";
}

// Ignores an attempt that is already stored, because the app sends it again if it didn't get the answer.
Json RecordExerciseAttempt(Call& call) {
  const Members exercise = call.Object("exercise");
  const StoredAttempt attempt{.child_id = call.caller.id,
                              .product_id = call.ProductFromId().id,
                              .attempt_date = exercise.Text("attempt_date"),
                              .json = exercise.json.Write()};
  const auto earlierCopy =
      call.store.FirstRow<StoredAttempt>("WHERE child_id = ? AND product_id = ? AND attempt_date = ?", attempt.child_id,
                                         attempt.product_id, attempt.attempt_date);
  if (!earlierCopy) call.store.Insert(attempt);
  return "";
}

// Keeps the latest twenty reports for each child, and twenty for all guests together, because guests need no token and
// mustn't fill the disk.
Json StoreReport(Call& call) {
  constexpr size_t maxWordsLength = 100'000, maxPictureLength = 2'000'000;
  constexpr int maxReports = 20;
  call.TextOrNull("message");  // only checks it, and throws if it's missing or has the wrong type
  Json report = call.json.Copy();
  report.Remove("api_token");
  if (report.Get("screenshot", "").size() > maxPictureLength) report.Remove("screenshot");
  const std::string text = report.Write();
  if (text.size() > maxPictureLength + maxWordsLength) throw Refusal("The report is too long");

  call.store.Insert(Report{call.caller.id, TimeText(call.now), text});
  call.store.Execute(
      "DELETE FROM Report WHERE child_id = ? AND rowid NOT IN "
      "(SELECT rowid FROM Report WHERE child_id = ? ORDER BY rowid DESC LIMIT ?)",
      call.caller.id, call.caller.id, maxReports);
  return "";
}

// --- Placement

Json SetReassessment(Call& call) {
  const Reassessment reassessment{call.caller.id, call.ProductFromId().id, call.TextOrNull("assessment_uuid")};
  call.store.Execute("DELETE FROM Reassessment WHERE child_id = ? AND product_id = ?", reassessment.child_id,
                     reassessment.product_id);
  const bool begins = call.Flag("enter_reassessment");
  if (begins) call.store.Insert(reassessment);
  return "";
}

static Json ReassessmentData(const Call& call) {
  const auto entered = call.store.FirstRow<Reassessment>("WHERE child_id = ? AND product_id = ?", call.caller.id,
                                                         call.ProductFromId().id);
  return Json::Object(
      {{"in_reassessment", entered.has_value()}, {"assessment_uuid", entered ? ToJson(entered->uuid) : Json()}});
}

// --- Assignments

const Product* ProductOfConcept(const Options& options, int conceptId) {
  for (const Product& product : products) {
    const auto found = Packaged<int32_t>(options, product, "SELECT id FROM Concept WHERE id = ?", conceptId);
    if (!found.empty()) return &product;
  }
  return nullptr;
}

static Json AssignmentRecord(const Assignment& assignment) {
  Json record = ToJson(assignment);
  record.Set("completed", 0);  // finished ones are removed
  record.Set("modified_by", assignment.user_id);
  record.Set("question_only", false);
  return record;
}

std::string TodayInUtc() { return TimeText(StartOfDay(UtcToDateTime(Clock::Utc()))); }

Json AssignAddedExtra(Call& call) {
  Assignment assignment{.id = FreeId<Assignment>(call.store),
                        .user_id = call.caller.id,
                        .concept_id = call.Whole("topic_id"),
                        .set_by_type_id = call.Whole("assigned_by_user_type_id"),
                        .date_to_show = call.Text("date_to_show"),
                        .updated_at = TimeText(call.now)};
  const Product* product = ProductOfConcept(call.options, assignment.concept_id);
  if (!product) throw Refusal("There is no such concept");
  assignment.product_id = product->id;
  call.store.Insert(assignment);
  return Json::Object({{"added_extra", AssignmentRecord(assignment)}});
}

// Returns the child's assignments, which the app's requests call "added extras".
Json GetAddedExtras(Call& call) {
  const auto assignments =
      call.store.Rows<Assignment>("WHERE user_id = ? AND product_id = ? ORDER BY date_to_show, updated_at, concept_id",
                                  call.caller.id, call.ProductFromId().id);
  Json list = Json::List();
  for (const Assignment& assignment : assignments) list.Add(AssignmentRecord(assignment));
  return list;
}

Json RemoveAddedExtra(Call& call) {
  call.store.Execute("DELETE FROM Assignment WHERE id = ? AND user_id = ?", call.Whole("added_extra_id"),
                     call.caller.id);
  return "";
}

// --- Rewards

// Called when the child claims a reward, and pays for it with the stars of one product.
Json UpdateRewardStatus(Call& call) {
  auto reward = call.store.Find<PromisedReward>(call.Whole("reward_id"));
  if (!reward || reward->child_id != call.caller.id) throw Refusal("There is no such reward");
  const bool isUnclaimed = reward->reward_status_id == PromisedReward::Promised;
  if (isUnclaimed) {
    reward->reward_status_id = PromisedReward::Claimed;
    reward->updated_at = TimeText(call.now);
    reward->paid_in = call.ProductFromId().id;
    call.store.Update(*reward);
    return Json::Object({{"reward", ToJson(*reward)}});
  }

  // Another product's app that was left open may still offer the reward. But the app that has paid may ask again if it
  // didn't get the first reply.
  const bool isPayerKnown = reward->paid_in != 0;  // older databases didn't store it
  if (isPayerKnown && reward->paid_in != call.ProductFromId().id)
    throw Refusal("This reward has already been paid for");
  return Json::Object({{"reward", ToJson(*reward)}});
}

// --- The start data

// These are only unlocked if both the teacher and the parent allow it.
static Json FriendsSettings(const Call& call) {
  const SchoolClass rules = call.store.Find<SchoolClass>(call.caller.class_id.value_or(0)).value_or(SchoolClass());
  const bool isOpen = !call.caller.hidden_from_class;
  return Json::Object({{"secretfiles_unlocked", isOpen && rules.secretfiles_unlocked},
                       {"leaderboards_unlocked", isOpen && rules.leaderboards_unlocked},
                       {"newsfeed_unlocked", isOpen && rules.newsfeed_unlocked}});
}

static Json Goals(const Call& call) {
  const auto target =
      call.store.FirstRow<StarTarget>("WHERE child_id = ? AND product_id = ?", call.caller.id, call.ProductFromId().id);
  if (!target) return Json::Object();
  const Json goal = Json::Object({{"user_id", target->child_id},
                                  {"goal_id", 1},
                                  {"created_at", target->created_at},
                                  {"end_date", ""},
                                  {"target_stars", target->stars},
                                  {"product_id", target->product_id},
                                  {"name", "Stars a week"}});
  return Json::Object({{std::to_string(call.caller.id), Json::Object({{"goal", goal}})}});
}

Json GetInitialData(Call& call) {
  const auto rewards = call.store.Rows<PromisedReward>("WHERE child_id = ? ORDER BY stars_required", call.caller.id);
  const auto likes = call.store.QueryFirst<int32_t>(
      "SELECT COUNT(*) FROM EventLike JOIN Event ON Event.id = event_id WHERE child_id = ? AND product_id = ?",
      call.caller.id, call.ProductFromId().id);
  return Json::Object({{"reassessment", ReassessmentData(call)},
                       {"user_goal", Goals(call)},
                       {"added_extras", GetAddedExtras(call)},
                       {"settings", FriendsSettings(call)},
                       {"events_liked", likes.value_or(0)},
                       {"badge_progress", nullptr},
                       {"rewards", ToJson(rewards)},
                       {"feature_flags", Json::Object({{"streak_saver_enabled", true},
                                                       {"badges_redesign_enabled", !call.caller.older_badge_page},
                                                       {"christmas_features_enabled", true},
                                                       {"seasonal_challenges_enabled", false}})},
                       {"timestamp_unix", call.unixSeconds}});
}

}  // namespace Services
