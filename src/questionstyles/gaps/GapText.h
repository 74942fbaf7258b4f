// A text of a question with gaps in braces: "We {were} late." Double braces mean the same.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct GapText {
  std::vector<std::string> gaps;     // what stands in the braces
  std::vector<std::string> between;  // before, between and behind them: one more than there are gaps

  explicit GapText(const std::string& text);

  // Takes out and logs the gaps that have nothing but blanks and these marks. Throws when no gap is left.
  void KeepFilledGaps(int64_t questionId, const std::string& marks = "");
  std::string Solved() const;  // without the braces
  std::string WithoutGaps() const;

  // A backslash and an n stand for a line break.
  static std::string WithLineBreaks(const std::string& text);
  // As typed texts are compared: capitals count, the kind of dash or quotation mark doesn't.
  static std::string AsTyped(const std::string& text);
  // Of a whole sentence, blanks at its ends and doubled ones don't count either.
  static std::string AsTypedSentence(const std::string& text);
};
