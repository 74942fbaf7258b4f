// A section of the child's document. In code it is written as its name, "maths", and a misspelt one doesn't compile,
// nor does a member in its place.
#pragma once

#include <array>
#include <string_view>

class StateSection {
 public:
  consteval StateSection(const char* name) : name(name) {
    for (std::string_view known : {"versioned", "universal", "maths", "english", "tables", "spell"}) {
      if (this->name == known) return;
    }
    throw "The document has no such section.";
  }
  // As it stands in the document; "versioned" for the one of this build's product.
  constexpr std::string_view Name() const { return name; }

  friend constexpr bool operator==(StateSection, StateSection) = default;

 private:
  std::string_view name;
};

inline constexpr std::array<StateSection, 4> productSections = {"maths", "english", "tables", "spell"};
