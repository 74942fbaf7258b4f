#include <gtest/gtest.h>

#include <cmath>

#include "engine/drawing/graphics/Image.h"
#include "engine/objects/Layouts.h"
#include "engine/scenes/FrameLoop.h"
#include "engine/ui/PagedScrollView.h"

namespace {
// A view of 400 × 300 in the middle of the canvas, at (960, 545).
struct ScrollFixture : testing::Test {
  static constexpr float viewHeight = 300, rowHeight = 100;
  static constexpr float dragThreshold = 40;  // the finger has to slide this far before the view follows it
  std::string file, said;
  Vec2 middle{960, 545};
  void SetUp() override {
    Input::Reset();
    Layouts::SetSource([this](const std::string&) { return std::optional(file); });
  }
  void TearDown() override {
    Stage::Clear();
    Input::Reset();
  }

  Ref<ScrollView> Make(const std::string& text) {
    file = text;
    Layouts::ClearCache();
    auto view = Instantiate<ScrollView>({"Test"}, &Stage::Scene());
    view->onBegin.Add(view.Get(), [this] { said += "begin "; });
    view->onEnd.Add(view.Get(), [this] { said += "end "; });
    Run(1);
    return view;
  }
  Ref<ScrollView> MakeList(int rows) {
    return Make(R"(<scroll size="400 300"><column name="content" anchor="top wide"><repeat count=")" +
                std::to_string(rows) +
                R"("><object component="Image Button" name="row{i}" size="400 100"/></repeat></column>
                <object anchor="right high" size="10 0"><object component="Image" name="scrollBar"/></object>
                  </scroll>)");
  }
  static void Run(int frames) {
    for (int i = 0; i < frames; ++i) FrameLoop::Run(1 / 60.0);
  }
  // Drags from the middle by this distance, in ten frames, and keeps the finger down.
  void SlideAndHold(Vec2 by) {
    Input::ReportPointerPressed(0, middle);
    Run(1);
    for (int i = 1; i <= 10; ++i) {
      Input::ReportPointerMoved(0, middle + by * (i / 10.f));
      Run(1);
    }
  }
  void Slide(Vec2 by) {
    SlideAndHold(by);
    Input::ReportPointerReleased(0, middle + by);
  }
  static float Scrolled(const ScrollView& view) { return view.content->Corners()[1].y - view.object->Corners()[1].y; }
};

// Three pages of 400 × 300. There's a button on the whole first page, and one below the middle to turn to the next.
struct PagesFixture : ScrollFixture {
  Ref<PagedScrollView> pages;
  void SetUp() override {
    ScrollFixture::SetUp();
    const auto view = Make(R"(<pages size="400 300"><row name="content" anchor="left high">
        <object component="Image Button" size="400 300"/>
        <repeat count="2"><object component="Image" size="400 300"/></repeat></row>
        <object component="Image Button" name="nextButton" at="0 -120" size="50 50"/></pages>)");
    pages = view->object->Get<PagedScrollView>();
    pages->onPage.Add(pages.Get(), [&](int page) { said += "page" + std::to_string(page) + " "; });
  }
  void StartAtPage(int page) {
    pages->GoToPage(page, /*animated=*/false);
    said = "";
  }
  // Returns how many pages are to the left of the view.
  float PagesPassed() const {
    const float unitsPassed = pages->object->Corners()[0].x - pages->content->Corners()[0].x;
    return std::round(unitsPassed) / 400;
  }
};
}  // namespace

TEST_F(ScrollFixture, FollowsTheFingerAndGlidesOn) {
  auto list = MakeList(20);
  EXPECT_EQ(list->Position(), Vec2(0, 1));
  SlideAndHold({0, 100});
  EXPECT_NEAR(Scrolled(*list), 100 - dragThreshold, 0.01);

  Input::ReportPointerReleased(0, middle + Vec2(0, 100));
  EXPECT_EQ(said, "begin end ") << "the drag has ended, although the list is still gliding";
  const float fingerSpeed = 100 / 10 * 60;  // a slide takes ten frames, and there are 60 in a second
  EXPECT_NEAR(list->Velocity().y, fingerSpeed, 100);
  Run(120);
  EXPECT_GT(Scrolled(*list), 250);
  EXPECT_EQ(list->Velocity(), Vec2());
}

TEST_F(ScrollFixture, StopsWithTheFingerIfItHasNoInertia) {
  auto list = MakeList(20);
  list->inertia = false;
  Slide({0, 50});
  Run(30);
  EXPECT_NEAR(Scrolled(*list), 50 - dragThreshold, 0.01);
}

