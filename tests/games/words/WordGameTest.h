// A guest who opens one of the word games from the menu.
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
  bool HasBadge(int id) {
    const Json badges = State::GetJsonProperty(StateKeys::badges.AsStored());
    auto isEarned = [&](const Json& badge) { return badge.Get("id", 0) == id && badge.Has("achieved"); };
    return std::ranges::any_of(badges.Items(), isEarned);
  }
};
