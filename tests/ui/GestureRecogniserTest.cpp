#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "engine/input/CancelledTouches.h"
#include "engine/objects/Layouts.h"
#include "engine/text/Text.h"
#include "engine/values/Random.h"
#include "support/AppDriver.h"
#include "ui/keys/GestureRecogniser.h"

namespace {
using DrawnStroke = std::vector<Vec2>;

// Returns an arc between two angles in degrees. They count anticlockwise, and 0 is on the right.
DrawnStroke Arc(Vec2 centre, Vec2 radius, float from, float to) {
  constexpr int pieces = 12;
  DrawnStroke points;
  for (int i = 0; i <= pieces; ++i) {
    const float angle = (from + (to - from) * i / pieces) * std::numbers::pi_v<float> / 180;
    points.push_back(centre + radius * Vec2(std::cos(angle), std::sin(angle)));
  }
  return points;
}
DrawnStroke Joined(DrawnStroke first, const DrawnStroke& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}
// Digits as a six-year-old might write them, in a box of 100 by 150 with y pointing up.
const std::vector<std::vector<DrawnStroke>> drawnDigits = {
    {Arc({50, 75}, {40, 72}, 100, 450)},
    {{{48, 148}, {52, 2}}},
    {Joined(Arc({50, 110}, {38, 36}, 170, -20), {{15, 4}, {88, 2}})},
    {Joined(Arc({45, 112}, {36, 34}, 160, -80), Arc({46, 40}, {42, 38}, 80, -150))},
    {{{55, 148}, {10, 55}, {90, 52}}, {{66, 95}, {64, 0}}},
    {Joined({{28, 146}, {22, 88}}, Arc({46, 46}, {42, 44}, 130, -140)), {{28, 146}, {86, 148}}},
    {Joined({{70, 148}, {30, 100}}, Arc({50, 42}, {38, 40}, 150, 510))},
    {{{12, 144}, {88, 146}, {42, 2}}},
    {Arc({50, 112}, {34, 34}, 90, 450), Arc({52, 38}, {40, 38}, 90, 450)},
    {Joined(Arc({48, 108}, {36, 38}, 10, 370), {{82, 90}, {78, 2}})}};

struct GestureRecogniserTest : testing::Test {
  AppDriver app{"ui/DigitPad"};
  Ref<GestureRecogniser> pad = app.Get<GestureRecogniser>("pad");
  std::vector<std::string> results;

  GestureRecogniserTest() {
    Random::Seed(7);
    pad->LoadGestures();
    pad->OnMatchedGesture.Add(pad.Get(), [this](const std::string& symbol, float) { results.push_back(symbol); });
    pad->OnUnmatchedGesture.Add(pad.Get(), [this] { results.push_back("?"); });
  }
  void Draw(const DrawnStroke& stroke, float wobble = 0) {
    auto toCanvas = [&](Vec2 point) {
      const Vec2 centreOfDigit = {50, 75};
      const Vec2 wobbleOffset{float(Random::Fraction() - 0.5) * wobble, float(Random::Fraction() - 0.5) * wobble};
      return pad->object->Position() + (point - centreOfDigit + wobbleOffset) * 2;
    };
    Input::ReportPointerPressed(0, toCanvas(stroke[0]));
    app.Frame();
    for (size_t i = 1; i < stroke.size(); ++i) {
      Input::ReportPointerMoved(0, toCanvas(stroke[i]));
      app.Frame();
    }
    Input::ReportPointerReleased(0, toCanvas(stroke.back()));
    app.Frame();
  }
  void DrawDigit(int digit, float wobble = 0) {
    for (const DrawnStroke& stroke : drawnDigits[digit]) Draw(stroke, wobble);
  }
  // A second after the last stroke, the pad reads what has been drawn.
  void WaitUntilRead() { app.Wait(1.1); }
  std::string ShownDigit() { return app.Get<Text>("symbol")->GetText(); }
  size_t LineCount() { return pad->object->GetAllInSubtree<Line>().size(); }
};
using Results = std::vector<std::string>;
}  // namespace

