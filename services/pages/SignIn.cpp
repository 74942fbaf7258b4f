// Who is signed in. The browser keeps a key, and the services its digest.
#include <cstdlib>

#include "engine/storage/Encryption.h"
#include "services/pages/PageList.h"

namespace Services {

constexpr int64_t longestPause = 30 * 60;  // a child may come to the same computer
constexpr int mostWrongPasswords = 10;
constexpr int64_t waitAfterThem = 5 * 60;

static std::string DigestOf(const std::string& text) { return Encryption::Hex(Encryption::Sha256(text)); }

std::string FormToken(const std::string& browserKey) { return DigestOf("form " + browserKey); }

std::optional<Account> SignedIn(Call& call, const std::string& browserKey) {
  auto session = call.store.Find<PageSession>(DigestOf(browserKey));
  if (!session || call.unixSeconds - session->last_used > longestPause) return std::nullopt;
  session->last_used = call.unixSeconds;
  call.store.Update(*session);
  return call.store.Find<Account>(session->parent_id);
}

void SignOut(Call& call, const std::string& browserKey) { call.store.Delete<PageSession>(DigestOf(browserKey)); }

void SignOutOthers(Visit& visit) {
  visit.call.store.Execute("DELETE FROM PageSession WHERE parent_id = ? AND id <> ?", visit.parent.id,
                           DigestOf(visit.browserKey));
}

bool IsPasswordOf(Visit& visit, const std::optional<Account>& account, const std::string& password) {
  Database& store = visit.call.store;
  const int64_t now = visit.call.unixSeconds;
  auto wrong = store.Find<WrongPasswords>(account ? account->id : 0).value_or(WrongPasswords());
  if (wrong.count >= mostWrongPasswords && std::abs(now - wrong.last_at) < waitAfterThem) {
    visit.fault = "That was wrong too often. Wait five minutes, then try again.";
    return false;
  }
  if (account && visit.call.secrets.Matches(password, account->password)) {
    store.Delete<WrongPasswords>(account->id);
    return true;
  }
  if (account) store.InsertOrReplace(WrongPasswords{account->id, wrong.count + 1, now});
  visit.fault = "The password doesn't belong to this account.";
  return false;
}

// --- The page

// Where a visitor wanted to go before signing in. Never to another site.
static std::string WantedAddress(const Visit& visit) {
  const std::string wanted = visit.Typed("to");
  const bool isPlain = wanted.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789/-?=&_") == wanted.npos;
  return isPlain && (wanted.starts_with("/parents/") || wanted.starts_with("/parents?")) ? wanted : "";
}

Html ShowSignIn(Visit& visit) {
  const Html form =
      Form(visit, Field(visit, {.name = "email",
                                .label = "Your e-mail address",
                                .type = "email",
                                .more = R"(autocomplete="username" required autofocus)"}) +
                      Field(visit, {.name = "password",
                                    .label = "Your password",
                                    .type = "password",
                                    .more = R"(autocomplete="current-password" required)"}) +
                      Fill(R"(<input type="hidden" name="to" value="{}">)", WantedAddress(visit)) + Submit("Sign in"));
  return Fill(R"(<div class="card narrow">
<p>Use the address and the password that you signed up with in the app.</p>
{}
<p><a href="/parents/password">Forgotten your password?</a></p>
</div>
<div class="card narrow soft"><h2>Are you a teacher?</h2>{}</div>)",
              form, ForTeachers());
}

std::string TakeSignIn(Visit& visit) {
  std::optional<Account> parent = FindByName(visit.call.store, visit.Typed("email"));
  if (parent && parent->type != UserType::Parent) parent.reset();
  if (!IsPasswordOf(visit, parent, visit.Secret("password"))) return "";

  visit.call.store.Execute("DELETE FROM PageSession WHERE last_used < ?", visit.call.unixSeconds - longestPause);
  SignOut(visit.call, visit.browserKey);
  visit.browserKey = RandomDigits(24);
  visit.call.store.Insert(PageSession{DigestOf(visit.browserKey), parent->id, visit.call.unixSeconds});
  const std::string wanted = WantedAddress(visit);
  if (!wanted.empty()) return wanted;
  return parent->pin.empty() ? "/parents/pin" : "/parents";
}

Html ShowSignOut(Visit& visit) { return Form(visit, Submit("Sign out")); }

std::string TakeSignOut(Visit& visit) {
  SignOut(visit.call, visit.browserKey);
  visit.browserKey = RandomDigits(24);
  return "/parents/sign-in?done=signed-out";
}

}  // namespace Services
