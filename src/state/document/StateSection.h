// A section of the child's document. In code, write `productSection` for that of this build's product, and just the
// name for the others, such as "universal". Anything else, such as a typo or the name of a member, doesn't compile.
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
  // Returns the section's name in the document, or "versioned" for `productSection`.
  constexpr std::string_view Name() const { return name; }

  friend constexpr bool operator==(StateSection, StateSection) = default;

 private:
  std::string_view name;
};

// The section of this build's product.
inline constexpr StateSection productSection = "versioned";
inline constexpr std::array<StateSection, 4> productSections = {"maths", "english", "tables", "spell"};
