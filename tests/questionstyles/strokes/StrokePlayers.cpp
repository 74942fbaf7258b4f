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
    Cut(ParseFloat(row.b.substr(0, row.b.find('|'))) + 30);
    return true;
  }
  void Cut(float angle) {
    const Vec2 end = Transform::Of({}, angle, {1, 1}).Point({0, 240});
    hand->Stroke({{*Shown("drawingCanvas"), end}, {*Shown("drawingCanvas"), -end}});
  }
};
STYLE_PLAYER(ChopPlayer, "chop")

class GridPlayer : public StylePlayer {
  using Item = std::vector<Vec2>;

  void AnswerRight() override {
    for (const Item& item : ItemsOf(row.a)) Draw(item);
    hand->Wait(1.6);
  }
  bool AnswerWrong() override {
    const Item wrong = WrongItem();
    for (int left = std::clamp(ParseInt(row.d.substr(0, row.d.find('|'))), 1, 9); left > 0; --left) {
      hand->Wait(0.5);  // or it would count as a double tap
      Draw(wrong);
    }
    return true;
  }

  static std::vector<Item> ItemsOf(const std::string& field) {
    std::vector<Item> items;
    for (const std::string& entry : Chars::Split(field, "|")) {
      const auto numbers = Chars::Split(Pattern("[^0-9,]").Replace(entry, ""), ",");
      Item& item = items.emplace_back();
      for (size_t i = 1; i < numbers.size(); i += 2) item.emplace_back(ParseInt(numbers[i - 1]), ParseInt(numbers[i]));
    }
    return items;
  }

  Item WrongItem() const {
    const std::vector<Item> taken = ItemsOf(row.a + "|" + row.b);
    for (int i = 0; i < 64; ++i) {
      Item item = {Vec2(2 + i % 8, 1 + i / 8)};
      if (!row.d.contains("points")) item.push_back({10, 8});
      if (std::ranges::none_of(taken, [&](const Item& other) { return std::ranges::is_permutation(item, other); }))
        return item;
    }
    throw std::runtime_error("everything is right");
  }

  void Draw(const Item& item) {
    auto at = [&](Vec2 point) { return Shown("sheet")->LocalToCanvas().Point(point * 70); };
    item.size() == 2 ? hand->Drag(at(item[0]), at(item[1])) : hand->Tap(at(item.at(0)));
  }
};
STYLE_PLAYER(GridPlayer, "grid")

class HighlightPlayer : public StylePlayer {
  void AnswerRight() override {
    Press("resetButton");
    for (const Letter& letter : Letters())
      if (letter.isWanted) hand->Tap(letter.middle);
    PressDone();
  }
  bool AnswerWrong() override {
    if (!row.a.contains('{')) return false;
    const std::vector<Letter> letters = Letters();
    auto other = std::ranges::find(letters, false, &Letter::isWanted);
    if (other == letters.end()) return false;
    Press("resetButton");
    hand->Tap(other->middle);
    PressDone();
    return true;
  }

  struct Letter {
    Vec2 middle;
    bool isWanted;
  };
  // Returns all letters except spaces.
  std::vector<Letter> Letters() const {
    std::vector<Letter> letters;
    const Ref<Text> paragraph = Shown("paragraph")->Get<Text>();
    size_t place = 0;
    bool isWanted = false;
    for (char32_t code : Chars::ToCodePoints(Chars::ReplaceAll(Pattern(R"([\[\]])").Replace(row.a, ""), "\\n", "\n"))) {
      if (code == '{' || code == '}') {
        isWanted = code == '{';
        continue;
      }
      const Vec2 middle = paragraph->Layout().Characters().at(place++).box.Centre();
      if (code != ' ' && code != '\n') letters.push_back({paragraph->object->LocalToCanvas().Point(middle), isWanted});
    }
    return letters;
  }
};
STYLE_PLAYER(HighlightPlayer, "highlight")

}  // namespace
