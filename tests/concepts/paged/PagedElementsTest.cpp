// Tests the elements of a paged lesson that draw themselves or take answers.
#include <gmock/gmock.h>

#include "concepts/paged/PagedFixture.h"
#include "concepts/paged/elements/ACUINumberline.h"
#include "concepts/paged/elements/ACUISocket.h"

class PagedElements : public PagedFixture {
 protected:
  static constexpr char tags[] = R"("rightEventTag":"star","wrongEventTag":"incorrect")";

  // The pieces are in a row below the jigsaw, and the wrong one is last.
  void OpenJigsaw(const std::string& pieces, const std::string& decoy) {
    std::string positions = R"({"x":0,"y":-200})";
    for (int i = 1; i < 6; ++i) positions += fmt::format(R"(,{{"x":{},"y":-200}})", i * 150);
    OpenPage(fmt::format(R"("jigsaws":[{{"x":-500,"y":150,"color":"green","jigsaws":"{}","wrongJigsaws":"{}",
                            "jigsawPositions":[{}],"wrongJigsawPositions":[{{"x":900,"y":-200}}],{}}}])",
                         pieces, decoy, positions, tags));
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
  // The equation 120 + 5 + 120, from the ends to the middle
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
    const char *pieces, *decoy, *dropped;
  } cases[] = {{"a|b|c|d|e|f", "", "f"}, {"a|b|c", "", "b"}, {"a|b", "a{start}", "a{start}"}, {"", "x", "x"}};
  constexpr float leftEnd = -10;  // where only the first piece fits
  for (const auto& [pieces, decoy, dropped] : cases) {
    OpenJigsaw(pieces, decoy);
    const auto piece = Child().Element(std::string("Jigsaw1/") + dropped)->Get<ACUIJigsaw>();
    Child().Drop(piece, leftEnd);
    EXPECT_TRUE(HasErred()) << pieces;
    EXPECT_NEAR(Distance(piece->object->LocalPosition(), piece->startPosition), 0, 0.1) << pieces;
  }
}

TEST_F(PagedElements, PieceStaysWithinReachAndAnUnfinishedJigsawStartsOver) {
  OpenJigsaw("a|b|c", "");
  const auto stray = Child().FreePiece("Jigsaw1", "c");
  app.Drag(stray, Vec2(1900, 20));
  EXPECT_FALSE(HasErred());
  app.Tap(stray);  // fails if the piece is hidden

  const auto piece = Child().FreePiece("Jigsaw1", "a");
  app.Drag(piece, {*Child().Element("Jigsaw1"), {80, -70}});

  // The child leaves the page, and comes back.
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

// Long ranges are in rows of ten that begin with 1, 11, 21 and so on, and have 21 cells at most.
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
  OpenPage(fmt::format(
      R"("numberlines":[{{"x":-590,"correctNumbers":"2, 4, 4","preselectedNumbers":"1,2","correctColor":"yellow",
                                           "preselectColor":"blue",{}}}])",
      tags));
  for (int taps = 0; taps < 2; ++taps) Child().TapTile("Numberline1", "2");
  EXPECT_EQ(screen->StarsEarned(), 0) << "the 4 is missing";
  Child().TapTile("Numberline1", "4");
  EXPECT_EQ(screen->StarsEarned(), 1);
  EXPECT_FALSE(HasErred());
  const auto preselectedAndCorrect = Child().Element("Numberline1")->Child(1)->Get<ACUINumberline>();
  EXPECT_NE(preselectedAndCorrect->left->GetColor(), preselectedAndCorrect->right->GetColor());
  app.Picture("paged-numbers");
}

TEST_F(PagedElements, LinesSnapToStraightAndCanBeCurved) {
  OpenPage(
      R"("lines":[{"x":100,"y":200,"x2":101,"y2":260,"curveHeight":0.5}, {"x2":100,"curveHeight":20,"curveIncline":50,
          "endArrow":true}],
              "brackets":[{"x":-400,"width":300,"height":60}])");
  auto points = [&](const char* name) { return Child().Element(name)->Get<Line>()->Points(); };
  EXPECT_THAT(points("Line1"), testing::ElementsAre(Vec2(), Vec2(0, 60)));
  EXPECT_EQ(points("Line2").at(10), Vec2(50, 15));
  EXPECT_NEAR(Child().Element("Line2/EndArrow")->Rotation(), 324, 2);
  EXPECT_EQ(points("Bracket1").at(41), Vec2(150, 0));
  EXPECT_EQ(points("Bracket1").back(), Vec2(300, -60));
}

TEST_F(PagedElements, PickerCanBeClosedWithoutAnsweringAndStaysOnTheScreen) {
  OpenPage(
      fmt::format(R"("pickerWheels":[{{"x":400,"y":300,"fontSize":60,"rightOptions":"4","wrongOptions":"3|5|6|7",{0}}},
                                          {{"x":-600,"y":-200,"fontSize":60,"rightOptions":"1",{0}}}])",
                  tags));
  const Ref<SceneObject> picker = lesson->pickerModal->object;
  for (const char* wheel : {"PW1", "PW2"}) {
    for (const char* closer : {"tooltip/closeButton", "background"}) {
      app.Tap(Child().Element(wheel));
      app.Picture(std::string("paged-picker-") + wheel);
      app.Tap(picker->Find(closer));
      EXPECT_FALSE(picker->ActiveSelf());
    }
  }
  EXPECT_FALSE(HasErred());
  EXPECT_EQ(Element("PW1")->SelectedOption(), "?");

  for (const char* option : {"3", "5", "6", "7", "4"}) {
    Child().Pick("PW1", option);
    const auto row = Child().Element("PW1/Mask/List/Selected");
    EXPECT_EQ(row->Get<Text>()->GetText(), option);
    EXPECT_NEAR(row->Position().y, Child().Element("PW1/Mask")->Position().y, 1);
  }
  EXPECT_EQ(screen->StarsEarned(), 1);
}
