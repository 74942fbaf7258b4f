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
  std::vector<std::string> things;
  for (const Ref<Graphic>& part : tile.GetAllInSubtree<Graphic>()) {
    if (part->object->name == "picture") things.push_back("#" + part->ShownPicture().name);
    else if (auto label = part->object->Get<TextGraphic>()) things.push_back(label->GetText());
  }
  return Chars::Join(things, ",");
}

bool ShowsValue(const SceneObject& tile, const std::string& value) {
  std::vector<std::string> items = Chars::Split(value, ",");
  for (std::string& item : items)
    if (item.contains("{{")) item = Util::ParseForFormulaText(item);
  return SeenOn(tile) == Chars::Join(items, ",");
}

class MatchPlayer : public StylePlayer {
  void AnswerRight() override {
    for (int pairs = 0; pairs < 4; ++pairs) DropOnOther(true);
  }
  bool AnswerWrong() override { return DropOnOther(false); }

  bool DropOnOther(bool partner) {
    std::vector<Ref<DraggablePiece>> loose = AllShown<DraggablePiece>();
    std::erase_if(loose, [](const Ref<DraggablePiece>& piece) { return !piece->IsEnabled(); });
    for (size_t i = 1; i < loose.size(); ++i) {
      if ((SeenOn(*loose[0]->object) == SeenOn(*loose[i]->object)) != partner) continue;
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
    std::vector<std::string> contents = Chars::Split(row.b, "|");
    if (row.StyleCode() == "mazespell") {
      contents.clear();
      for (char32_t code : Chars::ToCodePoints(Culture::Invariant().Upper(Chars::Part(row.question, 0, 8))))
        contents.push_back(Chars::FromCodePoint(code));
    }
    std::vector<int> path;
    for (int cell = 1; path.size() < contents.size(); ++cell)
      if (ShowsValue(*Shown("Tile" + std::to_string(cell)), contents[path.size()])) path.push_back(cell);
    return path;
  }

  void Draw(const std::vector<int>& path) {
    hand->Press(Shown("Tile" + std::to_string(path.at(0))));
    for (size_t i = 1; i < path.size(); ++i) hand->MoveTo(Shown("Tile" + std::to_string(path[i])));
    hand->Release();
  }
};
STYLE_PLAYER(MazePlayer, "maze", "mazespell")

class WordSearchPlayer : public StylePlayer {
  void AnswerRight() override {
    const std::vector<Ref<SceneObject>> line = Search();
    Answer(line.front(), line.back());
    hand->Wait(0.3);
  }
  bool AnswerWrong() override {
    const std::vector<Ref<SceneObject>> line = Search();
    if (line.size() < 3) return false;
    Answer(line[0], line[1]);
    return true;
  }

  void Answer(const Ref<SceneObject>& first, const Ref<SceneObject>& last) {
    Press("resetButton");
    hand->Stroke({first, last});
    PressDone();
  }

  std::vector<Ref<SceneObject>> Search() const {
    const std::string word = BuildSettings::Instance->productId == Constants::SPELL ? row.question : row.a;
    std::map<std::pair<int, int>, Ref<SceneObject>> board;
    for (const Ref<QSWordSearchTile>& tile : AllShown<QSWordSearchTile>())
      board[{tile->cell.row, tile->cell.column}] = tile->object;
    for (const auto& [first, unused] : board) {
      for (auto [down, right] : {std::pair{0, 1}, {1, 0}, {1, 1}, {-1, 1}}) {
        std::vector<Ref<SceneObject>> line;
        std::string read;
        for (auto at = first; board.contains(at) && word.starts_with(read); at.first += down, at.second += right) {
          line.push_back(board.at(at));
          if ((read += SeenOn(*line.back())) == word) return line;
        }
      }
    }
    throw std::runtime_error("the player cannot find " + word);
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
