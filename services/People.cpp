#include "services/People.h"

#include <fmt/core.h>

#include <algorithm>

#include "engine/storage/Files.h"
#include "engine/values/Chars.h"
#include "services/Operations.h"

namespace Services {

// --- Reading

namespace {

void Require(bool right, const std::string& fault) {
  if (!right) throw std::runtime_error(fault);
}

int Number(const std::string& text) {
  Require(IsDigits(text) && text.size() < 10, "expected a number");
  return std::stoi(text);
}

// The parts of a line, which are separated by commas. Each can only be taken once, and none may be left at the end.
class Phrases {
 public:
  explicit Phrases(std::string_view text) {
    for (const std::string& part : Chars::Split(text, ",")) parts.push_back(Chars::Trim(part));
  }

  // Takes the text between these words: Take("age ") returns "8" for "age 8".
  std::optional<std::string> Take(std::string_view before, std::string_view after = "") {
    auto found = std::ranges::find_if(parts, [&](const std::string& part) {
      return part.size() >= before.size() + after.size() && part.starts_with(before) && part.ends_with(after);
    });
    if (found == parts.end()) return std::nullopt;
    std::string value = found->substr(before.size(), found->size() - before.size() - after.size());
    parts.erase(found);
    return value;
  }
  int TakeNumber(std::string_view before, std::string_view after = "") {
    return Number(Take(before, after).value_or("0"));
  }
  bool TakeFlag(std::string_view words) { return std::erase(parts, words) > 0; }
  // Takes the first part that's left. Parts without a keyword can only be told apart by their order, so they come
  // first.
  std::string TakeNext(const std::string& what) {
    std::string next = Take("").value_or("");
    Require(!next.empty(), what + " is missing");
    return next;
  }
  std::string TakePin() {
    const auto pin = Take("PIN ");
    Require(!pin || IsPin(*pin), "a PIN must have four digits");
    return pin.value_or("");
  }
  // Doesn't quote the part, because it may be a password after a misspelt word.
  void End() const { Require(parts.empty(), "part of the line can't be understood"); }

