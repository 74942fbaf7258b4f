#include <gtest/gtest.h>

#include "engine/animation/Emitter.h"
#include "games/shared/ConfettiOverlay.h"
#include "support/AppDriver.h"

TEST(ConfettiOverlay, BurstsInThreePlacesAndEndsByItselfOrByATap) {
  AppDriver app("games/ConfettiOverlay");
  app.Root()->SetActive(true);
  app.Wait(2.8);
  EXPECT_EQ(app.Root()->GetAllInSubtree<Emitter>().size(), 3);
  app.Wait(0.4);
  EXPECT_FALSE(app.Root()->IsActive());

  app.Root()->SetActive(true);
  app.Wait(0.3);
  EXPECT_EQ(app.Root()->GetAllInSubtree<Emitter>().size(), 1);
  app.Tap("background");
  EXPECT_FALSE(app.Root()->IsActive());
}
