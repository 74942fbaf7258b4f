#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/pieces/QSSectioning.h"

static Ref<SceneObject> SectionTile(StyleDriver& child, const std::string& section) {
  for (const Ref<DraggablePiece>& tile : child.style->object->GetAllInSubtree<DraggablePiece>())
    if (tile->object->GetInSubtree<Text>()->GetText() == section) return tile->object;
  return {};
}

TEST(PiecesTest, SectionIsInsertedWhereItIsDroppedAndDoneNeedsThemAll) {
  StyleDriver child({.question_type = "sectioning", .a = "The cat | sat on |\n| the mat."}, "english");
  const auto first = SectionTile(child, "The cat"), second = SectionTile(child, "sat on"),
             third = SectionTile(child, "the mat.");
  for (const auto& tile : {first, third}) child.Tap(tile);  // without waiting for each tile to land
  child.Settle();
  child.TapAt(child.Find("done")->Position());
  EXPECT_FALSE(child.HasAnswered());

  child.Drag(second, {*first, {first->Width(), -30}});
  child.Settle();
  child.Tap("done");
  EXPECT_TRUE(child.IsCorrect());

  child.Drag(first, {*first, {100, -200}});
  child.Settle();
  EXPECT_FALSE(child.Style<QSSectioning>().doneButton->interactable);
  EXPECT_NEAR(second->Position().x, child.Find("Left")->Position().x, 1);
}

TEST(PiecesTest, SectionReplacesTheOneItIsDroppedOn) {
  struct Case {
    std::string lines;
    std::vector<std::string> laid;
    std::string moved, onto;
  };
  for (const Case& one : {Case{"", {"b", "c", "a"}, "a", "b"}, Case{"NL", {"b", "c", "a"}, "a", "b"},
                          Case{"NL", {"c", "a", "b"}, "c", "b"}}) {
    StyleDriver child({.question_type = "sectioning", .a = "a|b|c", .b = one.lines}, "english");
    for (const std::string& section : one.laid) child.Tap(SectionTile(child, section));
    child.Settle();
    const Ref<SceneObject> onto = SectionTile(child, one.onto);
    child.Drag(SectionTile(child, one.moved), onto->CanvasCentre() + Vec2(10, 0));
    child.Settle();
    child.Tap("done");
    EXPECT_TRUE(child.IsCorrect()) << one.lines << " " << one.moved;
  }
}

TEST(PiecesTest, SectionsNeverStartInTheRightOrder) {
  for (int times = 0; times < 30; ++times) {
    StyleDriver child({.question_type = "sectioning", .a = "Where did|the cat|go?"}, "english");
    std::string shown;
    for (const Ref<DraggablePiece>& tile : child.style->object->GetAllInSubtree<DraggablePiece>())
      shown += tile->object->GetInSubtree<Text>()->GetText();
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
  const Vec2 place = SectionTile(child, "a")->CanvasCentre();
  child.TapAt(place);
  child.Wait(0.25);
  child.TapAt(place);
  child.Settle();
  EXPECT_NEAR(SectionTile(child, "b")->Position().x, child.Find("Left")->Position().x, 1);
}

TEST(PiecesTest, EverySectionFitsInsideTheAnswerArea) {
  const std::string wide = "a section of some length ";
  for (auto [a, b] : {std::pair<std::string, std::string>{"a|b|c|d|e|f|g", "nl"},
                      {wide + "1|" + wide + wide + wide + "|" + wide + "3|" + wide + "4|x", ""}}) {
    StyleDriver child({.question_type = "sectioning", .a = a, .b = b}, "english");
    child.AnswerRight();
    EXPECT_TRUE(child.IsCorrect());
    const SceneObject &box = *child.Find("answerBox"), &area = *child.style->object;
    for (const Ref<DraggablePiece>& tile : area.GetAllInSubtree<DraggablePiece>()) {
      EXPECT_TRUE(area.LocalRect().Contains(tile->object->Parent()->ConvertPointTo(area, *tile->home))) << a;
      for (Vec2 corner : tile->object->Corners()) EXPECT_TRUE(box.LocalRect().Contains(box.CanvasToLocal(corner))) << a;
    }
  }
}

TEST(PiecesTest, ShapeIsMarkedAgainstTheNearestFreeShadow) {
  StyleDriver child({.question_type = "shapesnap", .a = "#cat", .b = " ", .c = "7"});
  const Ref<SceneObject> shadow = child.Find("shadow1"), other = child.Find("shadow2");
  const Vec2 otherPlace = other->LocalPosition();
  other->SetLocalPosition(shadow->LocalPosition() + Vec2(150, 0));
  child.Drag("piece1", shadow);
  child.Settle();
  EXPECT_FALSE(child.HasAnswered());
  EXPECT_LT(Distance(child.Find("piece1")->Position(), shadow->Position()), 1);

  other->SetLocalPosition(otherPlace);
  child.Drag("piece2", shadow);  // this shadow is taken
  child.Settle();
  EXPECT_FALSE(child.HasAnswered());
  child.Drag("piece2", other);
  child.Settle();
  EXPECT_TRUE(child.IsCorrect());
}

TEST(PiecesTest, ShapeDroppedNearItsStartIsNotAMistake) {
  StyleDriver child({.question_type = "shapesnap", .a = "#cat", .b = "7"});
  const Ref<SceneObject> piece = child.Find("piece1");
  child.Find("shadow1")->SetLocalPosition(piece->LocalPosition() - Vec2(600, 0));
  child.Find("shadow2")->SetLocalPosition(piece->LocalPosition() + Vec2(250, 0));
  for (auto [way, isMistake] : {std::pair{100.f, false}, {150.f, true}}) {
    child.Drag(piece, {*piece, {way, 0}});
    EXPECT_EQ(child.HasAnswered(), isMistake) << way;
    child.Settle();
  }
}
