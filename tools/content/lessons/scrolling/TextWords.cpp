// Words for titles, problems, points and sections, and the function for lines of text.
#include <fmt/format.h>

#include "ScrollingPage.h"
#include "engine/values/Chars.h"

namespace lessons::scrolling {
namespace {

void AddSentence(const WordLine& line, ScrollingPage& page) {
  // Sums with fractions are larger, because the digits of a fraction are small. But a column is too narrow for that.
  const bool isLarge = !page.IsInColumn() && HasFraction(line.text) && IsBareSum(line.text);
  page.AddText(line, TextBlock(line.text, page.Look(line, line.text, isLarge ? "XL: 60px" : "M: 40px")));
}
LESSON_TEXT(ScrollingPage, AddSentence)

void AddTitle(const WordLine& line, ScrollingPage& page) {
  line.NeedFields(1, 1);
  TextLook look = page.Look(line, line.text, "L: 48px");
  look.fontStyle |= CDElement::Bold;
  page.AddText(line, TextBlock(line.text, look), "title");
}
LESSON_WORD(ScrollingPage, AddTitle, "title: Equal rows")

void AddProblem(const WordLine& line, ScrollingPage& page) {
  constexpr int insideTheBorder = 1100;
  line.NeedFields(1, 1);
  TextLook look = page.Look(line, line.text);
  look.width = insideTheBorder;
  page.AddText(line, TextBlock(line.text, look), "wordProblem");
}
LESSON_WORD(ScrollingPage, AddProblem, "problem: Sam has 3 bags of 4 pears.")

void AddPoint(const WordLine& line, ScrollingPage& page) {
  line.NeedFields(2, 3);
  const std::string& text = line.fields[0];
  Need(!HasFraction(text) && SplitPicture(text).picture.empty(), "a \"point\" can't have fractions or a picture");
  std::vector<std::string> colours = {"blue", "orange"};
  colours.resize(line.fields.size() - 1);
  std::vector<std::string> phrases;
  for (size_t i = 0; i < colours.size(); i++) {
    const std::string& phrase = line.fields[i + 1];
    Need(WithoutBold(text).contains(phrase), fmt::format("\"{}\" is not in the sentence", phrase));
    phrases.push_back(fmt::format("{}[{}]", phrase, colours[i]));
  }

  // Measure the text in bold, because its phrases will be bold.
  TextLook look = page.Look(line, text);
  look.fontStyle |= CDElement::Bold;
  CDElement element = TextElement(text, look);
  element.type = "highlight";
  element.fontStyle = 0;
  element.matchText = Chars::Join(phrases, "|");
  page.AddText(line, {{element}});
  page.LightNextLines(line, colours);
}
LESSON_WORD(ScrollingPage, AddPoint, "point: 43 is 4 tens and 3 ones. | tens | ones")

void AddSpace(const WordLine& line, ScrollingPage& page) { page.AddLayout(line, {.type = "spacer", .height = 48}); }
LESSON_WORD(ScrollingPage, AddSpace, "space")

void AddSection(const WordLine& line, ScrollingPage& page) {
  page.AddLayout(line, {.type = "section", .section = line.word == "challenge" ? "challenge" : "yourTurn"});
}
LESSON_WORD(ScrollingPage, AddSection, "your turn")
LESSON_WORD(ScrollingPage, AddSection, "challenge")

}  // namespace
}  // namespace lessons::scrolling
