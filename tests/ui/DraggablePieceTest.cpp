#include <gtest/gtest.h>

#include "support/AppDriver.h"
#include "ui/DraggablePiece.h"

namespace {
class DraggablePieceTest : public testing::Test {
 protected:
  AppDriver app{"ui/Pieces"};
  Ref<DraggablePiece> piece = app.Get<DraggablePiece>("piece");
  Ref<SceneObject> object = piece->object, plate = app.Find("plate");
  std::string events;

  DraggablePieceTest() {
    auto noteEvent = [this](const char* name) { return Callback<>(piece.Get(), [this, name] { events += name; }); };
    piece->onBeginDrag = noteEvent("begin ");
    piece->onDrop = noteEvent("drop ");
    piece->onTap = noteEvent("tap ");
    piece->onLanded = noteEvent("landed ");
  }
  void PressAt(Vec2 position) { Input::ReportPointerPressed(0, position); }
  void SlideTo(Vec2 position) { Input::ReportPointerMoved(0, position); }
  void Lift() { Input::ReportPointerReleased(0, Input::PointerPosition()); }
};
}  // namespace

TEST_F(DraggablePieceTest, ATapIsNotADrag) {
  app.Tap("piece");
  EXPECT_EQ(events, "tap ");
}

TEST_F(DraggablePieceTest, FollowsAQuickFingerAndFliesBack) {
  const Vec2 start = object->Position();
  const Vec2 touched = start + Vec2(30, 20);
  const Vec2 slide = {400, -100};
  PressAt(touched);
  SlideTo(touched + slide);  // within the same frame, because the finger is quick
  EXPECT_LT(Distance(object->Position(), start + slide), 0.01f);
  EXPECT_EQ(object->SiblingIndex(), 1) << "it must be in front of the other piece";
  Lift();
  piece->FlyHome();
  app.Wait(0.6);
  EXPECT_LT(Distance(object->Position(), start), 0.01f);
  EXPECT_EQ(events, "begin drop landed ");
}

TEST_F(DraggablePieceTest, LocalPositionsAreMeasuredInTheUnitsOfItsBoard) {
  // The plate is 300 to the right of the board's middle, and 100 above it. The board is scaled down to half its size.
  EXPECT_LT(Distance(piece->LocalPositionOf(*plate), {600, 200}), 0.01f);
}

TEST_F(DraggablePieceTest, DestinationMovesWithTheBoard) {
  const Vec2 goal = piece->LocalPositionOf(*plate);
  piece->FlyTo(*plate);
  app.Wait(0.1);
  object->Parent()->SetScale(0.8f);
  app.Wait(0.5);
  EXPECT_LT(Distance(object->LocalPosition(), goal), 0.01f);
}

TEST_F(DraggablePieceTest, CannotBeTouchedWhileItFlies) {
  piece->FlyTo(*plate);
  app.Wait(0.1);
  EXPECT_NE(Input::TopmostObjectAt(object->Position()), object);

  Ref<SceneObject> copy = Duplicate(*object);
  EXPECT_EQ(Input::TopmostObjectAt(object->Position()), copy) << "a copy doesn't fly";
  Destroy(copy);

  Tweens::StopTweensOf(*object);
  EXPECT_EQ(Input::TopmostObjectAt(object->Position()), object);
  EXPECT_EQ(events, "");
}

TEST_F(DraggablePieceTest, StaysUnderTheFingerThatCaughtIt) {
  piece->draggableInFlight = true;
  piece->FlyTo(*plate);
  app.Wait(0.05);
  const Vec2 caughtAt = object->Position();
  const Vec2 carriedTo = caughtAt + Vec2(0, -200);
  PressAt(caughtAt);
  app.Wait(0.2);
  SlideTo(carriedTo);
  app.Wait(0.6);
  constexpr float halfDiagonal = 71;  // the piece is 100 wide and high
  EXPECT_LT(Distance(object->Position(), carriedTo), halfDiagonal);
  Lift();
  EXPECT_EQ(events, "begin drop ");
}

TEST_F(DraggablePieceTest, LeavesTheFingerWhenItFliesAway) {
  piece->onDrag = {piece.Get(), [this] { piece->FlyTo(*plate); }};
  app.Drag("piece", Vec2(900, 200));
  app.Wait(0.6);
  EXPECT_LT(Distance(object->Position(), plate->Position()), 0.01f);
  EXPECT_EQ(events, "begin landed ");
}

TEST_F(DraggablePieceTest, DraggingAPileMovesACopy) {
  const Ref<SceneObject> pile = app.Find("other");
  Ref<SceneObject> copy;
  ListenToPointer(*pile, PointerKind::BeginDrag, pile.Get(), [&](const PointerEvent& event) {
    copy = Duplicate(*pile);
    copy->Add<DraggablePiece>();
    event.TransferGestureTo(copy);
  });
  app.Drag("other", plate->Position());
  EXPECT_LT(Distance(copy->Position(), plate->Position()), 0.01f);
}
