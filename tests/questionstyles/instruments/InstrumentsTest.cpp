#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/instruments/QSScalesItem.h"

class InstrumentsTest : public testing::Test {
 protected:
  // On the scales, `a` is the left side and `b` the right one. "9|1" means that each weight there weighs 9, and that
  // one of them is already on the pan.
  static Question Row(std::string code, std::string a, std::string b, std::string d = "") {
    return {.id = 7, .question = "Do it.|How much?", .question_type = code, .a = a, .b = b, .c = "3|4|5", .d = d};
  }
  static Ref<SceneObject> Part(StyleDriver& child, const std::string& path) { return child.style->object->Find(path); }
  static float Tilt(const Ref<SceneObject>& part) { return std::remainder(part->CanvasRotation(), 360.f); }

  // --- The left side of the scales in the garden, which is the default scene
  static Ref<ScalesPan> LeftPan(StyleDriver& child) {
    return Part(child, "gardenScene/scalesArm/leftPan")->Get<ScalesPan>();
  }
  static Ref<SceneObject> LeftSlot(StyleDriver& child, int number) { return Part(child, "leftItems")->Child(number); }

  // --- A ruler and a line of 2 cm that rises by 45 degrees. `mode` says what the ruler does at the line.
  static constexpr const char *alignedByHand = "0", *slidesAlongLine = "1", *snapsIntoPlace = "2";
  static Question SlantedLine(const char* mode) { return Row("measureruler", "2", "135", mode); }
  static void PutRulerOnLine(StyleDriver& child) {
    child.Drag({*Part(child, "ruler"), gripOfRuler}, Part(child, "line"));
    child.Settle();
    EXPECT_EQ(child.screen->questionLabel->GetText(), "How much?") << "the second part of the question";
  }
  static constexpr Vec2 gripOfRuler = {0, -20};  // where the finger holds it
};

// --- Scales

TEST_F(InstrumentsTest, BeamFollowsTheExactTotals) {
  // The beam always tilts by the same angle, however much heavier one side is.
  constexpr float tiltInGarden = 7, tiltInKitchen = 18;
  struct Case {
    std::string left, right;  // the weight of each item, and how many of them are on the pan
    std::string scene;
    float tilt;  // in degrees, positive if the left side is heavier
  };
  const Case cases[] = {{"2|1", "3|0", "", tiltInGarden},
                        {"1|5", "2|5|#pear", "kitchen", -tiltInKitchen},
                        {"0.3|3", "0,9|1", "garden", 0}};
  for (const Case& example : cases) {
    StyleDriver child(Row("scales", example.left, example.right, example.scene));
    child.Settle();
    child.Picture("scales-" + example.scene);
    const bool isInKitchen = example.scene == "kitchen";  // the garden is the default
    const Ref<SceneObject> beam = Part(child, isInKitchen ? "kitchenScene/scalesArm" : "gardenScene/scalesArm");
    EXPECT_NEAR(Tilt(beam), example.tilt, 0.01);
  }
}

TEST_F(InstrumentsTest, WeightsStackOnATiltedPan) {
  StyleDriver child(Row("scales", "1|1", "9|1"));  // there's one weight on each pan, and the right one is heavier
  const Ref<ScalesPan> pan = LeftPan(child);
  child.Drag(LeftSlot(child, 1), pan);
  child.Settle();
  ASSERT_EQ(pan->items.size(), 2u);
  EXPECT_EQ(pan->items[1]->object->LocalPosition().y, pan->items[0]->object->Height());

  child.Drag(pan->items[0], "doneButton");  // off the pan
  child.Settle();
  ASSERT_EQ(pan->items.size(), 1u);
  EXPECT_EQ(pan->items[0]->object->LocalPosition().y, 0) << "the upper weight should move down";
}

TEST_F(InstrumentsTest, WeightCanBeDroppedSlightlyAboveThePan) {
  for (auto [height, isOnPan] : {std::pair(310.f, false), {290.f, true}}) {
    StyleDriver child(Row("scales", "1|1", "9|1"));  // there's one weight on each pan
    const Ref<ScalesPan> pan = LeftPan(child);
    child.Drag(LeftSlot(child, 1), {*pan->object, {0, height}});
    child.Settle();
    EXPECT_EQ(pan->items.size(), isOnPan ? 2u : 1u) << height;
  }
}

