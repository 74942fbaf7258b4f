#include <gmock/gmock.h>

#include "engine/values/Pattern.h"
#include "tools/content/Package.h"
#include "tools/content/drawings/Drawings.h"
#include "tools/content/drawings/QuestionPictures.h"

TEST(DrawnPictures, ExamplesInTheAuthorsGuideAreDrawn) {
  std::string guide = ReadSource("content/questions/README.md");
  for (const drawings::Kind& kind : drawings::AllKinds()) {
    EXPECT_TRUE(guide.contains(kind.example)) << kind.example;
    std::string svg = DrawQuestionPicture(kind.example).value_or("");
    EXPECT_TRUE(Pattern(R"(viewBox="0 0 \d{2,3} \d{2,3}")").IsFoundIn(svg)) << kind.example;
    EXPECT_FALSE(svg.contains("nan")) << kind.example;
  }
}

TEST(DrawnPictures, NameOfAnOrdinaryPictureIsNotMistakenForADrawing) {
  for (const char* name : {"clock", "gold_star"}) EXPECT_FALSE(DrawQuestionPicture(name)) << name;
}

TEST(DrawnPictures, LabelsHaveTheSpacesThatNamesLeaveOut) {
  for (auto [part, label] : {std::pair{"BigBen", "Big Ben"}, {"Bus7", "Bus 7"}, {"5cm", "5 cm"}, {"3rd", "3rd"}})
    EXPECT_EQ(drawings::Parts({part}).Label(0), label);
}

TEST(DrawnPictures, RejectInvalidNames) {
  for (auto [name, problem] : {std::pair{"clock_7_75", "from 0 to 59"},
                               {"clock_7", "a part is missing. Write it like clock_7_20"},
                               {"count_dragon_3", "\"dragon\" must be one of"},
                               {"part_1_0", "from 1 to 24"},
                               {"coins_10_3", "\"3\" must be one of"},
                               {"pictogram_5_cat_7", "7 cannot be shown"},
                               {"moved_triangle_5_1_3_0", "the shape goes off the paper"},
                               {"enlarged_triangle_1_1_1_3_3_4", "the shape goes off the grid"},
                               {"cutchart_90_Tea_80_Milk_98", "a bar ends below the scale"},
                               // After 100°, 80° are left on the line. The other two angles need at least 20° each.
                               {"anglesonline_100_90", "from 20 to 60"},
                               {"crossing_50_60_x", "expected four or six angles"},
                               {"pile_3_1_1", "the last row is not full"},
                               {"crossing_50_130_60_130", "50° cannot be labelled 60°"},
                               {"timetable_Park_905_Zoo_975", "975 is not a time"},
                               {"timetable_Park_905_1005_Zoo_920_Farm_930_1030_1130", "the same number of times"},
                               {"chart_字_3", "no letter 字"},
                               {"lake_0_2_2_4", "only move by one square"},
                               {"machine_5_y3_q", "\"y\" must be one of"},
                               {"anglesinquadrilateral_60_60_60", "the fourth angle"},
                               {"similar_3cm_q_9cm_q", "at most one side"},
                               {"table_2_a_b_c", "the last row is not full"}})
    EXPECT_THAT([&] { DrawQuestionPicture(name); },
                testing::ThrowsMessage<std::exception>(testing::HasSubstr(problem)));
}

// A row has up to five things, and is 80 high.
TEST(DrawnPictures, CountingPicturesAreCroppedToTheirRows) {
  auto height = [](const char* name) {
    return std::stoi((*Pattern(R"re(height="(\d+)")re").Find(*DrawQuestionPicture(name)))[1]);
  };
  EXPECT_LT(height("count_star_5"), 90) << "one row";
  EXPECT_NEAR(height("count_star_6"), 165, 15) << "two rows";
}
