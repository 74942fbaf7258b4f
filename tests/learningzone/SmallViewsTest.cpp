// Views that no screen opens by itself.
#include "ZoneFixture.h"
#include "learningzone/CalibrationExplanation.h"
#include "learningzone/LZWalkthroughManager.h"

namespace {
class SmallViews : public ZoneFixture {};
}  // namespace

TEST_F(SmallViews, TheExplanationLeadsOn) {
  SignIn("tables");
  auto panel = Instantiate<CalibrationExplanation>({"learningzone/CalibrationExplanation"}, &Stage::Scene());
  bool goesOn = false;
  panel->ShowPopup({panel.Get(), [&] { goesOn = true; }});
  app.Wait(0.5);
  Picture("explanation");
  app.Tap("okButton");
  EXPECT_TRUE(goesOn);
  EXPECT_FALSE(panel->object->ActiveSelf());
}

TEST_F(SmallViews, TheOldTourTurnsItsPages) {
  SignIn("tables");
  auto tour = Instantiate<LZWalkthroughManager>({"learningzone/LZWalkthroughManager"}, &Stage::Scene());
  tour->object->SetActive(true);
  app.Wait(0.5);
  Picture("old-tour");
  for (int page = 0; page < 4; ++page) {
    app.Tap("nextButton");
    app.Wait(0.6);
  }
  EXPECT_EQ(tour->Page5Text->GetText(), Terms::WalkthoughMenuStarsKT());
  EXPECT_EQ(tour->nextButton->label->GetText(), Terms::labelLetsGo());
  app.Tap("nextButton");
  EXPECT_FALSE(tour->object->ActiveSelf());
}
