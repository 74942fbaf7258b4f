#include <gtest/gtest.h>

#include "engine/drawing/graphics/Group.h"
#include "engine/objects/Layouts.h"
#include "engine/scenes/FrameLoop.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Drawer.h"
#include "engine/widgets/Button.h"

namespace {
struct ViewFixture : testing::Test {
  std::vector<float> heard;  // each change of the visibility
  void SetUp() override {
    Layouts::SetSource([](const std::string& name) -> std::optional<std::string> {
      if (name == "Screen")
        return R"xml(<object><view name="panel" active="no"/>
            <object name="show" component="Button" click="panel.Show"/>
            <object name="toggle" component="Button" click="panel.Toggle"/>
            <object name="hideAtOnce" component="Button" click="panel.Hide(no)"/></object>)xml";
      if (name == "View") return R"(<view active="no"/>)";
      return R"(<drawer anchor="left high" size="500 0" at="20 0" active="no"/>)";
    });
  }
  void TearDown() override { Stage::Clear(); }

  Ref<View> Make(const char* name = "View") {
    auto view = Instantiate<View>({name}, &Stage::Scene());
    view->onVisibility.Add(&Stage::Scene(), [this](float value) { heard.push_back(value); });
    return view;
  }
  static void Run(double seconds) {
    for (int i = 0; i < std::lround(seconds * 60); ++i) FrameLoop::Run(1 / 60.0);
  }
};
}  // namespace

TEST_F(ViewFixture, ShowingReportsItsVisibilityFromZeroToOne) {
  auto view = Make();
  EXPECT_TRUE(view->IsHidden());
  view->Show();
  EXPECT_TRUE(view->object->IsActive() && !view->IsVisible());
  Run(0.15);
  EXPECT_FALSE(view->IsVisible() || view->IsHidden());
  Run(0.2);
  EXPECT_TRUE(view->IsVisible());
  EXPECT_EQ(heard.back(), 1);
  EXPECT_TRUE(std::ranges::is_sorted(heard));
  EXPECT_EQ(std::ranges::count(heard, 1), 1);
}

TEST_F(ViewFixture, HidingReportsItsVisibilityDownToZeroAndThenDeactivatesIt) {
  auto view = Make();
  view->Show(/*animated=*/false);
  heard.clear();
  bool wasActiveAtZero = false;
  view->onVisibility.Add(view.Get(), [&](float value) { wasActiveAtZero = value == 0 && view->object->ActiveSelf(); });
  view->Hide();
  EXPECT_TRUE(view->IsHiding());
  EXPECT_FALSE(view->object->Get<Group>()->interactable);
  Run(0.4);
  EXPECT_EQ(heard.back(), 0);
  EXPECT_EQ(std::ranges::count(heard, 0), 1);
  EXPECT_TRUE(wasActiveAtZero) << "listeners hear of the 0 before it's deactivated";
  EXPECT_TRUE(view->IsHidden() && !view->object->ActiveSelf());

  view->Show(/*animated=*/false);
  EXPECT_EQ(heard.back(), 1);
  EXPECT_TRUE(view->object->Get<Group>()->interactable) << "its buttons can be used again";
}

TEST_F(ViewFixture, StoppingAllTweensDoesntStopIt) {
  auto view = Make();
  view->Show();
  Run(0.15);
  Tweens::StopAllBut({});
  Run(0.2);
  EXPECT_TRUE(view->IsVisible());
}

TEST_F(ViewFixture, IsShownAfterHidingAndShowingInTheSameFrame) {
  auto view = Make();
  view->Show(false);
  heard.clear();
  view->Hide();
  view->Show();
  Run(0.4);
  EXPECT_TRUE(view->IsVisible() && heard.empty());

  // A listener shows the view again when it hears that it's hidden.
  view->onVisibility.Add(view.Get(), [&](float value) {
    if (value == 0) view->Show();
  });
  view->Hide();
  Run(0.8);
  EXPECT_TRUE(view->IsVisible() && view->object->IsActive());
}

