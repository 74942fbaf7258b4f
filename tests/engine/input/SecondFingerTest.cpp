#include <fmt/format.h>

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

// The thumb must not click the background either, because that may close a dialog.
TEST_F(SecondFinger, CanTapWhileAThumbRestsOnABackgroundButNotOnALargeButton) {
  const struct {
    const char* surface;
    Vec2 window, size;
    const char* clicked;
  } cases[] = {{"a dialog's backdrop", {1920, 1090}, {1920, 1090}, "button "},
               {"a question's sheet on a 4:3 tablet", {1453, 1090}, {1325, 491}, "button "},
               {"a question's sheet on a phone", {2084, 962}, {1447, 536}, "button "},
               {"a curtain that opens when tapped", {1920, 1090}, {1240, 520}, "surface "}};
  for (const auto& [surface, window, size, clicked] : cases) {
    Stage::SetSize(window);
    Show(fmt::format(R"(<image name="surface" size="{} {}"/><image name="button" size="96 96"/>)", size.x, size.y));
    heard.clear();
    for (const char* name : {"surface", "button"}) {
      ListenToPointer(*Stage::Find(name), PointerKind::Click, &Stage::Scene(),
                      [this](const PointerEvent& event) { heard += event.handler->name + " "; });
    }
    const Vec2 middle = window / 2;
    const Vec2 corner = middle - size / 2 + Vec2(5, 5);
    Input::ReportPointerPressed(0, corner);  // the thumb
    Input::ReportPointerPressed(1, middle);
    Input::ReportPointerReleased(1, middle);
    Input::ReportPointerReleased(0, corner);
    EXPECT_EQ(heard, clicked) << surface;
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
