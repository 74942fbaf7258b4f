#include <gtest/gtest.h>

#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/input/CancelledTouches.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/FrameLoop.h"

namespace {
constexpr const char* kindNames[] = {"enter", "exit", "down", "up", "click", "begin", "drag", "end"};

// Three nested objects in the middle of the canvas: a list, a card on it, and a tile on the card.
struct PointerFixture : testing::Test {
  Vec2 centre{960, 545};
  Ref<SceneObject> list = Make("list", &Stage::Scene(), 600);
  Ref<SceneObject> card = Make("card", list.Get(), 200);
  Ref<SceneObject> tile = Make("tile", card.Get(), 100);
  std::string heard;  // "tile:down tile:up "

  void TearDown() override {
    Stage::Clear();
    Input::Reset();
  }
  static Ref<SceneObject> Make(std::string name, SceneObject* parent, float size) {
    auto object = SceneObject::Create(std::move(name), parent);
    object->SetSize({size, size});
    object->Add<Image>();
    return object;
  }
  void Note(const PointerEvent& event) { heard += event.handler->name + ":" + kindNames[int(event.kind)] + " "; }
  void Listen(const Ref<SceneObject>& object, std::vector<PointerKind> kinds) {
    for (PointerKind kind : kinds) {
      ListenToPointer(*object, kind, object.Get(), [this](const PointerEvent& event) { Note(event); });
    }
  }
  // Presses at `start`, slides to the right in steps of 20 units, and lifts the finger. Returns what was heard.
  std::string SlideFrom(Vec2 start, float distance) {
    heard.clear();
    Input::ReportPointerPressed(0, start);
    for (float x = 20; x <= distance; x += 20) Input::ReportPointerMoved(0, start + Vec2(x, 0));
    if (distance < 20) Input::ReportPointerMoved(0, start + Vec2(distance, 0));
    Input::ReportPointerReleased(0, start + Vec2(distance, 0));
    return heard;
  }
  std::string Slide(float distance) { return SlideFrom(centre, distance); }
  // Makes an object that the finger doesn't touch, but that can take over its gesture.
  Ref<SceneObject> MakeNewHandler() {
    const Ref<SceneObject> made = Make("new", list.Get(), 10);
    made->SetPosition({});
    Listen(made, {PointerKind::Down, PointerKind::Up, PointerKind::Click, PointerKind::BeginDrag, PointerKind::Drag,
                  PointerKind::EndDrag});
    return made;
  }
  Ref<SceneObject> TopmostAt(Vec2 offsetFromCentre) const { return Input::TopmostObjectAt(centre + offsetFromCentre); }
};
using enum PointerKind;
const std::vector<PointerKind> pointerButton = {Down, Up, Click};
const std::vector<PointerKind> pointerScroll = {BeginDrag, Drag, EndDrag};
const std::vector<PointerKind> pointerAll = {Enter, Exit, Down, Up, Click, BeginDrag, Drag, EndDrag};
}  // namespace

TEST_F(PointerFixture, TopmostObjectGetsTheEventsOfATapOrDragInOrder) {
  Listen(list, pointerAll);
  Listen(card, pointerAll);
  EXPECT_EQ(Slide(0), "card:enter card:down card:up card:click card:exit ");
  EXPECT_EQ(Slide(40), "card:enter card:down card:begin card:drag card:up card:end card:exit ");
}

TEST_F(PointerFixture, EachKindOfEventGoesToTheTopmostObjectThatHandlesIt) {
  Listen(list, {Click});
  Listen(card, {Down});
  Listen(tile, {Enter});
  EXPECT_EQ(Slide(0), "tile:enter card:down list:click ");
}

TEST_F(PointerFixture, UpAlsoReachesAnObjectThatDoesntHandleDown) {
  Listen(tile, {Up});
  EXPECT_EQ(Slide(0), "tile:up ");
}

