#include "engine/values/Chars.h"
#include "questionstyles/StylePlayer.h"
#include "ui/keys/GestureRecogniser.h"

namespace {

class OperationPlayer : public StylePlayer {
  void AnswerRight() override { Answer(Result()); }
  bool AnswerWrong() override {
    std::string number = Result();
    number.at(number.size() - 1) = number.ends_with('1') ? '2' : '1';
    Answer(number);
    return true;
  }

  // Returns the rows that the child may fill in. In a division, the first is the result and the last the remainder. In
  // all others, the last is the result.
  std::vector<std::string> Rows() const { return Chars::Split(Chars::ReplaceAll(row.a, "|HELP", ""), "|"); }
  bool IsDivision() const { return Chars::Trim(row.c) == "/"; }
  std::string Result() const {
    const std::vector<std::string> rows = Rows();
    std::string number = Chars::Trim(IsDivision() ? rows.at(0) : rows.at(rows.size() - 1));
    if (row.StyleCode() == "operation") std::erase(number, '.');  // the point is printed
    return number;
  }
  int Remainder() const {
    const std::vector<std::string> rows = Rows();
    return IsDivision() && rows.size() > 1 ? std::stoi(rows.back()) : 0;
  }

  void Answer(const std::string& number) {
    FillLastCells(number);
    if (Remainder() != 0) FillRemainder();
    PressDone();
  }
  // Fills the cells that accept handwriting, from the right.
  void FillLastCells(const std::string& number) {
    auto cells = AllShown<GestureRecogniser>();
    std::erase_if(cells, [](const auto& cell) { return cell->object->name == "Remainder"; });
    for (size_t i = 1; i <= number.size(); ++i) {
      Press(*cells.at(cells.size() - i)->object);
      TypeOnKeypad(number.substr(number.size() - i, 1));
    }
  }
  void FillRemainder() {
    if (!IsShown("Remainder")) Press("remainderButton");
    Press("Remainder");
    DeleteOnKeypad(2);
    TypeOnKeypad(std::to_string(Remainder()));
  }
};
STYLE_PLAYER(OperationPlayer, "operation", "operationusa")

}  // namespace
