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
  constexpr int padding = 32;
  constexpr int minOptionHeight = 136;
  constexpr int maxContentHeight = 240;
  std::vector<std::string> options = page.Ask(line, 2, 6);
  std::vector<bool> isCorrect;
  for (std::string& option : options) {
    const bool isMarked = option.size() > 1 && option.starts_with('?');
    if (isMarked) option = Trimmed(option.substr(1));
    isCorrect.push_back(isMarked);
  }
  const int count = options.size();
  const int marked = std::ranges::count(isCorrect, true);
  if (marked == 0) isCorrect[0] = true;
  Need(marked < count, "at least one option must be wrong");
  NeedDifferent(options);

  const int columns = count == 2 || count == 4 ? 2 : 3;
  const int rows = count < 4 ? 1 : 2;
  const int optionWidth = (pageWidth - (columns - 1) * gutter) / columns;
  const auto blocks = TileBlocks(options, optionWidth - 2 * padding, maxContentHeight);
  const int optionHeight = std::max(minOptionHeight, Tallest(blocks) + 2 * padding);
  CDLayout layout{.type = "multipleChoice" + std::to_string(count), .shuffled = true, .requireAllCorrect = marked > 1};
  layout.height = rows * (optionHeight + gutter);
  for (int i = 0; i < count; i++) layout.frames.push_back({.elements = blocks[i].elements, .correct = isCorrect[i]});
  page.AddLayout(line, layout);
}
LESSON_WORD(ScrollingPage, AddChoice, "choice: Which is even? | 8 | 5 | 3")

// The layout has two rows of tiles, which are 150 high. They share the page's width, but are at most 280 wide.
void AddOrder(const WordLine& line, ScrollingPage& page) {
  constexpr int tileHeight = 150;
  constexpr int marginsOfRows = 16 + 56 + 24;  // above, between and below the rows
  constexpr int maxWidth = 280;
  constexpr int gap = 16;
  constexpr int padding = 12;
  const std::vector<std::string> tiles = page.Ask(line, 3, 6);
  NeedDifferent(tiles);
  const int count = tiles.size();
  const int width = std::min(maxWidth, (pageWidth - (count - 1) * gap) / count);
  CDLayout layout{
      .type = "ordering", .height = 2 * tileHeight + marginsOfRows, .shuffled = true, .numberOfTiles = count};
  for (const Block& block : TileBlocks(tiles, width - 2 * padding, tileHeight - 2 * padding))
    layout.frames.push_back({.elements = block.elements, .order = int(layout.frames.size()) + 1});
  page.AddLayout(line, layout);
}
LESSON_WORD(ScrollingPage, AddOrder, "order: Smallest first. | 12 | 15 | 21")

struct TilesToJoin {
  std::vector<Block> blocks;
  int layoutHeight;
};

// The page makes all tiles as high as the highest one (CLJoining::SetFrameSizes).
TilesToJoin TilesToJoinAcross(const std::vector<std::string>& tiles, int pairs) {
  constexpr int maxWidth = 440;
  constexpr int maxHeight = 130;
  constexpr int minWidth = 130;  // or the joining line would touch a short number
  constexpr int minHeight = 100;
  constexpr int padding = 40;
  constexpr int gap = 16;
  std::vector<Block> blocks = TileBlocks(tiles, maxWidth, maxHeight, /*withSpeaker=*/true);
  for (Block& block : blocks) {
    CDElement& content = block.Main();
    if (content.type != "image") content.width = std::max(content.width, minWidth);
  }
  const int tileHeight = std::max(minHeight, Tallest(blocks)) + padding;
  return {blocks, pairs * (tileHeight + gap)};
}

// The page has fixed sizes for these tiles, and for the gap between their two rows (CLJoining::SizeTilesInRows).
TilesToJoin TilesToJoinDown(const std::vector<std::string>& tiles, int pairs) {
  constexpr int marginsAtSides = 24;
  constexpr int marginsAboveAndBelow = 32;
  constexpr int aroundTheRows = 48;
  const bool areMany = pairs == 4;
  const int width = areMany ? 200 : 270;
  const int height = areMany ? 166 : 210;
  const int gap = areMany ? 60 : 85;
  return {.blocks = TileBlocks(tiles, width - marginsAtSides, height - marginsAboveAndBelow),
          .layoutHeight = 2 * height + gap + aroundTheRows};
}

