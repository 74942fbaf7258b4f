#include "engine/SmallStage.h"
#include "engine/scenes/Scenes.h"

namespace {
struct SecondFinger : SmallStage {
  std::string heard;  // "+map0 -map0 " means that finger 0 has dragged the map
  void ShowMap() {
    Show(R"(<image name="map"/><object name="other"/>)");
    for (const char* name : {"map", "other"}) {
      ListenForDrags(*Stage::Find(name), PointerKind::BeginDrag, "+");
      ListenForDrags(*Stage::Find(name), PointerKind::EndDrag, "-");
    }
  }
  void ListenForDrags(SceneObject& object, PointerKind kind, std::string sign) {
    ListenToPointer(object, kind, &object, [this, sign](const PointerEvent& event) {
      heard += sign + event.handler->name + std::to_string(event.finger) + " ";
    });
  }
  std::string DragWithThreeFingers() {
    heard.clear();
    for (int finger : {0, 1, 2}) Input::ReportPointerPressed(finger, {50, 50});
    for (int finger : {0, 1, 2}) Input::ReportPointerMoved(finger, {80, 50});
    for (int finger : {0, 1, 2}) Input::ReportPointerReleased(finger, {80, 50});
    return heard;
  }
};
}  // namespace

TEST_F(SecondFinger, HasItsOwnGestureUntilTheSceneChanges) {
  ShowMap();
  EXPECT_EQ(DragWithThreeFingers(), "+map0 -map0 ");
  Input::AllowSecondFinger(true);
  EXPECT_EQ(DragWithThreeFingers(), "+map0 +map1 -map0 -map1 ");

  const auto scenesBefore = Scenes::List();
  Scenes::SetList({{"Next", "Next"}});
  Scenes::Load("Next");
  Wait(0.1);
  ShowMap();
  EXPECT_EQ(DragWithThreeFingers(), "+map0 -map0 ");
  Scenes::Reset();
  Scenes::SetList(scenesBefore);
}

TEST_F(SecondFinger, CanDragAnotherObjectThanTheFirst) {
  ShowMap();
  Input::AllowSecondFinger(true);
  Stage::Find("map")->Get<PointerEvents>()->onBeginDrag.Add(&Stage::Scene(), [](const PointerEvent& event) {
    if (event.finger == 1) event.TransferGestureTo(Stage::Find("other"));
  });
  EXPECT_EQ(DragWithThreeFingers(), "+map0 +map1 +other1 -map0 -other1 ");
}

TEST_F(SecondFinger, CanFinishItsDragAfterSecondFingersAreDisallowed) {
  ShowMap();
  Input::AllowSecondFinger(true);
  for (int finger : {0, 1}) Input::ReportPointerPressed(finger, {50, 50});
  Input::ReportPointerReleased(0, {50, 50});
  Input::ReportPointerMoved(1, {80, 50});
  Input::AllowSecondFinger(false);
  EXPECT_TRUE(Input::IsFingerDown());
  EXPECT_EQ(Input::PointerPosition(), Vec2(80, 50));
  EXPECT_EQ(heard, "+map1 ");
  Input::ReportPointerReleased(1, {80, 50});
  EXPECT_EQ(heard, "+map1 -map1 ");
}

TEST_F(SecondFinger, CanTapWhileAThumbHoldsTheTablet) {
  const std::string nothing;
  const std::string list = R"(<scroll size="100 100"><object name="content" anchor="top wide" size="0 300"/></scroll>)";
  for (const std::string& background : {nothing, list}) {
    Show(background + R"(<image name="node" size="20 20"/>)");
    Wait(0.5);
    heard.clear();
    ListenToPointer(*Stage::Find("node"), PointerKind::Click, &Stage::Scene(),
                    [this](const PointerEvent& event) { heard += std::to_string(event.finger); });
    Input::ReportPointerPressed(0, {5, 5});  // the thumb
    for (int tap = 0; tap < 2; ++tap) {
      Input::ReportPointerPressed(1, {50, 50});
      Input::ReportPointerReleased(1, {50, 50});
    }
    Input::ReportPointerReleased(0, {5, 5});
    EXPECT_EQ(heard, "11") << background;
  }
}

// Otherwise, a tile that follows the pointer after the tap would jump under the thumb.
TEST_F(SecondFinger, PointerStaysAtTheTapWhileAThumbTrembles) {
  Show(R"(<image name="tile" size="20 20"/>)");
  Input::ReportPointerPressed(0, {5, 5});  // the thumb
  Input::ReportPointerPressed(1, {50, 50});
  Input::ReportPointerReleased(1, {50, 50});
  Input::ReportPointerMoved(0, {6, 5});
  EXPECT_EQ(Input::PointerPosition(), Vec2(50, 50));
}
