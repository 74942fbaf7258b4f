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

    // These can be opened without signing in.
    {"/parents/sign-in", "Sign in", ShowSignIn, HandleSignInForm, true},
    {"/parents/sign-out", "Sign out", ShowSignOut, HandleSignOutForm, true},
    {"/parents/password", "Forgotten password", ShowPassword, nullptr, true},
    {"/parents/teachers", "For teachers", ShowTeachers, nullptr, true},
    {"/parents/other-accounts", "Signing in with Google, Apple and others", ShowOtherAccounts, nullptr, true},
    {"/parents/terms", "Terms", ShowTerms, nullptr, true},
    {"/parents/privacy", "Privacy", ShowPrivacy, nullptr, true},
};

// An address that the app opens, and the page that it redirects to. "#" stands for a child's ID.
struct AppLink {
  const char *address, *page;
};
constexpr AppLink appLinks[] = {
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

// Decodes a part of an address or form: "two+words%21" becomes "two words!".
static std::string UrlDecode(std::string_view text) {
  // isxdigit is undefined for negative values, and a plain char may be negative.
  auto isHexDigit = [](unsigned char letter) { return isxdigit(letter) != 0; };
  auto isCodeAt = [&](size_t i) {
    return text[i] == '%' && i + 2 < text.size() && isHexDigit(text[i + 1]) && isHexDigit(text[i + 2]);
  };
  std::string decoded;
  size_t i = 0;
  while (i < text.size()) {
    if (isCodeAt(i)) {
      const std::string digits(text.substr(i + 1, 2));
      decoded += char(std::stoi(digits, nullptr, 16));
      i += 3;
    } else {
      decoded += text[i] == '+' ? ' ' : text[i];
      i += 1;
    }
  }
  return ReplaceInvalidUtf8(decoded);
}

// Reads the fields of a text such as "a=1&b=two+words".
static std::map<std::string, std::string> ParseFormFields(const std::string& text) {
  std::map<std::string, std::string> fields;
  for (const std::string& field : Chars::Split(text, "&")) {
    const size_t nameEnd = std::min(field.find('='), field.size());
    const size_t valueStart = std::min(nameEnd + 1, field.size());
    fields[UrlDecode(field.substr(0, nameEnd))] = UrlDecode(field.substr(valueStart));
  }
  return fields;
}

std::string UrlEncode(const std::string& text) {
  std::string encoded;
  for (const char letter : text) {
    const bool isAllowed = isalnum(static_cast<unsigned char>(letter)) || letter == '-' || letter == '_';
    if (isAllowed) encoded += letter;
    else encoded += "%" + Encryption::Hex(std::string(1, letter));
  }
  return encoded;
}

struct FoundPage {
  const Page* page = nullptr;
  std::optional<int> childId = {};
};

static std::optional<int> ParseChildId(const std::string& text) {
  constexpr size_t maxDigits = 10;
  if (!IsDigits(text) || text.size() > maxDigits) return std::nullopt;
  const int64_t id = std::stoll(text);
  return id <= INT32_MAX ? std::optional(int(id)) : std::nullopt;
}

static FoundPage FindPage(const std::string& path) {
  constexpr std::string_view childrenFolder = "/parents/children/";
  std::string address = path;
  std::optional<int> childId;
  if (path.starts_with(childrenFolder)) {
    const size_t idStart = childrenFolder.size();
    const std::string id = path.substr(idStart, path.find('/', idStart) - idStart);
    childId = ParseChildId(id);
    if (!childId) return {};
    address.replace(idStart, id.size(), "#");
  }
  for (const Page& page : pages) {
    if (address == page.address) return {&page, childId};
  }
  return {};
}

bool IsPage(const std::string& path) {
  if (path == "/parents" || path.starts_with("/parents/") || path.starts_with(signOnPath)) return true;
  return std::ranges::any_of(appLinks, [&](const AppLink& link) { return path == link.address; });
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
  return PageAnswer(404, RenderPage({.title = "This child isn't linked to your account",
                                     .body = R"(<p>Perhaps you signed in to the app with a different email address.</p>
<p><a class="button main" href="/parents">Go to your family</a></p>)"}));
}

// Returns a query such as "?app=maths&account=12". Both values must be encoded. An account without its app is left out.
static std::string QueryAboutApp(const std::string& app, const std::string& parentId) {
  if (app.empty()) return "";
  return "?app=" + app + (parentId.empty() ? "" : "&account=" + parentId);
}

// Redirects an address that the app opens. Its ID only chooses whom the page is about. The parent must still sign in.
static std::optional<Answer> RedirectAppLink(const Request& request) {
  if (request.path.starts_with(signOnPath)) return Redirect("/parents/other-accounts");
  const auto link = std::ranges::find_if(appLinks, [&](const AppLink& each) { return request.path == each.address; });
  if (link == std::end(appLinks)) return std::nullopt;

  const std::map<std::string, std::string> fields = ParseFormFields(request.query);
  auto encodedField = [&](const char* name) { return fields.contains(name) ? UrlEncode(fields.at(name)) : ""; };
  const std::string page = Chars::ReplaceAll(link->page, "#", encodedField("student_user_id"));
  return Redirect(page + QueryAboutApp(encodedField("app"), encodedField("parent_user_id")));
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
  const std::string port = colon == request.host.npos ? "80" : request.host.substr(colon + 1);
  return "kelvra-parents-" + port;
}

static std::string BrowserKey(const Request& request) {
  constexpr size_t keyLength = 2 * bytesOfKey;  // two digits for each byte
  const std::string prefix = CookieName(request) + "=";
  for (const std::string& untrimmed : Chars::Split(request.cookie, ";")) {
    const std::string cookie = Chars::Trim(untrimmed);
    if (cookie.starts_with(prefix)) return cookie.substr(prefix.size(), keyLength);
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

static Account FindChildOfFamily(const Call& call, int childId, const Account& parent) {
  const auto child = call.store.Find<Account>(childId);
  const bool isInFamily = child && child->type == UserType::Child && child->family_id == parent.family_id;
  if (!isInFamily) throw NoSuchChild();
  return *child;
}

// Throws SignInRequired or NoSuchChild if the visitor can't see this page.
static Visit BeginVisit(Call& call, const Request& request, const FoundPage& found, const std::string& key) {
  const bool isForm = request.method == "POST";
  Visit visit{call, request, ParseFormFields(isForm ? request.body : request.query), key};
  const std::optional<Account> parent = SignedInParent(call, key);
  if (parent) {
    visit.parent = *parent;
  } else if (!found.page->isOpen) {
    const bool wasSignedIn = call.store.Find<PageSession>(DigestOf(key)).has_value();
    throw SignInRequired{wasSignedIn};
  }
  if (found.childId) visit.child = FindChildOfFamily(call, *found.childId, visit.parent);
  return visit;
}

// An address with one of these queries shows a refused form again. Only the second query can lead to a message about
// missing cookies, because the first one may be opened again later, from the browser's history.
constexpr char refusedQuery[] = "refused", withoutCookieQuery[] = "refused=no-cookie";

// Returns the refused form that the address asks for, or null.
static std::optional<RefusedForm> RequestedRefusedForm(Service& service, const Request& request,
                                                       const std::string& key) {
  const bool asksForForm = request.query == refusedQuery || request.query == withoutCookieQuery;
  return asksForForm ? service.refusedForms.Find(key, request.path) : std::nullopt;
}

// Returns a message if the browser doesn't accept cookies. It then comes without one even after a redirect that set it.
static std::string MissingCookieMessage(const Request& request) {
  const bool isCookieMissing = request.query == withoutCookieQuery && BrowserKey(request).empty();
  return isCookieMissing ? "These pages need cookies. Please allow them in your browser, and try again." : "";
}

static Answer Show(Service& service, const Request& request, const FoundPage& found, const std::string& key) {
  const std::optional<RefusedForm> refused = RequestedRefusedForm(service, request, key);
  const std::string errorMessage = refused ? refused->errorMessage : MissingCookieMessage(request);
  std::string document;
  service.RunCall(request, {}, [&](Call& call) {
    Visit visit = BeginVisit(call, request, found, key);
    if (refused) visit.fields = ParseFormFields(refused->body);  // so that the page shows what was typed
    visit.errorMessage = errorMessage;
    const Html body = found.page->show(visit);
    const bool isSignedIn = visit.parent.id != 0;
    const std::string title = found.page->title;
    document = RenderPage({.title = found.childId ? visit.child.first_name + ": " + title : title,
                           .formToken = isSignedIn ? FormToken(key) : "",
                           .errorMessage = errorMessage,
                           .done = visit.Typed("done"),
                           .body = body});
  });
  return PageAnswer(errorMessage.empty() ? 200 : 422, document);
}

// Ignores the second click of an impatient parent, which sends exactly the same form again within a minute. For
// example, the child that the form deletes may already be gone. If anything was typed differently, the form counts,
// even if it was shown again by "Back". A sign-in is repeated if the browser still has its old key, because it may have
// missed the first answer.
static std::string HandleFormOnce(Call& call, const FoundPage& found, const std::string& form, const std::string& key,
                                  const std::function<std::string()>& take) {
  constexpr int64_t repeatWindowSeconds = 60;
  auto fields = ParseFormFields(form);
  const std::string formId = fields["form"];  // a random number, which differs each time a form is shown
  if (formId.empty()) return take();

  const std::string browser = DigestOf(fields["token"]);
  const std::string content = DigestOf(form);
  const auto last = call.store.Find<TakenForm>(browser);
  const bool isRepeated = last && last->content == content && call.unixSeconds - last->taken_at < repeatWindowSeconds;
  // Signing in gives the browser a new key. If the form's token still fits the browser's key, that's the old one.
  const bool isSignInOrOut = found.page->isOpen;  // the other pages that anybody can open have no forms
  const bool hasOldKey = isSignInOrOut && fields["token"] == FormToken(key);
  if (isRepeated && !hasOldKey) return last->led_to;

  const std::string next = take();
  if (next == showSamePage) return next;
  call.store.Execute("DELETE FROM TakenForm WHERE taken_at < ?", call.unixSeconds - repeatWindowSeconds);
  call.store.InsertOrReplace(TakenForm{browser, content, next, call.unixSeconds});
  return next;
}

struct FormResult {
  std::string next;          // the next page's address, or showSamePage
  std::string errorMessage;  // why it was refused
  std::string key;           // the browser's key, which signing in replaces
};

static FormResult TakeForm(Service& service, const Request& request, const FoundPage& found, const std::string& key) {
  FormResult result{.key = key};
  std::function<void()> onStored;
  try {
    service.RunCall(request, {}, [&](Call& call) {
      auto take = [&]() -> std::string {
        Visit visit = BeginVisit(call, request, found, key);
        if (!IsSameToken(visit.Secret("token"), FormToken(key))) {
          result.errorMessage = "This page was open for a long time. Please try again.";
          return showSamePage;
        }
        const std::string next = found.page->take(visit);
        result.errorMessage = visit.errorMessage;
        result.key = visit.browserKey;
        onStored = visit.onStored;
        return next;
      };
      result.next = HandleFormOnce(call, found, request.body, key, take);
    });
    if (onStored) onStored();
  } catch (const Refusal& refusal) {
    result.errorMessage = refusal.what();
  }
  return result;
}

// Also updates the key, because signing in replaces it.
static Answer AnswerForm(Service& service, const Request& request, const FoundPage& found, std::string& key) {
  service.refusedForms.Forget(key);
  const FormResult result = TakeForm(service, request, found, key);
  key = result.key;
  if (result.next != showSamePage) return Redirect(result.next);

  service.refusedForms.Keep(key, {request.path, request.body, result.errorMessage});
  const bool hasCookie = !BrowserKey(request).empty();
  return Redirect(request.path + "?" + (hasCookie ? refusedQuery : withoutCookieQuery));
}

static bool IsFormOfThisSite(const Request& request) {
  return request.contentType.starts_with("application/x-www-form-urlencoded") &&
         request.origin == "http://" + request.host;
}

// Returns the address of the sign-in page, which then leads to the requested page. What was typed into a form is lost.
static std::string SignInAddress(const Request& request, bool wasSignedIn) {
  const bool isForm = request.method == "POST";
  std::string wanted = request.path;
  if (!isForm && !request.query.empty()) wanted += "?" + request.query;
  const std::string address = "/parents/sign-in?to=" + UrlEncode(wanted);
  if (!isForm) return address;
  return address + (wasSignedIn ? "&done=late" : "&done=signed-out");
}

// Shows the page, or handles its form.
static Answer AnswerVisit(Service& service, const Request& request, const FoundPage& found) {
  const bool isForm = request.method == "POST";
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

Answer AnswerPage(Service& service, const Request& request) {
  const std::optional<Answer> redirect = RedirectAppLink(request);
  if (redirect) return *redirect;
  const std::optional<Answer> file = FindStaticFile(request, service.options);
  if (file) return *file;

  const FoundPage found = FindPage(request.path);
  const bool isForm = request.method == "POST";
  const bool exists = found.page && (!isForm || found.page->take);
  if (!exists) return PageNotFound();
  if (isForm && !IsFormOfThisSite(request)) {
    service.options.log("a page: refused a form from another site");
    return PageAnswer(403, RenderPage({.title = "This form was sent from another website"}));
  }
  return AnswerVisit(service, request, found);
}

}  // namespace Services