TEST_F(InstrumentsTest, SlotIsEmptyUntilItsWeightReturns) {
  StyleDriver child(Row("scales", "1|1", "9|1"));  // the first slot's weight is on the pan
  const Ref<ScalesPan> pan = LeftPan(child);
  const Ref<SceneObject> firstSlot = LeftSlot(child, 0);
  child.Drag(firstSlot, pan);
  child.Settle();
  EXPECT_EQ(pan->items.size(), 1u) << "the slot has handed out a second weight";

  child.Drag(pan->items[0], "doneButton");  // off the pan
  child.Settle();
  EXPECT_TRUE(pan->items.empty());
  child.Drag(firstSlot, pan);
  EXPECT_EQ(pan->items.size(), 1u);
}

TEST_F(InstrumentsTest, WeightCantBeCaughtOnItsWayBack) {
  StyleDriver child(Row("scales", "1|1", "9|1"));  // there's one weight on each pan
  const Ref<ScalesPan> pan = LeftPan(child);
  const Ref<QSScalesItem> weight = pan->items[0];
  child.Drag(weight, "doneButton");  // off the pan

  // Tries to catch the weight and to put it on the pan again.
  child.Drag(weight->object->Position(), pan->object->Position() + Vec2(0, 200));
  child.Settle();
  EXPECT_FALSE(weight) << "it should have disappeared in its slot";
  EXPECT_TRUE(pan->items.empty());
}

TEST_F(InstrumentsTest, WeightCanReturnToASlotNextToALoweredPan) {
  StyleDriver child(Row("scales", "9|1", "1|1"));  // the left side is heavier
  child.Settle();
  const Ref<ScalesPan> pan = LeftPan(child);
  const Ref<SceneObject> slotNextToPan = LeftSlot(child, 3);  // a weight dropped here is still within the pan's reach
  child.Drag(pan->items[0], slotNextToPan);
  EXPECT_TRUE(pan->items.empty());
}

TEST_F(InstrumentsTest, TheFifthWeightCanBePutOnTopOfTheOthers) {
  StyleDriver child(Row("scales", "1|4", "5|1"));  // four weights are on the left pan
  child.Settle();
  const Ref<ScalesPan> pan = LeftPan(child);
  const Vec2 topOfStack = {0, 4.5f * pan->items[0]->object->Height()};
  child.Drag(LeftSlot(child, 4), {*pan->object, topOfStack});
  EXPECT_EQ(pan->items.size(), 5u);
}

TEST_F(InstrumentsTest, EmptyOrUnbalancedScalesAskBeforeContinuing) {
  // The right pan is empty. The left one is empty too, or has one weight.
  for (auto [left, name] : {std::pair{"1|0", "confirmationWhenEmptyOverlay"}, {"1|1", "confirmationOverlay"}}) {
    StyleDriver child(Row("scales", left, "1|0"));
    const Ref<SceneObject> overlay = Part(child, name);
    child.Tap("doneButton");
    child.Picture("scales-asking");
    child.Tap(overlay->Find("card/cancelButton"));
    EXPECT_FALSE(child.HasAnswered());
    child.Tap("doneButton");
    child.Tap(overlay->Find("card/confirmButton"));
    EXPECT_TRUE(child.IsWrong());

    child.AnswerRight();
    EXPECT_TRUE(child.IsCorrect());
    EXPECT_EQ(child.screen->readings, 1) << "only the right answer reads the second part";
  }
}

TEST_F(InstrumentsTest, BalancedScalesReadTheSecondPartOnce) {
  StyleDriver child(Row("scales", "1|0", "1|0"));
  child.AnswerRight();
  EXPECT_EQ(child.screen->audioToRead, std::vector<std::string>{"7_questionB"});
  EXPECT_EQ(child.screen->readings, 1);
}

// --- Protractor

TEST_F(InstrumentsTest, AngleIsBetweenTheDirectionsOfItsArms) {
  StyleDriver child(Row("measureangle", "90", "30"));
  EXPECT_EQ(Tilt(Part(child, "angle/LineB")), 60);
}

