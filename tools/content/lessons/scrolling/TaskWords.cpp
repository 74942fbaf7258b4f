// Words for tasks with options or tiles, which are marked as a whole: choosing, ordering, joining and sorting.
#include <algorithm>
#include <set>

#include "Amount.h"
#include "ScrollingPage.h"

namespace lessons::scrolling {
namespace {

using namespace PageMetrics;

void NeedDifferent(const std::vector<std::string>& tiles) {
  Need(std::set(tiles.begin(), tiles.end()).size() == tiles.size(), "two tiles or options are the same");
}

int Tallest(const std::vector<Block>& blocks) { return std::ranges::max(blocks, {}, &Block::Height).Height(); }

void AddChoice(const WordLine& line, ScrollingPage& page) {
  constexpr int padding = 32, lowest = 136, maxContentHeight = 240;
  std::vector<std::string> options = page.Ask(line, 2, 6);
  std::vector<bool> isCorrect;
  for (std::string& option : options) {
    isCorrect.push_back(option.size() > 1 && option.starts_with('?'));
    if (isCorrect.back()) option = Trimmed(option.substr(1));
  }
  int marked = std::ranges::count(isCorrect, true), count = options.size();
  if (marked == 0) isCorrect[0] = true;
  Need(marked < count, "at least one option must be wrong");
  NeedDifferent(options);

  int columns = count == 2 || count == 4 ? 2 : 3, rows = count < 4 ? 1 : 2;
  auto blocks = TileBlocks(options, (pageWidth - (columns - 1) * gutter) / columns - 2 * padding, maxContentHeight);
  CDLayout layout{.type = "multipleChoice" + std::to_string(count), .shuffled = true, .requireAllCorrect = marked > 1};
  layout.height = rows * std::max(lowest, Tallest(blocks) + 2 * padding) + rows * gutter;
  for (int i = 0; i < count; i++) layout.frames.push_back({.elements = blocks[i].elements, .correct = isCorrect[i]});
  page.AddLayout(line, layout);
}
LESSON_WORD(ScrollingPage, AddChoice, "choice: Which is even? | 8 | 5 | 3")

// The layout has two rows of tiles, which are 150 high. They share the page's width, but are at most 280 wide.
void AddOrder(const WordLine& line, ScrollingPage& page) {
  constexpr int tileHeight = 150, widest = 280, gap = 16, padding = 12;
  std::vector<std::string> tiles = page.Ask(line, 3, 6);
  NeedDifferent(tiles);
  int count = tiles.size(), width = std::min(widest, (pageWidth - (count - 1) * gap) / count);
  CDLayout layout{.type = "ordering", .height = 2 * tileHeight + 96, .shuffled = true, .numberOfTiles = count};
  for (const Block& block : TileBlocks(tiles, width - 2 * padding, tileHeight - 2 * padding))
    layout.frames.push_back({.elements = block.elements, .order = int(layout.frames.size()) + 1});
  page.AddLayout(line, layout);
}
LESSON_WORD(ScrollingPage, AddOrder, "order: Smallest first. | 12 | 15 | 21")

void AddJoin(const WordLine& line, ScrollingPage& page) {
  constexpr int padding = 40, narrowest = 130;  // or the joining line would touch a short number
  std::vector<std::string> first, second;
  for (const std::string& pair : page.Ask(line, 2, 4)) {
    auto [one, other] = ReadPair(pair, " = ");
    first.push_back(one);
    second.push_back(other);
  }
  NeedDifferent(first);
  NeedDifferent(second);
  int pairs = first.size();
  first.insert(first.end(), second.begin(), second.end());

  bool across = line.word == "join";
  int downWidth = pairs == 4 ? 200 : 270, downHeight = pairs == 4 ? 166 : 210, downGap = pairs == 4 ? 60 : 85;
  auto blocks = across ? TileBlocks(first, 440, 130, true) : TileBlocks(first, downWidth - 24, downHeight - 32);
  for (Block& block : blocks) {
    if (across && block.Main().type != "image") block.Main().width = std::max(block.Main().width, narrowest);
  }
  CDLayout layout{.type = "joining", .isLayoutHorizontal = across, .shuffled = true, .numberOfPairs = pairs};
  layout.scaleTiles = layout.scaleBothColumnsEqually = across;
  layout.height = across ? pairs * (std::max(100, Tallest(blocks)) + padding + 16) : 2 * downHeight + downGap + 48;
  for (int i = 0; i < 2 * pairs; i++) {
    const char* otherGroup = i < pairs ? (across ? "Right" : "Bottom") : (across ? "Left" : "Top");
    layout.frames.push_back(
        {.elements = blocks[i].elements, .target = std::to_string(i % pairs + 1), .targetRow = otherGroup});
  }
  page.AddLayout(line, layout);
}
LESSON_WORD(ScrollingPage, AddJoin, "join: Find opposites. | hot = cold | up = down")
LESSON_WORD(ScrollingPage, AddJoin, "join down: Find opposites. | hot = cold | up = down")

void AddSort(const WordLine& line, ScrollingPage& page) {
  constexpr int titleHeight = 70, tileSpace = 104;
  bool across = line.word == "sort";
  std::vector<std::string> titles, tiles;
  std::vector<int> categories;
  int boxesHeight = 0;
  for (const std::string& category : page.Ask(line, 2, 3)) {
    auto [title, list] = ReadPair(category, ": ");
    std::vector<std::string> members = ReadList(list);
    NeedBetween("tiles of a group", members.size(), 1, across ? 7 : 5);
    tiles.insert(tiles.end(), members.begin(), members.end());
    categories.resize(tiles.size(), titles.size());
    titles.push_back(title);
    boxesHeight += std::max<int>(2, members.size()) * tileSpace + titleHeight + gutter;
  }
  NeedBetween("tiles", tiles.size(), 2, across ? 8 : 6);
  NeedDifferent(tiles);

  CDLayout layout{.type = "sorting", .isLayoutHorizontal = across, .shuffled = true, .scaleTiles = across};
  // Keep everything in view above the toolbox, even on wide screens. The page scales the boxes if they need more room.
  layout.height = across ? std::clamp(boxesHeight, 650, 760) : 450;
  layout.numberOfTopTiles = tiles.size();
  layout.numberOfBottomTiles = titles.size();
  auto blocks =
      !across ? TileBlocks(tiles, 150, 100) : TileBlocks(tiles, tiles.size() > 6 ? 200 : 420, 60, tiles.size() <= 6);
  for (size_t i = 0; i < tiles.size(); i++)
    layout.frames.push_back({.elements = blocks[i].elements, .categorySelected = categories[i]});
  for (const Block& title : TileBlocks(titles, across ? 420 : 320, titleHeight - 8, true))
    layout.frames.push_back({title.elements});
  page.AddLayout(line, layout);
}
LESSON_WORD(ScrollingPage, AddSort, "sort: Sort them. | Nouns: cat, hat | Verbs: run")
LESSON_WORD(ScrollingPage, AddSort, "sort down: Sort them. | Nouns: cat, hat | Verbs: run")

}  // namespace
}  // namespace lessons::scrolling
