// Signs people in, links children to their parents, and checks the grown-ups' PIN.
#include <cstdio>
#include <cstdlib>

#include "engine/values/JsonRecords.h"
#include "services/Operations.h"

namespace Services {

int AgeOn(DateTime day, const std::string& dateOfBirth) {
  int year = 0, month = 0, dayOfMonth = 0;
  const int readNumbers = std::sscanf(dateOfBirth.c_str(), "%4d-%2d-%2d", &year, &month, &dayOfMonth);
  if (readNumbers != 3) return 0;
  const int years = YearOf(day) - year;
  const bool hadBirthday = std::pair(MonthOf(day), DayOf(day)) >= std::pair(month, dayOfMonth);
  return std::max(0, hadBirthday ? years : years - 1);
}

bool CheckPassword(Call& call, const Account& account, const std::string& password) {
  constexpr int maxWrongPasswords = 10;
  constexpr int64_t waitSeconds = 60;  // short, because a child may have mistyped
  if (password.empty()) return false;
  const auto wrong = call.store.Find<WrongPasswords>(account.id).value_or(WrongPasswords());
  const bool mustWait = wrong.count >= maxWrongPasswords && std::abs(call.unixSeconds - wrong.last_at) < waitSeconds;
  if (mustWait) throw Refusal("Too many wrong passwords. Wait a minute, then try again.");

  const bool isCorrect = call.secrets.Matches(password, account.password);
  if (isCorrect) call.store.Delete<WrongPasswords>(account.id);
  else call.store.InsertOrReplace(WrongPasswords{account.id, wrong.count + 1, call.unixSeconds});
  return isCorrect;
}

static void AddSchoolAndClass(Database& store, const Account& child, Json& record) {
  const auto school = store.Find<School>(child.school_id.value_or(0));
  if (school) record.Set("school_name", school->name);
  const auto schoolClass = store.Find<SchoolClass>(child.class_id.value_or(0));
  if (!schoolClass) return;

  // The child's details in the app's settings show the list. All other parts of the app use the first two members.
  record.Set("class_id", schoolClass->id);
  record.Set("class_name", schoolClass->name);
  record.Set("classes", Json::List({Json::Object({{"id", schoolClass->id}, {"name", schoolClass->name}})}));
}

// Returns the child's account, token and document, so only give this to the child or their parent.
static Json ChildRecord(const Call& call, const Account& child) {
  const auto document = call.store.Find<Document>(child.id);
  Json record = Json::Object({{"id", child.id},
                              {"username", child.username},
                              {"first_name", child.first_name},
                              {"last_name", child.last_name},
                              {"api_token", child.token},
                              {"family_id", ToJson(child.family_id)},
                              {"is_velmix_user", false},
                              {"json", document ? Json(document->json) : Json()},
                              {"created_at", child.created_at},
                              {"country_code", child.country_code},
                              {"date_of_birth", child.date_of_birth},
                              {"actual_age", AgeOn(call.now, child.date_of_birth)},
                              {"classes", Json::List()}});
  AddSchoolAndClass(call.store, child, record);
  return record;
}

static Json ParentRecord(const Account& parent) {
  return Json::Object({{"id", parent.id},
                       {"email", parent.username},
                       {"first_name", parent.first_name},
                       {"last_name", parent.last_name},
                       {"family_id", ToJson(parent.family_id)},
                       {"api_token", parent.token}});
}

// The password or token that a request sends as proof. The one that isn't used is null or empty.
struct Credentials {
  std::string password, token;

  Credentials(const Call& call, const char* passwordMember, const char* tokenMember)
      : password(call.TextOrNull(passwordMember).value_or("")), token(call.TextOrNull(tokenMember).value_or("")) {}

