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
  // Presses at the centre, slides to the right in steps of 20, and lifts the finger.
  std::string Slide(float distance) {
    heard.clear();
    Input::ReportPointerPressed(0, centre);
    for (float x = 20; x <= distance; x += 20) Input::ReportPointerMoved(0, centre + Vec2(x, 0));
    if (distance < 20) Input::ReportPointerMoved(0, centre + Vec2(distance, 0));
    Input::ReportPointerReleased(0, centre + Vec2(distance, 0));
    return heard;
  }
};
using enum PointerKind;
const std::vector<PointerKind> pointerButton = {Down, Up, Click};
const std::vector<PointerKind> pointerScroll = {BeginDrag, Drag, EndDrag};
const std::vector<PointerKind> pointerAll = {Enter, Exit, Down, Up, Click, BeginDrag, Drag, EndDrag};
}  // namespace

TEST_F(PointerFixture, EventsReachTheRightObjectsInOrder) {
  struct {
    std::vector<PointerKind> list, card, tile;
    float slide;
    const char* heard;
  } cases[] = {
      // A button on its own is clicked however far the finger slides on it. On a button in a list, the finger scrolls
      // the list. A tile is dragged.
      {{}, pointerButton, {}, 40, "card:down card:up card:click "},
      {pointerScroll, pointerButton, {}, 60, "card:down card:up list:begin list:drag list:drag list:end "},
      {pointerScroll, pointerButton, {}, 39, "card:down card:up card:click "},
      {pointerScroll, pointerButton, pointerScroll, 40, "card:down card:up tile:begin tile:drag tile:drag tile:end "},
      // Each kind of event stops at the topmost object that handles it.
      {pointerAll, pointerAll, {}, 0, "card:enter card:down card:up card:click card:exit "},
      {pointerAll, pointerAll, {}, 40, "card:enter card:down card:begin card:drag card:up card:end card:exit "},
      {{Click}, {Down}, {Enter}, 0, "tile:enter card:down list:click "},
      // While an object is held, enter and exit still follow the finger's position.
      {{Enter, Exit},
       {},
       pointerAll,
       80,
       "tile:enter tile:down tile:begin tile:drag tile:exit list:enter "
       "tile:drag tile:drag tile:up tile:end list:exit "},
      // If the finger slides far off a button, it isn't a click.
      {{}, {}, pointerButton, 80, "tile:down tile:up "},
      {{}, {}, {Up}, 0, "tile:up "},
  };
  for (auto& example : cases) {
    for (auto& [object, kinds] : {std::pair{list, example.list}, {card, example.card}, {tile, example.tile}}) {
      const auto previousEvents = object->Get<PointerEvents>();
      if (previousEvents) Destroy(*previousEvents);
      Listen(object, kinds);
    }
    Input::Reset();
    EXPECT_EQ(Slide(example.slide), example.heard);
  }

  Listen(tile, {Click});
  centre.x += 40;
  EXPECT_EQ(Slide(30), "tile:up tile:click ") << "a tap at its edge";
}

TEST_F(PointerFixture, SecondTapDoesntReachWhatTheFirstHasUncovered) {
  Listen(card, {Click});
  Listen(tile, {Click});
  for (int taps = 0; taps < 2; ++taps) EXPECT_EQ(Slide(0), "tile:click ");

  ListenToPointer(*tile, Click, tile.Get(), [&](const PointerEvent&) { tile->SetActive(false); });
  EXPECT_EQ(Slide(0), "tile:click ");
  EXPECT_EQ(Slide(0), "");
  centre.x += 60;
  EXPECT_EQ(Slide(0), "card:click ") << "a tap in another place counts";
  centre.x -= 60;
  for (int i = 0; i < 30; ++i) FrameLoop::Run(1 / 60.0);
  EXPECT_EQ(Slide(0), "card:click ") << "half a second later, it isn't a double tap";
}

// On slow devices, game time runs behind real time. The pause must follow real time, or it would last so long that a
// number's first digit gets lost.
TEST_F(PointerFixture, PressesAreNotIgnoredForLongerOnASlowDevice) {
  Listen(tile, {Click});
  Input::IgnorePressesFor(0.4);
  for (double frame : {1.0, 0.2, 0.2}) {  // the first frame takes long, because it draws a new screen
    EXPECT_EQ(Slide(0), "");
    FrameLoop::Run(frame);
  }
  EXPECT_EQ(Slide(0), "tile:click ");
}