TEST_F(ViewFixture, IsHiddenAfterShowingAndHidingInTheSameFrame) {
  for (bool animated : {true, false}) {
    auto view = Make();
    view->Show();
    view->Hide(animated);
    Run(0.4);
    EXPECT_FALSE(view->object->ActiveSelf()) << "an invisible view would catch touches";
    view->Show();
    Run(0.4);
    EXPECT_TRUE(view->IsVisible()) << "it can't be shown again";
  }
}

TEST_F(ViewFixture, ActivatingTheObjectShowsTheViewImmediately) {
  auto view = Make();
  view->object->SetActive(true);
  EXPECT_TRUE(view->IsVisible());
  view->object->SetActive(false);
  EXPECT_EQ(heard, (std::vector<float>{1, 0}));

  // Below a hidden parent, nobody hears of the change, but the view can still be shown again.
  view->Show(false);
  Stage::Scene().SetActive(false);
  view->object->SetActive(false);
  EXPECT_FALSE(view->IsVisible());
  Stage::Scene().SetActive(true);
  view->Show();
  Run(0.4);
  EXPECT_TRUE(view->IsVisible() && view->object->IsActive());
}

TEST_F(ViewFixture, CanBeShownAndHiddenByLayoutFiles) {
  auto screen = Instantiate({"Screen"}, &Stage::Scene());
  auto panel = screen->Find("panel")->Get<View>();
  auto press = [&](const char* name) { screen->Find(name)->Get<Button>()->Press(); };
  press("show");
  Run(0.4);
  EXPECT_TRUE(panel->IsVisible());
  press("toggle");
  EXPECT_TRUE(panel->IsHiding());
  press("toggle");
  EXPECT_TRUE(panel->IsShown());
  press("hideAtOnce");
  EXPECT_TRUE(panel->IsHidden());
}

TEST_F(ViewFixture, CopyMadeDuringTheAnimationIsFullyVisible) {
  auto view = Make();
  view->Show();
  Run(0.1);
  auto copy = Duplicate(view);
  EXPECT_TRUE(copy->IsVisible());
  EXPECT_EQ(copy->object->Get<Group>()->Opacity(), 1);
  Destroy(view->object);
  copy->Hide();
  Run(0.4);
  EXPECT_TRUE(copy->IsHidden());
}

TEST_F(ViewFixture, DrawerSlidesInFromTheEdge) {
  Ref<View> view = Make("Drawer");
  auto drawer = view->object->Get<Drawer>();
  std::string said;
  drawer->onOpen.Add(drawer.Get(), [&] { said += "open "; });
  drawer->onClose.Add(drawer.Get(), [&] { said += "close "; });
  auto rightEdge = [&] { return drawer->object->Corners()[2].x; };
  drawer->Toggle();
  EXPECT_EQ(said, "open ");
  EXPECT_NEAR(rightEdge(), 0, 0.01);
  Run(0.1);
  EXPECT_GT(rightEdge(), 0);
  Run(0.3);
  EXPECT_NEAR(rightEdge(), 520, 0.01);

  drawer->Toggle();
  Run(0.4);
  EXPECT_EQ(said, "open close ");
  EXPECT_NEAR(rightEdge(), 0, 0.01);
  EXPECT_FALSE(drawer->object->ActiveSelf());
}

TEST_F(ViewFixture, ReportsWhenItStartsToShowAndWhenItIsHidden) {
  auto view = Make();
  std::string said;
  view->onShow.Add(view.Get(), [&] { said += "show "; });
  view->onHidden.Add(view.Get(), [&] { said += "hidden "; });
  using Actions = std::vector<std::function<void()>>;  // all in the same frame
  const std::function<void()> show = [&] { view->Show(); };
  const std::function<void()> hide = [&] { view->Hide(); };
  const std::function<void()> activate = [&] { view->object->SetActive(true); };
  const std::function<void()> deactivate = [&] { view->object->SetActive(false); };
  const std::pair<Actions, const char*> steps[] = {
      {{hide}, ""},
      {{show, show}, "show "},
      {{hide, show}, "show "},
      {{hide}, "hidden "},
      {{show, hide}, "show hidden "},
      {{activate}, "show "},
      {{deactivate}, "hidden "},
  };
  for (auto& [actions, expected] : steps) {
    said.clear();
    for (const auto& act : actions) act();
    Run(0.5);
    EXPECT_EQ(said, expected);
  }
}