  // Returns the account if it's of this type and the proof is right, or else null.
  std::optional<Account> Authenticate(Call& call, int type, std::optional<Account> account) const {
    if (!account || account->type != type) return std::nullopt;
    const bool isCorrect = IsSameToken(token, account->token) || CheckPassword(call, *account, password);
    return isCorrect ? account : std::nullopt;
  }
};

// Finds the child by name. If a parent has changed the name while the app was open, finds the child by their token.
static std::optional<Account> FindChild(const Call& call, const Credentials& proof) {
  const auto named = FindByName(call.store, call.TextOrNull("username").value_or(""));
  if (named || proof.token.empty()) return named;
  return call.store.FirstRow<Account>("WHERE token = ?", proof.token);
}

// Ignores `login_token`, because these services have no sign-on page that could have issued one.
Json AuthenticateStudent(Call& call) {
  const Credentials proof(call, "password", "api_token");
  const auto child = proof.Authenticate(call, UserType::Child, FindChild(call, proof));
  if (!child) return Json::Object({{"authenticated", false}, {"student", nullptr}, {"parent", nullptr}});
  const auto parent = ParentOf(call.store, *child);
  return Json::Object({{"authenticated", true},
                       {"student", ChildRecord(call, *child)},
                       {"parent", parent ? ParentRecord(*parent) : Json()}});
}

static std::optional<Account> FindParent(Call& call, const std::optional<std::string>& email, int id) {
  const bool hasEmail = email && !email->empty();
  return hasEmail ? FindByName(call.store, *email) : call.store.Find<Account>(id);
}

Json AuthenticateParent(Call& call) {
  const Credentials proof(call, "password", "api_token");
  const int id = NumberOrZero(call.TextOrNull("user_id").value_or(""));  // the app sends it as text
  const auto parent = proof.Authenticate(call, UserType::Parent, FindParent(call, call.TextOrNull("email"), id));
  if (!parent) return Json::Object({{"authenticated", false}, {"parent", nullptr}, {"students", nullptr}});

  // In the order of the app's tiles, because children who can't read yet know where theirs is.
  const auto children =
      call.store.Rows<Account>("WHERE family_id = ? AND type = ? ORDER BY id", *parent->family_id, UserType::Child);
  Json childRecords = Json::List();
  for (const Account& child : children) childRecords.Add(ChildRecord(call, child));
  return Json::Object({{"authenticated", true}, {"parent", ParentRecord(*parent)}, {"students", childRecords}});
}

Json AssignParent(Call& call) {
  const Credentials proof(call, "parent_password", "parent_api_token");
  const int id = call.WholeOrNull("parent_user_id").value_or(0);
  const auto account = FindParent(call, call.TextOrNull("parent_email"), id);
  const auto parent = proof.Authenticate(call, UserType::Parent, account);
  if (!parent) {
    call.refusal = "The parent could not be found";  // unlike a thrown Refusal, this keeps the count of wrong passwords
    return nullptr;
  }

  Account child = call.caller;
  const bool hasOtherFamily = child.family_id && child.family_id != parent->family_id;
  if (hasOtherFamily) throw Refusal("The child belongs to another family");
  child.family_id = parent->family_id;
  call.store.Update(child);
  return ParentRecord(*parent);
}

Json UnlockAdultByPin(Call& call) {
  constexpr int nobody = 0;
  const std::string pin = call.Text("pin");
  const std::string familyPin = ParentOf(call.store, call.caller).value_or(Account()).pin;
  const std::string classPin =
      call.store.Find<SchoolClass>(call.caller.class_id.value_or(0)).value_or(SchoolClass()).pin;
  if (familyPin.empty() && classPin.empty()) call.message = "Pin not set";

  // The app sends "0" to find out if there's a PIN at all. That doesn't need a hash.
  auto opens = [&](const std::string& hash) { return IsPin(pin) && call.secrets.Matches(pin, hash); };
  int adult = nobody;
  if (opens(familyPin)) adult = UserType::Parent;
  else if (opens(classPin)) adult = UserType::Teacher;
  return Json::Object({{"authenticated", adult != nobody}, {"type", adult}});
}

}  // namespace Services
