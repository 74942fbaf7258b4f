// Tests views that no screen opens by itself.
#include "ZoneFixture.h"
#include "learningzone/placement/CalibrationExplanation.h"
#include "learningzone/tours/LZWalkthroughManager.h"
#include "localisation/Terms.h"

namespace {

class SmallViews : public ZoneFixture {};

// The dialog in which grown-ups lock times tables
class TableLocks : public ZoneFixture {
 protected:
  Ref<TablesSelectionModal> dialog;

  // `tables` is the child's data: {"7": {"locked": true}, ...}
  void OpenDialog(const std::string& tables) {
    SignIn("tables", R"({"timesTablesData":)" + tables + "}");
    dialog = Instantiate<TablesSelectionModal>({"scheduling/TablesSelectionModal"}, &Stage::Scene());
    dialog->ShowPopup();
    app.Wait(0.5);
  }
  static Ref<TablesButton> ButtonOf(const TablesSelection& selection, int table) {
    return selection.tablesButtons[table - 1];
  }
  Ref<TablesButton> ButtonOf(int table) { return ButtonOf(*dialog->object->GetInSubtree<TablesSelection>(), table); }
  static bool IsStoredAsLocked(const char* table) {
    return CurrentStateManager::GetJsonProperty("timesTablesData", "tables")[table].Get("locked", false);
  }
};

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

// Otherwise, the child would have nothing to practise.
TEST_F(TableLocks, AllTablesAreUnlockedIfAllAreLocked) {
  OpenDialog(R"({"7":{"locked":true},"8":{"locked":true},"13":{"locked":true}})");
  EXPECT_FALSE(IsStoredAsLocked("7"));
  EXPECT_FALSE(IsStoredAsLocked("13")) << "a table without a button must be unlocked, too";
}

TEST_F(TableLocks, TapLocksOrUnlocksATable) {
  OpenDialog(R"({"7":{"mastered":true},"8":{}})");
  EXPECT_TRUE(ButtonOf(7)->Mastered());
  app.Tap("7");
  app.Wait(0.2);
  Picture("lock");
  EXPECT_TRUE(ButtonOf(7)->Locked() && IsStoredAsLocked("7"));
  app.Tap("7");
  EXPECT_FALSE(ButtonOf(7)->Locked() || IsStoredAsLocked("7"));
}

TEST_F(TableLocks, DialogShowsTablesThatWereRatedAgainSinceItClosed) {
  OpenDialog(R"({"7":{"mastered":true},"8":{}})");
  dialog->ClosePopup(/*animate=*/false);
  const Json newRating = Json::Parse(R"({"7":{},"8":{},"9":{"locked":true}})");
  CurrentStateManager::SetJsonProperty("timesTablesData", newRating, "tables");
  dialog->ShowPopup();
  EXPECT_FALSE(ButtonOf(7)->Mastered());
  EXPECT_TRUE(ButtonOf(9)->Locked());
}

TEST_F(TableLocks, ChildCantChooseALockedTable) {
  OpenDialog(R"({"7":{},"8":{}})");
  app.Tap("7");
  const auto childsSelection = Instantiate<TablesSelection>({"scheduling/TablesSelection"}, &Stage::Scene());
  app.Frame();
  EXPECT_FALSE(ButtonOf(*childsSelection, 7)->button->IsPressable());
  childsSelection->SelectTablesForExercisePressed(ButtonOf(*childsSelection, 7));
  EXPECT_EQ(nextScene, "");
  childsSelection->SelectTablesForExercisePressed(ButtonOf(*childsSelection, 8));
  EXPECT_EQ(nextScene, "ExerciseIntro");
  EXPECT_EQ(SceneParameters::conceptId, 8);
}
