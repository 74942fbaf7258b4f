#include <gtest/gtest.h>

#include "engine/assets/Catalogue.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/tracing/ExtractStrokePath.h"
#include "questionstyles/tracing/TracedStroke.h"

TEST(QSTracingTest, EveryCharacterCanBeTracedCompletely) {
  for (const char* word : {"abcdef", "ghijkl", "mnopqr", "stuvwx", "yz0123", "456789", "mmmmmmmm"}) {
    StyleDriver child({.question_type = "tracing", .a = word}, "english");
    child.Picture(std::string("tracing-") + word);
    for (const Ref<TracedStroke>& stroke : child.style->object->GetAllInSubtree<TracedStroke>()) {
      for (size_t i = 1; i < stroke->positions.size(); ++i) {
        EXPECT_LT(Distance(stroke->positions[i - 1], stroke->positions[i]), 20) << stroke->object->name;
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
  const Vec2 corner = firstStroke.back();
  const Vec2 end = child.Get<TracedStroke>("vComplete2")->positions.back();

  const Vec2 oneThird = firstStroke[firstStroke.size() / 3];
  child.Stroke({arrow, {*letter, oneThird}});
  child.Picture("tracing-begun");
  EXPECT_LT(Distance(arrow->LocalPosition(), oneThird), 10);

  // Only the traced part is filled.
  const Picture filled = child.Get<TracedStroke>("vComplete1")->complete->GetPicture();
  const std::vector<Vec2> pixels = ExtractStrokePath(Assets::LoadPicture("vComplete1"), 6);
  auto pixelAt = [&](Vec2 point) { return filled.Pixel(int(point.x), int(point.y)); };
  EXPECT_EQ(pixelAt(pixels.front()), Color32(220, 6, 116));
  EXPECT_EQ(pixelAt(pixels.back()).a, 0);

  const Vec2 farFromArrow = letter->LocalToCanvas().Point(end);
  child.Stroke({farFromArrow, {*letter, corner}});
  EXPECT_LT(Distance(arrow->LocalPosition(), oneThird), 10);
  child.Stroke({arrow, {*letter, corner}, {*letter, end}});
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSTracingTest, CharactersWithoutStrokesAreSkipped) {
  EXPECT_TRUE(ExtractStrokePath(Picture::Blank("unmarked", 20, 20, {220, 6, 116}), 6).empty());
  StyleDriver child({.question_type = "tracing", .a = "?!"}, "english");
  EXPECT_TRUE(child.IsCorrect());
}