TEST_F(GestureRecogniserTest, ReadsWobblyDigits) {
  int unreadCount = 0;
  for (int round = 0; round < 5; ++round) {
    for (int digit = 0; digit < 10; ++digit) {
      pad->Reset();
      results.clear();
      DrawDigit(digit, /*wobble=*/8);
      WaitUntilRead();
      ASSERT_EQ(results.size(), 1u);
      if (results[0] == "?") ++unreadCount;
      else EXPECT_EQ(results[0], std::to_string(digit));
    }
  }
  EXPECT_LE(unreadCount, 5) << "of 50";
}

TEST_F(GestureRecogniserTest, ReadsUnusualFormsInAnyHandwriting) {
  // An Arc has a centre, two radii, and the angles at which it begins and ends.
  const DrawnStroke nineLikeAG = Joined(Arc({48, 116}, {36, 34}, 20, 380), Arc({46, 40}, {38, 40}, 10, -170));
  const DrawnStroke loopedTwo =
      Joined(Arc({50, 116}, {36, 34}, 170, -40), Joined(Arc({30, 28}, {24, 27}, -60, -290), {{100, 10}}));
  const DrawnStroke curledSix = Joined(Arc({70, 70}, {56, 80}, 80, 220), Arc({52, 36}, {36, 34}, 240, 560));
  const DrawnStroke fiveBelowItsFlag = Joined({{28, 140}, {22, 88}}, Arc({46, 46}, {42, 44}, 130, -140));
  const DrawnStroke narrowTwo = Joined(Arc({50, 118}, {24, 30}, 170, -30), {{24, 2}, {78, 2}});
  const DrawnStroke hookedNine =
      Joined(Arc({52, 124}, {34, 25}, 0, 360), Joined({{84, 52}}, Joined(Arc({40, 50}, {44, 47}, 0, -100), {{-8, 4}})));
  const DrawnStroke curvedSeven = Joined(Arc({28, 92}, {33, 58}, 155, 0), {{38, 0}});
  const struct {
    const char *form, *digit;
    std::vector<DrawnStroke> strokes;
  } cases[] = {{"a hooked tail", "9", {nineLikeAG}},
               {"a long hook", "9", {hookedNine}},
               {"curved and crossed", "7", {curvedSeven, {{4, 60}, {92, 62}}}},
               {"a foot", "1", {{{50, 150}, {50, 2}}, {{10, 0}, {90, 2}}}},
               {"a flag and a foot", "1", {{{16, 112}, {50, 150}, {50, 2}}, {{12, 0}, {88, 2}}}},
               {"leaning by 30 degrees", "1", {{{86, 150}, {0, 0}}}},
               {"like a tent", "1", {{{0, 45}, {50, 150}, {58, 0}}}},
               {"looped", "2", {loopedTwo}},
               {"narrow", "2", {narrowTwo}},
               {"open above", "4", {{{24, 148}, {8, 72}, {96, 74}}, {{82, 150}, {76, 0}}}},
               {"in one stroke", "4", {{{66, 0}, {66, 150}, {6, 52}, {96, 52}}}},
               {"with a loose flag", "5", {fiveBelowItsFlag, {{40, 150}, {96, 154}}}},
               {"curled", "6", {curledSix}},
               {"with a small ring", "9", {Joined(Arc({46, 126}, {26, 24}, 10, 370), {{70, 2}})}}};
  auto write = [](const std::vector<DrawnStroke>& strokes, float width, float slant) {
    std::vector<GesturePoint> points;
    for (size_t i = 0; i < strokes.size(); ++i)
      for (const Vec2 point : strokes[i]) points.push_back({{point.x * width + point.y * slant, -point.y}, int(i)});
    return Gesture(points);
  };
  for (const auto& [form, digit, strokes] : cases) {
    for (const float slant : {-0.05f, 0.15f, 0.3f}) {
      for (const float width : {0.8f, 1.1f}) {
        const GestureMatch match = FindNearest(write(strokes, width, slant), *pad->trainingSet);
        EXPECT_EQ(match.name, digit) << form << " " << slant << " " << width;
        EXPECT_GT(match.score, pad->minimumRequiredConfidenceScore) << form << " " << slant << " " << width;
      }
    }
  }
}

