#include "engine/SmallStage.h"
#include "engine/animation/Emitter.h"
#include "engine/animation/PictureSequence.h"
#include "engine/animation/YAxisRotation.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/tweens/Tween.h"

using AnimationTest = SmallStage;

namespace {
struct PictureSequenceTest : SmallStage {
  Ref<PictureSequence> sequence;

  void SetUp() override {
    SmallStage::SetUp();
    for (std::string name : {"a", "b", "c", "d"}) pictures[name] = Picture::Blank(name, 1, 1);
    Show(R"(<image name="monkey" component="PictureSequence" active="no"><list field="clips">
              <item name="Wait" pictures="a b" length="0.4"/>
              <item name="Climb" pictures="c d" length="0.2" loops="no"/>
            </list></image>)");
    sequence = Get<PictureSequence>("monkey");
    sequence->object->SetActive(true);
  }
  static std::string ShownPicture() { return Get<Image>("monkey")->GetPicture().name; }
  // Returns the picture in the middle of each tenth of a second: "aabb".
  static std::string Watch(int tenthsOfSeconds) {
    std::string seen;
    for (int i = 0; i < tenthsOfSeconds; i++) {
      Wait(0.05);
      seen += ShownPicture();
      Wait(0.05);
    }
    return seen;
  }
};
}  // namespace

TEST_F(AnimationTest, EmitterFollowsItsRateBurstsAndDuration) {
  struct {
    const char* attributes;
    double seconds;
    int count;
    bool isEmitting;
  } cases[] = {
      {R"(rate="20" life="10")", 2, 20 * 2, true},
      {R"(rate="20" life="0.5")", 2, 20 / 2, true},  // the others have gone
      {R"(rate="20" life="10" duration="0.5" repeats="no")", 2, 20 / 2, false},
      {R"(burst="30" life="10" repeats="no")", 2.5, 30, false},
      {R"(burst="30" life="10")", 2.5, 3 * 30, true},  // at the start, and again after each second
      {R"(burst="30" playsWhenShown="no")", 0.5, 0, false},
  };
  for (auto [attributes, seconds, count, isEmitting] : cases) {
    Show(std::string(R"(<emitter name="it" )") + attributes + "/>");
    Wait(seconds);
    EXPECT_NEAR(int(Get<Emitter>("it")->ParticleCount()), count, 1) << attributes;
    EXPECT_EQ(Get<Emitter>("it")->IsEmitting(), isEmitting) << attributes;
  }
}

TEST_F(AnimationTest, ParticlesFlyOnAfterStopAndThenNothingIsDrawn) {
  Show(R"(<emitter name="it" rate="20" life="1"/>)");
  Wait(1);
  Get<Emitter>("it")->Stop();
  EXPECT_EQ(DrawingsIn(0.5), 30) << "each frame is drawn while there are particles";
  Wait(0.6);
  EXPECT_EQ(DrawingsIn(1), 0);
}

TEST_F(AnimationTest, ParticlesCatchNoTouches) {
  Show(R"(<emitter rate="20" life="1"/>)");
  Wait(1);
  EXPECT_FALSE(Input::TopmostObjectAt({50, 50}));
}

TEST_F(AnimationTest, HidingTheEmitterRemovesItsParticles) {
  Show(R"(<emitter name="it" rate="20" life="1"/>)");
  const auto emitter = Get<Emitter>("it");
  Wait(0.5);
  EXPECT_GT(emitter->ParticleCount(), 5u);
  emitter->object->SetActive(false);
  EXPECT_EQ(emitter->ParticleCount(), 0u);
}

