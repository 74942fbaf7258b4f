// Keeps track of who is signed in. The browser has a key, and the services only store its hash.
#include "services/Operations.h"
#include "services/pages/PageList.h"

namespace Services {

constexpr int64_t maxIdleSeconds = 30 * 60;  // short, because a child may use the same computer

std::string FormToken(const std::string& browserKey) { return DigestOf("form " + browserKey); }

std::optional<Account> SignedInParent(Call& call, const std::string& browserKey) {
  auto session = call.store.Find<PageSession>(DigestOf(browserKey));
  const bool isActive = session && call.unixSeconds - session->last_used <= maxIdleSeconds;
  if (!isActive) return std::nullopt;
  session->last_used = call.unixSeconds;
  call.store.Update(*session);
  return call.store.Find<Account>(session->parent_id);
}

void SignOut(Call& call, const std::string& browserKey) { call.store.Delete<PageSession>(DigestOf(browserKey)); }

void SignOutOtherBrowsers(Visit& visit) {
  visit.call.store.Execute("DELETE FROM PageSession WHERE parent_id = ? AND id <> ?", visit.parent.id,
                           DigestOf(visit.browserKey));
}

bool CheckPassword(Visit& visit, const std::optional<Account>& account, const std::string& password) {
  const bool isCorrect = account && CheckPassword(visit.call, *account, password);
  if (isCorrect) return true;
  const bool isSigningIn = visit.parent.id == 0;
  visit.errorMessage = isSigningIn ? "Check the email address and password." : "That password isn't right.";
  return false;
}

// --- The page

// Returns the page that the visitor wanted to open before signing in, or "" if the address isn't one of ours.
static std::string WantedAddress(const Visit& visit) {
  const std::string wanted = visit.Typed("to");
  // Without dots, for example, "/parents/../" can't lead elsewhere.
  const bool isPlain = wanted.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789/-?=&_") == wanted.npos;
  const bool isOurs = wanted.starts_with("/parents/") || wanted.starts_with("/parents?");
  return isPlain && isOurs ? wanted : "";
}

Html ShowSignIn(Visit& visit) {
  const bool isSignedIn = visit.parent.id != 0;  // in another tab, or before "Back"
  if (isSignedIn) {
    visit.fields.erase("done");  // or it would say "You are signed out."
    return Fill(R"(<div class="card narrow"><p>You are signed in as {}.</p>
<p class="next"><a class="button main" href="/parents">Go to your family</a></p></div>)",
                visit.parent.username);
  }

  const Html email = Field(visit, {.name = "email",
                                   .label = "Your email address",
                                   .more = R"(inputmode="email" autocomplete="username" required autofocus)"});
  const Html password = Field(visit, {.name = "password",
                                      .label = "Your password",
                                      .type = "password",
                                      .more = R"(autocomplete="current-password" required)"});
  const Html wantedAddress = Fill(R"(<input type="hidden" name="to" value="{}">)", WantedAddress(visit));
  const Html form = Form(visit, email + password + wantedAddress + Submit("Sign in"));
  return Fill(R"(<div class="card narrow">
<p>Use the email address and password you signed up with in the app.</p>
{}
<p><a href="/parents/password">Forgotten your password?</a></p>
</div>
<div class="card narrow soft"><h2>Are you a teacher?</h2>{}</div>)",
              form, TeachersNotice());
}

// Gives the browser a new key, and ends its old session.
static void BeginSession(Visit& visit, const Account& parent) {
  visit.call.store.Execute("DELETE FROM PageSession WHERE last_used < ?", visit.call.unixSeconds - maxIdleSeconds);
  SignOut(visit.call, visit.browserKey);
  visit.browserKey = RandomHex(bytesOfKey);
  visit.call.store.Insert(PageSession{DigestOf(visit.browserKey), parent.id, visit.call.unixSeconds});
}

std::string HandleSignInForm(Visit& visit) {
  std::optional<Account> parent = FindByName(visit.call.store, visit.Typed("email"));
  if (parent && parent->type != UserType::Parent) parent.reset();
  const bool isAllowed = CheckPassword(visit, parent, visit.Secret("password"));
  if (!isAllowed) return showSamePage;

  BeginSession(visit, *parent);
  const std::string wanted = WantedAddress(visit);
  if (!wanted.empty()) return wanted;
  return parent->pin.empty() ? "/parents/pin" : "/parents";
}

Html ShowSignOut(Visit& visit) { return Form(visit, Submit("Sign out")); }

std::string HandleSignOutForm(Visit& visit) {
  SignOut(visit.call, visit.browserKey);
  return "/parents/sign-in?done=signed-out";
}

}  // namespace Services