void AddJoin(const WordLine& line, ScrollingPage& page) {
  std::vector<std::string> firsts;
  std::vector<std::string> seconds;
  for (const std::string& pair : page.Ask(line, 2, 4)) {
    const auto [first, second] = ReadPair(pair, " = ");
    firsts.push_back(first);
    seconds.push_back(second);
  }
  NeedDifferent(firsts);
  NeedDifferent(seconds);
  std::vector<std::string> tiles = firsts;
  tiles.insert(tiles.end(), seconds.begin(), seconds.end());

  const int pairs = firsts.size();
  const bool isAcross = line.word == "join";
  const auto [blocks, height] = isAcross ? TilesToJoinAcross(tiles, pairs) : TilesToJoinDown(tiles, pairs);
  CDLayout layout{
      .type = "joining", .height = height, .isLayoutHorizontal = isAcross, .shuffled = true, .numberOfPairs = pairs};
  layout.scaleTiles = isAcross;
  layout.scaleBothColumnsEqually = isAcross;

  const char* const firstGroup = isAcross ? "Left" : "Top";
  const char* const secondGroup = isAcross ? "Right" : "Bottom";
  for (int i = 0; i < 2 * pairs; i++) {
    const char* const otherGroup = i < pairs ? secondGroup : firstGroup;
    layout.frames.push_back(
        {.elements = blocks[i].elements, .target = std::to_string(i % pairs + 1), .targetRow = otherGroup});
  }
  page.AddLayout(line, layout);
}
LESSON_WORD(ScrollingPage, AddJoin, "join: Find opposites. | hot = cold | up = down")
LESSON_WORD(ScrollingPage, AddJoin, "join down: Find opposites. | hot = cold | up = down")

struct SortingGroup {
  std::string title;
  std::vector<std::string> tiles;
};

// Reads groups such as "Nouns: cat, hat".
std::vector<SortingGroup> ReadGroups(const std::vector<std::string>& written, int maxTilesPerGroup) {
  std::vector<SortingGroup> groups;
  for (const std::string& group : written) {
    const auto [title, list] = ReadPair(group, ": ");
    groups.push_back({title, ReadList(list)});
    NeedBetween("tiles of a group", groups.back().tiles.size(), 1, maxTilesPerGroup);
  }
  return groups;
}

constexpr int sortingTitleHeight = 70;

// More than six tiles need two columns, in which there's no room for speaker buttons.
std::vector<Block> TilesToSortAcross(const std::vector<std::string>& tiles) {
  const bool hasTwoColumns = tiles.size() > 6;
  return TileBlocks(tiles, hasTwoColumns ? 200 : 420, 60, /*withSpeaker=*/!hasTwoColumns);
}

// Keeps everything in view above the toolbox, even on wide screens. The page scales the boxes if they need more room.
int HeightToSortAcross(const std::vector<SortingGroup>& groups) {
  constexpr int minHeight = 650;
  constexpr int maxHeight = 760;
  constexpr int tileSpace = 104;
  int boxesHeight = 0;
  for (const SortingGroup& group : groups) {
    const int tileSpaces = std::max<int>(2, group.tiles.size());
    boxesHeight += sortingTitleHeight + tileSpaces * tileSpace + gutter;
  }
  return std::clamp(boxesHeight, minHeight, maxHeight);
}

// In "sort", the boxes are on the right of the tiles, and grow in height. In "sort down", they're below the tiles.
void AddSort(const WordLine& line, ScrollingPage& page) {
  struct Limits {
    int maxTilesPerGroup, maxTiles;  // as in SortingBox and CLSorting
    int maxTitleWidth;
  };
  const bool isAcross = line.word == "sort";
  const Limits limits = isAcross ? Limits{.maxTilesPerGroup = 7, .maxTiles = 8, .maxTitleWidth = 420}
                                 : Limits{.maxTilesPerGroup = 5, .maxTiles = 6, .maxTitleWidth = 320};
  const std::vector<SortingGroup> groups = ReadGroups(page.Ask(line, 2, 3), limits.maxTilesPerGroup);
  std::vector<std::string> titles;
  std::vector<std::string> tiles;
  std::vector<int> groupOfTile;
  for (const SortingGroup& group : groups) {
    tiles.insert(tiles.end(), group.tiles.begin(), group.tiles.end());
    groupOfTile.resize(tiles.size(), titles.size());
    titles.push_back(group.title);
  }
  NeedBetween("tiles", tiles.size(), 2, limits.maxTiles);
  NeedDifferent(tiles);

  CDLayout layout{.type = "sorting", .isLayoutHorizontal = isAcross, .shuffled = true, .scaleTiles = isAcross};
  layout.height = isAcross ? HeightToSortAcross(groups) : 450;
  layout.numberOfTopTiles = tiles.size();
  layout.numberOfBottomTiles = titles.size();
  const std::vector<Block> blocks = isAcross ? TilesToSortAcross(tiles) : TileBlocks(tiles, 150, 100);
  for (size_t i = 0; i < tiles.size(); i++)
    layout.frames.push_back({.elements = blocks[i].elements, .categorySelected = groupOfTile[i]});
  for (const Block& title : TileBlocks(titles, limits.maxTitleWidth, sortingTitleHeight - 8, /*withSpeaker=*/true))
    layout.frames.push_back({title.elements});
  page.AddLayout(line, layout);
}
LESSON_WORD(ScrollingPage, AddSort, "sort: Sort them. | Nouns: cat, hat | Verbs: run")
LESSON_WORD(ScrollingPage, AddSort, "sort down: Sort them. | Nouns: cat, hat | Verbs: run")

}  // namespace
}  // namespace lessons::scrolling
