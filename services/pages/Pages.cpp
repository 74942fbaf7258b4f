#include "services/pages/Pages.h"

#include <algorithm>

#include "engine/storage/Encryption.h"
#include "engine/storage/Files.h"
#include "engine/values/Chars.h"
#include "services/pages/PageList.h"
#include "services/pages/StyleSheet.h"

namespace Services {

constexpr Page pages[] = {
    {"/parents", "Your family", ShowFamily},
    {"/parents/pin", "Your PIN", ShowPin, HandlePinForm},
    {"/parents/account", "Your account", ShowAccount, HandleAccountForm},
    {"/parents/account/delete", "Delete your account", ShowAccountDeletion, HandleAccountDeletionForm},
    {"/parents/children/#", "Work", ShowWork},
    {"/parents/children/#/goals", "Goals and level", ShowGoals, HandleGoalsForm},
    {"/parents/children/#/assignments", "Assignments", ShowAssignments, HandleAssignmentsForm},
    {"/parents/children/#/rewards", "Rewards", ShowRewards, HandleRewardsForm},
    {"/parents/children/#/details", "Details", ShowDetails, HandleDetailsForm},
    {"/parents/children/#/delete", "Delete this account", ShowChildDeletion, HandleChildDeletionForm},

    {"/parents/sign-in", "Sign in", ShowSignIn, HandleSignInForm, true},
    {"/parents/sign-out", "Sign out", ShowSignOut, HandleSignOutForm, true},
    {"/parents/password", "Forgotten password", ShowPassword, nullptr, true},
    {"/parents/teachers", "For teachers", ShowTeachers, nullptr, true},
    {"/parents/other-accounts", "Signing in with another account", ShowOtherAccounts, nullptr, true},
    {"/parents/terms", "Terms", ShowTerms, nullptr, true},
    {"/parents/privacy", "Privacy", ShowPrivacy, nullptr, true},
};

// Addresses that the app opens, and the pages that they redirect to.
constexpr std::pair<const char*, const char*> doors[] = {
    {"/", "/parents"},
    {"/login", "/parents"},
    {"/password/reset", "/parents/password"},
    {"/account/parentdelete", "/parents/account/delete"},
    {"/account/studentdelete", "/parents/children/#/delete"},
    {"/for-schools", "/parents/teachers"},
    {"/us/for-schools", "/parents/teachers"},
    {"/terms-of-use/", "/parents/terms"},
    {"/us/terms-and-conditions", "/parents/terms"},
    {"/privacy-policy", "/parents/privacy"},
    {"/us/privacy-policy", "/parents/privacy"},
};
constexpr char signOnPath[] = "/sso/initiate/";

// A file from the packaged content.
struct PageFile {
  const char *address, *file, *type;
};
constexpr PageFile files[] = {
    {"/parents/quicksand.ttf", "fonts/Quicksand-Bold.ttf", "font/ttf"},
    {"/parents/andika.ttf", "fonts/Andika-Regular.ttf", "font/ttf"},
    {"/parents/andika-bold.ttf", "fonts/Andika-Bold.ttf", "font/ttf"},
    {"/parents/maths.svg", "pictures/characters/maths.svg", "image/svg+xml"},
    {"/parents/english.svg", "pictures/characters/english.svg", "image/svg+xml"},
    {"/parents/tables.svg", "pictures/characters/tables.svg", "image/svg+xml"},
    {"/parents/spell.svg", "pictures/characters/spell.svg", "image/svg+xml"},
};

// --- Addresses

// Reads the fields of a text such as "a=1&b=two+words".
static std::map<std::string, std::string> ParseFormFields(const std::string& text) {
  auto decoded = [](std::string_view part) {
    std::string plain;
    for (size_t i = 0; i < part.size(); ++i) {
      const std::string digits(part.substr(std::min(i + 1, part.size()), 2));
      const bool isCode = part[i] == '%' && digits.size() == 2 && isxdigit(digits[0]) && isxdigit(digits[1]);
      if (isCode) i += 2;
      plain += isCode ? char(std::stoi(digits, nullptr, 16)) : part[i] == '+' ? ' ' : part[i];
    }
    return ReplaceInvalidUtf8(plain);
  };
  std::map<std::string, std::string> fields;
  for (const std::string& pair : Chars::Split(text, "&")) {
    const size_t sign = std::min(pair.find('='), pair.size());
    fields[decoded(pair.substr(0, sign))] = decoded(pair.substr(std::min(sign + 1, pair.size())));
  }
  return fields;
}

std::string UrlEncode(const std::string& text) {
  std::string address;
  for (const char letter : text) {
    const bool isPlain = isalnum(static_cast<unsigned char>(letter)) || letter == '-' || letter == '_';
    address += isPlain ? std::string(1, letter) : "%" + Encryption::Hex(std::string(1, letter));
  }
  return address;
}

struct FoundPage {
  const Page* page = nullptr;
  std::optional<int> childId = {};
};

static FoundPage FindPage(const std::string& path) {
  constexpr std::string_view children = "/parents/children/";
  std::string general = path;
  std::optional<int> childId;
  if (path.starts_with(children)) {
    const std::string id = path.substr(children.size(), path.find('/', children.size()) - children.size());
    if (!IsDigits(id) || id.size() > 10 || std::stoll(id) > INT32_MAX) return {};
    childId = std::stoi(id);
    general.replace(children.size(), id.size(), "#");
  }
  for (const Page& page : pages) {
    if (general == page.address) return {&page, childId};
  }
  return {};
}

bool IsPage(const std::string& path) {
  return path == "/parents" || path.starts_with("/parents/") || path.starts_with(signOnPath) ||
         std::ranges::any_of(doors, [&](const auto& door) { return path == door.first; });
}

// --- Answers

static Answer PageAnswer(int status, std::string document) {
  return {status,
          std::move(document),
          "text/html; charset=utf-8",
          {{"Content-Security-Policy",
            "default-src 'none'; style-src 'self'; font-src 'self'; img-src 'self'; "
            "form-action 'self'; frame-ancestors 'none'; base-uri 'none'"},
           {"Cache-Control", "no-store"},
           {"Referrer-Policy", "same-origin"},
           {"X-Content-Type-Options", "nosniff"}}};
}

static Answer Redirect(const std::string& address) {
  Answer answer = PageAnswer(303, "");
  answer.headers.push_back({"Location", address});
  return answer;
}

Answer PageNotFound() {
  return PageAnswer(404, RenderPage({.title = "Page not found", .body = R"(<p>Please check the address.</p>
<p><a class="button main" href="/parents">Go to the parents' pages</a></p>)"}));
}

static Answer ChildNotFound() {
  return PageAnswer(404, RenderPage({.title = "This child isn't in your family",
                                     .body = R"(<p>Perhaps you signed in to the app with a different address.</p>
<p><a class="button main" href="/parents">Go to your family</a></p>)"}));
}

// Redirects an address that the app opens. Its ID only chooses whom the page is about. The parent must still sign in.
static std::optional<Answer> Door(const Request& request) {
  if (request.path.starts_with(signOnPath)) return Redirect("/parents/other-accounts");
  const auto door = std::ranges::find_if(doors, [&](const auto& each) { return request.path == each.first; });
  if (door == std::end(doors)) return std::nullopt;
  const std::map<std::string, std::string> fields = ParseFormFields(request.query);
  auto field = [&](const char* name) { return fields.contains(name) ? fields.at(name) : ""; };

  std::string address = Chars::ReplaceAll(door->second, "#", UrlEncode(field("student_user_id")));
  const std::string app = UrlEncode(field("app")), parent = UrlEncode(field("parent_user_id"));
  if (!app.empty()) address += "?app=" + app + (parent.empty() ? "" : "&account=" + parent);
  return Redirect(address);
}

static std::optional<Answer> FindStaticFile(const Request& request, const Options& options) {
  Answer answer{.headers = {{"Cache-Control", "max-age=3600"}, {"X-Content-Type-Options", "nosniff"}}};
  if (request.path == "/parents/pages.css") {
    answer.body = styleSheet;
    answer.contentType = "text/css; charset=utf-8";
    return answer;
  }
  const auto file = std::ranges::find_if(files, [&](const PageFile& each) { return request.path == each.address; });
  if (file == std::end(files)) return std::nullopt;
  auto content = Files::Read(options.content / file->file);
  if (!content) return PageNotFound();
  answer.body = std::move(*content);
  answer.contentType = file->type;
  return answer;
}

// --- The browser

// The name contains the port, because cookies are shared between ports, and the demo has a port of its own.
static std::string CookieName(const Request& request) {
  const size_t colon = request.host.find(':');
  return "kelvra-parents-" + (colon == request.host.npos ? "80" : request.host.substr(colon + 1));
}

static std::string BrowserKey(const Request& request) {
  const std::string name = CookieName(request) + "=";
  for (const std::string& cookie : Chars::Split(request.cookie, ";")) {
    if (Chars::Trim(cookie).starts_with(name)) return Chars::Trim(cookie).substr(name.size(), 2 * bytesOfKey);
  }
  return "";
}

// Sends the cookie with some random digits, because browsers only load a page again on "Back" if its cookie has
// changed. They would show the page as it was left: with the family's names after signing out, or with a password in
// its field.
static void SetBrowserKeyCookie(Answer& answer, const Request& request, const std::string& key) {
  answer.headers.push_back(
      {"Set-Cookie", CookieName(request) + "=" + key + RandomHex(4) + "; Path=/parents; HttpOnly; SameSite=Strict"});
}

// --- A visit

struct SignInRequired {
  bool wasSignedIn;  // the session has expired after a long pause
};

static Visit BeginVisit(Call& call, const Request& request, const FoundPage& found, const std::string& key) {
  Visit visit{call, request, ParseFormFields(request.method == "POST" ? request.body : request.query), key};
  if (auto parent = SignedInParent(call, key)) visit.parent = *parent;
  else if (!found.page->isOpen) throw SignInRequired{call.store.Find<PageSession>(DigestOf(key)).has_value()};
  if (!found.childId) return visit;
  const auto child = call.store.Find<Account>(*found.childId);
  if (!child || child->type != UserType::Child || child->family_id != visit.parent.family_id) throw NoSuchChild();
  visit.child = *child;
  return visit;
}

// An address with one of these queries shows a refused form again. Only the second query can lead to a message about
// missing cookies, because the first one may be opened again later, from the browser's history.
constexpr char refusedQuery[] = "refused", withoutCookieQuery[] = "refused=no-cookie";

static Answer Show(Service& service, Request request, const FoundPage& found, const std::string& key) {
  std::string fault;
  const bool cameWithoutCookie = request.query == withoutCookieQuery;
  if (request.query == refusedQuery || cameWithoutCookie) {
    if (const auto refused = service.refusedForms.Find(key, request.path)) {
      request.method = "POST";  // with what was typed
      request.body = refused->body;
      fault = refused->errorMessage;
    } else if (cameWithoutCookie && BrowserKey(request).empty()) {  // we sent one with the redirect
      fault = "These pages need cookies. Please allow them in your browser, and try again.";
    }
  }
  std::string document;
  service.RunCall(request, {}, [&](Call& call) {
    Visit visit = BeginVisit(call, request, found, key);
    visit.errorMessage = fault;
    const Html body = found.page->show(visit);
    const std::string title = found.page->title;
    document = RenderPage({.title = found.childId ? visit.child.first_name + ": " + title : title,
                           .formToken = visit.parent.id == 0 ? "" : FormToken(key),
                           .errorMessage = fault,
                           .done = visit.Typed("done"),
                           .body = body});
  });
  return PageAnswer(fault.empty() ? 200 : 422, document);
}

// Ignores the second click of an impatient parent, which sends exactly the same form again within a minute. For
// example, the child that the form deletes may already be gone. If anything was typed differently, the form counts,
// even if it was shown again by "Back". A sign-in is repeated if the browser still has its old key, because it may have
// missed the first answer.
static std::string HandleFormOnce(Call& call, const FoundPage& found, const std::string& form, const std::string& key,
                                  const std::function<std::string()>& take) {
  constexpr int64_t repeatWindowSeconds = 60;
  auto fields = ParseFormFields(form);
  if (fields["form"].empty()) return take();
  const std::string browser = DigestOf(fields["token"]), content = DigestOf(form);
  const auto last = call.store.Find<TakenForm>(browser);
  const bool isTaken = last && last->content == content && call.unixSeconds - last->taken_at < repeatWindowSeconds;
  if (isTaken && !(found.page->isOpen && fields["token"] == FormToken(key))) return last->led_to;
  const std::string next = take();
  if (next.empty()) return "";
  call.store.Execute("DELETE FROM TakenForm WHERE taken_at < ?", call.unixSeconds - repeatWindowSeconds);
  call.store.InsertOrReplace(TakenForm{browser, content, next, call.unixSeconds});
  return next;
}

// Returns the address of the next page, or "" with the reason in `fault`.
static std::string Take(Service& service, const Request& request, const FoundPage& found, std::string& key,
                        std::string& fault) {
  std::string next;
  try {
    service.RunCall(request, {}, [&](Call& call) {
      next = HandleFormOnce(call, found, request.body, key, [&]() -> std::string {
        Visit visit = BeginVisit(call, request, found, key);
        if (!IsSameToken(visit.Secret("token"), FormToken(key))) {
          fault = "This page was open for a long time. Please try again.";
          return "";
        }
        const std::string address = found.page->take(visit);
        fault = visit.errorMessage;
        key = visit.browserKey;
        return address;
      });
    });
  } catch (const Refusal& refusal) {
    fault = refusal.what();
  }
  return next;
}

static Answer AnswerForm(Service& service, const Request& request, const FoundPage& found, std::string& key) {
  service.refusedForms.Forget(key);
  std::string fault;
  const std::string next = Take(service, request, found, key, fault);
  if (!next.empty()) return Redirect(next);
  service.refusedForms.Keep(key, {request.path, request.body, fault});
  return Redirect(request.path + "?" + (BrowserKey(request).empty() ? withoutCookieQuery : refusedQuery));
}

static bool IsFormOfThisSite(const Request& request) {
  return request.contentType.starts_with("application/x-www-form-urlencoded") &&
         request.origin == "http://" + request.host;
}

// Returns the address of the sign-in page, which then leads to the requested page. What was typed into a form is lost.
static std::string SignInAddress(const Request& request, bool wasSignedIn) {
  const bool isForm = request.method == "POST", hasQuery = !isForm && !request.query.empty();
  const std::string wanted = UrlEncode(request.path + (hasQuery ? "?" + request.query : ""));
  return "/parents/sign-in?to=" + wanted + (!isForm ? "" : wasSignedIn ? "&done=late" : "&done=signed-out");
}

Answer AnswerPage(Service& service, const Request& request) {
  if (auto door = Door(request)) return *door;
  if (auto file = FindStaticFile(request, service.options)) return *file;
  const FoundPage found = FindPage(request.path);
  const bool isForm = request.method == "POST";
  if (!found.page || (isForm && !found.page->take)) return PageNotFound();
  if (isForm && !IsFormOfThisSite(request)) {
    service.options.log("a page: refused a form from another site");
    return PageAnswer(403, RenderPage({.title = "This form didn't come from here"}));
  }

  std::string key = BrowserKey(request);
  if (key.empty()) key = RandomHex(bytesOfKey);
  Answer answer;
  try {
    answer = isForm ? AnswerForm(service, request, found, key) : Show(service, request, found, key);
  } catch (const SignInRequired& first) {
    answer = Redirect(SignInAddress(request, first.wasSignedIn));
  } catch (const NoSuchChild&) {
    answer = ChildNotFound();
  }
  SetBrowserKeyCookie(answer, request, key);
  return answer;
}

}  // namespace Services
