#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/instruments/QSScalesItem.h"

class InstrumentsTest : public testing::Test {
 protected:
  static Question Row(std::string code, std::string a, std::string b, std::string d = "") {
    return {.id = 7, .question = "Do it.|How much?", .question_type = code, .a = a, .b = b, .c = "3|4|5", .d = d};
  }
  static Ref<SceneObject> Part(StyleDriver& child, const std::string& path) { return child.style->object->Find(path); }
  static float Tilt(const Ref<SceneObject>& part) { return std::remainder(part->WorldRotation(), 360.f); }
};

// --- Scales

TEST_F(InstrumentsTest, BeamFollowsTheExactTotals) {
  struct Case {
    std::string left, right;  // the weight of each item, and how many of them are on the pan
    std::string scene;
    float tilt;  // in degrees, positive if the left side is heavier
  };
  const Case cases[] = {{"2|1", "3|0", "", 7}, {"1|5", "2|5|#pear", "kitchen", -18}, {"0.3|3", "0,9|1", "garden", 0}};
  for (const Case& example : cases) {
    StyleDriver child(Row("scales", example.left, example.right, example.scene));
    child.Settle();
    child.Picture("scales-" + example.scene);
    const bool isInKitchen = example.scene == "kitchen";  // the garden is the default
    const Ref<SceneObject> beam = Part(child, isInKitchen ? "kitchenScene/scalesArm" : "gardenScene/scalesArm");
    EXPECT_NEAR(Tilt(beam), example.tilt, 0.01);
  }
}

TEST_F(InstrumentsTest, WeightsStackOnATiltedPanAndReturnToTheirSlot) {
  StyleDriver child(Row("scales", "1|1", "9|1"));  // there's one weight on each pan, and the right one is heavier
  const Ref<ScalesPan> pan = Part(child, "gardenScene/scalesArm/leftPan")->Get<ScalesPan>();
  const Ref<SceneObject> menu = Part(child, "leftItems");
  child.Drag(menu->Child(0), pan);  // does nothing, because this slot's weight is already on the pan
  child.Drag(menu->Child(1), {*pan->object, {0, 310}});  // slightly too far above the pan
  child.Settle();
  ASSERT_EQ(pan->items.size(), 1u);

  child.Drag(menu->Child(1), {*pan->object, {0, 290}});
  child.Settle();
  ASSERT_EQ(pan->items.size(), 2u);
  EXPECT_EQ(pan->items[1]->object->LocalPosition().y, pan->items[0]->object->Height());

  const Ref<QSScalesItem> lowest = pan->items[0];
  child.Drag(lowest, "doneButton");  // off the pan
  // The weight can't be caught while it's flying back.
  child.Drag(lowest->object->Position(), pan->object->Position() + Vec2(0, 200));
  child.Settle();
  EXPECT_FALSE(lowest);
  ASSERT_EQ(pan->items.size(), 1u);
  EXPECT_EQ(pan->items[0]->object->LocalPosition().y, 0) << "the upper weight moves down";

  child.Drag(menu->Child(0), pan);
  EXPECT_EQ(pan->items.size(), 2u);
}

TEST_F(InstrumentsTest, WeightCanReturnToASlotNextToALoweredPan) {
  StyleDriver child(Row("scales", "9|1", "1|1"));  // the left side is heavier
  child.Settle();
  const Ref<ScalesPan> pan = Part(child, "gardenScene/scalesArm/leftPan")->Get<ScalesPan>();
  child.Drag(pan->items[0], Part(child, "leftItems")->Child(3));
  EXPECT_TRUE(pan->items.empty());
}

TEST_F(InstrumentsTest, TheFifthWeightCanBePutOnTopOfTheOthers) {
  StyleDriver child(Row("scales", "1|4", "5|1"));  // four weights are on the left pan
  child.Settle();
  const Ref<ScalesPan> pan = Part(child, "gardenScene/scalesArm/leftPan")->Get<ScalesPan>();
  const Vec2 topOfStack = {0, 4.5f * pan->items[0]->object->Height()};
  child.Drag(Part(child, "leftItems")->Child(4), {*pan->object, topOfStack});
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
    EXPECT_EQ(child.screen->audioToRead, std::vector<std::string>{"7_questionB"});
    EXPECT_EQ(child.screen->readings, 1);
  }
}