TEST_F(ScrollFixture, CanBePulledBeyondItsEndAndComesBack) {
  auto list = MakeList(20);
  SlideAndHold({0, -200});
  EXPECT_LT(Scrolled(*list), -30);
  EXPECT_GT(Scrolled(*list), -120) << "it must resist, and not follow the finger all the way";
  Input::ReportPointerReleased(0, middle - Vec2(0, 200));
  Run(60);
  EXPECT_NEAR(Scrolled(*list), 0, 0.01);
}

TEST_F(ScrollFixture, FastGlideStopsAtTheEndAndThenNothingIsDrawn) {
  auto list = MakeList(20);
  list->SetVelocity({0, 50000});
  Run(120);
  EXPECT_EQ(list->Position().y, 0);
  Stage::ConsumeRedrawRequest();
  Run(5);
  EXPECT_FALSE(Stage::ConsumeRedrawRequest());
  EXPECT_GT(FrameLoop::SecondsUntilNextWork(), 1) << "the loop can sleep";
}

TEST_F(ScrollFixture, SlidingOnAButtonOnlyScrollsIfThereIsMoreContent) {
  for (auto [rows, expectedClicks] : {std::pair(20, 0), {3, 1}, {0, 0}}) {
    auto list = MakeList(rows);
    int clicks = 0;
    for (auto& button : list->object->GetAllInSubtree<Button>()) button->onClick.Add(button.Get(), [&] { ++clicks; });
    Slide({30, 45});
    Run(60);
    EXPECT_EQ(clicks, expectedClicks) << rows;
    const bool canScroll = rows == 20;
    EXPECT_EQ(list->Position().y < 1, canScroll) << rows;
    EXPECT_EQ(list->scrollBar->ActiveSelf(), canScroll) << rows;
    EXPECT_EQ(list->scrollBar->Parent()->ActiveSelf(), canScroll) << rows;
    Destroy(list->object);
  }
}

TEST_F(ScrollFixture, SlidingOnATileDragsTheTile) {
  auto list = MakeList(20);
  auto tile = list->content->Child(1);  // in the middle of the view
  int drags = 0;
  ListenToPointer(*tile, PointerKind::Drag, tile.Get(), [&](const PointerEvent&) { ++drags; });
  Slide({0, 40});
  EXPECT_GT(drags, 0);
  EXPECT_EQ(list->Position().y, 1);
}

TEST_F(ScrollFixture, ReportsEveryMoveExceptThoseByItsListeners) {
  auto list = MakeList(20);
  int changes = 0;
  Vec2 reported;
  list->onChange.Add(list.Get(), [&](Vec2 position) {
    ++changes;
    reported = position;
    if (position.y < 0.5f) list->SetVerticalPosition(0.5f);
  });

  list->SetVerticalPosition(0.25f);
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(reported.y, 0.25f);
  EXPECT_EQ(list->Position().y, 0.5f);
  Run(5);
  EXPECT_EQ(changes, 1);

  constexpr float scrollable = 20 * rowHeight - viewHeight;
  list->content->SetAnchoredPosition({0, scrollable / 10});  // a tween can move the content even if a finger can't
  list->vertical = false;
  Run(1);
  EXPECT_EQ(changes, 2);
  EXPECT_NEAR(reported.y, 0.9f, 0.001f);

  list->SetVerticalPosition(1);
  EXPECT_EQ(changes, 3);
}

TEST_F(ScrollFixture, ContentCanGrowShrinkAndBeReplaced) {
  auto list = MakeList(20);
  list->SetVerticalPosition(0);
  auto rows = list->content->Children();
  for (int i = 5; i < 20; ++i) rows[i]->SetActive(false);
  Run(1);
  EXPECT_NEAR(Scrolled(*list), 5 * rowHeight - viewHeight, 0.01) << "it must still be scrolled to the end";
  for (int i = 2; i < 5; ++i) Destroy(rows[i]);
  Run(1);
  const Vec2 start = {0, 1};
  EXPECT_EQ(list->Position(), start) << "the last two rows fit into the view";

  constexpr float otherHeight = 900;
  auto other = SceneObject::Create("other", list->object.Get());
  other->SetSize({400, otherHeight});
  list->content = other;
  Run(1);
  EXPECT_NEAR(Scrolled(*list), 0, 0.01);
  list->SetVerticalPosition(0.5f);
  EXPECT_NEAR(Scrolled(*list), (otherHeight - viewHeight) / 2, 0.01);

  // A view without content has nothing to scroll.
  other->SetParent(nullptr);
  Run(2);
  Destroy(other);
  Run(2);
  Slide({0, 100});
  list->SetVerticalPosition(0.5f);
  EXPECT_EQ(list->Position(), start);
}