TEST_F(GestureRecogniserTest, ScribblesAreNotDigits) {
  const DrawnStroke scribbles[] = {{{0, 20}, {20, 140}, {35, 10}, {50, 150}, {65, 5}, {80, 135}, {100, 15}},
                                   {{10, 150}, {90, 130}, {5, 115}, {95, 90}, {10, 80}, {90, 50}, {0, 40}, {80, 10}},
                                   Joined(Arc({50, 75}, {20, 20}, 0, 360), Arc({50, 75}, {50, 50}, 0, 360)),
                                   {{0, 60}, {100, 80}}};
  for (const DrawnStroke& scribble : scribbles) {
    Draw(scribble);
    WaitUntilRead();
    pad->Reset();
  }
  EXPECT_EQ(results, (Results{"?", "?", "?", "?"}));
}

TEST_F(GestureRecogniserTest, StrokesWithinASecondBelongTogether) {
  const std::vector<DrawnStroke>& four = drawnDigits[4];
  Draw(four[0]);
  app.Wait(0.8);
  EXPECT_EQ(LineCount(), 1u);
  Draw(four[1]);
  app.Wait(0.8);
  EXPECT_EQ(results, Results{});
  app.Wait(0.3);
  EXPECT_EQ(results, Results{"4"});
  EXPECT_EQ(ShownDigit(), "4");
  EXPECT_EQ(LineCount(), 0u);
}

TEST_F(GestureRecogniserTest, DigitDrawnOverThePreviousOneReplacesIt) {
  for (int digit : {7, 0}) {
    DrawDigit(digit);
    WaitUntilRead();
  }
  EXPECT_EQ(results, (Results{"7", "0"}));
  EXPECT_EQ(ShownDigit(), "0");
}

TEST_F(GestureRecogniserTest, DigitIsReadEvenIfATapFollows) {
  DrawDigit(7);
  app.Wait(0.5);
  const size_t pointCount = pad->points.size();
  app.TapAt(pad->object->Position());
  EXPECT_EQ(pad->points.size(), pointCount) << "a tap draws nothing";
  EXPECT_EQ(LineCount(), 1u);
  WaitUntilRead();
  EXPECT_EQ(results, Results{"7"});
}

// The finger may move a lot, but only within a small area.
TEST_F(GestureRecogniserTest, TremblingTapIsIgnored) {
  DrawnStroke trembling, smallCircles;
  for (int i = 0; i < 60; ++i) trembling.push_back({50 + float(i * 7 % 11), 75 + float(i * 5 % 9)});
  for (int turn = 0; turn < 3; ++turn) smallCircles = Joined(smallCircles, Arc({50, 75}, {5, 5}, 0, 360));
  const DrawnStroke thereAndBack = {{50, 75}, {50, 63}, {50, 75}};
  for (const bool hasDigit : {false, true}) {
    for (const DrawnStroke& tap : {trembling, smallCircles, thereAndBack}) {
      pad->Reset();
      if (hasDigit) DrawDigit(7);
      WaitUntilRead();
      Draw(tap);
      WaitUntilRead();
      EXPECT_EQ(ShownDigit(), hasDigit ? "7" : "");
    }
  }
}

// Children tap a cell once or twice to select it, and write the digit straight afterwards.
TEST_F(GestureRecogniserTest, TremblingTapIsNotPartOfTheNextDigit) {
  const DrawnStroke thereAndBack = {{75, 45}, {85, 48}, {75, 45}, {85, 42}, {75, 45}, {85, 45}, {75, 45}};
  for (const int tapCount : {1, 2}) {
    for (int digit = 0; digit < 10; ++digit) {
      for (int tap = 0; tap < tapCount; ++tap) Draw(thereAndBack);
      DrawDigit(digit);
      WaitUntilRead();
      EXPECT_EQ(ShownDigit(), std::to_string(digit)) << tapCount;
      EXPECT_EQ(LineCount(), 0u);
      pad->Reset();
    }
  }
}

// A small correction that can't be read mustn't count as a tap, or the old digit would be marked instead.
TEST_F(GestureRecogniserTest, ASmallScribbleOverADigitIsReported) {
  DrawDigit(7);
  WaitUntilRead();
  Draw({{50, 75}, {60, 85}, {40, 65}, {60, 65}, {40, 85}, {60, 75}, {40, 75}, {50, 86}, {50, 64}});
  WaitUntilRead();
  EXPECT_EQ(results, (Results{"7", "?"}));
}