TEST_F(PointerFixture, ButtonIsClickedHoweverFarTheFingerSlidesOnIt) {
  Listen(card, pointerButton);
  EXPECT_EQ(Slide(40), "card:down card:up card:click ");
}

TEST_F(PointerFixture, ButtonIsOnlyClickedIfTheFingerStaysOnItOrSlidesSlightly) {
  Listen(tile, pointerButton);
  EXPECT_EQ(Slide(80), "tile:down tile:up ");
  const Vec2 nearRightEdge = centre + Vec2(40, 0);
  EXPECT_EQ(SlideFrom(nearRightEdge, 30), "tile:down tile:up tile:click ");
}

TEST_F(PointerFixture, SlideOf40UnitsOnAButtonScrollsItsList) {
  Listen(list, pointerScroll);
  Listen(card, pointerButton);
  EXPECT_EQ(Slide(39), "card:down card:up card:click ");
  EXPECT_EQ(Slide(60), "card:down card:up list:begin list:drag list:drag list:end ")
      << "the finger moves in steps of 20, so there's a drag at 40 and one at 60";
}

TEST_F(PointerFixture, ShortSlideIsEnoughToDragATileThatIsNoButton) {
  Listen(list, pointerScroll);
  Listen(card, pointerButton);
  Listen(tile, pointerScroll);
  EXPECT_EQ(Slide(40), "card:down card:up tile:begin tile:drag tile:drag tile:end ")
      << "there's a drag at 20 and one at 40";
}

TEST_F(PointerFixture, EnterAndExitFollowTheFingerWhileAnObjectIsDragged) {
  Listen(list, {Enter, Exit});
  Listen(tile, pointerAll);
  EXPECT_EQ(Slide(80),
            "tile:enter tile:down tile:begin tile:drag tile:exit list:enter "
            "tile:drag tile:drag tile:up tile:end list:exit ");
}

TEST_F(PointerFixture, SecondTapDoesntReachWhatTheFirstHasUncovered) {
  Listen(card, {Click});
  Listen(tile, {Click});
  for (int taps = 0; taps < 2; ++taps) EXPECT_EQ(Slide(0), "tile:click ");

  ListenToPointer(*tile, Click, tile.Get(), [&](const PointerEvent&) { tile->SetActive(false); });
  EXPECT_EQ(Slide(0), "tile:click ");
  EXPECT_EQ(Slide(0), "");
  EXPECT_EQ(SlideFrom(centre + Vec2(60, 0), 0), "card:click ") << "a tap in another place counts";
  for (int i = 0; i < 30; ++i) FrameLoop::Run(1 / 60.0);
  EXPECT_EQ(Slide(0), "card:click ") << "half a second later, it isn't a double tap";
}

// On slow devices, game time runs behind real time. The pause must follow real time, or it would last so long that a
// number's first digit gets lost. Only the first frame counts for less, because it draws the new screen, which the
// child can't see until then.
TEST_F(PointerFixture, PressesAreNotIgnoredForLongerOnASlowDevice) {
  Listen(tile, {Click});
  Input::IgnorePressesFor(0.4);
  const double firstFrame = 1, nextFrame = 0.2;
  for (double seconds : {firstFrame, nextFrame, nextFrame}) {
    EXPECT_EQ(Slide(0), "");
    FrameLoop::Run(seconds);
  }
  EXPECT_EQ(Slide(0), "tile:click ");
}

TEST_F(PointerFixture, GestureCanBeTransferredDuringADrag) {
  Listen(card, pointerAll);
  ListenToPointer(*card, Drag, card.Get(),
                  [&](const PointerEvent& event) { event.TransferGestureTo(MakeNewHandler()); });
  EXPECT_EQ(Slide(80),
            "card:enter card:down card:begin card:drag new:begin new:drag new:drag "
            "new:up new:end card:exit ");
}

