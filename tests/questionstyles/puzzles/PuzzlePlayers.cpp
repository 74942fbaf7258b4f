#include <map>

#include "core/Util.h"
#include "engine/text/Text.h"
#include "engine/values/Chars.h"
#include "engine/values/culture/Culture.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/puzzles/QSWordSearch.h"
#include "ui/DraggablePiece.h"

namespace {

// Returns what a tile shows, written as in the row's fields. Several things are separated by commas.
std::string SeenOn(const SceneObject& tile) {
  std::vector<std::string> contents;
  for (const Ref<Graphic>& graphic : tile.GetAllInSubtree<Graphic>()) {
    const auto label = graphic->object->Get<TextGraphic>();
    if (graphic->object->name == "picture") contents.push_back("#" + graphic->ShownPicture().name);
    else if (label) contents.push_back(label->GetText());
  }
  return Chars::Join(contents, ",");
}

bool ShowsValue(const SceneObject& tile, const std::string& value) {
  std::vector<std::string> items = Chars::Split(value, ",");
  for (std::string& item : items) {
    if (item.contains("{{")) item = Util::ParseForFormulaText(item);
  }
  return SeenOn(tile) == Chars::Join(items, ",");
}

class MatchPlayer : public StylePlayer {
  void AnswerRight() override {
    for (int pairs = 0; pairs < 4; ++pairs) DropFirstHalf(/*onPartner=*/true);
  }
  bool AnswerWrong() override { return DropFirstHalf(/*onPartner=*/false); }

  // Drops the first half that has no partner yet onto another one. Returns false if there's none to drop it on.
  bool DropFirstHalf(bool onPartner) {
    std::vector<Ref<DraggablePiece>> loose = AllShown<DraggablePiece>();
    std::erase_if(loose, [](const Ref<DraggablePiece>& piece) { return !piece->IsEnabled(); });
    for (size_t i = 1; i < loose.size(); ++i) {
      const bool isPartner = SeenOn(*loose[0]->object) == SeenOn(*loose[i]->object);
      if (isPartner != onPartner) continue;
      hand->Drag(loose[0], loose[i]);
      hand->Wait(0.1);
      return true;
    }
    return false;
  }
};
STYLE_PLAYER(MatchPlayer, "match")

class MazePlayer : public StylePlayer {
  void AnswerRight() override { Draw(Path()); }
  bool AnswerWrong() override {
    std::vector<int> backwards = Path();
    std::ranges::reverse(backwards);
    Draw(backwards);
    return true;
  }

  // Finds the path's cells in ascending order. This works because the path only goes right and up, and no other tile
  // shows what's next on it.
  std::vector<int> Path() const {
    const std::vector<std::string> contents = ContentsOfPath();
    std::vector<int> path;
    for (int cell = 1; path.size() < contents.size(); ++cell) {
      const bool isNext = ShowsValue(*Shown("Tile" + std::to_string(cell)), contents[path.size()]);
      if (isNext) path.push_back(cell);
    }
    return path;
  }
  std::vector<std::string> ContentsOfPath() const {
    if (row.StyleCode() != "mazespell") return Chars::Split(row.b, "|");
    constexpr int maxLetters = 8;
    const std::string word = Culture::Invariant().Upper(Chars::Part(row.question, 0, maxLetters));
    std::vector<std::string> letters;
    for (char32_t code : Chars::ToCodePoints(word)) letters.push_back(Chars::FromCodePoint(code));
    return letters;
  }

  void Draw(const std::vector<int>& path) {
    hand->Press(Shown("Tile" + std::to_string(path.at(0))));
    for (size_t i = 1; i < path.size(); ++i) hand->MoveTo(Shown("Tile" + std::to_string(path[i])));
    hand->Release();
  }
};
STYLE_PLAYER(MazePlayer, "maze", "mazespell")

class WordSearchPlayer : public StylePlayer {
  using Line = std::vector<Ref<SceneObject>>;
  using Board = std::map<std::pair<int, int>, Ref<SceneObject>>;  // by row and column

  void AnswerRight() override {
    const Line line = Search();
    Answer(line.front(), line.back());
    hand->Wait(0.3);
  }
  bool AnswerWrong() override {
    const Line line = Search();
    if (line.size() < 3) return false;
    Answer(line[0], line[1]);
    return true;
  }

  void Answer(const Ref<SceneObject>& first, const Ref<SceneObject>& last) {
    Press("resetButton");
    hand->Stroke({first, last});
    PressDone();
  }

  // Returns the tiles with the word.
  Line Search() const {
    const std::string word = BuildSettings::Instance->productId == Constants::SPELL ? row.question : row.a;
    Board board;
    for (const Ref<QSWordSearchTile>& tile : AllShown<QSWordSearchTile>()) {
      board[{tile->cell.row, tile->cell.column}] = tile->object;
    }
    for (const auto& [start, unused] : board) {
      for (const std::pair<int, int> step : {std::pair{0, 1}, {1, 0}, {1, 1}, {-1, 1}}) {
        const Line line = ReadWord(board, word, start, step);
        if (!line.empty()) return line;
      }
    }
    throw std::runtime_error("the player cannot find " + word);
  }

  // Returns an empty line if the tiles from `start` on don't show the word.
  static Line ReadWord(const Board& board, const std::string& word, std::pair<int, int> start,
                       std::pair<int, int> step) {
    Line line;
    std::string text;
    for (auto cell = start; board.contains(cell) && word.starts_with(text);) {
      line.push_back(board.at(cell));
      text += SeenOn(*line.back());
      if (text == word) return line;
      cell = {cell.first + step.first, cell.second + step.second};
    }
    return {};
  }
};
STYLE_PLAYER(WordSearchPlayer, "ws")

class TimerPlayer : public StylePlayer {
  void AnswerRight() override { Choose(0); }
  bool AnswerWrong() override {
    Choose(1);
    return true;
  }

  void Choose(int option) {
    if (IsShown("revealButton")) Press("revealButton");
    for (int waits = 0; waits < 5 && !IsShown("mcStage"); ++waits) hand->Settle();
    const std::string value = Chars::Split(row.b, "|").at(option);
    Press(*Shown<AnswerBox>(value, [&](const AnswerBox& tile) { return ShowsValue(*tile.object, value); })->object);
  }
};
STYLE_PLAYER(TimerPlayer, "timer")

}  // namespace
