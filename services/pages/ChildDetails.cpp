// The page for a child's name and sign-in, and for who may see their stars.
#include "engine/values/Chars.h"
#include "services/Operations.h"
#include "services/pages/PageList.h"

namespace Services {

constexpr char forbiddenUsernameCharacters[] = " @\\'\"&";  // the same as in the app

static std::optional<SchoolClass> ClassOf(const Visit& visit) {
  return visit.call.store.Find<SchoolClass>(visit.child.class_id.value_or(0));
}

// The app's "School and class" button sends parents to the dashboard for this.
static Html SchoolPart(const Visit& visit) {
  const auto school = visit.call.store.Find<School>(visit.child.school_id.value_or(0));
  const auto joined = ClassOf(visit);
  return Fill(R"(<ul class="rows"><li><b>School</b> <span>{}</span></li><li><b>Class</b> <span>{}</span></li></ul>
<p>Only Kelvra's demo has classes. There, children join one with their teacher's code when they log in to the
app.</p>)",
              school ? school->name : "None", joined ? joined->name : "None");
}

static Html FriendsPart(const Visit& visit) {
  const std::string& name = visit.child.first_name;
  const auto schoolClass = ClassOf(visit);
  if (!schoolClass) {
    return Fill(
        "<p>On the friends' pages, {} and the other children in your family can see each other's names, stars, badges, "
        "best scores, and news such as a new badge. Nobody else can.</p>",
        name);
  }
  const bool isHidden = visit.child.hidden_from_class;
  if (isHidden) {
    return Fill("<p>{} and the other children in {} can't see each other's pages.</p>", name, schoolClass->name) +
           Form(visit, Choice("class", "open", Fill("Show {} to the class", name)));
  }
  return Fill(
             "<p>{} and the other children in {} can see each other's names, stars, badges, best scores, and news such "
             "as a new badge. The teacher may have turned some of this off. Only the first letter of a last name is "
             "shown.</p>",
             name, schoolClass->name) +
         Form(visit, Choice("class", "closed", Fill("Hide {} from the class", name)));
}

// A refused form is shown again without its password. If the parent then saved it without typing the password again,
// the old one would stay, and nobody would notice.
static bool NeedsPasswordAgain(const Visit& visit) {
  const bool wasRefused = !visit.errorMessage.empty();
  const bool isLostNow = !visit.Secret("password").empty();
  const bool wasLostBefore = !visit.Secret("lost_password").empty();
  return wasRefused && (isLostNow || wasLostBefore);
}

static Html PasswordHint(const Visit& visit) {
  if (NeedsPasswordAgain(visit)) return "<b>The new password hasn't been saved. Type it again.</b>";
  if (visit.child.password.empty()) return "Only needed if your child logs in without you.";
  return "Leave empty to keep the current one.";
}

static Html DetailsForm(const Visit& visit) {
  const Account& child = visit.child;
  const Html fields = Field(visit, {.name = "first_name",
                                    .label = "First name",
                                    .value = child.first_name,
                                    .more = Fill(R"(maxlength="{}" autocomplete="off" required)", maxNameLength)}) +
                      Field(visit, {.name = "last_name",
                                    .label = "Last name",
                                    .value = child.last_name,
                                    .more = Fill(R"(maxlength="{}" autocomplete="off")", maxNameLength)}) +
                      Field(visit, {.name = "date_of_birth",
                                    .label = "Date of birth",
                                    .type = "date",
                                    .value = child.date_of_birth.substr(0, 10)}) +
                      Field(visit, {.name = "username",
                                    .label = "Username",
                                    .value = child.username,
                                    .more = Fill(R"(maxlength="{}" autocomplete="off" required)", maxNameLength)}) +
                      Field(visit, {.name = "password",
                                    .label = "New password",
                                    .type = "password",
                                    .hint = PasswordHint(visit),
                                    .more = R"(autocomplete="new-password")"});
  // If this form is refused again, the page must still remind the parent.
  const Html lostPassword =
      NeedsPasswordAgain(visit) ? Html(R"(<input type="hidden" name="lost_password" value="yes">)") : Html();
  return Form(visit, fields + lostPassword + Submit("Save"));
}