TEST_F(AnimationTest, ParticleMovesIndependentlyAndChangesOverItsLife) {
  pictures["white"] = Svg(R"(<rect width="100" height="100" fill="#fff"/>)");
  Show(R"(<emitter name="it" size="0" at="-30 0" picture="white" burst="1" repeats="no" life="2" speed="60"
                   direction="0" gravity="0 -60" particleSize="10" sizeOverLife="1 3" opacityOverLife="1 0"/>)");
  const auto emitter = Get<Emitter>("it");
  emitter->SetColor(Color::Hex(0xFF0000));
  Wait(1 / 60.0);

  // The particle has left, so these changes don't affect it.
  emitter->object->SetAnchoredPosition({500, 500});
  emitter->SetColor(Color::Hex(0x0000FF));
  Wait(1);
  EXPECT_EQ(emitter->ParticleCount(), 1u);

  // After half its life, it's twice as large and half as opaque. It started at (20, 50), and has flown 60 units to the
  // right and fallen by 30. So its middle is at (80, 20), and its edges are 10 units from there.
  const Picture screen = Tree().TakeScreenshot();
  const uint32_t halfRed = 0xFF8080, white = 0xFFFFFF;
  EXPECT_TRUE(Looks(screen.Pixel(72, 28), halfRed)) << "top left corner";
  EXPECT_TRUE(Looks(screen.Pixel(88, 12), halfRed)) << "bottom right corner";
  EXPECT_TRUE(Looks(screen.Pixel(67, 20), white)) << "just outside, on the left";
}

TEST_F(AnimationTest, FirstBurstStartsAtTheEmittersFinalPosition) {
  Show(R"(<row size="100 20"><object size="80 20"/><object size="20 20">
            <emitter size="0" burst="1" speed="0" particleSize="10" color="#FF0000"/></object></row>)");
  Wait(0.1);
  EXPECT_TRUE(Looks(Tree().TakeScreenshot().Pixel(90, 50), 0xFF0000));
}

TEST_F(PictureSequenceTest, FirstClipStartsWhenShownAndLoops) {
  EXPECT_EQ(ShownPicture(), "a");
  EXPECT_FLOAT_EQ(sequence->CurrentClipLength(), 0.4f);
  EXPECT_EQ(Watch(7), "aabbaab");
}

TEST_F(PictureSequenceTest, ClipWithoutLoopEndsWithItsLastPicture) {
  sequence->Play("Climb");
  EXPECT_EQ(Watch(4), "cddd");
  EXPECT_FALSE(sequence->IsPlaying());

  sequence->Play("Wait");
  EXPECT_EQ(Watch(4), "aabb") << "another clip can be played afterwards";
}

TEST_F(PictureSequenceTest, DisabledSequenceKeepsItsPictureAndThenStartsAgain) {
  Wait(0.3);
  sequence->SetEnabled(false);
  EXPECT_EQ(Watch(4), "bbbb");
  sequence->SetEnabled(true);
  EXPECT_EQ(Watch(4), "aabb");
}

TEST_F(AnimationTest, RotationAboutTheVerticalAxisNarrowsTheObjectAndItsTouchArea) {
  // The door's hinge is in the middle of the screen, at x = 50. The closed door reaches from there to x = 90, the
  // half-open one (60°) to x = 70, and at 180° it's on the other side.
  Show(R"(<object name="door" size="40 40" pivot="0 0.5"><image stretch="0" color="#FF0000"/></object>)");
  const Ref<SceneObject> door = Stage::Find("door");
  struct {
    float degrees;
    int xOnDoor, xNextToDoor;
  } cases[] = {{60, 67, 73}, {180, 13, 53}, {720, 87, 47}};
  for (auto [degrees, xOnDoor, xNextToDoor] : cases) {
    Tweens::RotateAboutYTo(*door, degrees, 0.1f);
    Wait(0.2);
    const Picture screen = Tree().TakeScreenshot();
    EXPECT_TRUE(Looks(screen.Pixel(xOnDoor, 50), 0xFF0000)) << degrees;
    EXPECT_TRUE(Looks(screen.Pixel(xNextToDoor, 50), 0xFFFFFF)) << degrees;
    EXPECT_TRUE(Input::TopmostObjectAt({float(xOnDoor), 50})) << degrees;
    EXPECT_FALSE(Input::TopmostObjectAt({float(xNextToDoor), 50})) << degrees;
    EXPECT_EQ(door->Scale(), Vec2(1, 1));
  }
}
