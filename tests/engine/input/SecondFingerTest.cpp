#include "engine/SmallStage.h"
#include "engine/scenes/Scenes.h"

namespace {
struct SecondFinger : SmallStage {
  std::string heard;
  void ShowMap() {
    Show(R"(<image name="map"/><object name="other"/>)");
    for (Ref<SceneObject> object : {Stage::Find("map"), Stage::Find("other")})
      for (auto [kind, name] : {std::pair(PointerKind::BeginDrag, "+"), std::pair(PointerKind::EndDrag, "-")})
        ListenToPointer(*object, kind, object.Get(), [this, name](const PointerEvent& event) {
          heard += name + event.handler->name + std::to_string(event.finger) + " ";
        });
  }
  std::string DragWithThree() {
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
  EXPECT_EQ(DragWithThree(), "+map0 -map0 ");
  Input::AllowSecondFinger(true);
  EXPECT_EQ(DragWithThree(), "+map0 +map1 -map0 -map1 ");

  Stage::Find("map")->Get<PointerEvents>()->onBeginDrag.Add(&Stage::Scene(), [](const PointerEvent& event) {
    if (event.finger == 1) event.TransferGestureTo(Stage::Find("other"));
  });
  EXPECT_EQ(DragWithThree(), "+map0 +map1 +other1 -map0 -other1 ");

  auto scenes = Scenes::List();
  Scenes::SetList({{"Next", "Next"}});
  Scenes::Load("Next");
  Wait(0.1);
  ShowMap();
  EXPECT_EQ(DragWithThree(), "+map0 -map0 ");
  Scenes::Reset();
  Scenes::SetList(scenes);
}

TEST_F(SecondFinger, EndsItsDragWhenSecondFingersAreDisallowed) {
  ShowMap();
  Input::AllowSecondFinger(true);
  for (int finger : {0, 1}) Input::ReportPointerPressed(finger, {50, 50});
  Input::ReportPointerReleased(0, {50, 50});
  Input::ReportPointerMoved(1, {80, 50});
  Input::AllowSecondFinger(false);
  EXPECT_TRUE(Input::IsFingerDown());
  EXPECT_EQ(Input::PointerPosition(), Vec2(80, 50));
  Input::ReportPointerReleased(1, {80, 50});
  EXPECT_EQ(heard, "+map1 -map1 ");
}

TEST_F(SecondFinger, CanTapWhileAThumbHoldsTheTablet) {
  const std::string list = R"(<scroll size="100 100"><object name="content" anchor="top wide" size="0 300"/></scroll>)";
  for (const std::string& below : {std::string(), list}) {
    Show(below + R"(<image name="node" size="20 20"/>)");
    Wait(0.5);
    heard.clear();
    ListenToPointer(*Stage::Find("node"), PointerKind::Click, &Stage::Scene(),
                    [this](const PointerEvent& event) { heard += std::to_string(event.finger); });
    Input::ReportPointerPressed(0, {5, 5});
    for (int tap = 0; tap < 2; ++tap) {
      Input::ReportPointerPressed(1, {50, 50});
      Input::ReportPointerReleased(1, {50, 50});
    }
    Input::ReportPointerReleased(0, {5, 5});
    EXPECT_EQ(heard, "11") << below;
  }
}
