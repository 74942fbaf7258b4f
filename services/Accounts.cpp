// Creates and changes accounts, and finds schools and classes.
#include <algorithm>

#include "engine/values/Chars.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/culture/Culture.h"
#include "services/Operations.h"

namespace Services {

constexpr int maxChildrenPerFamily = 6;  // the app has room for six tiles
constexpr char nameIsTaken[] = "This name is taken";

Json CheckUsername(Call& call) {
  const bool isTaken = FindByName(call.store, call.Text("username")).has_value();
  return Json::Object({{"available", !isTaken}, {"message", isTaken ? nameIsTaken : ""}});
}

void SetUsername(Call& call, Account& account, const std::string& name) {
  if (Chars::IsBlank(name)) throw Refusal("A name is needed");
  const std::optional<Account> holder = FindByName(call.store, name);
  if (holder && holder->id != account.id) throw Refusal(nameIsTaken);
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
      .type = type, .first_name = call.Text("first_name"), .last_name = call.OptionalText("last_name").value_or("")};
  if (type == UserType::Child) account.date_of_birth = call.OptionalText("date_of_birth").value_or("");
  return account;
}

Json RegisterParent(Call& call) {
  Account parent = NewAccount(call, UserType::Parent);
  const std::string email = call.Text("email"), password = call.Text("password");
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
  std::string letters = NameKey(Culture::TransliterateToLatin(firstName));
  std::erase_if(letters, [](char letter) { return letter < 'a' || letter > 'z'; });
  letters = letters.empty() ? "child" : letters.substr(0, 12);
  int number = 1000 + RandomId() % 9000;
  while (FindByName(store, letters + std::to_string(number))) ++number;
  return letters + std::to_string(number);
}

// The app sorts a family's children by ID. So a new child gets a higher one, and no tile changes its place. The ID is
// random, because a device may still have the tile and the work of a deleted child. It's in the next hundredth of the
// remaining IDs, to leave room for others.
static int32_t NextSiblingId(Database& store, const std::vector<Account>& siblings) {
  const int32_t last = std::ranges::max(siblings, {}, &Account::id).id;
  const int32_t room = (INT32_MAX - last) / 100 + 1;
  int32_t id = last + 1 + RandomId() % room;
  while (store.Find<Account>(id)) ++id;
  return id;
}

Json RegisterHomeStudent(Call& call) {
  Account child = NewAccount(call, UserType::Child);
  child.family_id = call.caller.family_id;
  const auto others = call.store.Rows<Account>("WHERE family_id = ? AND type = ?", *child.family_id, UserType::Child);
  if (others.size() >= maxChildrenPerFamily) throw Refusal("Child limit reached");
  if (!others.empty()) child.id = NextSiblingId(call.store, others);
  child.username = GenerateUsername(call.store, child.first_name);
  AddAccount(call.store, child, call.now);
  return Json::Object({{"user_id", child.id},
                       {"username", child.username},
                       {"family_id", *child.family_id},
                       {"api_token", child.token}});
}

Json RegisterSchoolStudent(Call& call) {
  Account pupil = NewAccount(call, UserType::Child);
  const std::string name = call.Text("username"), password = call.Text("password");
  JoinClass(call, pupil, call.Whole("class_id"));
  SetUsername(call, pupil, name);
  SetAccountPassword(call, pupil, password);
  AddAccount(call.store, pupil, call.now);
  return Json::Object({{"user_id", pupil.id}, {"api_token", pupil.token}});
}

// Refuses settings that would let a child join another family, or take over their parent's account.
static void RefuseParentsSettings(const Members& settings) {
  if (settings.OptionalWhole("family_id") || settings.OptionalText("parent_first_name") ||
      settings.OptionalText("parent_last_name") || settings.OptionalText("parent_email")) {
    throw Refusal("A child cannot change family");
  }
}

Json UpdateMySettings(Call& call) {
  const Members settings = call.Object("settings");
  RefuseParentsSettings(settings);
  Account child = call.caller;
  child.first_name = settings.OptionalText("first_name").value_or(child.first_name);
  child.last_name = settings.OptionalText("last_name").value_or(child.last_name);
  child.date_of_birth = settings.OptionalText("date_of_birth").value_or(child.date_of_birth);
  if (auto school = settings.OptionalWhole("school_id")) {
    if (!call.store.Find<School>(*school)) throw Refusal("There is no such school");
    child.school_id = school;
  }
  for (const char* subject : {"class_id_maths", "class_id_english"}) {
    if (auto classId = settings.OptionalWhole(subject)) JoinClass(call, child, *classId);
  }
  if (auto name = settings.OptionalText("username")) SetUsername(call, child, *name);
  if (auto password = settings.OptionalText("password")) SetAccountPassword(call, child, *password);
  call.store.Update(child);
  return "";
}

Json GetDetailsFromClassCode(Call& call) {
  const int product = call.ProductFromId().id;
  const auto found = call.store.FirstRow<SchoolClass>("WHERE code_key = ?", NameKey(call.Text("class_code")));
  if (!found) throw Refusal("There is no such class");
  const School school = call.store.Find<School>(found->school_id).value();
  return Json::Object(
      {{"school", Json::Object({{"school_id", school.id},
                                {"school_name", school.name},
                                {"postcode", school.postcode},
                                {"city", school.city}})},
       {"class_object",
        Json::Object({{"class_id", found->id}, {"class_name", found->name}, {"product_id", product}})}});
}

Json GetSchools(Call& call) {
  const std::string part = NameKey(call.OptionalText("school_name").value_or(""));
  std::vector<School> schools = call.store.Rows<School>("ORDER BY name");
  std::erase_if(schools, [&](const School& school) { return part.empty() || !NameKey(school.name).contains(part); });
  return Json::Object({{"schools", ToJson(schools)}});
}

}  // namespace Services
