#include <gtest/gtest.h>

#include "tools/content/rewards/Pets.h"

TEST(PetLines, ErrorsNameTheWrongLine) {
  for (const char* line : {"Hat", "Hat ten", "Hat -1", "Cap 5", "Hat 5, colour red", "Hat 5, season Monsoon",
                           "paint 1 Red #dc3737 10", "robot set one: 3", "pet"}) {
    try {
      ReadPets(LinesOfText(std::string("things: position Head\nCap 5\n") + line, "pets.txt"), [](auto&, auto&) {});
      ADD_FAILURE() << line;
    } catch (const ContentError& error) {
      EXPECT_TRUE(std::string(error.what()).contains("pets.txt:3")) << error.what();
    }
  }
}