TEST_F(ScrollFixture, ScrollBarShowsThePositionAndCanBeDragged) {
  auto list = MakeList(20);
  constexpr float visiblePart = viewHeight / (20 * rowHeight), barHeight = visiblePart * viewHeight;
  EXPECT_NEAR(list->scrollBar->Height(), barHeight, 0.01);
  const Vec2 topRight = list->scrollBar->Corners()[2];
  const Vec2 finger = topRight - Vec2(5, 10);
  constexpr float halfway = (viewHeight - barHeight) / 2;
  Input::ReportPointerPressed(0, finger);
  Input::ReportPointerMoved(0, finger - Vec2(0, halfway));
  Run(1);
  EXPECT_NEAR(list->Position().y, 0.5f, 0.001f);
  EXPECT_NEAR(list->scrollBar->Corners()[2].y, topRight.y - halfway, 0.1f);
}

TEST_F(ScrollFixture, ATouchStopsTheGlide) {
  auto list = MakeList(20);
  list->SetVelocity({0, 1000});
  Run(10);
  Input::ReportPointerPressed(0, middle);
  Run(1);
  const float scrolledAtTouch = Scrolled(*list);
  EXPECT_GT(scrolledAtTouch, 100);
  Run(10);
  EXPECT_EQ(Scrolled(*list), scrolledAtTouch);
}

TEST_F(ScrollFixture, ContentStaysWhereItIsPutEvenIfItWasGliding) {
  auto list = MakeList(20);
  list->SetVelocity({0, 1000});
  Run(5);
  list->SetVerticalPosition(1);
  Run(30);
  EXPECT_EQ(Scrolled(*list), 0);
}

TEST_F(ScrollFixture, MouseWheelScrollsTheViewUnderThePointer) {
  auto list = MakeList(20);
  Input::ReportPointerMoved(Input::mouse, {10, 10});
  Input::ReportWheelTurned({0, -1});
  Run(30);
  EXPECT_EQ(Scrolled(*list), 0);

  Input::ReportPointerMoved(Input::mouse, middle);
  Input::ReportWheelTurned({0, -2});
  Run(60);
  constexpr float wheelStep = 160;
  EXPECT_NEAR(Scrolled(*list), 2 * wheelStep, 0.01);
  Input::ReportWheelTurned({0, 9});
  Run(60);
  EXPECT_EQ(Scrolled(*list), 0);
}

TEST_F(ScrollFixture, GlidesOnAfterAFlickDuringOneSlowFrame) {
  auto list = MakeList(20);
  FrameLoop::Run(0.3);
  Input::ReportPointerPressed(0, middle);
  for (float distance : {60.f, 90.f}) Input::ReportPointerMoved(0, middle + Vec2(0, distance));
  Input::ReportPointerReleased(0, middle + Vec2(0, 90));
  const float scrolledAtLift = Scrolled(*list);
  Run(30);
  EXPECT_GT(Scrolled(*list), scrolledAtLift + 40);
}

TEST_F(PagesFixture, GoToPageReportsEvenTheCurrentPage) {
  pages->GoToPage(0);
  EXPECT_EQ(said, "page0 ");
}

TEST_F(PagesFixture, ShortFlickTurnsThePageEvenOnAButton) {
  Slide({-60, 0});
  Run(60);
  EXPECT_EQ(said, "begin page1 end ");
  EXPECT_EQ(PagesPassed(), 1);
}

TEST_F(PagesFixture, MouseWheelTurnsOnePageHoweverQuicklyItTurns) {
  Input::ReportPointerMoved(Input::mouse, middle);
  for (int notch = 0; notch < 3; ++notch) {
    Input::ReportWheelTurned({0, -1});
    Run(3);
  }
  Run(60);
  EXPECT_EQ(PagesPassed(), 1);
  EXPECT_EQ(said, "page1 ");

  Input::ReportWheelTurned({0, 1});
  Run(60);
  EXPECT_EQ(PagesPassed(), 0);
}

