#include <gmock/gmock.h>

#include "Refusal.h"
#include "tools/content/rewards/Pets.h"

TEST(PetLines, ErrorsNameTheWrongLine) {
  const std::pair<std::string, const char*> cases[] = {
      {"Hat", "expected \"NAME PRICE\""},
      {"Hat ten", "expected \"NAME PRICE\""},
      {"Hat -1", "a price must be from 0 to 999"},
      {"Cap 5", "cap appears twice"},
      {"Hat 5, colour red", "a thing has no option \"colour red\""},
      {"Hat 5, season Monsoon", "there is no season called Monsoon"},
      {"paint 1 Red #dc3737 10", "a colour must be written like #FF7A00"},  // in capitals
      {"robot set one: 3", "expected \"robot set NUMBER: PRICE\""},
      {"pet", "expected \"NAME PRICE\""},
  };
  for (const auto& [thirdLine, problem] : cases) {
    const SourceLines lines = LinesOfText("things: position Head\nCap 5\n" + thirdLine, "pets.txt");
    const std::string refusal = RefusalOf([&] { ReadPets(lines, /*usePicture=*/[](auto&, auto&) {}); });
    EXPECT_THAT(refusal, testing::HasSubstr(std::string("pets.txt:3: ") + problem)) << thirdLine;
  }
}
