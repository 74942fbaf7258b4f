#include "engine/values/Chars.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/parts/TileStyle.h"

namespace {

class TilePlayer : public StylePlayer {
 protected:
  bool HasKeyboard() const override { return true; }

  void TakeAllOut() {
    for (const Ref<DragTile>& tile : AllShown<DragTile>()) {
      if (!tile->IsAtHome()) Move(*tile);
    }
  }
  void PutIn(const std::string& value) {
    auto isNext = [&](const DragTile& tile) { return tile.IsAtHome() && tile.value == value; };
    Move(*Shown<DragTile>("tile " + value, isNext));
  }

 private:
  void Move(const DragTile& tile) {
    Press(*tile.object);
    hand->Settle();
  }
};

class OrderingPlayer : public TilePlayer {
  void AnswerRight() override { Lay(Order()); }
  bool AnswerWrong() override {
    std::vector<std::string> order = Order();
    std::ranges::next_permutation(order);
    const bool areAllTheSame = order == Order();
    if (areAllTheSame) return false;
    Lay(order);
    return true;
  }

  std::vector<std::string> Order() const {
    std::vector<std::string> order = {row.a, row.b, row.c, row.d};
    std::erase_if(order, [](const std::string& field) { return field.find_first_not_of("| ") == field.npos; });
    return order;
  }
  void Lay(const std::vector<std::string>& order) {
    TakeAllOut();
    for (const std::string& value : order) PutIn(value);
  }
};
STYLE_PLAYER(OrderingPlayer, "ordering", "copy")

class LetterTilesPlayer : public TilePlayer {
  void AnswerRight() override { Spell(Word()); }
  bool AnswerWrong() override {
    if (Chars::Length(Word()) == 1) return false;  // Done is disabled while no tile is placed
    Spell(Chars::Part(Word(), 0, Chars::Length(Word()) - 1));
    return true;
  }

  std::string Word() const { return row.StyleCode() == "add" ? row.a.substr(row.a.rfind('|') + 1) : row.question; }
  void Spell(const std::string& word) {
    if (ByKeyboard()) DeleteAll();
    else TakeAllOut();
    hand->Settle();
    for (char32_t code : Chars::ToCodePoints(word)) {
      const std::string letter = Chars::FromCodePoint(code);
      if (ByKeyboard()) hand->Type(letter);
      else PutIn(letter);
    }
    hand->Settle();
    PressDone();
  }
  void DeleteAll() {
    const size_t maxLetters = AllShown<DragTile>().size();
    for (size_t presses = 0; presses < maxLetters; ++presses) hand->PressKey(Key::Backspace);
  }
};
STYLE_PLAYER(LetterTilesPlayer, "anat", "anatwe", "add")

}  // namespace
