#include <gmock/gmock.h>

#include "support/TemporaryFolder.h"
#include "tools/content/travels/Travels.h"

TEST(TravelsContentTest, ErrorsNameTheWrongLine) {
  const std::pair<const char*, const char*> cases[] = {
      {"country peru 0 0 🦙", "w.txt:2: the country peru appears twice"},
      {"country chile 0 600 🗿", "w.txt:2: this position is outside the map"},
      // The only seasons are Christmas, Easter, GuyFawkes, Halloween and Summer.
      {"country chile 0 0 🗿, season Spring", "w.txt:2: expected \"country KEY X Y EMOJI, flag EMOJI, season SEASON\""},
      {"souvenir hat ten, Harp: A hat", "w.txt:2: expected \"souvenir KEY PRICE, ANIMATION: Its name\""},
      {"souvenir hat 10, Hat: A hat", "w.txt:2: there is no animation Hat"},
      {"souvenir one 10, Harp: One\nsouvenir two 10, Harp: Two", "w.txt:3: the animation Harp appears twice"},
      {"song sunrise 10", "w.txt:2: a song needs a country with a flag"},
      {"country australia 0 0 🦘, season Summer",
       "w.txt:1: children start in australia, so it must be here, without a season"},
  };
  for (auto [second, problem] : cases) {
    TemporaryFolder folder;
    PackagePart part(folder.path);
    const SourceLines lines = LinesOfText(std::string("country peru 0 0 🦙\n") + second, "w.txt");
    EXPECT_THAT([&] { AddTravels(part, lines, R"(<object name="HarpSA"/>)"); },
                testing::ThrowsMessage<ContentError>(testing::HasSubstr(problem)));
  }
}