TEST_F(PointerFixture, GestureCanBeTransferredBeforeItsDragStarts) {
  Listen(card, pointerAll);
  ListenToPointer(*card, Down, card.Get(),
                  [&](const PointerEvent& event) { event.TransferGestureTo(MakeNewHandler()); });
  Input::ReportPointerPressed(0, centre);
  Input::ReportPointerMoved(0, centre + Vec2(30, 0));
  EXPECT_EQ(heard, "card:enter card:down new:begin new:drag ");
}

TEST_F(PointerFixture, GestureEndsQuietlyIfItsNewObjectIsDestroyed) {
  Listen(card, pointerAll);
  const Ref<SceneObject> newHandler = MakeNewHandler();
  ListenToPointer(*card, Down, card.Get(), [&](const PointerEvent& event) {
    if (newHandler) event.TransferGestureTo(newHandler);
  });
  Input::ReportPointerPressed(0, centre);
  Input::ReportPointerMoved(0, centre + Vec2(30, 0));
  Destroy(newHandler);
  heard.clear();
  Input::ReportPointerMoved(0, centre + Vec2(50, 0));
  Input::ReportPointerReleased(0, centre + Vec2(50, 0));
  EXPECT_EQ(heard, "card:exit ");
  EXPECT_EQ(Slide(0), "card:enter card:down card:up card:click card:exit ") << "the next tap works";
}

TEST_F(PointerFixture, DisabledComponentGetsNoFurtherEvents) {
  Listen(tile, {Down, Up, Click, BeginDrag, Drag, EndDrag});
  const auto events = tile->Get<PointerEvents>();
  const std::function<void(bool)> switches[] = {[&](bool on) { events->SetEnabled(on); },
                                                [&](bool on) { tile->SetActive(on); }};
  for (const auto& switchTo : switches) {
    Input::ReportPointerPressed(0, centre);
    Input::ReportPointerMoved(0, centre + Vec2(20, 0));
    heard.clear();
    switchTo(false);
    Input::Update();
    switchTo(true);
    Input::ReportPointerMoved(0, centre + Vec2(40, 0));
    Input::ReportPointerReleased(0, centre);
    EXPECT_EQ(heard, "");
  }
}

TEST_F(PointerFixture, CancelledDragSendsNoFurtherDragEventsAndNoClick) {
  Listen(tile, {Down, Up, Click, BeginDrag, Drag, EndDrag});
  ListenToPointer(*tile, BeginDrag, tile.Get(), [](const PointerEvent& event) { event.CancelDrag(); });
  EXPECT_EQ(Slide(40), "tile:down tile:begin tile:up ");
}

// The system cancels a touch if it was the child's palm, or part of a system gesture.
TEST_F(PointerFixture, CancelledTouchDoesntClickAndEndsItsDrag) {
  Listen(tile, {Down, Up, Click, BeginDrag, EndDrag});
  std::optional<PointerEvent> last;
  for (PointerKind kind : {Up, EndDrag}) {
    ListenToPointer(*tile, kind, tile.Get(), [&](const PointerEvent& event) { last = event; });
  }
  auto slideAndCancel = [&](Vec2 distance) {
    heard.clear();
    Input::ReportPointerPressed(0, centre);
    Input::ReportPointerMoved(0, centre + distance);
    Input::ReportPointerCancelled(0);
    Input::ReportPointerReleased(0, centre + distance);  // SDL still sends the release
    return heard;
  };

  EXPECT_EQ(slideAndCancel({5, 0}), "tile:down tile:up ");
  EXPECT_FALSE(last->MayBeTap() || last->hit) << "components that wait for the up event must not take it for a tap";
  EXPECT_EQ(slideAndCancel({45, 0}), "tile:down tile:begin tile:up tile:end ");
  EXPECT_EQ(last->position, centre + Vec2(45, 0));
}