// --- Protractor

TEST_F(InstrumentsTest, ProtractorSnapsToTheCornerAndTurnsSmoothly) {
  StyleDriver child(Row("measureangle", "90", "30"));
  const Ref<SceneObject> tool = Part(child, "Protractor");
  const Ref<SceneObject> angle = Part(child, "angle");
  EXPECT_EQ(Tilt(angle->Find("LineB")), 90 - 30);
  child.Drag({*tool, {0, 200}}, {*angle, {-55, 200}});  // too far from the corner
  child.Settle();
  EXPECT_FALSE(Part(child, "bottomMenu/mcStage")->IsActive());

  child.Drag({*tool, {0, 200}}, {*angle, {-30, 200}});
  child.Settle();
  EXPECT_EQ(child.screen->questionLabel->GetText(), "How much?");
  EXPECT_NEAR(Part(child, "bottomMenu")->Corners()[0].y, child.style->object->Corners()[0].y, 0.1);

  // Turns the protractor by an eighth of a circle, from the upper right to the top.
  const float tiltBefore = Tilt(tool);
  child.Drag(angle->Position() + Vec2(200, 200), angle->Position() + Vec2(0, 200));
  EXPECT_NEAR(Tilt(tool) - tiltBefore, 45, 0.1);
  EXPECT_LT(Distance(tool->Position(), angle->Position()), 0.1);
}

// --- Ruler

TEST_F(InstrumentsTest, RulerSnapsToTheLineAccordingToItsMode) {
  const std::string noSnapping = "0", snapsToLine = "1", snapsToZero = "2";
  for (const std::string& mode : {noSnapping, snapsToLine, snapsToZero}) {
    SCOPED_TRACE(mode);
    StyleDriver child(Row("measureruler", "2", "135", mode));  // a slanted line of 2 cm
    const Ref<SceneObject> ruler = Part(child, "ruler");
    const Ref<SceneObject> line = Part(child, "line");
    EXPECT_TRUE(Part(child, "sideMenu")->IsActive());
    EXPECT_EQ(ruler->Find("rotateRulerLeft")->IsActive(), mode == noSnapping);
    child.Drag({*ruler, {0, -20}}, line);
    child.Settle();
    EXPECT_EQ(child.screen->questionLabel->GetText(), "How much?");

    if (mode == noSnapping) {
      const Ref<SceneObject> handle = ruler->Find("rotateRulerRight");
      const Vec2 grip = handle->CanvasCentre() - ruler->Position();
      child.Drag("rotateRulerRight", ruler->Position() + Transform::Of({}, -45, {1, 1}).Direction(grip));
    } else {
      child.Drag({*ruler, {0, -20}}, {*line, {500, 40}});
    }
    EXPECT_NEAR(Tilt(ruler), 45, 0.1);
    // The ruler is now half the line's length past the line's end.
    if (mode == snapsToLine) EXPECT_LT(Distance(ruler->ConvertPointTo(*line, {}), {120, 0}), 0.1);
    if (mode == snapsToZero)
      EXPECT_LT(Distance(ruler->Find("ZeroCM")->Position(), line->Find("startOfLine")->Position()), 0.1);
  }
}

TEST_F(InstrumentsTest, RulerNextToTheLineCanMeasureIt) {
  StyleDriver child(Row("measureruler", "5", "90", "2"));
  // Puts the ruler's edge 25 below the line.
  child.Drag({*Part(child, "ruler"), {0, -20}}, {*Part(child, "line"), {0, -45}});
  child.Settle();
  EXPECT_EQ(child.screen->questionLabel->GetText(), "How much?");
}
