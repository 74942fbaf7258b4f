#include <gtest/gtest.h>

#include "engine/assets/Catalogue.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/tracing/ExtractStrokePath.h"
#include "questionstyles/tracing/TracedStroke.h"

constexpr Color32 fillColour = {220, 6, 116};  // of the strokes in the pictures, and of what the child has traced
constexpr float pixelsPerStep = 6;             // along the path of a stroke

TEST(QSTracingTest, EveryCharacterCanBeTracedCompletely) {
  constexpr float maxStep = 20;  // the arrow's path mustn't have any gaps
  for (const char* word : {"abcdef", "ghijkl", "mnopqr", "stuvwx", "yz0123", "456789", "mmmmmmmm"}) {
    StyleDriver child({.question_type = "tracing", .a = word}, "english");
    child.Picture(std::string("tracing-") + word);
    for (const Ref<TracedStroke>& stroke : child.style->object->GetAllInSubtree<TracedStroke>()) {
      for (size_t i = 1; i < stroke->positions.size(); ++i) {
        EXPECT_LT(Distance(stroke->positions[i - 1], stroke->positions[i]), maxStep) << stroke->object->name;
      }
    }
    child.AnswerRight();
    EXPECT_TRUE(child.IsCorrect()) << word;
  }
}

TEST(QSTracingTest, ArrowStaysWhereItWasLeftAndContinuesWithTheNextStroke) {
  StyleDriver child({.question_type = "tracing", .a = "v"}, "english");
  const Ref<SceneObject> letter = child.Find("WordLayer");
  const Ref<SceneObject> arrow = child.Find("arrow");
  const std::vector<Vec2> firstStroke = child.Get<TracedStroke>("vComplete1")->positions;
  const Vec2 oneThird = firstStroke[firstStroke.size() / 3];
  const Vec2 corner = firstStroke.back();
  const Vec2 end = child.Get<TracedStroke>("vComplete2")->positions.back();

  child.Stroke({arrow, {*letter, oneThird}});
  child.Picture("tracing-begun");
  EXPECT_LT(Distance(arrow->LocalPosition(), oneThird), 10);

  const Vec2 farFromArrow = letter->LocalToCanvas().Point(end);
  child.Stroke({farFromArrow, {*letter, corner}});
  EXPECT_LT(Distance(arrow->LocalPosition(), oneThird), 10) << "the finger wasn't on the arrow";
  child.Stroke({arrow, {*letter, corner}, {*letter, end}});
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSTracingTest, OnlyTheTracedPartIsFilled) {
  StyleDriver child({.question_type = "tracing", .a = "v"}, "english");
  const Ref<TracedStroke> stroke = child.Get<TracedStroke>("vComplete1");
  const Vec2 oneThird = stroke->positions[stroke->positions.size() / 3];
  child.Stroke({child.Find("arrow"), {*child.Find("WordLayer"), oneThird}});

  // `positions` are on the screen, but to look at the colours, we need the same path in pixels of the picture.
  const std::vector<Vec2> pixelPath = ExtractStrokePath(Assets::LoadPicture("vComplete1"), pixelsPerStep);
  const Picture filled = stroke->complete->GetPicture();
  auto colourAt = [&](Vec2 pixel) { return filled.Pixel(int(pixel.x), int(pixel.y)); };
  EXPECT_EQ(colourAt(pixelPath.front()), fillColour);
  EXPECT_EQ(colourAt(pixelPath.back()).a, 0) << "the end of the stroke should still be transparent";
}

TEST(QSTracingTest, PictureWithoutADarkDotHasNoStroke) {
  const Picture plain = Picture::Blank("plain", 20, 20, fillColour);  // a dark dot would mark the start of a stroke
  EXPECT_TRUE(ExtractStrokePath(plain, pixelsPerStep).empty());
}

TEST(QSTracingTest, CharactersWithoutStrokesAreSkipped) {
  StyleDriver child({.question_type = "tracing", .a = "?!"}, "english");
  EXPECT_TRUE(child.IsCorrect());
}
