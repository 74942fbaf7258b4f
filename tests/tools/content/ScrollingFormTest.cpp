#include <gmock/gmock.h>

#include "concepts/SpeechKeys.h"
#include "concepts/scrolling/ConceptData.h"
#include "engine/values/JsonRecords.h"
#include "tools/content/lessons/scrolling/ScrollingPage.h"

namespace lessons::scrolling {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

MadeLesson MadeOf(const std::string& lines, const std::string& product = "maths") {
  LessonReader reader;
  reader.Read(LinesOfText("sample test, " + product + ": Test\n" + lines, "a.txt"));
  return MakeLesson(reader.lessons.at(0));
}

std::vector<std::string> LayoutTypes(const std::string& lines) {
  std::vector<std::string> types;
  for (const CDLayout& layout : FromJson<ConceptData>(MadeOf(lines).document).layouts)
    types.push_back(layout.section.empty() ? layout.type : layout.section);
  return types;
}

// Returns the last layout before the closing break.
Json LastLayout(const std::string& lines) {
  Json layouts = MadeOf(lines).document["layouts"];
  return layouts[layouts.Size() - 2];
}

// Expects the record to have these members, and perhaps others.
void ExpectMembers(const Json& record, const std::string& members) {
  for (const auto& [key, value] : Json::Parse(members).Members()) EXPECT_EQ(record[key].Write(), value.Write()) << key;
}

TEST(ScrollingForm, LinesBecomeLayoutsWithAHeadingAndABreak) {
  EXPECT_THAT(LayoutTypes("Show your work.\nshow array: 2 x 2\nbeside Four.\nYour turn\nnumber: 2 + __ | 2\n"
                          "number: Two? | 2\nshade: A | 1/2\nBeside show shade: 1/2 | bar\nBeside the sea."),
              ElementsAre("letsLearn", "custom", "twoColumn", "yourTurn", "custom", "title", "custom",
                          "fractionDiagram", "custom", "break"));
}

TEST(ScrollingForm, TasksGetTheFieldsThatAreNeededToMarkThem) {
  std::pair<const char*, const char*> cases[] = {
      {"number: Q | −1,200.5", R"({"type":"textInput","targetValue":"-1200.5","maxValue":7})"},
      {"gap: It is __. | [1/2] | less", R"({"text":"It is __.","dropdownOptions":["\\frac{1}{2}","less"]})"},
      {"fraction: Q | 3/4 | =",
       R"({"tileOptionValues":[0,3,4],"buttonsActive":[false,true,true],"mixedFractions":true})"},
      {"line: Q | 0..2 by 1/4 | 1 1/4",
       R"({"numberOfSteps":9,"step":"1/4","minTargetValue":"1 1/4","showFractions":true,"mixedFractions":true})"},
      {"line: Q | 0..10 | 0", R"({"startingPosition":11})"},
      {"show line: -5..5 | 2", R"({"firstValue":"-5","startingPosition":8,"isStatic":true,"ungraded":true})"},
      {"hops: Q | 0..10 | 3 to 7 | +2, -1", R"({"startingPosition":4,"maxTargetValue":"7","hops":["2","-1"]})"},
      {"parts: Q | £3 + ?£5 = £8 | 2, 4", R"({"partData":["3,1,0,light purple,,0,0","5,0,1,light blue,,0,0"],
                                            "labelData":["8,0,0,,0,0"],"symbol":"£","distractors":["2","4"]})"},
      {"compare: Q | 9 - 5 = ?4", R"({"barData":["9,1,0,light purple,,1,0,0","5,1,0,light blue,,1,0,0"],
                                     "labelData":["4,1,1,,1,0,0,0"]})"},
      {"clock: Q | 12:05", R"({"finalValue":5,"numberOfSteps":5,"showDecimalPoint":null})"},
      {"clock: Q | 15:32", R"({"finalValue":932,"numberOfSteps":1,"showDecimalPoint":true})"},
      {"tenframe: Q | 12 to 6", R"({"startingCounterQuantityTenFrame":12,"finalValue":6,"twentyFrame":true})"},
      {"array: Q | 3 x 4 | loose", R"({"targetValueYAxis":3,"targetValueXAxis":4,"numberOfUnsortedCounters":12})"},
      {"show array: 1 x 2", R"j({"lockedValueCoordinates":"(0,0)(0,1)"})j"},
      {"places: Q | 30.5", R"({"finalValues":[30500],"minimumColumns":3,"showDecimalPoint":true})"},
      {"places: Q | 0.05", R"({"finalValues":[50],"minimumColumns":3,"wholeLabelsAfterModel":true})"},
      {"shade: Q | 3/15 | bar", R"({"maxValue":15,"finalValue":3,"twentyFrame":true})"},
      {"table: Q\n  4 | 8", R"({"numberOfTilesAlongXAxis":2,"isStatic":true})"},
  };
  for (auto [line, members] : cases) {
    SCOPED_TRACE(line);
    const Json element = LastLayout(line)["frames"][0]["elements"][0];
    ExpectMembers(element, members);
  }
}