TEST_F(PointerFixture, PencilStillWorksWhenThePalmNextToItIsCancelled) {
  Listen(tile, {Down, Up, Click});
  Listen(card, {Click});
  Input::AllowSecondFinger(true);
  const int palm = 0, pencil = 1;
  const Vec2 onCard = centre + Vec2(60, 0);
  Input::ReportPointerPressed(palm, centre);
  Input::ReportPointerPressed(pencil, onCard);
  Input::ReportPointerCancelled(palm);
  Input::ReportPointerReleased(pencil, onCard);
  EXPECT_EQ(heard, "tile:down tile:up card:click ");
}

TEST_F(PointerFixture, TouchHitsTheTopmostObject) {
  EXPECT_EQ(TopmostAt({0, 0}), tile);
  EXPECT_EQ(TopmostAt({80, 0}), card);
  EXPECT_FALSE(TopmostAt({400, 0}));
  const auto cover = Make("cover", &Stage::Scene(), 50);
  EXPECT_EQ(TopmostAt({0, 0}), cover);
}

TEST_F(PointerFixture, TransparentImageStillCatchesTouches) {
  tile->Get<Image>()->SetOpacity(0);
  EXPECT_EQ(TopmostAt({0, 0}), tile);
}

TEST_F(PointerFixture, TouchGoesThroughImagesAndGroupsThatDontCatchIt) {
  const auto cover = Make("cover", &Stage::Scene(), 50);
  cover->Add<Group>()->catchesTouches = false;
  EXPECT_EQ(TopmostAt({0, 0}), tile);
  tile->Get<Image>()->catchesTouches = false;
  EXPECT_EQ(TopmostAt({0, 0}), card);
}

TEST_F(PointerFixture, ObjectDrawnOnTopIsTouchedFirstExceptBelowAnOverlay) {
  Make("cover", &Stage::Scene(), 50);
  tile->Get<Image>()->drawOnTop = true;
  EXPECT_EQ(TopmostAt({0, 0}), tile);
  const auto overlay = Make("overlay", &Stage::Lasting(), 50);
  EXPECT_EQ(TopmostAt({0, 0}), overlay) << "no object in the scene can be above the loading overlay";
}

TEST_F(PointerFixture, TouchGoesThroughTheCornersThatARotatedMaskCutsOff) {
  // The card becomes a diamond, whose corners are 71 units from its middle. The larger tile on it stays upright.
  card->SetSize({100, 100});
  card->SetRotation(45);
  tile->SetRotation(315);
  tile->SetSize({140, 140});
  card->Add<Mask>();
  EXPECT_EQ(TopmostAt({0, 0}), tile);
  EXPECT_EQ(TopmostAt({60, 60}), list) << "the tile's corner is cut off";
  EXPECT_EQ(TopmostAt({65, 0}), tile) << "the diamond's corner is still on the tile";
}

TEST_F(PointerFixture, MouseCanHoverAndOnlyOneFingerCounts) {
  Listen(tile, pointerButton);
  Listen(card, {Enter, Exit});
  Input::ReportPointerMoved(Input::mouse, centre);
  Input::ReportPointerPressed(Input::mouse, centre);
  Input::ReportPointerPressed(1, centre);
  Input::ReportPointerReleased(1, centre);
  Input::ReportPointerReleased(Input::mouse, centre);
  EXPECT_EQ(heard, "card:enter tile:down tile:up tile:click ");
  Input::ReportPointerMoved(Input::mouse, {});
  EXPECT_EQ(heard, "card:enter tile:down tile:up tile:click card:exit ");
}

TEST_F(PointerFixture, LayoutFilesCanHandlePointerEvents) {
  Layouts::SetSource([](const std::string&) -> std::optional<std::string> {
    return R"(<object><object name="zone" component="Image" size="50" down="box.Hide"/><object name="box"/></object>)";
  });
  Layouts::ClearCache();
  auto root = Instantiate({"Zones"}, &Stage::Scene());
  Slide(0);
  EXPECT_FALSE(root->Find("box")->ActiveSelf());
}
