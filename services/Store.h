// The tables of the services' database.
#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "engine/storage/Rows.h"
#include "engine/values/DateTime.h"

namespace Services {

// The numbers that requests and replies use.
namespace UserType {
inline constexpr int Teacher = 3, Child = 4, Parent = 5;
}

// A child or a parent. Everybody in a family has the same `family_id`.
struct Account {
  int32_t id = 0, type = 0;
  std::string username, name_key;  // a parent's is their email address; see NameKey
  std::string password;            // a hash, or empty if there's none
  std::string token;               // never changes, because the app wouldn't get a new one
  std::string first_name, last_name, created_at;
  std::optional<int32_t> family_id;
  // For parents
  std::string pin;  // a hash
  // For children
  std::string date_of_birth, country_code;
  std::optional<int32_t> school_id, class_id;
  bool older_badge_page = false;
  bool hidden_from_class = false;  // chosen by a parent
  RECORD(id, type, username, name_key, password, token, first_name, last_name, created_at, family_id, pin,
         date_of_birth, country_code, school_id, class_id, older_badge_page, hidden_from_class)
  TABLE("Account", PrimaryKey(&Account::id), Indexed(&Account::name_key, &Account::family_id, &Account::class_id))
};

struct School {
  int32_t id = 0;
  std::string name, city, postcode;
  RECORD(id, name, city, postcode)
  TABLE("School", PrimaryKey(&School::id))
};

// A class is the same in all products.
struct SchoolClass {
  int32_t id = 0, school_id = 0;
  std::string name, code_key, pin;
  bool secretfiles_unlocked = true, leaderboards_unlocked = true, newsfeed_unlocked = true;
  RECORD(id, school_id, name, code_key, pin, secretfiles_unlocked, leaderboards_unlocked, newsfeed_unlocked)
  TABLE("SchoolClass", PrimaryKey(&SchoolClass::id))
};

struct Document {
  int32_t child_id = 0;
  std::string json;
  RECORD(child_id, json)
  TABLE("Document", PrimaryKey(&Document::child_id))
};

// What friends may see of one product's section. Leaderboards only read these rows, and never the documents.
struct Standing {
  int32_t child_id = 0, product_id = 0;
  std::string json;
  RECORD(child_id, product_id, json)
  TABLE("Standing", Indexed(&Standing::child_id))
};

struct StoredAttempt {
  int32_t child_id = 0, product_id = 0;
  std::string attempt_date, json;
  RECORD(child_id, product_id, attempt_date, json)
  TABLE("Attempt", Indexed(&StoredAttempt::attempt_date))
};

// There's a row while a child has to take the placement test again.
struct Reassessment {
  int32_t child_id = 0, product_id = 0;
  std::optional<std::string> uuid;
  RECORD(child_id, product_id, uuid)
  TABLE("Reassessment", Indexed(&Reassessment::child_id))
};

struct Assignment {
  int32_t id = 0, user_id = 0, product_id = 0, concept_id = 0, set_by_type_id = 0;
  std::string date_to_show, updated_at;
  RECORD(id, user_id, product_id, concept_id, set_by_type_id, date_to_show, updated_at)
  TABLE("Assignment", PrimaryKey(&Assignment::id), Indexed(&Assignment::user_id))
};

// How many stars a week a parent wants. Without a row, the app uses its own target.
struct StarTarget {
  int32_t child_id = 0, product_id = 0, stars = 0;
  std::string created_at;
  RECORD(child_id, product_id, stars, created_at)
  TABLE("StarTarget", Indexed(&StarTarget::child_id))
};

struct PromisedReward {
  enum Status { Promised = 1, Claimed = 2, Given = 3 };
  int32_t id = 0, child_id = 0;
  std::string reward;
  int32_t stars_required = 0, reward_status_id = Promised, created_by_user_type = UserType::Parent;
  std::string created_at, updated_at;
  int32_t paid_in = 0;  // the product whose stars were spent
  RECORD(id, child_id, reward, stars_required, reward_status_id, created_by_user_type, created_at, updated_at, paid_in)
  TABLE("Reward", PrimaryKey(&PromisedReward::id), Indexed(&PromisedReward::child_id))
};

struct FeedEvent {
  int32_t id = 0, user_id = 0, product_id = 0;
  std::string created_at, tag;
  std::string deed;  // the sentence without the name, which may change
  RECORD(id, user_id, product_id, created_at, tag, deed)
  TABLE("Event", AutoIncrementKey(&FeedEvent::id), Indexed(&FeedEvent::user_id))
};

struct Like {
  int32_t event_id = 0, child_id = 0;
  RECORD(event_id, child_id)
  TABLE("EventLike", Indexed(&Like::event_id, &Like::child_id))
};

// Feedback and fault reports.
struct Report {
  int32_t child_id = 0;
  std::string created_at, json;
  RECORD(child_id, created_at, json)
  TABLE("Report", Indexed(&Report::child_id))
};

// A parent who is signed in on the parents' pages.
struct PageSession {
  std::string id;  // a hash of the key in the browser's cookie
  int32_t parent_id = 0;
  int64_t last_used = 0;
  RECORD(id, parent_id, last_used)
  TABLE("PageSession", PrimaryKey(&PageSession::id), Indexed(&PageSession::parent_id))
};

// Counts the wrong passwords since the last right one.
struct WrongPasswords {
  int32_t account_id = 0, count = 0;
  int64_t last_at = 0;
  RECORD(account_id, count, last_at)
  TABLE("WrongPasswords", PrimaryKey(&WrongPasswords::account_id))
};

// The last form that each browser has sent to the pages, and where it led. An impatient second click sends the form
// again.
struct TakenForm {
  std::string id;       // a hash of the browser's form token
  std::string content;  // a hash of everything that was sent
  std::string led_to;
  int64_t taken_at = 0;
  RECORD(id, content, led_to, taken_at)
  TABLE("TakenForm", PrimaryKey(&TakenForm::id))
};

// Opens the database, or creates it, so that only this user can read it. If the path is empty, it's in memory. Throws
// if the file is damaged, and doesn't change it.
std::unique_ptr<Database> OpenStore(const std::filesystem::path& folder);
std::filesystem::path StoreFile(const std::filesystem::path& folder);

// Returns the key for finding a name, because names that only differ in upper and lower case are the same.
std::string NameKey(std::string_view name);
std::optional<Account> FindByName(Database& store, std::string_view name);
std::optional<Account> ParentOf(Database& store, const Account& child);

// IDs are random, because a class can be joined with its ID alone, and a device may still have data from a deleted
// database.
int32_t RandomId();
template <class Row>
int32_t FreeId(Database& store) {
  int32_t id = RandomId();
  while (store.Find<Row>(id)) id = RandomId();
  return id;
}

// Stores a new account. Adds an ID and a token if it has none. A parent without a family starts a new one.
void AddAccount(Database& store, Account& account, DateTime now);

// Returns a text such as "2026-01-05 09:00:00".
std::string TimeText(DateTime time);

}  // namespace Services