TEST_F(PagesFixture, SwipeOnATouchpadTurnsOnePageAndARestingFingerNone) {
  Input::ReportPointerMoved(Input::mouse, middle);
  Input::ReportWheelTurned({0, -0.01f});
  Run(60);
  EXPECT_EQ(PagesPassed(), 0);

  // The touchpad goes on for over a second, while the page needs less to turn.
  for (int frame = 0; frame < 80; ++frame) {
    Input::ReportWheelTurned({0, -0.05f});
    Run(1);
  }
  EXPECT_EQ(PagesPassed(), 1);
}

TEST_F(PagesFixture, PageStaysIfTheFingerRestsBeforeItLifts) {
  StartAtPage(1);
  SlideAndHold({-60, 0});
  Run(30);
  Input::ReportPointerReleased(0, middle - Vec2(60, 0));
  Run(60);
  EXPECT_EQ(said, "begin end ");
  EXPECT_EQ(PagesPassed(), 1);
}

TEST_F(PagesFixture, PageStaysIfTheFingerSlidesALittleDuringATap) {
  StartAtPage(1);
  Input::ReportPointerPressed(0, middle);
  for (float distance : {12.f, 24.f, 36.f}) {
    Input::ReportPointerMoved(0, middle - Vec2(distance, 0));
    Run(1);
  }
  Input::ReportPointerReleased(0, middle - Vec2(36, 0));
  Run(60);
  EXPECT_EQ(PagesPassed(), 1);
}

TEST_F(PagesFixture, NextButtonTurnsThePageAndIsDisabledOnTheLast) {
  StartAtPage(1);
  EXPECT_TRUE(pages->nextButton->IsPressable());
  pages->nextButton->Press();
  Run(60);
  EXPECT_EQ(PagesPassed(), 2);
  EXPECT_EQ(pages->Page(), 2);
  EXPECT_FALSE(pages->nextButton->IsPressable());
}

TEST_F(PagesFixture, OnlyCodeCanTurnDisabledPages) {
  StartAtPage(1);
  pages->SetEnabled(false);
  Slide({100, 0});
  Run(60);
  EXPECT_EQ(PagesPassed(), 1);
  pages->nextButton->Press();
  Run(60);
  EXPECT_EQ(PagesPassed(), 1);
  pages->GoToPage(2, /*animated=*/false);
  EXPECT_EQ(PagesPassed(), 2);
}

TEST_F(ScrollFixture, PagesCanDisappearDuringADrag) {
  auto view = Make(R"(<pages size="400 300"><row name="content" anchor="left high">
      <repeat count="3"><object component="Image" size="400 300"/></repeat></row></pages>)");
  auto pages = view->object->Get<PagedScrollView>();
  pages->GoToPage(2, false);
  SlideAndHold({60, 0});
  for (int i : {1, 2}) pages->content->Child(i)->SetActive(false);
  Input::ReportPointerReleased(0, middle + Vec2(60, 0));
  EXPECT_EQ(pages->Page(), 0);
}

TEST_F(PagesFixture, ButtonsAndListenersLearnThatPagesHaveDisappeared) {
  auto setPageActive = [&](int page, bool on) {
    pages->content->Child(page)->SetActive(on);
    Run(1);
  };
  StartAtPage(1);
  EXPECT_TRUE(pages->nextButton->IsInteractable());
  setPageActive(2, false);
  EXPECT_FALSE(pages->nextButton->IsInteractable()) << "this is now the last page";
  setPageActive(1, false);
  EXPECT_EQ(said, "page0 ");
  setPageActive(1, true);
  EXPECT_TRUE(pages->nextButton->IsInteractable());

  StartAtPage(1);
  SlideAndHold({60, 0});
  setPageActive(1, false);
  Input::ReportPointerReleased(0, middle + Vec2(60, 0));
  EXPECT_EQ(said, "begin page0 end ") << "a page disappeared during a drag";
}

TEST_F(ScrollFixture, SlideInTheOtherDirectionScrollsTheOuterView) {
  auto list = Make(R"(<scroll size="400 300"><column name="content" anchor="top wide">
      <scroll name="inner" size="400 300" horizontal="yes" vertical="no">
        <object component="Image" name="content" anchor="left" size="1000 300"/></scroll>
      <object component="Image" size="400 1000"/></column></scroll>)");
  auto inner = list->content->Child(0)->Get<ScrollView>();
  Slide({0, 100});
  Run(1);
  EXPECT_LT(list->Position().y, 1);
  EXPECT_EQ(inner->Position().x, 0);
  EXPECT_EQ(said, "begin end ");

  list->SetVerticalPosition(1);
  Slide({-100, 0});
  Run(1);
  EXPECT_EQ(list->Position().y, 1);
  EXPECT_GT(inner->Position().x, 0);
}
