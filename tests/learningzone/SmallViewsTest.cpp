// Tests views that no screen opens by itself.
#include "ZoneFixture.h"
#include "learningzone/placement/CalibrationExplanation.h"
#include "learningzone/tours/LZWalkthroughManager.h"
#include "localisation/Terms.h"

namespace {
class SmallViews : public ZoneFixture {};
}  // namespace

TEST_F(SmallViews, ExplanationCanBeContinued) {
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

TEST_F(SmallViews, OldTourCanBePagedThrough) {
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

TEST_F(SmallViews, GrownUpsCanLockTables) {
  SignIn("tables",
         R"({"timesTablesData":{"7":{"locked":true,"mastered":true},"8":{"locked":true},"13":{"locked":true}}})");
  auto locked = [](const char* table) {
    return CurrentStateManager::GetJsonProperty("timesTablesData", "tables")[table].Get("locked", false);
  };
  auto dialog = Instantiate<TablesSelectionModal>({"scheduling/TablesSelectionModal"}, &Stage::Scene());
  dialog->ShowPopup();
  app.Wait(0.5);
  // All tables were locked, which would leave the child nothing to practise, so the dialog has unlocked them.
  EXPECT_FALSE(locked("7"));
  EXPECT_FALSE(locked("13"));
  auto table = dialog->object->GetInSubtree<TablesSelection>()->tablesButtons[6];
  EXPECT_TRUE(table->Mastered());
  app.Tap("7");
  app.Wait(0.2);
  Picture("lock");
  EXPECT_TRUE(table->Locked() && locked("7"));
  app.Tap("7");
  EXPECT_FALSE(table->Locked() || locked("7"));

  // The tables have been rated again while the dialog was closed.
  dialog->ClosePopup(false);
  const Json ratedAnew = Json::Parse(R"({"7":{},"8":{},"9":{"locked":true}})");
  CurrentStateManager::SetJsonProperty("timesTablesData", ratedAnew, "tables");
  dialog->ShowPopup();
  EXPECT_FALSE(table->Mastered());
  EXPECT_TRUE(dialog->object->GetInSubtree<TablesSelection>()->tablesButtons[8]->Locked());
  app.Wait(0.5);

  // A child can't choose a locked table.
  app.Tap("7");
  auto choice = Instantiate<TablesSelection>({"scheduling/TablesSelection"}, &Stage::Scene());
  app.Frame();
  EXPECT_FALSE(choice->tablesButtons[6]->button->IsPressable());
  choice->SelectTablesForExercisePressed(choice->tablesButtons[6]);
  EXPECT_EQ(nextScene, "");
  choice->SelectTablesForExercisePressed(choice->tablesButtons[7]);
  EXPECT_EQ(nextScene, "ExerciseIntro");
  EXPECT_EQ(SceneParameters::conceptId, 8);
}
