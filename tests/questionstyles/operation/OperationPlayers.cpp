#include "engine/values/Chars.h"
#include "questionstyles/StylePlayer.h"
#include "ui/keys/GestureRecogniser.h"

namespace {

class OperationPlayer : public StylePlayer {
  void AnswerRight() override { Answer(false); }
  bool AnswerWrong() override {
    Answer(true);
    return true;
  }

  // Fills the cells that accept handwriting, from the right. A mistake goes into the last digit.
  void Answer(bool makesMistake) {
    const std::vector<std::string> parts = Chars::Split(Chars::ReplaceAll(row.a, "|HELP", ""), "|");
    const bool isDivision = Chars::Trim(row.c) == "/";
    std::string number = Chars::Trim(isDivision ? parts.at(0) : parts.at(parts.size() - 1));
    if (row.StyleCode() == "operation") std::erase(number, '.');  // the point is printed
    if (makesMistake) number.at(number.size() - 1) = number.ends_with('1') ? '2' : '1';

    auto cells = AllShown<GestureRecogniser>();
    std::erase_if(cells, [](const auto& cell) { return cell->object->name == "Remainder"; });
    for (size_t i = 1; i <= number.size(); ++i) {
      Press(*cells.at(cells.size() - i)->object);
      TypeOnKeypad(number.substr(number.size() - i, 1));
    }
    if (isDivision && parts.size() > 1 && std::stoi(parts.back()) != 0) {
      if (!IsShown("Remainder")) Press("remainderButton");
      Press("Remainder");
      DeleteOnKeypad(2);
      TypeOnKeypad(std::to_string(std::stoi(parts.back())));
    }
    PressDone();
  }
};
STYLE_PLAYER(OperationPlayer, "operation", "operationusa")

}  // namespace
