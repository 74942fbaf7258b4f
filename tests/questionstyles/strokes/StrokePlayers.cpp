#include "core/helpers/StringExtensions.h"
#include "engine/text/Text.h"
#include "engine/values/Pattern.h"
#include "questionstyles/StylePlayer.h"

namespace {

class ChopPlayer : public StylePlayer {
  void AnswerRight() override {
    for (const std::string& angle : Chars::Split(row.b, "|")) {
      Cut(ParseFloat(angle));
      hand->Wait(1.6);
    }
  }
  bool AnswerWrong() override {
    const float firstAngle = ParseFloat(row.b.substr(0, row.b.find('|')));
    Cut(firstAngle + 30);
    return true;
  }
  void Cut(float angle) {
    const Vec2 end = Transform::Of({}, angle, {1, 1}).Point({0, 240});
    hand->Stroke({{*Shown("drawingCanvas"), end}, {*Shown("drawingCanvas"), -end}});
  }
};
STYLE_PLAYER(ChopPlayer, "chop")

class GridPlayer : public StylePlayer {
  using Item = std::vector<Vec2>;  // a point or a line, in columns and rows

  void AnswerRight() override {
    for (const Item& item : ItemsOf(row.a)) Draw(item);
    hand->Wait(1.6);
  }
  // The row says how many mistakes make a wrong answer.
  bool AnswerWrong() override {
    const int mistakes = std::clamp(ParseInt(row.d.substr(0, row.d.find('|'))), 1, 9);
    const Item wrong = WrongItem();
    for (int i = 0; i < mistakes; ++i) {
      hand->Wait(0.5);  // or it would count as a double tap
      Draw(wrong);
    }
    return true;
  }

  // Reads "(1,1),(3,2)|(5,5)", a line and a point.
  static std::vector<Item> ItemsOf(const std::string& field) {
    std::vector<Item> items;
    for (const std::string& entry : Chars::Split(field, "|")) {
      const auto numbers = Chars::Split(Pattern("[^0-9,]").Replace(entry, ""), ",");
      Item& item = items.emplace_back();
      for (size_t i = 1; i < numbers.size(); i += 2) item.emplace_back(ParseInt(numbers[i - 1]), ParseInt(numbers[i]));
    }
    return items;
  }

  // Returns an item that's neither asked for nor printed.
  Item WrongItem() const {
    constexpr int columns = 8, rows = 8;
    const std::vector<Item> taken = ItemsOf(row.a + "|" + row.b);
    for (int i = 0; i < columns * rows; ++i) {
      Item item = {Vec2(2 + i % columns, 1 + i / columns)};
      if (!row.d.contains("points")) item.push_back({10, 8});
      auto isSame = [&](const Item& other) { return std::ranges::is_permutation(item, other); };
      if (std::ranges::none_of(taken, isSame)) return item;
    }
    throw std::runtime_error("everything is right");
  }

  void Draw(const Item& item) {
    constexpr float cellSize = 70;
    auto onSheet = [&](Vec2 point) { return Shown("sheet")->LocalToCanvas().Point(point * cellSize); };
    if (item.size() == 2) hand->Drag(onSheet(item[0]), onSheet(item[1]));
    else hand->Tap(onSheet(item.at(0)));
  }
};
STYLE_PLAYER(GridPlayer, "grid")

class HighlightPlayer : public StylePlayer {
  void AnswerRight() override {
    Press("resetButton");
    for (const Letter& letter : Letters()) {
      if (letter.isWanted) hand->Tap(letter.middle);
    }
    PressDone();
  }
  bool AnswerWrong() override {
    if (!row.a.contains('{')) return false;
    const std::vector<Letter> letters = Letters();
    const auto unwanted = std::ranges::find(letters, false, &Letter::isWanted);
    if (unwanted == letters.end()) return false;
    Press("resetButton");
    hand->Tap(unwanted->middle);
    PressDone();
    return true;
  }

  struct Letter {
    Vec2 middle;
    bool isWanted;
  };
  // Returns all letters except spaces. In the row, those to highlight are in braces.
  std::vector<Letter> Letters() const {
    const std::string withoutBrackets = Pattern(R"([\[\]])").Replace(row.a, "");
    const std::string text = Chars::ReplaceAll(withoutBrackets, "\\n", "\n");
    const Ref<Text> paragraph = Shown("paragraph")->Get<Text>();
    std::vector<Letter> letters;
    size_t index = 0;
    bool isWanted = false;
    for (char32_t code : Chars::ToCodePoints(text)) {
      if (code == '{' || code == '}') {
        isWanted = code == '{';
        continue;
      }
      const Vec2 middle = paragraph->Layout().Characters().at(index).box.Centre();
      ++index;
      const bool isSpace = code == ' ' || code == '\n';
      if (!isSpace) letters.push_back({paragraph->object->LocalToCanvas().Point(middle), isWanted});
    }
    return letters;
  }
};
STYLE_PLAYER(HighlightPlayer, "highlight")

}  // namespace
