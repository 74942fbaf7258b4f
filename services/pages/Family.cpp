// Pages for parents: the children at a glance, the PIN, and the parent's own account.
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "services/Operations.h"
#include "services/pages/PageList.h"
#include "services/pages/WorkParts.h"

namespace Services {

std::vector<Account> ChildrenOf(Database& store, const Account& parent) {
  return store.Rows<Account>("WHERE family_id = ? AND type = ? ORDER BY id", parent.family_id.value(), UserType::Child);
}

// --- The family

static Html WeekAtAGlance(const Week& week, const Account& child) {
  if (week.IsEmpty()) {
    return Fill(R"(<p class="empty">{} hasn't done any exercises in the last seven days.</p>)", child.first_name);
  }
  Html targets;
  for (const SubjectWork& work : week.subjects) {
    if (work.stars > 0) targets += TargetLine(work, NameOf(*work.product));
  }
  return Fill("<p>{}</p>{}{}", EarnedStars(week, std::to_string(week.Days()) + " of the last 7 days"), WeekChart(week),
              targets);
}

static Html ChildCard(Visit& visit, const Account& child) {
  const Week week = StarsOfWeek(visit.call, child);
  const std::string address = "/parents/children/" + std::to_string(child.id);
  return Fill(R"(<section class="card child"><h2>{}</h2>{}
<p class="next"><a class="button main" href="{}" aria-label="See their work: {}">See their work</a>
<a class="button" href="{}/rewards" aria-label="Promise a reward: {}">Promise a reward</a></p>
</section>)",
              child.first_name, WeekAtAGlance(week, child), address, child.first_name, address, child.first_name);
}

Html ShowFamily(Visit& visit) {
  const bool hasPin = !visit.parent.pin.empty();
  Html cards;
  if (!hasPin) {
    cards += R"(<section class="card soft first"><h2>Create your PIN</h2>
<p>It opens the grown-ups' pages in the app. Four digits are all it takes.</p>
<p class="next"><a class="button main" href="/parents/pin">Create a PIN</a></p></section>)";
  }
  const std::vector<Account> children = ChildrenOf(visit.call.store, visit.parent);
  for (const Account& child : children) cards += ChildCard(visit, child);
  if (children.empty()) {
    cards += R"(<section class="card"><img src="/parents/maths.svg" alt="" width="200" height="200">
<p>Add your child in the app, and their work will appear here.</p></section>)";
  }

  // This is at the top, because the app's "Reset PIN" button opens this page.
  const Html newPin = R"(<p>Forgotten the PIN? <a href="/parents/pin">Create a new one.</a></p>)";
  return Fill(R"({}<div class="children">{}</div>)", hasPin ? newPin : Html(), cards);
}

// --- The PIN

Html ShowPin(Visit& visit) {
  const bool hasPin = !visit.parent.pin.empty();
  const Html focus = hasPin ? Html() : Html("autofocus");  // if there's a PIN, the form begins with the password
  const Html digits = Field(visit, {.name = "pin",
                                    .label = "Four digits",
                                    .hint = "Choose digits your child won't guess.",
                                    .more = Fill(R"(inputmode="numeric" pattern="[0-9]{4}" maxlength="4" size="4"
autocomplete="off" required {} class="pin")",
                                                 focus)});
  if (!hasPin) {
    return Fill(R"(<div class="card narrow"><p>You need it to open the grown-ups' pages in the app. It is the same
for all your children.</p>
{}</div>)",
                Form(visit, digits + Submit("Save the PIN")));
  }
  // The password comes first. If it were below the digits, browsers would take them for a username and save them.
  const Html password = Field(visit, {.name = "password",
                                      .label = "Your password",
                                      .type = "password",
                                      .hint = "So that only you can change the PIN.",
                                      .more = R"(autocomplete="current-password" required autofocus)"});
  return Fill(R"(<div class="card narrow"><p>You already have a PIN. Type a new one to change it.</p>{}
<p><a href="/parents/password">Forgotten your password?</a></p></div>)",
              Form(visit, password + digits + Submit("Save the PIN")));
}

std::string HandlePinForm(Visit& visit) {
  const std::string pin = visit.Typed("pin");
  if (!IsPin(pin)) throw Refusal("A PIN has four digits.");
  // Without the password, a child who finds these pages open could change the PIN.
  const bool hadPin = !visit.parent.pin.empty();
  const bool isAllowed = !hadPin || CheckPassword(visit, visit.parent, visit.Secret("password"));
  if (!isAllowed) return showSamePage;
  visit.parent.pin = visit.call.secrets.Hash(pin);
  visit.call.store.Update(visit.parent);
  return "/parents?done=pin";
}

// --- The account

static Html NameForm(const Visit& visit) {
  const Html firstName =
      Field(visit, {.name = "first_name",
                    .label = "First name",
                    .value = visit.parent.first_name,
                    .more = Fill(R"(autocomplete="given-name" maxlength="{}" required)", maxNameLength)});
  const Html lastName = Field(visit, {.name = "last_name",
                                      .label = "Last name",
                                      .value = visit.parent.last_name,
                                      .more = Fill(R"(autocomplete="family-name" maxlength="{}")", maxNameLength)});
  return Form(visit, firstName + lastName + Submit("Save"));
}

