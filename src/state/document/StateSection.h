// A section of the child's document. In code, just write its name, such as "maths". Anything else, such as a typo or
// the name of a member, doesn't compile.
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
  // Returns the section's name in the document, or "versioned" for the section of this build's product.
  constexpr std::string_view Name() const { return name; }

  friend constexpr bool operator==(StateSection, StateSection) = default;

 private:
  std::string_view name;
};

inline constexpr std::array<StateSection, 4> productSections = {"maths", "english", "tables", "spell"};
