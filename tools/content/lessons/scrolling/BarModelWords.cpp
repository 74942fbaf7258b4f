// Words for bar models: a whole and its parts, and two bars to compare.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Amount.h"
#include "ScrollingPage.h"
#include "engine/values/Chars.h"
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

// The fields of the record's rows, as in CEBarModel. Those without a name here are always 0.
struct BarField {
  static constexpr size_t value = 0, isVisible = 1, isAsked = 2, colour = 3, label = 4;
  static constexpr size_t partCount = 5;  // a bar can be divided into parts, but a part can't
  static constexpr size_t countForPart = 7, countForBar = 8;
};
struct LabelField {
  static constexpr size_t value = 0, startPoint = 1, isAsked = 2, label = 3;
  static constexpr size_t hasBracket = 4;  // only in comparisons
  static constexpr size_t countForParts = 6, countForComparison = 8;
};

using Row = std::vector<std::string>;

std::string AsText(const Row& row) { return Chars::Join(row, ","); }

Row BarRow(const Piece& piece, const char* colour, size_t fieldCount) {
  Row row(fieldCount, "0");
  row[BarField::value] = piece.Value();
  row[piece.isAsked ? BarField::isAsked : BarField::isVisible] = "1";
  row[BarField::colour] = colour;
  row[BarField::label] = piece.Label();
  return row;
}

Row LabelRow(const Piece& piece, size_t fieldCount) {
  Row row(fieldCount, "0");
  row[LabelField::value] = piece.Value();
  row[LabelField::isAsked] = piece.isAsked ? "1" : "0";
  row[LabelField::label] = piece.Label();
  return row;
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
    model.partData.push_back(AsText(BarRow(part, colour, BarField::countForPart)));
    sum += part.amount.Value();
  }
  Need(std::abs(sum - whole.amount.Value()) < 1e-6, "the parts do not add up to the whole");
  model.numberOfParts = parts.size();
  model.labelData = {AsText(LabelRow(whole, LabelField::countForParts))};
  page.AddModel(line, model, CheckParts);
}
LESSON_WORD(ScrollingPage, AddParts, "parts: Find the part. | 3 + ?5 = 8 | 2, 4")

void CheckComparison(const CDElement& model) {
  NeedBetween("bars", model.barData.size(), 2, 3);
  for (const std::string& written : model.barData) {
    const Row row = SplitAt(written, ",");
    Need(row.size() >= BarField::countForBar, "a row of barData must have eight values");
    const bool isAsked = row[BarField::isAsked] == "1";
    Need(!isAsked || ReadWhole(row[BarField::partCount]) <= 1, "a bar to find cannot have several parts");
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

  const auto undividedBar = [](const Piece& piece, const char* colour) {
    Row row = BarRow(piece, colour, BarField::countForBar);
    row[BarField::partCount] = "1";
    return AsText(row);
  };
  Row bracket = LabelRow(difference, LabelField::countForComparison);
  bracket[LabelField::startPoint] = "1";  // begins where the second bar ends
  bracket[LabelField::hasBracket] = "1";

  CDElement model = NewModel("comparisonBarModel", pieces, fields, page.IsShown());
  model.barData = {undividedBar(longer, "light purple"), undividedBar(shorter, "light blue")};
  model.numberOfBars = 2;
  model.wholeLabelsAfterModel = true;
  model.labelData = {AsText(bracket)};
  page.AddModel(line, model, CheckComparison);
}
LESSON_WORD(ScrollingPage, AddComparison, "compare: How many more? | 9 - 5 = ?4 | 5, 14")

}  // namespace
}  // namespace lessons::scrolling
