// Question text with gaps in braces: "We {were} late." Double braces mean the same.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct GapText {
  std::vector<std::string> gaps;     // the text inside the braces
  std::vector<std::string> between;  // the text before, between and after the gaps, even where it's empty

  explicit GapText(const std::string& text);

  // Removes and logs gaps that contain only blanks and `ignoredCharacters`. Throws if no gap is left.
  void RemoveEmptyGaps(int64_t questionId, const std::string& ignoredCharacters = "");
  std::string SolvedText() const;  // returns the whole text without the braces
  std::string TextWithoutGaps() const;

  // Replaces each "\n" that is written as two characters, a backslash and an n, with a line break.
  static std::string UnescapeLineBreaks(const std::string& text);
};
