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
  bool continues = false;
  panel->ShowPopup({panel.Get(), [&] { continues = true; }});
  app.Wait(0.5);
  Picture("explanation");
  app.Tap("okButton");
  EXPECT_TRUE(continues);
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
  auto isStoredAsLocked = [](const char* table) {
    return CurrentStateManager::GetJsonProperty("timesTablesData", "tables")[table].Get("locked", false);
  };
  auto buttonOf = [](const TablesSelection& selection, int table) { return selection.tablesButtons[table - 1]; };
  const auto dialog = Instantiate<TablesSelectionModal>({"scheduling/TablesSelectionModal"}, &Stage::Scene());
  dialog->ShowPopup();
  app.Wait(0.5);
  // All tables were locked, which would leave the child nothing to practise, so the dialog has unlocked them.
  EXPECT_FALSE(isStoredAsLocked("7"));
  EXPECT_FALSE(isStoredAsLocked("13"));

  const TablesSelection& selection = *dialog->object->GetInSubtree<TablesSelection>();
  const auto seven = buttonOf(selection, 7);
  EXPECT_TRUE(seven->Mastered());
  app.Tap("7");
  app.Wait(0.2);
  Picture("lock");
  EXPECT_TRUE(seven->Locked() && isStoredAsLocked("7"));
  app.Tap("7");
  EXPECT_FALSE(seven->Locked() || isStoredAsLocked("7"));

  // The tables have been rated again while the dialog was closed.
  dialog->ClosePopup(false);
  const Json newRating = Json::Parse(R"({"7":{},"8":{},"9":{"locked":true}})");
  CurrentStateManager::SetJsonProperty("timesTablesData", newRating, "tables");
  dialog->ShowPopup();
  EXPECT_FALSE(seven->Mastered());
  EXPECT_TRUE(buttonOf(selection, 9)->Locked());
  app.Wait(0.5);

  // A child can't choose a locked table.
  app.Tap("7");
  const auto childsSelection = Instantiate<TablesSelection>({"scheduling/TablesSelection"}, &Stage::Scene());
  app.Frame();
  EXPECT_FALSE(buttonOf(*childsSelection, 7)->button->IsPressable());
  childsSelection->SelectTablesForExercisePressed(buttonOf(*childsSelection, 7));
  EXPECT_EQ(nextScene, "");
  childsSelection->SelectTablesForExercisePressed(buttonOf(*childsSelection, 8));
  EXPECT_EQ(nextScene, "ExerciseIntro");
  EXPECT_EQ(SceneParameters::conceptId, 8);
}
