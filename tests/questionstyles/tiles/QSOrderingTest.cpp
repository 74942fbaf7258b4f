#include <gtest/gtest.h>

#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/tiles/QSOrdering.h"

class OrderingChild : public StyleDriver {
 public:
  explicit OrderingChild(const Question& question) : StyleDriver(question) {}

  static constexpr int noSpace = -1;  // the index of tiles that aren't in a space

  // Returns the name of a tile that isn't in a space yet. If there's none, returns a name that makes Tap complain.
  std::string NameOf(const std::string& value) {
    for (const Ref<DragTile>& tile : Style<QSOrdering>().tiles) {
      if (tile->value == value && tile->IsAtHome()) return tile->object->name;
    }
    return "the tile " + value;
  }
  int SpaceOf(const std::string& value) {
    for (const Ref<DragTile>& tile : Style<QSOrdering>().tiles) {
      if (tile->value == value) return tile->index;
    }
    ADD_FAILURE() << "there is no tile " << value;
    return noSpace;
  }
  void TapInOrder(const std::vector<std::string>& values) {
    for (const std::string& value : values) Tap(NameOf(value));
    Wait(0.6);
  }
};

static const Question fourNumbers{.question_type = "ordering", .a = "12", .b = "15", .c = "21", .d = "30"};

TEST(QSOrderingTest, TappedTilesFillTheSpacesFromTheLeft) {
  OrderingChild child(fourNumbers);
  child.TapInOrder({"15", "12", "21"});
  EXPECT_FALSE(child.HasAnswered());
  child.TapInOrder({"30"});
  EXPECT_TRUE(child.IsWrong());

  // The tiles stay where they are for the second try. A tapped tile goes to the first free space.
  const std::string fifteen = child.Style<QSOrdering>().TileIn(0)->object->name;
  const std::string twelve = child.Style<QSOrdering>().TileIn(1)->object->name;
  child.Tap(fifteen);
  child.Tap(twelve);
  child.Wait(0.6);
  EXPECT_FALSE(child.HasAnswered());
  child.TapInOrder({"12", "15"});
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSOrderingTest, SlidingTapCountsTheSameMistakeOnlyOnce) {
  OrderingChild child(fourNumbers);
  child.TapInOrder({"15", "12", "21", "30"});
  EXPECT_TRUE(child.IsWrong());
  child.Settle();  // until the box has stopped shaking
  const Ref<SceneObject> tile = child.Style<QSOrdering>().TileIn(0)->object;
  child.Drag(tile, tile->Position() + Vec2(20, 0));
  child.Wait(0.6);
  EXPECT_FALSE(child.HasAnswered());
}

TEST(QSOrderingTest, SlidingTapMovesATileToItsSpace) {
  OrderingChild child(fourNumbers);
  const Ref<SceneObject> tile = child.Find(child.NameOf("12"));
  child.Drag(tile, tile->CanvasCentre() + Vec2(30, 0));
  EXPECT_EQ(child.SpaceOf("12"), 0);
}

TEST(QSOrderingTest, DroppedTileReplacesTheOneInTheSpace) {
  OrderingChild child({.question_type = "copy", .a = "a", .b = " ", .c = "b"});
  ASSERT_EQ(child.Style<QSOrdering>().tiles.size(), 2u) << "the empty field has no tile";
  constexpr int secondSpace = 1;
  const std::string b = child.NameOf("b");
  child.Drag(child.NameOf("a"), "space2");
  child.Wait(0.6);
  EXPECT_EQ(child.SpaceOf("a"), secondSpace);

  child.Drag(b, "space2");
  child.Wait(0.6);
  EXPECT_EQ(child.SpaceOf("a"), child.noSpace);
  EXPECT_EQ(child.SpaceOf("b"), secondSpace);
  EXPECT_FALSE(child.HasAnswered());

  child.Drag(child.NameOf("a"), "space1");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSOrderingTest, TileDroppedTooFarFromItsSpaceGoesHome) {
  // At both distances, the tile still touches its space, but the limit is 200.
  for (auto [distance, staysInSpace] : {std::pair(190.f, true), {210.f, false}}) {
    OrderingChild child({.question_type = "copy", .a = "a", .b = "b"});
    const std::string b = child.NameOf("b");
    child.Drag(b, "space2");
    child.Wait(0.6);
    child.Drag(b, child.Find("space2")->Position() + Vec2(distance, 0));
    child.Wait(0.6);
    const bool isInSpace = child.SpaceOf("b") != child.noSpace;
    EXPECT_EQ(isInSpace, staysInSpace) << distance;
  }
}

TEST(QSOrderingTest, MovingTileIgnoresTouches) {
  OrderingChild child(fourNumbers);
  const std::string tile = child.NameOf("12");
  child.Tap(tile);
  child.TapAt(child.Find(tile)->Position());
  child.Wait(0.6);
  EXPECT_EQ(child.SpaceOf("12"), 0);
}

TEST(QSOrderingTest, TileCanLoseItsSpaceBeforeItArrives) {
  OrderingChild child(fourNumbers);
  const std::string tapped = child.NameOf("12");
  const std::string dragged = child.NameOf("15");
  const Vec2 home = child.Find(tapped)->Position();
  child.Press(dragged);
  child.MoveTo(child.Find("space1")->Position());
  child.Style<QSOrdering>().TapTile(*child.Get<DragTile>(tapped));  // starts moving to the same space
  child.Frame();
  child.Release();
  child.Wait(0.6);
  EXPECT_EQ(child.SpaceOf("15"), 0);
  EXPECT_LT(Distance(child.Find(tapped)->Position(), home), 1);
}

TEST(QSOrderingTest, TilesNeverStartInTheRightOrder) {
  for (int times = 0; times < 30; ++times) {
    OrderingChild child({.question_type = "ordering", .a = "Can", .b = "pigs", .c = "swim?"});
    std::string shown;
    for (const Ref<DragTile>& tile : child.Style<QSOrdering>().tiles) shown += tile->value;
    EXPECT_NE(shown, "Canpigsswim?");
  }
}

TEST(QSOrderingTest, EqualValuesAreInterchangeable) {
  OrderingChild child({.question_type = "ordering", .a = "5", .b = "5", .c = "7"});
  child.TapInOrder({"5", "5", "7"});
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSOrderingTest, AllTilesAreGreyIfOneHasAPicture) {
  OrderingChild child({.question_type = "ordering", .a = "1", .b = "#cat"});
  const Color paleGrey = BrandColor::SetSaturation(BrandColor::Grey, 0.2f);
  for (const Ref<DragTile>& tile : child.Style<QSOrdering>().tiles) {
    EXPECT_EQ(tile->object->GetInDirectChild<UIRoundedRect>()->GetColor(), paleGrey) << tile->value;
  }
}

TEST(QSOrderingTest, TilesCanBePlacedByKeyboard) {
  OrderingChild child({.question_type = "ordering", .a = "12", .b = "15"});
  for (int i = 0; i < 2; ++i) {
    child.PressKey(Key::Tab);
    child.PressKey(Key::Space);
    child.Wait(0.6);
  }
  EXPECT_TRUE(child.HasAnswered());
}
