#include "LessonMarks.h"

#include <fmt/format.h>

#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "tools/content/SoundMarks.h"
#include "tools/content/SpokenText.h"

namespace lessons {

namespace {

const Pattern& BoldMark() {
  static const Pattern bold(R"(\*(?=\S)([^*]+)(?<=\S)\*)");
  return bold;
}

constexpr char fractionPattern[] = R"((?:(\d{1,6}) )?(\d{1,6})/(\d{1,6}))";  // such as 3/4 or 1 3/4

const Pattern& FractionMark() {
  static const Pattern inBrackets(fmt::format(R"(\[{}\])", fractionPattern));
  return inBrackets;
}

const Pattern& BlankMark() {
  static const Pattern blank("__+");
  return blank;
}

WrittenFraction FractionOf(const Pattern::Match& found) {
  return {found[1].empty() ? 0 : std::stoi(found[1]), std::stoi(found[2]), std::stoi(found[3])};
}

std::string WholePart(const WrittenFraction& fraction) { return fraction.whole ? std::to_string(fraction.whole) : ""; }

// Returns "{{3/4}}" or "1{{3/4}}", which SpokenText puts into words.
std::string ForSpokenText(const WrittenFraction& fraction) {
  return WholePart(fraction) + "{{" + std::to_string(fraction.top) + "/" + std::to_string(fraction.bottom) + "}}";
}

}  // namespace

PictureAndText SplitPicture(const std::string& text) {
  static const Pattern picture(R"(^#(\S+) ?(.*)$)");
  const auto found = picture.Find(text);
  if (!found) return {.text = text};
  return {.picture = (*found)[1], .text = (*found)[2]};
}

std::string WithBoldMarks(const std::string& text) {
  return BoldMark().Replace(ReplaceSoundMarks(text, "<b>$1</b>"), "<b>$1</b>");
}

std::string WithoutBold(const std::string& text) { return BoldMark().Replace(ReplaceSoundMarks(text, "$1"), "$1"); }

std::string WithBoldWordsApart(const std::string& text) {
  return BoldMark().Replace(text,
                            [](const Pattern::Match& found) { return Chars::ReplaceAll(found.text, " ", "* *"); });
}

bool HasFraction(const std::string& text) { return FractionMark().IsFoundIn(text); }

std::string ReplaceFractions(const std::string& text, const std::function<std::string(const WrittenFraction&)>& with) {
  return FractionMark().Replace(text, [&](const Pattern::Match& found) { return with(FractionOf(found)); });
}

std::string AsFormula(const std::string& text) {
  return ReplaceFractions(WithoutBold(text), [](const WrittenFraction& fraction) {
    return fmt::format("{}\\frac{{{}}}{{{}}}", WholePart(fraction), fraction.top, fraction.bottom);
  });
}

std::optional<WrittenFraction> ReadFraction(const std::string& text) {
  static const Pattern withOrWithoutBrackets(fmt::format(R"(^\[?{}\]?$)", fractionPattern));
  const auto found = withOrWithoutBrackets.Find(text);
  if (!found) return {};
  return FractionOf(*found);
}

bool HasBlank(const std::string& text) { return text.contains("__"); }

std::string ReplaceBlanks(const std::string& text, const std::string& with) {
  return BlankMark().Replace(text, [&](const Pattern::Match&) { return with; });
}

std::string SpokenLessonText(const std::string& text) {
  static const Pattern emoji(R"([\x{1F000}-\x{1FAFF}\x{2600}-\x{27BF}\x{2B00}-\x{2BFF}\x{FE0F}\x{200D}])");
  static const Pattern beforeStop(R"( +([.,!?])(?= |$))");
  std::string spoken = SplitPicture(text).text;
  spoken = BoldMark().Replace(spoken, "$1");
  spoken = ReplaceFractions(spoken, ForSpokenText);
  spoken = ReplaceBlanks(spoken, " blank ");
  spoken = emoji.Replace(spoken, "");
  spoken = SpokenText(spoken);
  return beforeStop.Replace(spoken, "$1");
}

}  // namespace lessons
