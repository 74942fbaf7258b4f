// Words for bar models: a whole and its parts, and two bars to compare.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Amount.h"
#include "ScrollingPage.h"
#include "engine/values/Pattern.h"

namespace lessons::scrolling {
namespace {

constexpr int valueButtons = 5;

// A value such as "5", "?5", "£5" or "?2.5cm". The question mark means that the child must find it.
struct Piece {
  Amount amount;
  bool isAsked = false;
  std::string symbol;

  std::string Value() const { return amount.isFraction ? fmt::format("{:.4f}", amount.Value()) : amount.text; }
  std::string Label() const { return amount.isFraction ? amount.text : ""; }
};

Piece ReadPiece(const std::string& written, bool isShown) {
  static const Pattern piece(R"(^(\?)?([£$€])?(.*?) ?(%|cm|km|kg|ml|m|g|l)?$)");
  const auto found = *piece.Find(written);
  const bool hasQuestionMark = !found[1].empty();
  const std::string symbol = found[2] + found[4];
  const Amount amount = ReadAmount(found[3]);
  Need(amount.top > 0, "a bar needs a value above 0");
  return {amount, /*isAsked=*/hasQuestionMark && !isShown, symbol};
}

// Returns the pieces of a sum such as "3 + ?5 = 8". The last one is the result.
std::vector<Piece> ReadSum(const std::string& written, const std::string& sign, bool isShown) {
  auto [left, right] = ReadPair(written, "=");
  std::vector<Piece> pieces;
  for (const std::string& part : SplitAt(Pattern("−").Replace(left, "-"), sign))
    pieces.push_back(ReadPiece(part, isShown));
  pieces.push_back(ReadPiece(right, isShown));
  return pieces;
}

CDElement NewModel(const std::string& type, const std::vector<Piece>& pieces, const std::vector<std::string>& fields,
                   bool isShown) {
  CDElement model = NewElement(type, 1050, 300);
  for (const Piece& piece : pieces) {
    Need(piece.symbol == pieces[0].symbol, "all values need the same unit");
    model.symbol = piece.symbol;
  }
  if (fields.size() > 1) {
    for (const std::string& wrong : ReadList(fields[1]))
      model.distractors.push_back(ReadPiece(wrong, /*isShown=*/true).amount.text);
  }
  int asked = std::ranges::count_if(pieces, &Piece::isAsked);
  Need(asked > 0 || isShown, "put a ? before what the child must find");
  NeedBetween("values to choose from", asked + model.distractors.size(), 0, valueButtons);
  return model;
}

// The record describes each part, bar and label in a text with these fields, which CEBarModel reads:
//   part:                   value, is shown, is asked, colour, label, 0, 0
//   bar:                    value, is shown, is asked, colour, label, number of parts, 0, 0
//   label of parts:         value, start point, is asked, label, 0, 0
//   label in a comparison:  value, start point, is asked, label, has a bracket, 0, 0, 0

std::string PartText(const Piece& part, const char* colour) {
  return fmt::format("{},{:d},{:d},{},{},0,0", part.Value(), !part.isAsked, part.isAsked, colour, part.Label());
}

std::string UndividedBarText(const Piece& bar, const char* colour) {
  return fmt::format("{},{:d},{:d},{},{},1,0,0", bar.Value(), !bar.isAsked, bar.isAsked, colour, bar.Label());
}

// Returns the label for all parts together. It begins at the left edge, which is start point 0.
std::string WholeText(const Piece& whole) {
  return fmt::format("{},0,{:d},{},0,0", whole.Value(), whole.isAsked, whole.Label());
}

// Returns the label for the difference, with a bracket that begins at the end of the second bar, which is start
// point 1.
std::string DifferenceText(const Piece& difference) {
  return fmt::format("{},1,{:d},{},1,0,0,0", difference.Value(), difference.isAsked, difference.Label());
}

void CheckParts(const CDElement& model) { NeedBetween("parts", model.partData.size(), 2, 10); }

void AddParts(const WordLine& line, ScrollingPage& page) {
  const char* const colours[] = {"light purple", "light blue", "light yellow"};
  auto fields = page.Ask(line, 1, 2);
  std::vector<Piece> parts = ReadSum(fields[0], "+", page.IsShown());
  CDElement model = NewModel("partWholeBarModel", parts, fields, page.IsShown());
  const Piece whole = parts.back();
  parts.pop_back();

  double sum = 0;
  for (const Piece& part : parts) {
    const auto firstEqual = std::ranges::find(parts, part.Value(), &Piece::Value) - parts.begin();
    const char* const colour = colours[firstEqual % std::size(colours)];  // equal parts have the same colour
    model.partData.push_back(PartText(part, colour));
    sum += part.amount.Value();
  }
  Need(std::abs(sum - whole.amount.Value()) < 1e-6, "the parts do not add up to the whole");
  model.numberOfParts = parts.size();
  model.labelData = {WholeText(whole)};
  page.AddModel(line, model, CheckParts);
}
LESSON_WORD(ScrollingPage, AddParts, "parts: Find the part. | 3 + ?5 = 8 | 2, 4")

// A "set barData" line can replace the bars.
void CheckComparison(const CDElement& model) {
  NeedBetween("bars", model.barData.size(), 2, 3);
  for (const std::string& bar : model.barData) {
    const std::vector<std::string> fields = SplitAt(bar, ",");  // such as "9,1,0,light purple,,1,0,0"
    Need(fields.size() >= 8, "a row of barData must have eight values");
    const bool isAsked = fields[2] == "1";
    const std::string& partCount = fields[5];
    Need(!isAsked || ReadWhole(partCount) <= 1, "a bar to find cannot have several parts");
  }
}

void AddComparison(const WordLine& line, ScrollingPage& page) {
  auto fields = page.Ask(line, 1, 2);
  std::vector<Piece> pieces = ReadSum(fields[0], "-", page.IsShown());
  Need(pieces.size() == 3, "a comparison must take one number from another");
  const Piece& longer = pieces[0];
  const Piece& shorter = pieces[1];
  const Piece& difference = pieces[2];
  const double error = longer.amount.Value() - shorter.amount.Value() - difference.amount.Value();
  Need(std::abs(error) < 1e-6, "the difference is wrong");

  CDElement model = NewModel("comparisonBarModel", pieces, fields, page.IsShown());
  model.barData = {UndividedBarText(longer, "light purple"), UndividedBarText(shorter, "light blue")};
  model.numberOfBars = 2;
  model.wholeLabelsAfterModel = true;
  model.labelData = {DifferenceText(difference)};
  page.AddModel(line, model, CheckComparison);
}
LESSON_WORD(ScrollingPage, AddComparison, "compare: How many more? | 9 - 5 = ?4 | 5, 14")

}  // namespace
}  // namespace lessons::scrolling
