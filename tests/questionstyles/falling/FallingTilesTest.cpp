#include <gtest/gtest.h>

#include "engine/values/culture/Culture.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/falling/QSWPop.h"

static std::multiset<std::string> FallingWords(StyleDriver& child) {
  child.Wait(0.5);
  std::multiset<std::string> words;
  for (const Ref<FallingTile>& tile : child.style->object->GetAllInSubtree<FallingTile>()) words.insert(tile->value);
  return words;
}

TEST(FallingTilesTest, TilesWaitOutOfReachAndKeepFallingInTurn) {
  StyleDriver child({.question_type = "npop", .a = "2|4| |1,2,3,4", .b = "1|3"});
  const auto tiles = child.style->object->GetAllInSubtree<FallingTile>();
  ASSERT_EQ(tiles.size(), 5u) << "2 and 4, one tile with the four numbers, 1 and 3";
  constexpr double tileDelay = 4.5;       // in seconds, until the next tile starts to fall
  constexpr float distancePerTile = 240;  // how far a tile falls in that time
  const float top = tiles[4]->object->LocalPosition().y;
  auto distanceFallen = [&](int tile) { return top - tiles[tile]->object->LocalPosition().y; };
  child.TapAt(tiles[4]->object->Position());
  ASSERT_TRUE(tiles[4]) << "a waiting tile can't be popped";

  child.Wait(2 * tileDelay);
  EXPECT_NEAR(distanceFallen(0), 2 * distancePerTile, 15);
  EXPECT_NEAR(distanceFallen(1), distancePerTile, 15);
  EXPECT_EQ(distanceFallen(3), 0);
  child.Wait(4 * tileDelay);
  EXPECT_NEAR(distanceFallen(0), distancePerTile, 15) << "after five tiles, the first begins again at the top";
  child.Picture("npop-falling");
}

TEST(FallingTilesTest, SlowTapPopsTheTouchedTile) {
  StyleDriver child({.question_type = "npop", .a = "1|2|3|4"});
  child.Wait(9);
  const Ref<FallingTile> tile = child.style->object->GetAllInSubtree<FallingTile>()[0];
  const Vec2 topEdge = {0, tile->object->LocalRect().Top() - 4};
  child.Press({*tile->object, topEdge});
  child.Wait(0.3);  // the tile falls on, and leaves the finger behind
  child.Release();
  EXPECT_FALSE(tile);
}

TEST(FallingTilesTest, ASpellingWordGetsFourTilesTwoOfThemWithCapitals) {
  StyleDriver child({.question = "cat", .question_type = "wpop", .a = "kat| cet"}, "spell");
  EXPECT_EQ(FallingWords(child), (std::multiset<std::string>{"cat", "cat", "Cat", "CAT", "kat", "cet"}));
  child.Wait(9);
  child.Picture("wpop-falling");
}

// To misspell "hit", the app changes one letter. Many of the results are real words, one of them rude, so it must leave
// those out. It must also leave out "zit", because that's another right answer here.
TEST(FallingTilesTest, MadeUpMisspellingsAreNeverRealWords) {
  std::string words = "hit|zit";
  for (int i = 0; i < 60; ++i) words += "|hit";
  StyleDriver child({.question_type = "wpop", .a = words}, "english");
  const std::multiset<std::string> falling = FallingWords(child);
  EXPECT_EQ(falling.size(), 124u) << "there's a misspelling for each word";
  EXPECT_EQ(falling.count("hit") + falling.count("zit"), 62u) << "a misspelling is one of the right answers";
  for (const char* word : {"sit", "fit", "bit", "hat", "hot", "his", "him", "tit"})
    EXPECT_FALSE(falling.contains(word)) << word;
}
