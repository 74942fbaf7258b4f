// Stores a child's work: their document and attempts. Also answers what the learning zone asks for when it opens.
#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "engine/storage/Files.h"
#include "engine/values/JsonRecords.h"
#include "services/Operations.h"

namespace Services {

// --- The document

// Returns the stars earned, and how many of them are spent. Neither number ever goes down.
static std::pair<int64_t, int64_t> Progress(const Json& section) {
  const int64_t earned = section.Get<int64_t>("totalStarsEarned", 0);
  return {earned, std::max<int64_t>(0, earned - section.Get<int64_t>("points", earned))};
}

// Returns true if this copy of a section wins over the other one, by the same rule as when the app merges two copies.
static bool IsAhead(const Json& section, const Json& other) {
  auto withTime = [](const Json& of) { return std::pair(Progress(of), of.Get<int64_t>("saveTimestampUnix", 0)); };
  return withTime(section) > withTime(other);
}

static int64_t TimeOf(const Json& dayOrExercise) { return dayOrExercise.Get<int64_t>("unixTimestamp", 0); }

// Returns true if the stored copy has exercises or game stars that the sender doesn't know. Ignores old ones, because
// apps forget them after four weeks. An improved exercise lists the times of those that it has replaced.
static bool LacksWork(const Json& section, const Json& kept, int64_t now) {
  constexpr int64_t recently = 20 * 86400;
  std::set<int64_t> known;
  std::map<int64_t, int> starsOfGames;
  for (const Json& day : section["workDuringWeek"].Items()) {
    starsOfGames[TimeOf(day)] = day.Get("pointsOnGames", 0);
    for (const Json& exercise : day["exercises"].Items()) {
      known.insert(TimeOf(exercise));
      for (const Json& replaced : exercise["replacedTimes"].Items()) known.insert(replaced.As<int64_t>(0));
    }
  }
  return std::ranges::any_of(kept["workDuringWeek"].Items(), [&](const Json& day) {
    if (TimeOf(day) < now - recently) return false;
    return day.Get("pointsOnGames", 0) > starsOfGames[TimeOf(day)] ||
           std::ranges::any_of(day["exercises"].Items(), [&](const Json& exercise) {
             return TimeOf(exercise) > 0 && !known.contains(TimeOf(exercise));
           });
  });
}

// Returns true if an app whose clock is weeks ahead has merged both copies. It then forgets even this week's work, but
// its section has at least the stars that each device had earned in the stored copy.
static bool HasMergedWithClockAhead(const Json& section, const Json& kept, int64_t now) {
  constexpr int64_t week = 7 * 86400;
  if (section.Get<int64_t>("saveTimestampUnix", 0) <= now + week) return false;
  for (const auto& [device, stars] : kept["starsByDevice"].Members()) {
    if (section["starsByDevice"].Get<int64_t>(device, 0) < stars.As<int64_t>(0)) return false;
  }
  return true;
}

// Returns true if the child has worked on another device while this app was left open or had no network. The section
// that it sends is then ignored. Work that only this app knows isn't lost: the app sends it again once it has merged
// both copies, at its next sign-in or when the child is back on the path.
static bool IsOutdated(const Json& section, const Json& kept, int64_t now) {
  return IsAhead(kept, section) || (LacksWork(section, kept, now) && !HasMergedWithClockAhead(section, kept, now));
}

// Returns a streak's last day and its length, to compare two copies. The last day is today at most, because a clock may
// have been ahead. A lost streak is stored with yesterday as its last day. Takes the day before that, because another
// device may know a longer streak up to then, which can still continue.
static std::pair<int64_t, int64_t> Reached(const Json& streak, int64_t today) {
  const int64_t last = std::min(today, streak.Get<int64_t>("workLastDone", 0)), days = streak.Get("currentStreak", 0);
  return {days > 0 ? last : last - 1, std::max<int64_t>(1, days)};
}

// Maths and tables share a streak and its savers, and so do English and spelling. Keeps the stored streak of the pair
// that the saving product isn't in. Also keeps that of its own pair if it's newer, because the child has used the
// pair's other product since.
static void KeepNewerStreaks(const Product& saving, Json universal, const Json& kept, int64_t today) {
  const std::string_view section = saving.section;
  const bool isMaths = section == "maths" || section == "tables";
  for (std::string subject : {"Maths", "English"}) {
    const std::string streak = "streak" + subject;
    const bool isOwn = isMaths == (subject == "Maths");
    if (isOwn && Reached(universal[streak], today) >= Reached(kept[streak], today)) continue;
    for (const std::string& name : {streak, "streakSaver" + subject}) {
      if (kept.Has(name)) universal.Set(name, kept[name]);
    }
  }
}

// Keeps the curriculum that was chosen last, as the app does.
static void KeepLatestCurriculum(Json universal, const Json& kept) {
  const char* chosenAt = "countryCodeTimestamp";
  if (universal.Get<int64_t>(chosenAt, 0) >= kept.Get<int64_t>(chosenAt, 0)) return;
  for (const char* name : {"countryCode", chosenAt}) universal.Set(name, kept[name]);
}

// Each product sends the whole document, but its copies of the other products' sections may be old.
Json UpdateStudent(Call& call) {
  const Product& saving = call.ProductFromId();
  Json document = Members::Parse(call.Text("current_state"), "current_state").json;
  const auto row = call.store.Find<Document>(call.caller.id);
  const Json stored = row ? Json::Parse(row->json) : Json::Object();
  const int64_t now = ToUnixSeconds(call.now);

  if (IsOutdated(document[saving.section], stored[saving.section], now)) return "";
  StoreNews(call, saving, stored[saving.section], document[saving.section]);
  for (const Product& product : products) {
    const Json sent = document[product.section], kept = stored[product.section];
    const bool isNews = IsAhead(sent, kept) && !IsOutdated(sent, kept, now);
    if (sent.IsObject() && (product.id == saving.id || !kept.IsObject() || isNews)) {
      StoreStanding(call, product, sent);
    } else if (kept.IsObject()) {
      document.Set(product.section, kept);
    }
  }
  if (const Json universal = document["universal"], kept = stored["universal"]; universal.IsObject()) {
    KeepNewerStreaks(saving, universal, kept, now / 86400);
    KeepLatestCurriculum(universal, kept);
  }
  call.store.InsertOrReplace(Document{call.caller.id, document.Write()});
  return "";
}

// Ignores an attempt that is already stored, because the app sends it again if it didn't get the answer.
Json RecordExerciseAttempt(Call& call) {
  const Members exercise = call.Object("exercise");
  const StoredAttempt attempt{call.caller.id, call.ProductFromId().id, exercise.Text("attempt_date"),
                              exercise.json.Write()};
  if (!call.store.FirstRow<StoredAttempt>("WHERE child_id = ? AND product_id = ? AND attempt_date = ?",
                                          attempt.child_id, attempt.product_id, attempt.attempt_date)) {
    call.store.Insert(attempt);
  }
  return "";
}

// Keeps the latest twenty reports for each child, and twenty for all guests together, because guests need no token and
// mustn't fill the disk.
Json StoreReport(Call& call) {
  constexpr size_t maxWordsLength = 100'000, maxPictureLength = 2'000'000;
  constexpr int most = 20;
  call.OptionalText("message");
  Json report = call.json.Copy();
  report.Remove("api_token");
  if (report.Get("screenshot", "").size() > maxPictureLength) report.Remove("screenshot");
  const std::string text = report.Write();
  if (text.size() > maxPictureLength + maxWordsLength) throw Refusal("The report is too long");
  call.store.Insert(Report{call.caller.id, TimeText(call.now), text});
  call.store.Execute(
      "DELETE FROM Report WHERE child_id = ? AND rowid NOT IN "
      "(SELECT rowid FROM Report WHERE child_id = ? ORDER BY rowid DESC LIMIT ?)",
      call.caller.id, call.caller.id, most);
  return "";
}

// --- Placement

Json SetReassessment(Call& call) {
  const Reassessment entered{call.caller.id, call.ProductFromId().id, call.OptionalText("assessment_uuid")};
  call.store.Execute("DELETE FROM Reassessment WHERE child_id = ? AND product_id = ?", entered.child_id,
                     entered.product_id);
  if (call.Flag("enter_reassessment")) call.store.Insert(entered);
  return "";
}

static Json ReassessmentData(const Call& call) {
  const auto entered = call.store.FirstRow<Reassessment>("WHERE child_id = ? AND product_id = ?", call.caller.id,
                                                         call.ProductFromId().id);
  return Json::Object(
      {{"in_reassessment", entered.has_value()}, {"assessment_uuid", entered ? ToJson(entered->uuid) : Json()}});
}

// --- Assignments

const Product* ProductOfConcept(const std::filesystem::path& content, int conceptId) {
  for (const Product& product : products) {
    const auto file = content / "databases" / product.database;
    if (!Files::Exists(file)) continue;
    Database packaged(file, Database::Mode::ReadOnly);
    if (packaged.QueryFirst<int32_t>("SELECT id FROM Concept WHERE id = ?", conceptId)) return &product;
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

Json AssignAddedExtra(Call& call) {
  Assignment assignment{.id = FreeId<Assignment>(call.store),
                        .user_id = call.caller.id,
                        .concept_id = call.Whole("topic_id"),
                        .set_by_type_id = call.Whole("assigned_by_user_type_id"),
                        .date_to_show = call.Text("date_to_show"),
                        .updated_at = TimeText(call.now)};
  const Product* product = ProductOfConcept(call.options.content, assignment.concept_id);
  if (!product) throw Refusal("There is no such concept");
  assignment.product_id = product->id;
  call.store.Insert(assignment);
  return Json::Object({{"added_extra", AssignmentRecord(assignment)}});
}

Json GetAddedExtras(Call& call) {
  Json list = Json::List();
  for (const Assignment& assignment :
       call.store.Rows<Assignment>("WHERE user_id = ? AND product_id = ? ORDER BY date_to_show, updated_at, concept_id",
                                   call.caller.id, call.ProductFromId().id)) {
    list.Add(AssignmentRecord(assignment));
  }
  return list;
}

Json RemoveAddedExtra(Call& call) {
  call.store.Execute("DELETE FROM Assignment WHERE id = ? AND user_id = ?", call.Whole("added_extra_id"),
                     call.caller.id);
  return "";
}

// --- Rewards

Json UpdateRewardStatus(Call& call) {
  auto reward = call.store.Find<PromisedReward>(call.Whole("reward_id"));
  if (!reward || reward->child_id != call.caller.id) throw Refusal("There is no such reward");
  if (reward->reward_status_id == PromisedReward::Promised) {
    reward->reward_status_id = PromisedReward::Claimed;
    reward->updated_at = TimeText(call.now);
    reward->paid_in = call.ProductFromId().id;
    call.store.Update(*reward);
  } else if (reward->paid_in != 0 && reward->paid_in != call.ProductFromId().id) {
    // Another app that was left open may still offer it. The same app may ask again if it didn't get the first reply.
    throw Refusal("This reward has already been paid for");
  }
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
