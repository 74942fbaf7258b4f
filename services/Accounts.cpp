// Creates and changes accounts, and finds schools and classes.
#include <algorithm>

#include "engine/values/Chars.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/culture/Culture.h"
#include "services/Operations.h"

namespace Services {

constexpr int maxChildrenPerFamily = 6;  // the app has room for six tiles

Json CheckUsername(Call& call) {
  const bool isTaken = FindByName(call.store, call.Text("username")).has_value();
  return Json::Object({{"available", !isTaken}, {"message", isTaken ? "This name is taken" : ""}});
}

void SetUsername(Call& call, Account& account, const std::string& name) {
  if (Chars::IsBlank(name)) throw Refusal("A name is needed");
  const std::optional<Account> holder = FindByName(call.store, name);
  const bool isTaken = holder && holder->id != account.id;
  const bool isEmailAddress = account.type == UserType::Parent;
  if (isTaken) throw Refusal(isEmailAddress ? "This address already has an account." : "This username is taken.");
  account.username = Chars::Trim(name);
  account.name_key = NameKey(name);
}

void SetAccountPassword(Call& call, Account& account, const std::string& password) {
  if (password.empty()) throw Refusal("A password is needed");
  account.password = call.secrets.Hash(password);
  call.store.Delete<WrongPasswords>(account.id);  // a new password ends the wait after wrong ones
}

static void JoinClass(Call& call, Account& child, int classId) {
  const auto joined = call.store.Find<SchoolClass>(classId);
  if (!joined) throw Refusal("There is no such class");
  child.class_id = joined->id;
  child.school_id = joined->school_id;
}

static Account NewAccount(const Call& call, int type) {
  Account account{
      .type = type, .first_name = call.Text("first_name"), .last_name = call.TextOrNull("last_name").value_or("")};
  if (type == UserType::Child) account.date_of_birth = call.TextOrNull("date_of_birth").value_or("");
  return account;
}

Json RegisterParent(Call& call) {
  Account parent = NewAccount(call, UserType::Parent);
  const std::string email = call.Text("email");
  const std::string password = call.Text("password");
  SetUsername(call, parent, email);
  SetAccountPassword(call, parent, password);
  AddAccount(call.store, parent, call.now);
  return Json::Object({{"user_id", parent.id},
                       {"name", Chars::Trim(parent.first_name + " " + parent.last_name)},
                       {"email", parent.username},
                       {"family_id", *parent.family_id},
                       {"api_token", parent.token}});
}

// Returns a name such as "mia4711", which only has characters that the sign-in page accepts.
static std::string GenerateUsername(Database& store, const std::string& firstName) {
  constexpr size_t maxLetters = 12;
  std::string letters = NameKey(Culture::TransliterateToLatin(firstName));
  std::erase_if(letters, [](char letter) { return letter < 'a' || letter > 'z'; });
  letters = letters.empty() ? "child" : letters.substr(0, maxLetters);

  int number = 1000 + RandomId() % 9000;  // four digits
  while (FindByName(store, letters + std::to_string(number))) ++number;
  return letters + std::to_string(number);
}

// The app sorts a family's children by ID. So a new child gets a higher one, and no tile changes its place. The ID is
// random, because a device may still have the tile and the work of a deleted child.
static int32_t NextSiblingId(Database& store, int32_t highestId) {
  constexpr int32_t share = 100;  // uses only a hundredth of the remaining IDs, which leaves room for further siblings
  const int32_t range = (INT32_MAX - highestId) / share + 1;
  int32_t id = highestId + 1 + RandomId() % range;
  while (store.Find<Account>(id)) ++id;
  return id;
}

Json RegisterHomeStudent(Call& call) {
  Account child = NewAccount(call, UserType::Child);
  child.family_id = call.caller.family_id;
  const auto siblings = call.store.Rows<Account>("WHERE family_id = ? AND type = ?", *child.family_id, UserType::Child);
  if (siblings.size() >= maxChildrenPerFamily) throw Refusal("Child limit reached");
  if (!siblings.empty()) child.id = NextSiblingId(call.store, std::ranges::max(siblings, {}, &Account::id).id);
  child.username = GenerateUsername(call.store, child.first_name);
  AddAccount(call.store, child, call.now);
  return Json::Object({{"user_id", child.id},
                       {"username", child.username},
                       {"family_id", *child.family_id},
                       {"api_token", child.token}});
}

Json RegisterSchoolStudent(Call& call) {
  Account pupil = NewAccount(call, UserType::Child);
  const std::string name = call.Text("username");
  const std::string password = call.Text("password");
  JoinClass(call, pupil, call.Whole("class_id"));
  SetUsername(call, pupil, name);
  SetAccountPassword(call, pupil, password);
  AddAccount(call.store, pupil, call.now);
  return Json::Object({{"user_id", pupil.id}, {"api_token", pupil.token}});
}

// Refuses settings that would let a child join another family, or take over their parent's account.
static void RefuseParentsSettings(const Members& settings) {
  const bool changesParent = settings.WholeOrNull("family_id") || settings.TextOrNull("parent_first_name") ||
                             settings.TextOrNull("parent_last_name") || settings.TextOrNull("parent_email");
  if (changesParent) throw Refusal("A child cannot change family");
}

// The app can send one class for maths and another for English. Here, a child has one class for all subjects. If only a
// school is sent, there's no class to leave, because the app doesn't let children in a class choose another school.
static void JoinSchoolAndClass(Call& call, Account& child, const Members& settings) {
  const std::optional<int32_t> schoolId = settings.WholeOrNull("school_id");
  if (schoolId) {
    if (!call.store.Find<School>(*schoolId)) throw Refusal("There is no such school");
    child.school_id = schoolId;
  }
  for (const char* member : {"class_id_maths", "class_id_english"}) {
    const std::optional<int32_t> classId = settings.WholeOrNull(member);
    if (classId) JoinClass(call, child, *classId);
  }
}

Json UpdateMySettings(Call& call) {
  const Members settings = call.Object("settings");
  RefuseParentsSettings(settings);
  Account child = call.caller;
  child.first_name = settings.TextOrNull("first_name").value_or(child.first_name);
  child.last_name = settings.TextOrNull("last_name").value_or(child.last_name);
  child.date_of_birth = settings.TextOrNull("date_of_birth").value_or(child.date_of_birth);
  JoinSchoolAndClass(call, child, settings);

  const std::optional<std::string> username = settings.TextOrNull("username");
  if (username) SetUsername(call, child, *username);
  const std::optional<std::string> password = settings.TextOrNull("password");
  if (password) SetAccountPassword(call, child, *password);
  call.store.Update(child);
  return "";
}

Json GetDetailsFromClassCode(Call& call) {
  const int productId = call.ProductFromId().id;
  const auto schoolClass = call.store.FirstRow<SchoolClass>("WHERE code_key = ?", NameKey(call.Text("class_code")));
  if (!schoolClass) throw Refusal("There is no such class");
  const School school = call.store.Find<School>(schoolClass->school_id).value();

  const Json schoolDetails = Json::Object(
      {{"school_id", school.id}, {"school_name", school.name}, {"postcode", school.postcode}, {"city", school.city}});
  const Json classDetails =
      Json::Object({{"class_id", schoolClass->id}, {"class_name", schoolClass->name}, {"product_id", productId}});
  return Json::Object({{"school", schoolDetails}, {"class_object", classDetails}});
}

// Returns the schools whose name contains what was typed, or none if nothing was typed.
Json GetSchools(Call& call) {
  const std::string typedPart = NameKey(call.TextOrNull("school_name").value_or(""));
  std::vector<School> found;
  if (!typedPart.empty()) {
    for (const School& school : call.store.Rows<School>("ORDER BY name")) {
      if (NameKey(school.name).contains(typedPart)) found.push_back(school);
    }
  }
  return Json::Object({{"schools", ToJson(found)}});
}

}  // namespace Services
