#include <gmock/gmock.h>

#include "engine/assets/Catalogue.h"
#include "engine/drawing/pictures/Pixels.h"
#include "engine/storage/Files.h"
#include "support/TemporaryFolder.h"
#include "tools/content/LineReader.h"
#include "tools/content/pictures/Drawings.h"
#include "tools/content/pictures/Pictures.h"

namespace {
std::string DrawingOf(const std::string& shapes) {
  return R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20" fill="#ff0000">)" + shapes + "</svg>";
}
std::string ShadedSquare(const std::string& colour, int x) {
  std::string stop = "<stop stop-color='" + colour + "' offset=";
  return DrawingOf("<linearGradient id='shade'>" + stop + "'0'/>" + stop + "'1'/></linearGradient>" +
                   "<rect id='square' x='" + std::to_string(x) + "' width='10' height='10' fill='url(#shade)'/>");
}

// Returns the first letter of red, green, blue or black, or "." if it's transparent.
char LetterOf(Color32 colour) {
  if (colour.a < 128) return '.';
  if (colour.r > 128) return 'r';
  if (colour.g > 128) return 'g';
  return colour.b > 128 ? 'b' : 'k';
}
// Returns the colours of the drawing's four quarters, in reading order.
std::string QuartersOf(Pixels& drawing) {
  constexpr int width = 20;
  std::string colours;
  for (const int y : {5, 15})
    for (const int x : {5, 15}) colours += LetterOf(drawing.Rows().at(y * width + x));
  return colours;
}

const std::map<std::string, std::string> drawingParts = {
    {"pets/pair", DrawingOf(R"svg(<rect id="head" width="10" height="10"/>
        <g transform="translate(0 10)" fill="#0000FF"><rect id="foot" width="10" height="10"/></g>)svg")},
    {"green", ShadedSquare("#00FF00", 0)},
    {"blue", ShadedSquare("#0000FF", 10)},
};
}  // namespace

// The colours are those of the top left, top right, bottom left and bottom right quarters. "." is transparent.
TEST(Drawings, AreCombinedFromParts) {
  const std::pair<const char*, const char*> cases[] = {
      {"pets/pair", "r.b."},  // a red head above a blue foot
      {"pets/pair mirrored", ".r.b"},
      {"pets/pair flipped, #FF0000 to #00FF00", "b.g."},
      {"pets/pair turned 90", "br.."},
      {"pets/pair:head scaled 2 about 0 0", "rrrr"},
      {"pets/pair:head moved 10 0 turned 90 about 10 10", "...r"},
      {"pets/pair without head + pets/pair:foot moved 10 -10", ".bb."},
      {"pets/pair + green:square + blue", "gbb."},  // covers the head
  };
  for (auto [recipe, colours] : cases)
    EXPECT_EQ(QuartersOf(*Pixels::Read(PutTogether(recipe, drawingParts))), colours) << recipe;
}

TEST(Drawings, ErrorsNameTheMistake) {
  const std::pair<const char*, const char*> cases[] = {{"green + cat", "no drawing \"cat\""},
                                                       {"green:tail", "no group \"tail\""},
                                                       {"green moved 3", "\"moved 3\""},
                                                       {"green #123456 to #000000", "#123456"}};
  for (auto [recipe, problem] : cases) {
    EXPECT_THAT([recipe] { PutTogether(recipe, drawingParts); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(problem)));
  }
}

class PackedDrawings : public testing::Test {
 protected:
  TemporaryFolder sources, made;

  void Build() {
    Package package(made.path);
    package.Make("pictures", FilesBelow(sources.path), [&](PackagePart& part) { AddPictures(part, sources.path); });
    package.WriteIndex();
  }
};

TEST_F(PackedDrawings, CanBeMadeFromOtherCombinations) {
  const std::string redHeadAboveBlueFoot = drawingParts.at("pets/pair");
  ASSERT_TRUE(Files::Write(sources.path / "pair.svg", redHeadAboveBlueFoot));
  ASSERT_TRUE(
      Files::Write(sources.path / "pets.parts", "pets/Right = pair mirrored\npets/Both = pets/Right:foot + pair"));
  Build();
  ASSERT_TRUE(Assets::Open(made.path));
  EXPECT_EQ(QuartersOf(*Assets::LoadPicture("pets/Both").Shared()), "r.bb") << "the pair, and a second foot";
}

TEST_F(PackedDrawings, RejectElementsThatTheAppWouldNotDraw) {
  ASSERT_TRUE(Files::Write(sources.path / "sign.svg", DrawingOf("<g><text>Stop</text></g>")));
  EXPECT_THAT([&] { Build(); }, testing::ThrowsMessage<ContentError>(testing::ContainsRegex("sign.svg.*<text>")));
}