 private:
  std::vector<std::string> parts;
};

void ReadSignIn(Phrases& phrases, Account& account, const People& people) {
  account.username = phrases.TakeNext("the username");
  account.password = phrases.Take("password ").value_or("");
  account.id = phrases.TakeNumber("id ");
  account.token = phrases.Take("token ").value_or("");

  auto hasSameName = [&](const Account& other) { return NameKey(other.username) == NameKey(account.username); };
  const bool isTaken = std::ranges::any_of(people.parents, hasSameName) ||
                       std::ranges::any_of(people.children, hasSameName, &People::Child::account);
  Require(!isTaken, "this username is taken");
}

void ReadClass(People& people, const std::string& name, Phrases& phrases) {
  School school{.name = phrases.TakeNext("the school"),
                .city = phrases.TakeNext("the town"),
                .postcode = phrases.TakeNext("the postcode")};
  school.id = phrases.TakeNumber("school id ");
  const std::string code = phrases.Take("code ").value_or("");
  const SchoolClass row{.id = phrases.TakeNumber("id "),
                        .name = name,
                        .code_key = NameKey(code),
                        .pin = phrases.TakePin(),
                        .secretfiles_unlocked = !phrases.TakeFlag("secret files closed"),
                        .leaderboards_unlocked = !phrases.TakeFlag("leaderboards closed"),
                        .newsfeed_unlocked = !phrases.TakeFlag("news closed")};
  Require(!row.code_key.empty(), "the code is missing");
  for (const People::Class& other : people.classes) {
    Require(other.row.name != name && other.row.code_key != row.code_key, "another class has this name or code");
  }
  people.classes.push_back({school, row, code});
}

void ReadFamily(People& people, const std::string& name, Phrases& phrases) {
  Account parent{.type = UserType::Parent, .first_name = phrases.TakeNext("the parent"), .last_name = name};
  ReadSignIn(phrases, parent, people);
  parent.pin = phrases.TakePin();
  const int familyId = phrases.TakeNumber("family id ");
  if (familyId != 0) parent.family_id = familyId;
  people.parents.push_back(parent);
}

void ReadChild(People& people, const std::string& name, Phrases& phrases, int line) {
  const size_t firstNameLength = std::min(name.find(' '), name.size());
  People::Child child{.account = {.type = UserType::Child,
                                  .first_name = name.substr(0, firstNameLength),
                                  .last_name = Chars::Trim(name.substr(firstNameLength)),
                                  .country_code = "eng"},
                      .line = line};
  ReadSignIn(phrases, child.account, people);
  child.age = phrases.TakeNumber("age ");
  child.account.date_of_birth = phrases.Take("born ").value_or("");
  Require(child.age > 0 || ParseDateTime(child.account.date_of_birth), "the age is missing");
  child.account.older_badge_page = phrases.TakeFlag("older badge page");

  for (const People::Class& candidate : people.classes) {
    const bool isMember = phrases.TakeFlag(candidate.row.name);
    if (isMember) child.className = candidate.row.name;
  }
  // Children belong to the parent with the same last name.
  for (const Account& parent : people.parents) {
    if (parent.last_name == child.account.last_name) child.family = parent.last_name;
  }
  people.children.push_back(child);
}

People::Save ReadSave(const std::string& head, Phrases& phrases) {
  People::Save save{.daysAgo = Phrases(head).TakeNumber("saved ", " days ago"),
                    .stars = phrases.TakeNumber("", " stars"),
                    .streak = phrases.TakeNumber("streak ")};
  while (int badge = phrases.TakeNumber("badge ")) save.badges.push_back(badge);
  return save;
}

void ReadWork(People::Child& child, const std::string& head, Phrases& phrases) {
  child.daysOfWork = phrases.TakeNumber("", " days of work");
  child.streak = phrases.TakeNumber("streak ");
  child.starsToSpend = phrases.TakeNumber("", " stars to spend");
  Require(head.empty() && child.daysOfWork > 0, "expected a reward, an assignment or days of work");
  Require(child.streak <= child.daysOfWork, "the streak is longer than the days of work");
}

// Reads an indented line below a child.
void ReadDetail(People::Child& child, const std::string& head, Phrases& phrases) {
  constexpr std::string_view reward = "reward ";
  if (head.starts_with(reward)) {
    const int price = Number(phrases.TakeNext("the price"));
    child.rewards.push_back({.reward = head.substr(reward.size()), .stars_required = price});
    return;
  }
  if (head.starts_with("saved ")) return child.saves.push_back(ReadSave(head, phrases));

  const int topic = phrases.TakeNumber("assignment ");
  if (topic != 0) child.assignments.push_back(topic);
  else ReadWork(child, head, phrases);
}

void ReadLine(People& people, const std::string& line, int number) {
  constexpr std::string_view schoolClass = "class ", family = "family ", child = "child ";
  const size_t colon = line.find(':');
  const bool hasHead = colon != line.npos;
  const std::string head = hasHead ? Chars::Trim(line.substr(0, colon)) : "";
  Phrases phrases(hasHead ? line.substr(colon + 1) : line);
  if (line.starts_with(' ')) {
    Require(!people.children.empty(), "an indented line must come below a child");
    ReadDetail(people.children.back(), head, phrases);
  } else if (head.starts_with(schoolClass)) {
    ReadClass(people, head.substr(schoolClass.size()), phrases);
  } else if (head.starts_with(family)) {
    ReadFamily(people, head.substr(family.size()), phrases);
  } else {
    Require(head.starts_with(child), "expected a class, a family or a child");
    ReadChild(people, head.substr(child.size()), phrases, number);
  }
  phrases.End();
}

}  // namespace

People People::Read(const std::filesystem::path& file) {
  const auto text = Files::Read(file);
  if (!text) throw std::runtime_error(text.error());
  People people{.file = file.string()};
  int number = 0;
  for (const std::string& line : Chars::Split(*text, "\n")) {
    ++number;
    const bool isComment = Chars::Trim(line).starts_with('#');
    if (isComment || Chars::IsBlank(line)) continue;
    try {
      ReadLine(people, line, number);
    } catch (const std::runtime_error& error) {
      throw std::runtime_error(fmt::format("{}:{}: {}", people.file, number, error.what()));
    }
  }
  return people;
}

// --- Storing

static void AddClass(Database& store, People::Class& added, int hashCost) {
  const auto knownSchool =
      store.FirstRow<School>("WHERE name = ? AND postcode = ?", added.school.name, added.school.postcode);
  if (knownSchool) {
    added.school = *knownSchool;
  } else {
    if (added.school.id == 0) added.school.id = FreeId<School>(store);
    store.Insert(added.school);
  }

  if (added.row.id == 0) added.row.id = FreeId<SchoolClass>(store);
  added.row.school_id = added.school.id;
  SchoolClass storedRow = added.row;
  storedRow.pin = HashSecret(storedRow.pin, hashCost);
  store.Insert(storedRow);
}

// Stores the person with hashed secrets. `person` keeps the plain ones, and gets the stored ID, token and family.
static void AddPerson(Database& store, Account& person, int hashCost) {
  Account storedRow = person;
  storedRow.password = HashSecret(person.password, hashCost);
  storedRow.pin = HashSecret(person.pin, hashCost);
  const DateTime beforeFirstDayOfWork = Clock::Local() - std::chrono::days(200);
  AddAccount(store, storedRow, beforeFirstDayOfWork);
  person.id = storedRow.id;
  person.token = storedRow.token;
  person.family_id = storedRow.family_id;
}

// Returns a date on which a child of this age may have been born. It's about half a year after their last birthday, so
// that the child doesn't turn older within days.
static std::string DateOfBirthFor(int age) {
  const DateTime born = Clock::Local() - std::chrono::days(365 * age + 180);
  return fmt::format("{}-{:02}-15", YearOf(born), MonthOf(born));
}

static void AssignFamilyAndClass(const People& people, People::Child& child) {
  for (const Account& parent : people.parents) {
    if (parent.last_name == child.family) child.account.family_id = parent.family_id;
  }
  for (const People::Class& candidate : people.classes) {
    if (candidate.row.name != child.className) continue;
    child.account.class_id = candidate.row.id;
    child.account.school_id = candidate.school.id;
  }
}

static void AddRewardsAndAssignments(Database& store, const People& people, const People::Child& child,
                                     const Options& options) {
  const std::string today = TodayInUtc();
  for (PromisedReward reward : child.rewards) {
    reward.id = FreeId<PromisedReward>(store);
    reward.child_id = child.account.id;
    reward.created_at = today;
    reward.updated_at = today;
    store.Insert(reward);
  }
  for (int topic : child.assignments) {
    const Product* product = ProductOfConcept(options, topic);
    Require(product, fmt::format("{}:{}: no product has the concept {}", people.file, child.line, topic));
    store.Insert(Assignment{.id = FreeId<Assignment>(store),
                            .user_id = child.account.id,
                            .product_id = product->id,
                            .concept_id = topic,
                            .set_by_type_id = UserType::Parent,
                            .date_to_show = today,
                            .updated_at = today});
  }
}

void People::AddTo(Service& service) {
  const int cost = service.options.hashCost;
  service.Change([&](Database& store) {
    for (Class& added : classes) AddClass(store, added, cost);
    for (Account& parent : parents) AddPerson(store, parent, cost);
    for (Child& child : children) {
      AssignFamilyAndClass(*this, child);
      if (child.account.date_of_birth.empty()) child.account.date_of_birth = DateOfBirthFor(child.age);
      AddPerson(store, child.account, cost);
      AddRewardsAndAssignments(store, *this, child, service.options);
    }
  });
}

}  // namespace Services
