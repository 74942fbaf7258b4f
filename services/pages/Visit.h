// One visit to a page. A page shows itself, and takes the forms that are sent to its own address:
//
//   Html ShowPin(Visit& visit) {
//     return Form(visit, Field(visit, {.name = "pin", .label = "Your new PIN"}) + Submit("Save"));
//   }
//   std::string TakePin(Visit& visit) {
//     if (!IsPin(visit.Typed("pin"))) throw Refusal("A PIN has four digits.");
//     …
//     return "/parents?done=pin";
//   }
//
// Both run in a transaction. What refuses a form throws: nothing is stored, and the page is shown again with the reason
// and with what was typed.
#pragma once

#include <map>
#include <string>

#include "services/Call.h"
#include "services/pages/Html.h"

namespace Services {

struct Visit {
  Call& call;
  const Request& request;
  std::map<std::string, std::string> fields;  // of the form, or of the address

  std::string browserKey;  // what the browser keeps. Signing in gives it another one
  Account parent, child;   // who is signed in, and whom the page is about
  std::string fault;       // why the form was not taken

  // Trimmed; empty for a field that is not there.
  std::string Typed(const std::string& name) const;
  // As it was typed, for passwords.
  std::string Secret(const std::string& name) const;
  // A whole number from `least` to `most`, or a Refusal that calls it `what`.
  int Number(const std::string& name, const std::string& what, int least, int most) const;
  // An operation of the app, as this account would call it.
  Json Do(Json (*operation)(Call&), const Account& caller, const Json& members);
  // "/parents/children/101/rewards"
  std::string OfChild(const std::string& page = "") const;
};

struct Page {
  const char* address;  // "#" stands for a child of the family
  const char* title;
  Html (*show)(Visit&);
  std::string (*take)(Visit&) = nullptr;  // gives the address to go on to; an empty one shows the page again
  bool isOpen = false;                    // to those who are not signed in, too
};

// Of this family: one of another looks no different.
struct NoSuchChild {};

// As a value stands in an address: "a b" is "a%20b".
std::string InAddress(const std::string& text);

// --- Parts of a page (Parts.cpp)

// Goes to the page's own address.
Html Form(const Visit& visit, const Html& inside);

struct FieldLook {
  const char *name, *label;
  const char* type = "text";
  std::string value = "";  // what was typed before comes first, but never a secret
  Html hint = {};
  HtmlPattern more = "";  // further attributes
};
Html Field(const Visit& visit, const FieldLook& look);
Html Submit(const char* caption);
// A button that says which of several things a form is to do.
Html Choice(const char* name, std::string_view value, const Html& caption, HtmlPattern kind = "plain");

struct PageLook {
  std::string title;
  std::string formToken = "";  // of who is signed in; then the way to the other pages stands above
  std::string fault = "";      // why a form was not taken
  std::string done = "";       // what a form has done, by a word of Parts.cpp
  Html body = {};
};
std::string WholePage(const PageLook& look);

// --- Signing in (SignIn.cpp)

inline constexpr int bytesOfKey = 24;

// The token that a form of this browser carries.
std::string FormToken(const std::string& browserKey);
std::optional<Account> SignedIn(Call& call, const std::string& browserKey);
void SignOut(Call& call, const std::string& browserKey);
void SignOutOthers(Visit& visit);  // wherever else this parent is signed in
// False says why in `fault`. Refuses like the operations, which count the same wrong ones.
bool IsPasswordOf(Visit& visit, const std::optional<Account>& account, const std::string& password);

}  // namespace Services
