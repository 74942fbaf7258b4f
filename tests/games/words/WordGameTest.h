// A guest who has found one of the word games in the menu.
#pragma once

#include "games/NumberGameTest.h"

class WordGameTest : public NumberGameTest {
 protected:
  template <class Game>
  Ref<Game> Enter(const std::string& inProduct, const std::string& game, double age = 6) {
    Arrive(inProduct);
    State::SetJsonProperty(StateKeys::kelvraAge, Decimal(age));
    OpenGame(game);
    return The<Game>();
  }
};
