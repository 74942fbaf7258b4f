// Tests the elements of a paged lesson that draw themselves or take answers.
#include <gmock/gmock.h>

#include "concepts/paged/PagedFixture.h"
#include "concepts/paged/elements/ACUINumberline.h"
#include "concepts/paged/elements/ACUISocket.h"

class PagedElements : public PagedFixture {
 protected:
  static constexpr char tags[] = R"("rightEventTag":"star","wrongEventTag":"incorrect")";

  // The pieces are in a row below the jigsaw, and the wrong one is last. Braces describe a piece's shape, and aren't
  // part of its label: "7{end, 3}" looks like the last piece, and has a connector of type 3.
  void OpenJigsaw(const std::string& pieces, const std::string& decoy) {
    std::string positions = R"({"x":0,"y":-200})";
    for (int i = 1; i < 6; ++i) positions += fmt::format(R"(,{{"x":{},"y":-200}})", i * 150);
    OpenPage(fmt::format(R"("jigsaws":[{{"x":-500,"y":150,"color":"green","jigsaws":"{}","wrongJigsaws":"{}",
                            "jigsawPositions":[{}],"wrongJigsawPositions":[{{"x":900,"y":-200}}],{}}}])",
                         pieces, decoy, positions, tags));
  }
  // Opens one wheel near the top right, where 4 is right, and one near the bottom left.
  void OpenPickers() {
    OpenPage(fmt::format(
        R"("pickerWheels":[{{"x":400,"y":300,"fontSize":60,"rightOptions":"4","wrongOptions":"3|5|6|7",{0}}},
                                          {{"x":-600,"y":-200,"fontSize":60,"rightOptions":"1",{0}}}])",
        tags));
  }
  // The child has to find 2 and 4. At first, 1 and 2 are blue.
  void OpenNumberLine() {
    OpenPage(fmt::format(
        R"("numberlines":[{{"x":-590,"correctNumbers":"2, 4, 4","preselectedNumbers":"1,2","correctColor":"yellow",
                                           "preselectColor":"blue",{}}}])",
        tags));
  }
  Ref<ACUIJigsaw> Drop(const std::string& label, float x) {
    const auto piece = Child().FreePiece("Jigsaw1", label);
    Child().Drop(piece, x);
    return piece;
  }
};

TEST_F(PagedElements, JigsawCanBeBuiltFromBothEndsAndEqualPiecesAreInterchangeable) {
  OpenJigsaw("120 | + | 5{2} | + | 120", "7{end, 3}");
  const float width = Child().Element("Jigsaw1")->Width();
  // Builds the equation 120 + 5 + 120, from the ends to the middle. Drop takes the first piece with the label, so at
  // the end of the equation, these are the pieces that were made for its beginning.
  const auto last = Drop("120", width - 200);
  const auto fourth = Drop("+", width - 300);
  const auto first = Drop("120", 0);
  const auto second = Drop("+", 200);
  app.Picture("paged-jigsaw");
  const auto third = Drop("5", 300);

  float x = 0;
  for (const auto& piece : {first, second, third, fourth, last}) {
    EXPECT_NEAR(Distance(piece->object->LocalPosition(), {x, 0}), 0, 0.1) << piece->object->name;
    x += piece->object->Width();
  }
  EXPECT_EQ(screen->StarsEarned(), 1);
  EXPECT_FALSE(HasErred());
  EXPECT_FALSE(Child().Element("Jigsaw1/7{end, 3}")->ActiveSelf());
}

TEST_F(PagedElements, LongLastPieceCanBePlacedFirst) {
  OpenJigsaw("a | b | understanding", "");
  const auto last = Child().FreePiece("Jigsaw1", "understanding");
  const float left = Child().Element("Jigsaw1")->Width() - last->object->Width();
  Child().Drop(last, left);
  EXPECT_FALSE(HasErred());
  EXPECT_NEAR(Distance(last->object->LocalPosition(), {left, 0}), 0, 0.1);
}

