#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/pieces/QSSectioning.h"

static Ref<SceneObject> SectionTile(StyleDriver& child, const std::string& section) {
  for (const Ref<DraggablePiece>& tile : child.style->object->GetAllInSubtree<DraggablePiece>()) {
    if (tile->object->GetInSubtree<Text>()->GetText() == section) return tile->object;
  }
  return {};
}

TEST(PiecesTest, SectionIsInsertedWhereItIsDroppedAndDoneNeedsThemAll) {
  // The third section is only a line break, so it's left out.
  StyleDriver child({.question_type = "sectioning", .a = "The cat | sat on |\n| the mat."}, "english");
  const Ref<SceneObject> first = SectionTile(child, "The cat");
  const Ref<SceneObject> second = SectionTile(child, "sat on");
  const Ref<SceneObject> last = SectionTile(child, "the mat.");
  for (const auto& tile : {first, last}) child.Tap(tile);  // without waiting for each tile to land
  child.Settle();
  child.TapAt(child.Find("done")->Position());
  EXPECT_FALSE(child.HasAnswered()) << "a section is still missing";

  const Vec2 afterFirst = {first->Width(), -30};
  child.Drag(second, {*first, afterFirst});
  child.Settle();
  child.Tap("done");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(PiecesTest, OtherSectionsMoveUpIfOneIsTakenOut) {
  StyleDriver child({.question_type = "sectioning", .a = "a|b|c"}, "english");
  child.AnswerRight();
  const Ref<SceneObject> first = SectionTile(child, "a");
  child.Drag(first, {*first, {100, -200}});  // out of the text
  child.Settle();
  EXPECT_FALSE(child.Style<QSSectioning>().doneButton->interactable);
  const Ref<SceneObject> startOfLine = child.Find("Left");
  EXPECT_NEAR(SectionTile(child, "b")->Position().x, startOfLine->Position().x, 1);
}

TEST(PiecesTest, SectionDroppedOnAnotherIsInsertedThere) {
  struct Case {
    std::string lines;  // "NL" puts each section on a line of its own
    std::vector<std::string> orderBefore;
    std::string moved, droppedOn;  // after this move, the order is a, b, c
  };
  for (const Case& example : {Case{"", {"b", "c", "a"}, "a", "b"}, Case{"NL", {"b", "c", "a"}, "a", "b"},
                              Case{"NL", {"c", "a", "b"}, "c", "b"}}) {
    StyleDriver child({.question_type = "sectioning", .a = "a|b|c", .b = example.lines}, "english");
    for (const std::string& section : example.orderBefore) child.Tap(SectionTile(child, section));
    child.Settle();
    const Ref<SceneObject> target = SectionTile(child, example.droppedOn);
    child.Drag(SectionTile(child, example.moved), target->CanvasCentre() + Vec2(10, 0));
    child.Settle();
    child.Tap("done");
    EXPECT_TRUE(child.IsCorrect()) << example.lines << " " << example.moved;
  }
}

TEST(PiecesTest, SectionsNeverStartInTheRightOrder) {
  for (int times = 0; times < 30; ++times) {
    StyleDriver child({.question_type = "sectioning", .a = "Where did|the cat|go?"}, "english");
    std::string shown;
    for (const Ref<DraggablePiece>& tile : child.style->object->GetAllInSubtree<DraggablePiece>()) {
      shown += tile->object->GetInSubtree<Text>()->GetText();
    }
    EXPECT_NE(shown, "Where didthe catgo?");
  }
}

TEST(PiecesTest, SlidingTapPlacesASection) {
  StyleDriver child({.question_type = "sectioning", .a = "a|b"}, "english");
  const Ref<SceneObject> tile = SectionTile(child, "a");
  child.Drag(tile, tile->CanvasCentre() + Vec2(30, 0));
  child.Settle();
  EXPECT_NEAR(tile->Position().y, child.Find("Left")->Position().y, 1);
}

TEST(PiecesTest, DoubleTapOnlyReturnsOneSection) {
  StyleDriver child({.question_type = "sectioning", .a = "a|b|c"}, "english");
  for (const char* section : {"a", "b", "c"}) child.Tap(SectionTile(child, section));
  child.Settle();
  const Vec2 firstPosition = SectionTile(child, "a")->CanvasCentre();
  child.TapAt(firstPosition);
  child.Wait(0.25);  // "b" moves up to this position
  child.TapAt(firstPosition);
  child.Settle();
  EXPECT_NEAR(SectionTile(child, "b")->Position().x, child.Find("Left")->Position().x, 1);
}

TEST(PiecesTest, EverySectionFitsInsideTheAnswerArea) {
  const std::string wide = "a section of some length ";
  const std::string manySections = "a|b|c|d|e|f|g";
  const std::string longSections = wide + "1|" + wide + wide + wide + "|" + wide + "3|" + wide + "4|x";
  for (auto [sections, lines] : {std::pair(manySections, "nl"), {longSections, ""}}) {
    StyleDriver child({.question_type = "sectioning", .a = sections, .b = lines}, "english");
    child.AnswerRight();
    EXPECT_TRUE(child.IsCorrect());

    const SceneObject& box = *child.Find("answerBox");
    const SceneObject& area = *child.style->object;
    for (const Ref<DraggablePiece>& tile : area.GetAllInSubtree<DraggablePiece>()) {
      const Vec2 home = tile->object->Parent()->ConvertPointTo(area, *tile->home);
      EXPECT_TRUE(area.LocalRect().Contains(home)) << sections;
      for (Vec2 corner : tile->object->Corners()) {
        EXPECT_TRUE(box.LocalRect().Contains(box.CanvasToLocal(corner))) << sections;
      }
    }
  }
}

TEST(PiecesTest, ShapeIsMarkedAgainstTheNearestFreeShadow) {
  StyleDriver child({.question_type = "shapesnap", .a = "#cat", .b = " ", .c = "7"});
  const Ref<SceneObject> firstShadow = child.Find("shadow1");
  const Ref<SceneObject> secondShadow = child.Find("shadow2");
  const Vec2 secondPosition = secondShadow->LocalPosition();
  secondShadow->SetLocalPosition(firstShadow->LocalPosition() + Vec2(150, 0));  // also within reach
  child.Drag("piece1", firstShadow);
  child.Settle();
  EXPECT_FALSE(child.HasAnswered());
  EXPECT_LT(Distance(child.Find("piece1")->Position(), firstShadow->Position()), 1);

  secondShadow->SetLocalPosition(secondPosition);
  child.Drag("piece2", firstShadow);  // this shadow is taken
  child.Settle();
  EXPECT_FALSE(child.HasAnswered());
  child.Drag("piece2", secondShadow);
  child.Settle();
  EXPECT_TRUE(child.IsCorrect());
}

TEST(PiecesTest, ShapeDroppedNearItsStartIsNotAMistake) {
  StyleDriver child({.question_type = "shapesnap", .a = "#cat", .b = "7"});
  const Ref<SceneObject> piece = child.Find("piece1");
  child.Find("shadow1")->SetLocalPosition(piece->LocalPosition() - Vec2(600, 0));
  child.Find("shadow2")->SetLocalPosition(piece->LocalPosition() + Vec2(250, 0));  // the wrong shadow
  for (auto [distance, isMistake] : {std::pair{100.f, false}, {150.f, true}}) {
    child.Drag(piece, {*piece, {distance, 0}});
    EXPECT_EQ(child.HasAnswered(), isMistake) << distance;
    child.Settle();
  }
}
