// A visit to a page. Each page has a function that shows it, and another one that takes its form if it has one:
//
//   Html ShowPin(Visit& visit) {
//     return Form(visit, Field(visit, {.name = "pin", .label = "Your new PIN"}) + Submit("Save"));
//   }
//   std::string HandlePinForm(Visit& visit) {
//     if (!IsPin(visit.Typed("pin"))) throw Refusal("A PIN has four digits.");
//     …
//     return "/parents?done=pin";
//   }
//
// Both run in a transaction. To refuse a form, throw a Refusal: nothing is stored, and the page is shown again with the
// reason and with what was typed.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "services/Call.h"
#include "services/pages/Html.h"

namespace Services {

struct Visit {
  Call& call;
  const Request& request;
  std::map<std::string, std::string> fields;  // from the form or the address

  std::string browserKey;    // from the browser's cookie; signing in replaces it
  Account parent, child;     // who is signed in, and whom the page is about
  std::string errorMessage;  // why the form was refused
  // A form's function can set this to tell others about its changes. Called once they are stored, and never if that
  // fails.
  std::function<void()> onStored = {};

  // Returns what was typed into a field, trimmed. It's empty if there's no such field.
  std::string Typed(const std::string& name) const;
  // Returns exactly what was typed, for passwords.
  std::string Secret(const std::string& name) const;
  // Returns a whole number from `least` to `most`. Throws a Refusal that calls it `what` if it's anything else.
  int Number(const std::string& name, const std::string& what, int least, int most) const;
  // Runs an operation of the app as if this account had called it.
  Json Do(Json (*operation)(Call&), const Account& caller, const Json& members);
  // Returns an address such as "/parents/children/101/rewards".
  std::string ChildPagePath(const std::string& page = "") const;
};

// A form's function returns this if the form was refused, with the reason in `visit.errorMessage`.
inline constexpr char showSamePage[] = "";

struct Page {
  const char* address;  // "#" stands for a child's ID
  const char* title;
  Html (*show)(Visit&);
  std::string (*take)(Visit&) = nullptr;  // returns the next page's address, or showSamePage
  bool isOpen = false;                    // can be opened without signing in
};

// Thrown if the parent's family has no child with this ID, even if another family does.
struct NoSuchChild {};

// Encodes a value for an address: "a b" becomes "a%20b".
std::string UrlEncode(const std::string& text);

// --- Parts of a page (Parts.cpp)

// Returns a form that is sent to the page's own address.
Html Form(const Visit& visit, const Html& inside);

struct FieldProperties {
  const char *name, *label;
  const char* type = "text";
  std::string value = "";  // replaced with what was typed before, except for passwords
  Html hint = {};
  Html more = {};  // further attributes
};
Html Field(const Visit& visit, const FieldProperties& look);
Html Submit(const char* caption);
// Returns a button that tells a form with several buttons what to do.
Html Choice(const char* name, std::string_view value, const Html& caption, HtmlPattern kind = "plain");

struct PageContent {
  std::string title;
  std::string formToken = "";     // only if somebody is signed in; adds links to the other pages
  std::string errorMessage = "";  // why a form was refused
  std::string done = "";          // what a form has done; a key in DoneMessage
  Html body = {};
};
std::string RenderPage(const PageContent& look);

// --- Signing in (SignIn.cpp)

inline constexpr int bytesOfKey = 24;

// Returns the token that must come with each form from this browser.
std::string FormToken(const std::string& browserKey);
std::optional<Account> SignedInParent(Call& call, const std::string& browserKey);
void SignOut(Call& call, const std::string& browserKey);
void SignOutOtherBrowsers(Visit& visit);  // wherever else this parent is signed in
// If it returns false, the reason is in `visit.errorMessage`. Counts wrong passwords together with the app's sign-in,
// and throws a Refusal after too many.
bool CheckPassword(Visit& visit, const std::optional<Account>& account, const std::string& password);

}  // namespace Services