TEST_F(InstrumentsTest, ProtractorSnapsToTheCornerAndThenTurnsAroundIt) {
  StyleDriver child(Row("measureangle", "90", "30"));
  const Ref<SceneObject> protractor = Part(child, "Protractor");
  const Ref<SceneObject> angle = Part(child, "angle");
  const Ref<SceneObject> menu = Part(child, "bottomMenu");  // has the protractor at first, and later the answers

  // Holds the protractor above its middle, and moves it to the left of the corner.
  constexpr Vec2 grip = {0, 200};
  child.Drag({*protractor, grip}, {*angle, grip - Vec2(55, 0)});
  child.Settle();
  EXPECT_FALSE(menu->Find("mcStage")->IsActive()) << "the protractor isn't near enough to the corner yet";
  child.Drag({*protractor, grip}, {*angle, grip - Vec2(30, 0)});
  child.Settle();
  EXPECT_EQ(child.screen->questionLabel->GetText(), "How much?");
  EXPECT_NEAR(menu->Corners()[0].y, child.style->object->Corners()[0].y, 0.1) << "the answers aren't at the bottom";

  // Turns the protractor by an eighth of a circle, from the upper right to the top.
  const float tiltBefore = Tilt(protractor);
  child.Drag(angle->Position() + Vec2(200, 200), angle->Position() + Vec2(0, 200));
  EXPECT_NEAR(Tilt(protractor) - tiltBefore, 45, 0.1);
  EXPECT_LT(Distance(protractor->Position(), angle->Position()), 0.1);
}

// --- Ruler

TEST_F(InstrumentsTest, RulerCanBeTurnedByItsHandles) {
  StyleDriver child(SlantedLine(alignedByHand));
  PutRulerOnLine(child);
  const Ref<SceneObject> ruler = Part(child, "ruler");
  ASSERT_NEAR(Tilt(ruler), 90, 0.1) << "it stands upright next to a steep line";
  EXPECT_TRUE(ruler->Find("rotateRulerLeft")->IsActive());

  const Vec2 handle = ruler->Find("rotateRulerRight")->CanvasCentre() - ruler->Position();
  const Vec2 turnedHandle = Transform::Of({}, /*degrees=*/-45, {1, 1}).Direction(handle);
  child.Drag("rotateRulerRight", ruler->Position() + turnedHandle);
  EXPECT_NEAR(Tilt(ruler), 45, 0.1);
}

TEST_F(InstrumentsTest, RulerSnapsToTheLineAndSlidesAlongIt) {
  StyleDriver child(SlantedLine(slidesAlongLine));
  PutRulerOnLine(child);
  const Ref<SceneObject> ruler = Part(child, "ruler");
  const Ref<SceneObject> line = Part(child, "line");
  EXPECT_FALSE(ruler->Find("rotateRulerLeft")->IsActive()) << "there's nothing to turn";
  EXPECT_NEAR(Tilt(ruler), 45, 0.1);

  const Vec2 farBeyondEnd = {500, 40};  // from the middle of the line
  child.Drag({*ruler, gripOfRuler}, {*line, farBeyondEnd});
  EXPECT_NEAR(Tilt(ruler), 45, 0.1);
  const Vec2 halfALengthBeyondEnd = {line->Width(), 0};
  EXPECT_LT(Distance(ruler->ConvertPointTo(*line, {}), halfALengthBeyondEnd), 0.1) << "that's how far it can go";
}

TEST_F(InstrumentsTest, RulerSnapsIntoPlaceAndStaysThere) {
  StyleDriver child(SlantedLine(snapsIntoPlace));
  PutRulerOnLine(child);
  const Ref<SceneObject> ruler = Part(child, "ruler");
  const Ref<SceneObject> line = Part(child, "line");
  EXPECT_FALSE(ruler->Find("rotateRulerLeft")->IsActive()) << "there's nothing to turn";

  child.Drag({*ruler, gripOfRuler}, {*line, {500, 40}});
  EXPECT_NEAR(Tilt(ruler), 45, 0.1);
  EXPECT_LT(Distance(ruler->Find("ZeroCM")->Position(), line->Find("startOfLine")->Position()), 0.1);
}

TEST_F(InstrumentsTest, MenuIsAtTheSideOfASteepLine) {
  StyleDriver child(SlantedLine(alignedByHand));
  EXPECT_TRUE(Part(child, "sideMenu")->IsActive());
}

TEST_F(InstrumentsTest, RulerNextToTheLineCanMeasureIt) {
  StyleDriver child(Row("measureruler", "5", "90", snapsIntoPlace));
  // Puts the ruler's edge 25 below the line.
  child.Drag({*Part(child, "ruler"), gripOfRuler}, {*Part(child, "line"), gripOfRuler - Vec2(0, 25)});
  child.Settle();
  EXPECT_EQ(child.screen->questionLabel->GetText(), "How much?");
}