TEST(ScrollingForm, LineBreaksComeAfterSentencesAndNeverInsideSums) {
  std::pair<const char*, const char*> cases[] = {
      {"It is 2 + 3. So go 5 m or 5 more.", "It is 2\u00A0+\u00A03. So go 5\u00A0m or 5 more."},
      {"Thunder crashes. Amy grabs the hand of her dad. How does she feel now?",
       "Thunder crashes. Amy grabs the hand of her dad.\nHow does she feel now?"}};
  for (auto [line, shown] : cases) EXPECT_EQ(FromJson<CDLayout>(LastLayout(line)).frames[0].elements[0].text, shown);
}

TEST(ScrollingForm, SoundsAreQuotedInBoldQuestions) {
  EXPECT_THAT(MadeOf("choice: Which one starts with /p/? | pear | nose").document.Write(),
              HasSubstr(R"(Which one starts with \"p\"?)"));
}

TEST(ScrollingForm, WideDrawingKeepsItsShapeAndIsAboveItsText) {
  const auto layout = FromJson<CDLayout>(LastLayout("#pattern_star_ball_ball_star_ball_ball Look."));
  const auto& drawing = layout.frames[0].elements[0];
  const auto& text = layout.frames[0].elements[1];
  EXPECT_GT(drawing.width, 4 * drawing.height);
  EXPECT_LT(drawing.y + drawing.height / 2, text.y);
}

TEST(ScrollingForm, TilesAndCellsIncludeTheirAnswers) {
  std::tuple<const char*, const char*, size_t, const char*> cases[] = {
      {"choice: Q | 1 | ?2 | ?3", "frames", 0, R"({"correct":null})"},
      {"choice: Q | 1 | ?2 | ?3", "frames", 2, R"({"correct":true})"},
      {"order: Q | a | b | c\n  set frame 3 lockInPosition: yes", "frames", 2, R"({"order":3,"lockInPosition":true})"},
      {"join: Q | a = b | c = d", "frames", 1, R"({"target":"2","targetRow":"Right"})"},
      {"join down: Q | a = b | c = d", "frames", 2, R"({"target":"1","targetRow":"Top"})"},
      {"sort: Q | A: a, b | B: c", "frames", 2, R"({"categorySelected":1})"},
      {"pick: Q\n  1 | 2\n  3 | ?4", "tableCellFrames", 3, R"({"correct":true,"columnIndex":1,"rowIndex":1})"},
  };
  for (auto [line, list, index, members] : cases) {
    SCOPED_TRACE(line);
    ExpectMembers(LastLayout(line)[list][index], members);
  }
}

TEST(ScrollingForm, RejectsWhatThePageWouldClampOrCouldNotMark) {
  std::pair<const char*, const char*> cases[] = {
      {"line: Q | 0..21 | 7", "labels on a line"},
      {"line: Q | 0..10 | 7\n  set numberOfSteps: 30", "labels on a line"},
      {"line: Q | 0..10 | 7.5", "not a mark on the line"},
      {"line: Q | -1..1 by 1/2 | -1/2", "can't begin with -1"},
      {"hops: Q | 0..10 | 3 to 6 | +2", "never reach 6"},
      {"tiles: Q | 4 to 10 | 5, 2", "can't make the number"},
      {"parts: Q | 3 + ?5 = 9", "do not add up"},
      {"compare: Q | ?9 - 5 = 4\n  set barData: 9,0,1,green,,3,0,0 | 5,1,0,green,,1,0,0", "several parts"},
      {"pick: Q\n  ?a | ?b", "right in maths"},
      {"sort down: Q | A: a, b, c, d, e, f | B: g", "tiles of a group"},
      {"choice: Q | 1 | 1", "the same"},
      {"choice: Q | 1 | 2\n  hint: Look.", "no hint button"},
      {"order: Q | a | b | c | d | e | incomprehensible", "too long for its tile"},
      {"gap: No blank. | a | b", "exactly one blank"},
      {"array: Q | 5 x 5 | loose", "loose counters"},
      {"places: Q | 1234.56", "columns"},
      {"blocks: Q | 500", "blocks"},
      {"show choice: 1 | 2", "only a model"},
      {"beside Nothing.", "the line before"},
      {"clock: Q | 3:30\nbeside Too wide.", "whole width"},
      {"point: A ten. | ten", "needs a line below it"},
  };
  for (auto [line, problem] : cases) {
    EXPECT_THAT([&] { MadeOf(line, "english"); },
                testing::ThrowsMessage<ContentError>(
                    AllOf(HasSubstr("a.txt:2: "), HasSubstr(problem), HasSubstr("correct line"))))
        << line;
  }
}

TEST(ScrollingForm, SpeakersAndHintPagesHaveClipsAndPicturesHaveKeys) {
  MadeLesson made =
      MadeOf("#Cat A *cat*.\nnumber: 2 × __ | 4\n  say: Twice what?\n  hint: A.\n  hint: B.\n  hint: [1/2]");
  std::map<std::string, std::string> clips;
  for (const char* spoken : {"Test", "A cat.", "Twice what?", "ay., B.", "one half"})
    clips["CEA/KelvraCreator/" + *ConceptAudio::AudioKeyForProduct(spoken, "eng", 1)] = spoken;
  EXPECT_EQ(made.clips, clips);
  EXPECT_THAT(made.pictures, ElementsAre(testing::Pair("Scrolling/Cat", "Cat")));
}

}  // namespace
}  // namespace lessons::scrolling