TEST_F(PointerFixture, FingerCanBeHandedOverToAnotherObject) {
  Listen(card, pointerAll);
  Ref<SceneObject> made;
  ListenToPointer(*card, Drag, card.Get(), [&](const PointerEvent& event) {
    made = Make("made", list.Get(), 10);
    made->SetPosition({});
    Listen(made, {Down, Up, Click, BeginDrag, Drag, EndDrag});
    event.TransferGestureTo(made);
  });
  EXPECT_EQ(Slide(80),
            "card:enter card:down card:begin card:drag made:begin made:drag made:drag "
            "made:up made:end card:exit ");

  // A gesture can also be transferred between events, before its drag has started.
  heard.clear();
  Input::ReportPointerPressed(0, centre);
  Input::Update();
  Input::TransferGestureTo(made);
  Input::ReportPointerMoved(0, centre + Vec2(30, 0));
  EXPECT_EQ(heard, "card:enter card:down made:begin made:drag ");

  // If the new object is destroyed under the finger, the gesture ends quietly, and the next tap works.
  Destroy(made);
  heard.clear();
  Input::ReportPointerMoved(0, centre + Vec2(50, 0));
  Input::ReportPointerReleased(0, centre + Vec2(50, 0));
  EXPECT_EQ(heard, "card:exit ");
  EXPECT_EQ(Slide(0), "card:enter card:down card:up card:click card:exit ");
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

  ListenToPointer(*tile, BeginDrag, tile.Get(), [](const PointerEvent& event) { event.CancelDrag(); });
  EXPECT_EQ(Slide(40), "tile:down tile:begin tile:up ");
}

// The system cancels a touch if it was the child's palm, or part of a system gesture.
TEST_F(PointerFixture, CancelledTouchDoesntClickAndEndsItsDrag) {
  Listen(tile, {Down, Up, Click, BeginDrag, EndDrag});
  Listen(card, {Click});
  std::optional<PointerEvent> last;
  for (PointerKind kind : {Up, EndDrag}) {
    ListenToPointer(*tile, kind, tile.Get(), [&](const PointerEvent& event) { last = event; });
  }
  auto slideAndCancel = [&](Vec2 way) {
    heard.clear();
    Input::ReportPointerPressed(0, centre);
    Input::ReportPointerMoved(0, centre + way);
    Input::ReportPointerCancelled(0);
    Input::ReportPointerReleased(0, centre + way);  // SDL still sends the release
    return heard;
  };

  EXPECT_EQ(slideAndCancel({5, 0}), "tile:down tile:up ");
  EXPECT_FALSE(last->MayBeTap() || last->hit) << "some components react when the finger lifts";
  EXPECT_EQ(slideAndCancel({45, 0}), "tile:down tile:begin tile:up tile:end ");
  EXPECT_EQ(last->position, centre + Vec2(45, 0));

  // The palm's touch is cancelled, but the pencil next to it still works.
  Input::AllowSecondFinger(true);
  heard.clear();
  for (int finger : {0, 1}) Input::ReportPointerPressed(finger, centre + Vec2(60 * float(finger), 0));
  Input::ReportPointerCancelled(0);
  Input::ReportPointerReleased(1, centre + Vec2(60, 0));
  EXPECT_EQ(heard, "tile:down tile:up card:click ");
}

TEST_F(PointerFixture, TouchHitsTheTopmostObjectThatCatchesIt) {
  auto at = [&](Vec2 offset = {}) { return Input::TopmostObjectAt(centre + offset); };
  EXPECT_EQ(at(), tile);
  EXPECT_EQ(at({80, 0}), card);
  EXPECT_FALSE(at({400, 0}));
  tile->Get<Image>()->SetOpacity(0);
  EXPECT_EQ(at(), tile);
  tile->Get<Image>()->catchesTouches = false;
  EXPECT_EQ(at(), card);
  tile->Get<Image>()->catchesTouches = true;

  auto cover = Make("cover", &Stage::Scene(), 50);
  EXPECT_EQ(at(), cover);
  auto group = cover->Add<Group>();
  group->catchesTouches = false;
  EXPECT_EQ(at(), tile);
  group->catchesTouches = true;
  tile->Get<Image>()->drawOnTop = true;
  EXPECT_EQ(at(), tile);

  auto overlay = Make("overlay", &Stage::Lasting(), 50);
  EXPECT_EQ(at(), overlay) << "no object in the scene can be above the loading overlay";
  Destroy(overlay);
  tile->Get<Image>()->drawOnTop = false;
  Destroy(cover);

  // If the mask is rotated, it cuts the tile's corner off, and a touch there reaches the object behind the mask.
  card->SetSize({100, 100});
  card->SetRotation(45);
  tile->SetRotation(315);
  tile->SetSize({140, 140});
  card->Add<Mask>();
  EXPECT_EQ(at(), tile);
  EXPECT_EQ(at({60, 60}), list);
  EXPECT_EQ(at({65, 0}), tile);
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