TEST_F(GestureRecogniserTest, NewPadsDontAddToTheSamples) {
  const size_t count = pad->trainingSet->size();
  ASSERT_GT(count, 0u);
  const auto secondPad = Instantiate({"ui/DigitPad"}, &Stage::Scene())->GetInSubtree<GestureRecogniser>();
  secondPad->LoadGestures();
  EXPECT_EQ(secondPad->trainingSet->size(), count);
  EXPECT_EQ(pad->trainingSet->size(), count);
}

// A palm next to the pencil may slide as little as a tap, as far as a stroke, or off the pad.
TEST_F(GestureRecogniserTest, CancelledTouchesAreNotRead) {
  const std::vector<DrawnStroke>& four = drawnDigits[4];
  Draw(four[0]);
  const Vec2 centre = pad->object->Position();
  for (const float distance : {20.f, 120.f, 900.f}) {
    Input::ReportPointerPressed(0, centre);
    Input::ReportPointerMoved(0, centre + Vec2(distance * 0.1f, 0));
    Input::ReportPointerMoved(0, centre + Vec2(distance, 0));
    Input::ReportPointerCancelled(0);
    app.Frame();
  }
  EXPECT_EQ(LineCount(), 1u);
  Draw(four[1]);
  WaitUntilRead();
  EXPECT_EQ(results, Results{"4"});
}

TEST_F(GestureRecogniserTest, OnlyTheExpectedDigitIsAccepted) {
  pad->expectedGesture = "7";
  DrawDigit(0);
  WaitUntilRead();
  EXPECT_EQ(results, Results{"IncorrectSymbol"});
  EXPECT_EQ(ShownDigit(), "");
  EXPECT_EQ(LineCount(), 1u) << "the wrong digit stays until the child writes another one";

  DrawDigit(7);
  WaitUntilRead();
  EXPECT_EQ(results, (Results{"IncorrectSymbol", "7"}));
}

TEST_F(GestureRecogniserTest, NothingIsDrawnOutsideThePad) {
  const Vec2 centre = pad->object->Position();
  Input::ReportPointerPressed(0, centre);
  app.Frame();
  for (const Vec2 offset : {Vec2(60, 0), Vec2(900, 0), Vec2(900, 100), Vec2(60, 60)}) {
    Input::ReportPointerMoved(0, centre + offset);
    app.Frame();
  }
  EXPECT_EQ(pad->points.size(), 3u);  // the press, and the two points that are on the pad
  EXPECT_EQ(pad->points.back().strokeId, 0) << "it's still the first stroke";
  EXPECT_EQ(LineCount(), 2u) << "one ends where the finger left the pad, and one begins where it came back";
}

TEST(Gesture, WithoutLengthMatchesNothing) {
  const Gesture sample({{{0, 0}, 0}, {{0, 150}, 0}}, "1");
  const std::vector<GesturePoint> nothing;
  const std::vector<GesturePoint> onePoint = {{{5, 5}, 0}};
  const std::vector<GesturePoint> samePointTwice = {{{5, 5}, 0}, {{5, 5}, 0}};
  const std::vector<GesturePoint> twoDots = {{{5, 5}, 0}, {{90, 5}, 1}};
  for (const auto& points : {nothing, onePoint, samePointTwice, twoDots})
    EXPECT_EQ(FindNearest(Gesture(points), {sample}).score, 0);
}

TEST(Gesture, IsReadFromAFile) {
  const auto seven = Gesture::Read(R"(<?xml version="1.0"?><Gesture Name="7">
    <Stroke index="1"><Point X="10" Y="10" T="0" Pressure="0"/><Point X="90" Y="12"/><Point X="40" Y="140"/></Stroke>
      </Gesture>)");
  ASSERT_TRUE(seven);
  EXPECT_EQ(seven->name, "7");
  EXPECT_EQ(seven->cloud.size(), 32u) << "each gesture becomes a cloud of 32 points, so that any two can be compared";
}

TEST(Gesture, InvalidFilesAreSkipped) {
  for (const char* text : {"", "<Gesture Name=\"7\"/>", "{\"a\": 1}", "<Gesture><Point X=\"1\" Y=\"2\"/></Gesture>"})
    EXPECT_FALSE(Gesture::Read(text)) << text;
}
