// The word of a paged lesson for a sentence with a blank. The child picks the missing word on a wheel.
#include <cmath>
#include <compare>
#include <optional>
#include <utility>

#include "Cells.h"
#include "Tasks.h"
#include "concepts/paged/elements/ElementSizes.h"
#include "engine/values/Chars.h"
#include "tools/content/lessons/LessonMarks.h"

namespace lessons::paged {

namespace {

// A sentence with a blank. The blank is a wheel, on which the child picks a word. `left` and `right` are next to it. If
// the sentence is too long for that line, the rest of it is on lines of their own, `above` and `below`.
struct GapSentence {
  std::string above, left, right, below;
};

// Returns the words before and after the blank.
std::pair<Texts, Texts> WordsAroundBlank(const std::string& written) {
  const std::string blank = "__";
  const Texts halves = Chars::Split(ReplaceBlanks(WithBoldWordsApart(written), blank), blank);
  if (halves.size() != 2) throw std::runtime_error("the sentence needs one blank");
  return {Chars::Split(Shown(halves[0]), " "), Chars::Split(Shown(halves[1]), " ")};
}

// Tells how good a way to cut a sentence into lines is: less is better, and the first member counts most.
struct CutCost {
  float excess;      // by which the line with the wheel is too long
  float otherLines;  // how many there are
  float widestLine;  // the narrower it is, the more even are the lines
  auto operator<=>(const CutCost&) const = default;
};

// Rates one way to cut a sentence into lines. `wheelWidth` includes the spaces around the wheel.
CutCost CostOf(const GapSentence& sentence, float wheelWidth, float fontSize) {
  const auto width = [&](const std::string& text) { return text.empty() ? 0 : SizeOfText(text, fontSize).x; };
  const float above = width(sentence.above);
  const float below = width(sentence.below);
  const float lineWithWheel = width(sentence.left) + wheelWidth + width(sentence.right);
  return {.excess = std::max(lineWithWheel - textWidth, 0.f),
          .otherLines = std::ceil(above / textWidth) + std::ceil(below / textWidth),
          .widestLine = std::max({above, lineWithWheel, below})};
}

// Tries all ways to cut the sentence. Text that touches the blank stays next to it.
GapSentence CutAroundBlank(const std::string& written, float wheelWidth, float fontSize) {
  const auto [before, after] = WordsAroundBlank(written);
  const auto joined = [](const Texts& words, size_t from, size_t to) {
    return std::string(Chars::Trim(Chars::Join({words.begin() + from, words.begin() + to}, " ")));
  };
  GapSentence best;
  std::optional<CutCost> lowestCost;
  for (size_t leftStart = 0; leftStart < before.size(); ++leftStart) {
    for (size_t rightEnd = 1; rightEnd <= after.size(); ++rightEnd) {
      const GapSentence sentence{.above = joined(before, 0, leftStart),
                                 .left = joined(before, leftStart, before.size()),
                                 .right = joined(after, 0, rightEnd),
                                 .below = joined(after, rightEnd, after.size())};
      const CutCost cost = CostOf(sentence, wheelWidth, fontSize);
      if (lowestCost && *lowestCost <= cost) continue;
      lowestCost = cost;
      best = sentence;
    }
  }
  return best;
}

constexpr float wordSpace = 20;  // between the wheel and the words next to it
constexpr float lineGap = 8;     // between the lines of the sentence

// The text to the left of the wheel, the wheel, and the text to its right.
struct WheelRow {
  Slot left, wheel, right;
};

WheelRow TakeWheelRow(PagedPage& page, const GapSentence& sentence, Vec2 wheel) {
  constexpr float spaceBeforeStop = 4;
  constexpr float raisedBy = 4;  // the wheel's words are above its middle, because it has a raised edge at the bottom
  const Vec2 left = SizeOfText(sentence.left, page.fontSize);
  const Vec2 right = SizeOfText(sentence.right, page.fontSize);
  const bool isStopNext = sentence.right.find_first_of(".,?!") == 0;
  const float spaceAfter = isStopNext ? spaceBeforeStop : wordSpace;
  const float width = left.x + wordSpace + wheel.x + spaceAfter + right.x;
  const Slot row = page.Take({width, wheel.y}, sentence.above.empty() ? usualGapAbove : lineGap);

  const float textTop = row.y - std::round((wheel.y - std::max(left.y, right.y)) / 2) + raisedBy;
  return {.left = {row.x, textTop, left.x},
          .wheel = {row.x + left.x + wordSpace, row.y, wheel.x, wheel.y},
          .right = {row.x + row.width - right.x, textTop, right.x}};
}

// Adds the pieces of a sentence. The first one says the whole sentence, and the others are silent.
class SentencePieces {
 public:
  SentencePieces(PagedPage& page, std::string spoken) : page(page), spoken(std::move(spoken)) {}

  void Add(const std::string& shown, const Slot& slot) {
    if (shown.empty()) return;
    page.Add(&ACDPage::texts, TextIn(slot, shown, page.fontSize, {spoken}));
    spoken = silent;
  }
  void AddLine(const std::string& shown, float gapAbove) {
    if (!shown.empty()) Add(shown, page.Take(SizeOfText(shown, page.fontSize, textWidth), gapAbove));
  }

 private:
  PagedPage& page;
  std::string spoken;
};

Vec2 WheelSizeFor(const Texts& options, int fontSize) {
  float widest = 0;
  for (const std::string& option : options) widest = std::max(widest, SizeOfText(option, fontSize).x);
  return ::paged::WheelSize(widest, fontSize);
}

void AddGap(const WordLine& line, PagedPage& page) {
  line.NeedFields(3, 7);
  line.AllowBelow({"say", "yes", "hint", "sound"});
  Texts options;
  for (const std::string& answer : AnswersOf(line)) options.push_back(PlainLabel(answer));
  NeedDifferent(options);

  const auto [picture, text] = SplitPicture(line.fields[0]);
  const Vec2 wheelSize = WheelSizeFor(options, page.fontSize);
  const GapSentence sentence = CutAroundBlank(text, wheelSize.x + 2 * wordSpace, page.fontSize);

  if (!picture.empty()) AddSentence(page, "#" + picture, silent);
  SentencePieces pieces(page, line.Spoken(text));
  pieces.AddLine(sentence.above, usualGapAbove);

  const WheelRow row = TakeWheelRow(page, sentence, wheelSize);
  const std::string number = page.NextNumber();
  const std::string starTag = AddStar(line, page, number);
  const std::string mistakeTag = AddMistake(line, page, number);
  pieces.Add(sentence.left, row.left);
  page.targets.main =
      page.Add(&ACDPage::pickerWheels, {.x = row.wheel.x,
                                        .y = row.wheel.y,
                                        .fontSize = page.fontSize,
                                        .rightEventTag = starTag,
                                        .rightOptions = options[0],
                                        .wrongEventTag = mistakeTag,
                                        .wrongOptions = Chars::Join({options.begin() + 1, options.end()}, "|")});
  pieces.Add(sentence.right, row.right);
  pieces.AddLine(sentence.below, lineGap);
}
LESSON_WORD(PagedPage, AddGap, "gap: I fly my __. | kite | kit")

}  // namespace

}  // namespace lessons::paged