TEST_F(PagedElements, JigsawRefusesPiecesThatDontFit) {
  const struct {
    const char *mistake, *pieces, *decoy, *dropped;
  } cases[] = {{"the last piece at the beginning", "a|b|c|d|e|f", "", "f"},
               {"a middle piece before its neighbours", "a|b|c", "", "b"},
               {"a wrong piece that looks like the first", "a|b", "a{start}", "a{start}"},
               {"a piece for a jigsaw that needs none", "", "x", "x"}};
  constexpr float leftEnd = -10;  // where only the first piece fits
  for (const auto& [mistake, pieces, decoy, dropped] : cases) {
    OpenJigsaw(pieces, decoy);
    const auto piece = Child().Element(std::string("Jigsaw1/") + dropped)->Get<ACUIJigsaw>();
    Child().Drop(piece, leftEnd);
    EXPECT_TRUE(HasErred()) << mistake;
    EXPECT_NEAR(Distance(piece->object->LocalPosition(), piece->startPosition), 0, 0.1) << mistake;
  }
}

TEST_F(PagedElements, JigsawPieceCannotBeDraggedOffTheScreen) {
  OpenJigsaw("a|b|c", "");
  const auto piece = Child().FreePiece("Jigsaw1", "c");
  const Vec2 cornerOfScreen = {1900, 20};
  app.Drag(piece, cornerOfScreen);
  EXPECT_FALSE(HasErred());
  app.Tap(piece);  // fails if the piece is hidden
}

TEST_F(PagedElements, UnfinishedJigsawStartsOverWhenTheChildComesBack) {
  OpenJigsaw("a|b|c", "");
  const auto piece = Child().FreePiece("Jigsaw1", "a");
  app.Drag(piece, {*Child().Element("Jigsaw1"), {80, -70}});
  lesson->ShowPage(1);  // the piece is still flying into place
  lesson->ShowPage(0);
  app.Settle();
  EXPECT_NEAR(Distance(piece->object->LocalPosition(), piece->startPosition), 0, 0.1);

  for (const char* label : {"a", "b", "c"}) Drop(label, 0);
  EXPECT_EQ(screen->StarsEarned(), 1);
}

TEST_F(PagedElements, LinkOnlyCountsIfItEndsAtAnotherSocket) {
  OpenPage(fmt::format(
      R"("linkings":[{{"x":-400,"y":250,"height":120,{0}}},{{"x":100,"y":250,"height":120,"rightEventTag":"other"}},
                                      {{"x":300,"y":-250,"height":120,"rotation":180,{0}}}])",
      tags));
  const auto socket = Child().Element("Linking1")->GetInSubtree<ACUISocket>();
  app.Drag(socket, Vec2(500, 300));
  EXPECT_EQ(socket->line->Count(), 0u);
  EXPECT_FALSE(HasErred());

  Child().Link("Linking1", "Linking3");
  Child().Link("Linking1", "Linking2");  // does nothing, because Linking1 is already linked
  EXPECT_EQ(screen->StarsEarned(), 1);
  EXPECT_FALSE(HasErred());
  const Vec2 endOfLine = socket->object->LocalToCanvas().Point(socket->line->Points()[1]);
  EXPECT_NEAR(Distance(endOfLine, Child().Element("Linking3/Socket")->Position()), 0, 0.1);
}

TEST_F(PagedElements, LinkCanEndAnywhereOnABox) {
  OpenPage(fmt::format(R"("linkings":[{{"x":-500,"y":250,"width":400,{0}}},
                                      {{"x":500,"y":-250,"width":400,"rotation":180,{0}}}])",
                       tags));
  app.Drag(Child().Element("Linking1"), {*Child().Element("Linking2"), {20, -180}});
  EXPECT_EQ(screen->StarsEarned(), 1);
}

// Long ranges are in rows of ten that begin with 1, 11, 21 and so on, and have 21 cells at most. A list of numbers can
// replace the range. After "|", it can also say how many columns it needs.
TEST_F(PagedElements, NumberLinesHaveTheRightCellsAndColumns) {
  const struct {
    const char* keys;   // of the element
    std::string cells;  // a blank one is "_"
    int columns;
  } cases[] = {{R"("min":3,"max":8)", "3 4 5 6 7 8 ", 6},
               {R"("min":14,"max":40)", "_ _ _ 14 15 16 17 18 19 20 21 22 23 24 25 26 27 28 29 30 31 ", 10},
               {R"("overrideNumbers":"1,2,3|02")", "1 2 3 ", 2},
               {R"("overrideNumbers":"1,,1 3/4")", "1 _ 1 3/4 ", 3}};
  for (const auto& [keys, cells, columns] : cases) {
    OpenPage(fmt::format(R"("numberlines":[{{{}}}])", keys));
    std::string shownCells;
    std::set<float> xOfColumns;
    for (const Ref<SceneObject>& cell : Child().Element("Numberline1")->Children()) {
      shownCells += (cell->name == "Blank" ? "_" : cell->Get<ACUINumberline>()->Number()) + " ";
      xOfColumns.insert(cell->LocalPosition().x);
    }
    EXPECT_EQ(shownCells, cells);
    EXPECT_EQ(int(xOfColumns.size()), columns) << keys;
  }
}

