#include <charconv>

#include "engine/values/Chars.h"
#include "services/pages/Visit.h"

namespace Services {

// --- What was typed

std::string Visit::Secret(const std::string& name) const {
  const auto field = fields.find(name);
  return field == fields.end() ? "" : field->second;
}

std::string Visit::Typed(const std::string& name) const { return Chars::Trim(Secret(name)); }

int Visit::Number(const std::string& name, const std::string& what, int least, int most) const {
  const std::string text = Typed(name);
  const char* textEnd = text.data() + text.size();
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), textEnd, number);
  const bool isWholeNumber = error == std::errc() && end == textEnd;
  const bool isInRange = least <= number && number <= most;
  if (!isWholeNumber || !isInRange) {
    throw Refusal(what + " must be a whole number from " + std::to_string(least) + " to " + std::to_string(most) + ".");
  }
  return number;
}

// --- The app's own operations

Json Visit::Do(Json (*operation)(Call&), const Account& caller, const Json& members) {
  Call asChild{Members{members}, call.store, call.secrets, call.options, call.unixSeconds, call.now, caller};
  return operation(asChild);
}

std::string Visit::ChildPagePath(const std::string& page) const {
  return "/parents/children/" + std::to_string(child.id) + (page.empty() ? "" : "/" + page);
}

// --- Forms

Html Form(const Visit& visit, const Html& inside) {
  return Fill(R"(<form method="post" action="{}"><input type="hidden" name="token" value="{}">
<input type="hidden" name="form" value="{}">{}</form>)",
              visit.request.path, FormToken(visit.browserKey), RandomHex(12), inside);
}

// Returns what was typed if the form was refused, but never a password.
static std::string ShownValue(const Visit& visit, const FieldProperties& look) {
  const bool isSecret = std::string_view(look.type) == "password";
  const bool keepsTyped = !visit.errorMessage.empty() && visit.fields.contains(look.name) && !isSecret;
  return keepsTyped ? visit.Typed(look.name) : look.value;
}

Html Field(const Visit& visit, const FieldProperties& look) {
  Html hint, describedBy;
  if (!look.hint.text.empty()) {
    hint = Fill(R"(<p class="hint" id="{}-hint">{}</p>)", look.name, look.hint);
    describedBy = Fill(R"( aria-describedby="{}-hint")", look.name);
  }
  return Fill(
      R"(<div class="field"><label for="{}">{}</label>{}<input id="{}" name="{}" type="{}" value="{}"{} {}></div>)",
      look.name, look.label, hint, look.name, look.name, look.type, ShownValue(visit, look), describedBy, look.more);
}

Html Submit(const char* caption) { return Fill(R"(<button class="main">{}</button>)", caption); }

Html Choice(const char* name, std::string_view value, const Html& caption, HtmlPattern kind) {
  return Fill(R"(<button class="{}" name="{}" value="{}" formnovalidate>{}</button>)", Html(kind), name, value,
              caption);
}

// --- The document

// Returns the message that follows a form. The address can only choose one of these, not write its own.
static Html DoneMessage(const std::string& done) {
  static const std::map<std::string, Html> messages = {
      {"pin", "Your PIN is set. Go back to the app and type it there."},
      {"saved", "Saved."},
      {"assignment",
       "The assignment is set. Your child will see it after the next exercise, or when the app next starts."},
      {"reward",
       "Promised. Your child will find it under “My rewards” after the next exercise, or when the app next starts."},
      {"level", "The level test will come after the next exercise, or when the app next starts."},
      {"child-deleted",
       "The account and its work have been deleted here. To delete an app's copy too, tap the child's name in that "
       "app, or log in there yourself."},
      {"deleted",
       "Your account and your children's work have been deleted here. The apps still have copies: see “Privacy” "
       "below."},
      {"signed-out", "You are signed out."},
  };
  if (done == "late") {
    return R"(<p class="fault" role="alert">You were signed out because this page had been open for half an hour. )"
           "Please sign in, then fill in the form again.</p>";
  }
  const auto message = messages.find(done);
  return message == messages.end() ? Html() : Fill(R"(<p class="done" role="status">{}</p>)", message->second);
}

static Html Navigation(const std::string& formToken) {
  return Fill(R"(<nav aria-label="Pages"><a href="/parents">Your family</a><a href="/parents/account">Your account</a>
<form method="post" action="/parents/sign-out"><input type="hidden" name="token" value="{}">
<button class="link">Sign out</button></form></nav>)",
              formToken);
}

std::string RenderPage(const PageContent& look) {
  const bool isRefused = !look.errorMessage.empty();
  const bool isSignedIn = !look.formToken.empty();
  const Html message =
      isRefused ? Fill(R"(<p class="fault" role="alert">{}</p>)", look.errorMessage) : DoneMessage(look.done);
  const Html navigation = isSignedIn ? Navigation(look.formToken) : Html();
  const Html page = Fill(R"(<!DOCTYPE html>
<html lang="en-GB">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>{}{} – Parents' dashboard</title>
<link rel="stylesheet" href="/parents/pages.css">
<link rel="icon" href="/parents/maths.svg">
</head>
<body>
<a class="skip" href="#content">Skip to content</a>
<header>
<a class="home" href="/parents"><img src="/parents/maths.svg" alt="" width="48" height="48">Parents' dashboard</a>
{}
</header>
<main id="content">
<h1>{}</h1>
{}
{}
</main>
<footer>
<a href="/parents/terms">Terms</a><a href="/parents/privacy">Privacy</a><a href="/parents/teachers">For teachers</a>
<span>These pages only work while a Kelvra app is open.</span>
</footer>
</body>
</html>
)",
                         isRefused ? "Please check: " : "", look.title, navigation, look.title, message, look.body);
  return page.text;
}

}  // namespace Services