static Html EmailForm(const Visit& visit) {
  const Html email = Field(visit, {.name = "email",
                                   .label = "Your email address",
                                   .value = visit.parent.username,
                                   .hint = "You sign in with it. Nothing is ever sent to it.",
                                   .more = R"(inputmode="email" autocomplete="username" maxlength="200" required)"});
  const Html password = Field(visit, {.name = "password",
                                      .label = "Your password",
                                      .type = "password",
                                      .more = R"(autocomplete="current-password" required)"});
  return Form(visit, email + password + Submit("Change the address"));
}

static Html NewPasswordForm(const Visit& visit) {
  const Html oldPassword = Field(visit, {.name = "old_password",
                                         .label = "Your current password",
                                         .type = "password",
                                         .more = R"(autocomplete="current-password" required)"});
  const Html newPassword = Field(visit, {.name = "new_password",
                                         .label = "Your new password",
                                         .type = "password",
                                         .hint = "8 or more characters, with a capital letter and a number.",
                                         .more = R"(autocomplete="new-password" minlength="8" required)"});
  return Form(visit, oldPassword + newPassword + Submit("Change the password"));
}

Html ShowAccount(Visit& visit) {
  const Html nameForm = NameForm(visit);
  const Html emailForm = EmailForm(visit);
  const Html passwordForm = NewPasswordForm(visit);
  return Fill(R"(<div class="children"><section class="card"><h2>About you</h2>{}</section>
<section class="card"><h2>Email address</h2>{}</section>
<section class="card"><h2>Password</h2>{}</section>
<div><section class="card"><h2>PIN</h2><p>It opens the grown-ups' pages in the app.</p>
<p class="next"><a class="button" href="/parents/pin">{}</a></p></section>
<section class="card"><h2>Delete your account</h2><p>This also deletes everything your children have done.</p>
<p class="next"><a class="button" href="/parents/account/delete">Delete…</a></p></section></div></div>)",
              nameForm, emailForm, passwordForm, visit.parent.pin.empty() ? "Create a PIN" : "Change the PIN");
}

static std::string ChangePassword(Visit& visit) {
  Account parent = visit.parent;
  const bool isAllowed = CheckPassword(visit, parent, visit.Secret("old_password"));
  if (!isAllowed) return showSamePage;
  const std::string newPassword = visit.Secret("new_password");
  if (!IsGoodPassword(newPassword)) throw Refusal("Use 8 or more characters, with a capital letter and a number.");
  SetAccountPassword(visit.call, parent, newPassword);
  visit.call.store.Update(parent);
  SignOutOtherBrowsers(visit);
  return "/parents/account?done=saved";
}

// Asks for the password, or a child who finds these pages open could change the address and lock the parent out.
static std::string ChangeEmail(Visit& visit) {
  static const Pattern address("^.+@[^\\s@]+\\.[^\\s@]+$");  // accepts everything that the app's sign-up does
  const std::string email = visit.Typed("email");
  if (!address.IsFoundIn(email)) throw Refusal("Please check the email address.");
  Account parent = visit.parent;
  const bool isAllowed = CheckPassword(visit, parent, visit.Secret("password"));
  if (!isAllowed) return showSamePage;
  SetUsername(visit.call, parent, email);
  visit.call.store.Update(parent);
  return "/parents/account?done=saved";
}

static std::string ChangeName(Visit& visit) {
  Account parent = visit.parent;
  parent.first_name = Chars::Part(visit.Typed("first_name"), 0, maxNameLength);
  parent.last_name = Chars::Part(visit.Typed("last_name"), 0, maxNameLength);
  if (parent.first_name.empty()) throw Refusal("Please fill in a first name.");
  visit.call.store.Update(parent);
  return "/parents/account?done=saved";
}

// The page has three forms.
std::string HandleAccountForm(Visit& visit) {
  if (visit.fields.contains("new_password")) return ChangePassword(visit);
  if (visit.fields.contains("email")) return ChangeEmail(visit);
  return ChangeName(visit);
}

// The app's "Forgot password" button opens this page, and so does its own page about the parent. Not every parent can
// use a terminal, so the page first says who can help. "Sign in" is the last step for everybody, because a new password
// signs the parent out.
Html ShowPassword(Visit& visit) {
  const bool isSignedIn = visit.parent.id != 0;
  Html hint = "<p>If you know your password and want a new one, sign in and open “Your account”.</p>";
  if (isSignedIn) {
    hint = R"(<p>You are signed in. If you know your password, you can
<a href="/parents/account">change it</a>.</p>)";
  }
  return Fill(R"(<div class="card narrow">
<p>Kelvra doesn't send emails, so there is no link to wait for. Whoever installed it on this computer can help you set
a new password.</p>
<h2>How to set a new one</h2>
<p>Open a terminal on this computer and type this, with your own email address in place of EMAIL. It asks for the new
password.</p>
<pre>kelvramaths --password EMAIL</pre>
<p>If you start Kelvra from its folder, open the terminal in that folder and type this instead:</p>
<pre>./run --password EMAIL</pre>
{}
<p><a class="button" href="/parents/sign-in">Sign in</a></p></div>)",
              hint);
}

}  // namespace Services