TEST_F(PagedElements, NumberLineEarnsItsStarWithTheLastRightNumber) {
  OpenNumberLine();
  for (int taps = 0; taps < 2; ++taps) Child().TapTile("Numberline1", "2");
  EXPECT_EQ(screen->StarsEarned(), 0) << "the 4 is missing";
  Child().TapTile("Numberline1", "4");
  EXPECT_EQ(screen->StarsEarned(), 1);
  EXPECT_FALSE(HasErred());
  app.Picture("paged-numbers");
}

TEST_F(PagedElements, PreselectedNumberHasTwoColoursOnceTheChildHasFoundIt) {
  OpenNumberLine();
  const auto two = Child().Element("Numberline1")->Child(1)->Get<ACUINumberline>();
  EXPECT_EQ(two->left->GetColor(), two->right->GetColor());
  Child().TapTile("Numberline1", "2");
  EXPECT_NE(two->left->GetColor(), two->right->GetColor());
}

TEST_F(PagedElements, NearlyUprightLineBecomesUpright) {
  OpenPage(R"("lines":[{"x":100,"y":200,"x2":101,"y2":260,"curveHeight":0.5}])");
  EXPECT_THAT(Child().Element("Line1")->Get<Line>()->Points(), testing::ElementsAre(Vec2(), Vec2(0, 60)));
}

TEST_F(PagedElements, CurvedLineHasItsPeakInTheMiddleAndItsArrowFollowsTheCurve) {
  OpenPage(R"("lines":[{"x2":100,"curveHeight":20,"curveIncline":50,"endArrow":true}])");
  const std::vector<Vec2> points = Child().Element("Line1")->Get<Line>()->Points();
  ASSERT_EQ(points.size(), 21u);
  constexpr float peak = 0.75f * 20;  // a Bézier curve only reaches three quarters of the height of its handles
  EXPECT_EQ(points[10], Vec2(50, peak));
  constexpr float downToTheRight = 324;  // degrees
  EXPECT_NEAR(Child().Element("Line1/EndArrow")->Rotation(), downToTheRight, 2);
}

TEST_F(PagedElements, BracketHasItsTipInTheMiddleAndItsEndsBelow) {
  OpenPage(R"("brackets":[{"x":-400,"width":300,"height":60}])");
  const std::vector<Vec2> points = Child().Element("Bracket1")->Get<Line>()->Points();
  EXPECT_EQ(points.at(points.size() / 2), Vec2(150, 0));
  EXPECT_EQ(points.back(), Vec2(300, -60));
}

TEST_F(PagedElements, PickerStaysOnTheScreenAndCanBeClosedWithoutAnswering) {
  OpenPickers();
  const Ref<SceneObject> picker = lesson->pickerModal->object;
  for (const char* wheel : {"PW1", "PW2"}) {
    for (const char* closer : {"tooltip/closeButton", "background"}) {
      app.Tap(Child().Element(wheel));
      app.Picture(std::string("paged-picker-") + wheel);
      const Rect bounds = picker->Find("tooltip")->CanvasBounds();
      EXPECT_GE(bounds.Left(), 0) << wheel;
      EXPECT_GE(bounds.Bottom(), 0) << wheel;
      EXPECT_LE(bounds.Right(), Stage::Size().x) << wheel;
      EXPECT_LE(bounds.Top(), Stage::Size().y) << wheel;

      app.Tap(picker->Find(closer));
      EXPECT_FALSE(picker->ActiveSelf());
    }
  }
  EXPECT_FALSE(HasErred());
  EXPECT_EQ(Element("PW1")->SelectedOption(), "?");
}

TEST_F(PagedElements, WheelScrollsToThePickedOption) {
  OpenPickers();
  for (const char* option : {"3", "5", "6", "7", "4"}) {
    Child().Pick("PW1", option);
    const auto row = Child().Element("PW1/Mask/List/Selected");
    EXPECT_EQ(row->Get<Text>()->GetText(), option);
    EXPECT_NEAR(row->Position().y, Child().Element("PW1/Mask")->Position().y, 1);
  }
  EXPECT_EQ(screen->StarsEarned(), 1);
}
