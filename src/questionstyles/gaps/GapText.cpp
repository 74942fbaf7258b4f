#include "questionstyles/gaps/GapText.h"

#include <stdexcept>

#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "engine/values/Pattern.h"

GapText::GapText(const std::string& text) {
  static const Pattern braces(R"(\{\{?(.*?)\}\}?)");
  int endOfLastGap = 0;
  for (const Pattern::Match& match : braces.FindAll(text)) {
    between.push_back(Chars::Part(text, endOfLastGap, match.place - endOfLastGap));
    gaps.push_back(match[1]);
    endOfLastGap = match.place + match.length;
  }
  between.push_back(Chars::Part(text, endOfLastGap));
}

void GapText::RemoveEmptyGaps(int64_t questionId, const std::string& ignoredCharacters) {
  // Go backwards, because removing a gap changes the indices of all gaps after it.
  for (int i = int(gaps.size()) - 1; i >= 0; --i) {
    const bool isEmpty = gaps[i].find_first_not_of(ignoredCharacters + " ") == std::string::npos;
    if (!isEmpty) continue;
    Log::Error("Question {}: gap {} is empty, so it is left out", questionId, i + 1);
    between[i] += between[i + 1];
    between.erase(between.begin() + i + 1);
    gaps.erase(gaps.begin() + i);
  }
  if (gaps.empty()) throw std::invalid_argument("the text has no gap");
}

std::string GapText::SolvedText() const {
  std::string text = between[0];
  for (size_t i = 0; i < gaps.size(); ++i) text += gaps[i] + between[i + 1];
  return text;
}

std::string GapText::TextWithoutGaps() const { return Chars::Join(between, ""); }

std::string GapText::UnescapeLineBreaks(const std::string& text) { return Chars::ReplaceAll(text, "\\n", "\n"); }
