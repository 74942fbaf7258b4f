// The marks that any text of a lesson may hold: *bold*, /sh/ for a sound, [1/2], [1 3/4], __ for the blank, and #cat at
// its beginning.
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

// A star between blanks is no mark: "3 * 4". A sound is bold, too.
std::string WithBoldMarks(const std::string& text);  // <b>…</b>
std::string WithoutBold(const std::string& text);

bool HasFraction(const std::string& text);
std::string ReplaceFractions(const std::string& text, const std::function<std::string(const WrittenFraction&)>& with);
// For a FormulaText, which knows no bold.
std::string AsFormula(const std::string& text);
// A text that is nothing but "3/4" or "1 3/4", with or without its brackets.
std::optional<WrittenFraction> ReadFraction(const std::string& text);

bool HasBlank(const std::string& text);
std::string ReplaceBlanks(const std::string& text, const std::string& with);

// Without picture, marks and emoji; numbers and signs in words, "blank" for the blank.
std::string SpokenLessonText(const std::string& text);

}  // namespace lessons
