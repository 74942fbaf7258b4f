// Measurements of the page's templates. The content builder needs them to size text elements and to position
// highlights.
#pragma once

#include <optional>
#include <string_view>

namespace PageMetrics {

constexpr int pageWidth = 1200, columnWidth = 588, gutter = 24;
constexpr int spacing = 24;         // between two layouts, and below the header
constexpr int sectionHeight = 176;  // headings such as "Let's learn"
constexpr int speakerWidth = 88;    // to the left of the text
constexpr int answerBoxHeight = 100;
constexpr float lineHeight = 1.4f;

// Returns the font size for a record's textType.
constexpr std::optional<int> FontSize(std::string_view textType) {
  constexpr std::pair<std::string_view, int> sizes[] = {{"XXS: 28px", 28}, {"XS: 32px", 32}, {"S: 36px", 36},
                                                        {"M: 40px", 40},   {"L: 48px", 48},  {"XL: 60px", 60}};
  for (auto [label, size] : sizes) {
    if (label == textType) return size;
  }
  return {};
}

}  // namespace PageMetrics
