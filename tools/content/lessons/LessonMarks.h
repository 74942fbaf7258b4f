// Reads the marks in the text of lessons: *bold*, /sh/ for a sound, [1/2], [1 3/4], __ for a blank, and a picture such
// as #cat at the beginning.
#pragma once

#include <functional>
#include <optional>
#include <string>

namespace lessons {

struct WrittenFraction {
  int whole = 0, top = 0, bottom = 1;
};

// "#cat A cat." has the picture "cat" and the text "A cat."
struct PictureAndText {
  std::string picture, text;
};
PictureAndText SplitPicture(const std::string& text);

// A star between spaces isn't a mark: "3 * 4". Marked sounds are bold, too.
std::string WithBoldMarks(const std::string& text);  // uses <b>…</b>
std::string WithoutBold(const std::string& text);
// Marks each bold word on its own, so that the text can be cut between them: "*two words*" becomes "*two* *words*".
std::string WithBoldWordsApart(const std::string& text);

bool HasFraction(const std::string& text);
std::string ReplaceFractions(const std::string& text, const std::function<std::string(const WrittenFraction&)>& with);
// Formats text for a FormulaText, which can't show bold letters.
std::string AsFormula(const std::string& text);
// Reads a string that is only a fraction, such as "3/4", "1 3/4" or "[3/4]". Returns null for any other string.
std::optional<WrittenFraction> ReadFraction(const std::string& text);

bool HasBlank(const std::string& text);
std::string ReplaceBlanks(const std::string& text, const std::string& with);

// Returns the text as the voice should read it: without pictures, marks and emoji, with numbers and signs in words, and
// with the word "blank" for a blank.
std::string SpokenLessonText(const std::string& text);

}  // namespace lessons