Html ShowDetails(Visit& visit) {
  const Html details = DetailsForm(visit);
  return ChildNavigation(visit) + Fill(R"(<div class="children"><section class="card"><h2>Name and sign-in</h2>{}
<p class="hint">If the app is open, log out there and in again to see the changes.</p></section>
<div><section class="card"><h2>School and class</h2>{}</section>
<section class="card"><h2>Friends' pages</h2>{}</section>
<section class="card"><h2>Delete this account</h2><p>This also deletes everything {} has done.</p>
<p class="next"><a class="button" href="{}">Delete…</a></p></section></div></div>)",
                                       details, SchoolPart(visit), FriendsPart(visit), visit.child.first_name,
                                       visit.ChildPagePath("delete"));
}

static Json NullIfEmpty(const std::string& text) { return text.empty() ? Json() : Json(text); }

// Accepts the years that the app offers. The date that is already stored may stay, too.
static void CheckDateOfBirth(const Visit& visit, const std::string& dateOfBirth) {
  constexpr int minAge = 3, maxAge = 18;
  const std::string storedDate = visit.child.date_of_birth.substr(0, 10);
  if (dateOfBirth == storedDate || !visit.fields.contains("date_of_birth")) return;
  if (dateOfBirth.empty()) throw Refusal("Please fill in a date of birth.");
  const auto date = ParseDateTime(dateOfBirth);
  if (!date) throw Refusal("Please check the date of birth.");

  const int firstYear = YearOf(visit.call.now) - maxAge;
  const int lastYear = YearOf(visit.call.now) - minAge;
  const bool isOffered = firstYear <= YearOf(*date) && YearOf(*date) <= lastYear;
  if (!isOffered) {
    throw Refusal("The year of birth must be from " + std::to_string(firstYear) + " to " + std::to_string(lastYear) +
                  ".");
  }
}

static void CheckFirstName(const std::string& name) {
  if (name.empty()) throw Refusal("Please fill in a first name.");
  if (Chars::Length(name) > maxNameLength) {
    throw Refusal("Use " + std::to_string(maxNameLength) + " letters or fewer for the first name.");
  }
}

static void CheckCharactersOfUsername(const std::string& username) {
  const bool hasForbiddenCharacter = username.find_first_of(forbiddenUsernameCharacters) != username.npos;
  if (hasForbiddenCharacter) throw Refusal("A username must not contain spaces or any of @ \\ ' \" &.");
}

// An empty password is fine, because the old one then stays.
static void CheckNewPassword(const std::string& password) {
  const bool isLongEnough = Chars::Length(password) >= 3;
  const bool hasDigit = password.find_first_of("0123456789") != password.npos;
  const bool isGood = password.empty() || (isLongEnough && hasDigit);
  if (!isGood) throw Refusal("A child's password needs 3 or more characters, including a number.");
}

static void ChangeVisibilityInClass(Visit& visit) {
  visit.child.hidden_from_class = visit.Typed("class") == "closed";
  visit.call.store.Update(visit.child);
}

static void ChangeDetails(Visit& visit) {
  const std::string firstName = visit.Typed("first_name");
  const std::string dateOfBirth = visit.Typed("date_of_birth");
  const std::string username = visit.Typed("username");
  const std::string password = visit.Secret("password");
  CheckFirstName(firstName);
  CheckDateOfBirth(visit, dateOfBirth);
  CheckCharactersOfUsername(username);
  CheckNewPassword(password);

  Json settings = Json::Object({{"first_name", firstName},
                                {"last_name", Chars::Part(visit.Typed("last_name"), 0, maxNameLength)},
                                {"date_of_birth", NullIfEmpty(dateOfBirth)},
                                {"username", username},
                                {"password", NullIfEmpty(password)}});
  // The operation expects these members, too. Null means that they stay as they are.
  for (auto unchanged : {"school_id", "class_id_maths", "class_id_english", "family_id", "parent_first_name",
                         "parent_last_name", "parent_email"}) {
    settings.Set(unchanged, nullptr);
  }
  visit.Do(UpdateMySettings, visit.child, Json::Object({{"settings", settings}}));
}

// The page has two forms.
std::string HandleDetailsForm(Visit& visit) {
  const bool isAboutClass = visit.fields.contains("class");
  if (isAboutClass) ChangeVisibilityInClass(visit);
  else ChangeDetails(visit);
  return visit.ChildPagePath("details?done=saved");
}

}  // namespace Services
