// The page for a child's name and sign-in, and for who may see their stars.
#include "engine/values/Chars.h"
#include "services/Operations.h"
#include "services/pages/PageList.h"

namespace Services {

constexpr char forbiddenUsernameCharacters[] = " @\\'\"&";  // the same as in the app

static std::optional<SchoolClass> ClassOf(const Visit& visit) {
  return visit.call.store.Find<SchoolClass>(visit.child.class_id.value_or(0));
}

// The app's "School and class" button opens this page.
static Html SchoolPart(const Visit& visit) {
  const auto school = visit.call.store.Find<School>(visit.child.school_id.value_or(0));
  const auto joined = ClassOf(visit);
  return Fill(R"(<ul class="rows"><li><b>School</b> <span>{}</span></li><li><b>Class</b> <span>{}</span></li></ul>
<p>To join a class, choose “I have a class code” when logging in to the app, and type the teacher's code.</p>)",
              school ? school->name : "None", joined ? joined->name : "None");
}

static Html FriendsPart(const Visit& visit) {
  const auto joined = ClassOf(visit);
  if (!joined) {
    return Fill(
        "<p>On the friends' pages, {} and the other children in your family can see each other's names, stars, badges, "
        "records and daily news. Nobody else can.</p>",
        visit.child.first_name);
  }
  const bool isHidden = visit.child.hidden_from_class;
  const Html state = isHidden
                         ? Fill("<p>These pages are closed to “{}”: {} and the class can't see each other.</p>",
                                joined->name, visit.child.first_name)
                         : Fill(
                               "<p>These pages are open to “{}”: {} and the class can see each other's names, stars, "
                               "badges, records and daily news, as far as the teacher allows. Only the first letter of "
                               "a last name is shown.</p>",
                               joined->name, visit.child.first_name);
  return state + Form(visit, Choice("class", isHidden ? "open" : "closed",
                                    isHidden ? Html("Open them to the class") : Html("Close them to the class")));
}

// A refused form is shown again without its password. If the parent then saved it without typing the password again,
// the old one would stay, and nobody would notice.
static bool NeedsPasswordAgain(const Visit& visit) {
  const bool isLostNow = !visit.Secret("password").empty(), wasLostBefore = !visit.Secret("lost").empty();
  return !visit.errorMessage.empty() && (isLostNow || wasLostBefore);
}

static Html PasswordHint(const Visit& visit) {
  if (NeedsPasswordAgain(visit)) return "<b>Type the new password again too.</b>";
  if (visit.child.password.empty()) return "Your child only needs one to log in without you.";
  return "Leave empty to keep the current one.";
}

Html ShowDetails(Visit& visit) {
  const Account& child = visit.child;
  const Html fields = Field(visit, {.name = "first_name",
                                    .label = "First name",
                                    .value = child.first_name,
                                    .more = R"(maxlength="60" autocomplete="off" required)"}) +
                      Field(visit, {.name = "last_name",
                                    .label = "Last name",
                                    .value = child.last_name,
                                    .more = R"(maxlength="60" autocomplete="off")"}) +
                      Field(visit, {.name = "date_of_birth",
                                    .label = "Date of birth",
                                    .type = "date",
                                    .value = child.date_of_birth.substr(0, 10)}) +
                      Field(visit, {.name = "username",
                                    .label = "Username",
                                    .value = child.username,
                                    .more = R"(maxlength="60" autocomplete="off" required)"}) +
                      Field(visit, {.name = "password",
                                    .label = "New password",
                                    .type = "password",
                                    .hint = PasswordHint(visit),
                                    .more = R"(autocomplete="new-password")"});
  const Html lost = NeedsPasswordAgain(visit) ? Html(R"(<input type="hidden" name="lost" value="yes">)") : Html();
  const Html details = Form(visit, fields + lost + Submit("Save"));
  return ChildNavigation(visit) + Fill(R"(<div class="children"><section class="card"><h2>Name and sign-in</h2>{}
<p class="hint">If the app is open, it shows changes after the next sign-in.</p></section>
<div><section class="card"><h2>School and class</h2>{}</section>
<section class="card"><h2>Friends' pages</h2>{}</section>
<section class="card"><h2>Delete this account</h2><p>This also deletes everything {} has done.</p>
<p class="next"><a class="button" href="{}">Delete…</a></p></section></div></div>)",
                                       details, SchoolPart(visit), FriendsPart(visit), child.first_name,
                                       visit.ChildPagePath("delete"));
}

static Json TextOrNull(const std::string& text) { return text.empty() ? Json() : Json(text); }

// Accepts the years that the app offers. The date that is already stored may stay, too.
static void CheckDateOfBirth(const Visit& visit, const std::string& dateOfBirth) {
  const std::string known = visit.child.date_of_birth.substr(0, 10);
  if (dateOfBirth == known || !visit.fields.contains("date_of_birth")) return;
  if (dateOfBirth.empty()) throw Refusal("Please fill in a date of birth.");
  const auto date = ParseDateTime(dateOfBirth);
  if (!date) throw Refusal("That is not a date.");
  const int first = YearOf(visit.call.now) - 18, last = YearOf(visit.call.now) - 3;
  if (YearOf(*date) < first || YearOf(*date) > last) {
    throw Refusal("The year of birth must be from " + std::to_string(first) + " to " + std::to_string(last) + ".");
  }
}

std::string HandleDetailsForm(Visit& visit) {
  if (visit.fields.contains("class")) {
    visit.child.hidden_from_class = visit.Typed("class") == "closed";
    visit.call.store.Update(visit.child);
    return visit.ChildPagePath("details?done=saved");
  }
  const std::string name = visit.Typed("first_name"), dateOfBirth = visit.Typed("date_of_birth");
  const std::string password = visit.Secret("password"), username = visit.Typed("username");
  if (name.empty()) throw Refusal("Please fill in a first name.");
  if (Chars::Length(name) > 60) throw Refusal("Use 60 letters or fewer for the first name.");
  CheckDateOfBirth(visit, dateOfBirth);
  if (username.find_first_of(forbiddenUsernameCharacters) != username.npos)
    throw Refusal("A username must not contain spaces or any of @ \\ ' \" &.");
  const bool hasDigit = password.find_first_of("0123456789") != password.npos;
  if (!password.empty() && (Chars::Length(password) < 3 || !hasDigit)) {
    throw Refusal("A child's password needs 3 or more characters with a number.");
  }
  Json settings = Json::Object({{"first_name", name},
                                {"date_of_birth", TextOrNull(dateOfBirth)},
                                {"username", username},
                                {"password", TextOrNull(password)}});
  for (auto other : {"last_name", "school_id", "class_id_maths", "class_id_english", "family_id", "parent_first_name",
                     "parent_last_name", "parent_email"}) {
    settings.Set(other, nullptr);
  }
  settings.Set("last_name", Chars::Part(visit.Typed("last_name"), 0, 60));
  visit.Do(UpdateMySettings, visit.child, Json::Object({{"settings", settings}}));
  return visit.ChildPagePath("details?done=saved");
}

}  // namespace Services
