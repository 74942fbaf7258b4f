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

TEST(ScrollingForm, LinesBecomeLayoutsBetweenAHeadingAndABreak) {
  const std::pair<const char*, std::vector<std::string>> cases[] = {
      {"Show your work.\n", {"custom"}},  // a sentence, although it begins with "Show"
      {"show array: 2 x 2\nbeside Four.\n", {"twoColumn"}},
      {"Your turn\n", {"yourTurn"}},
      {"number: 2 + __ | 2\n", {"custom"}},
      {"number: Two? | 2\n", {"title", "custom"}},  // the question, and a box below it
      {"shade: A | 1/2\nBeside show shade: 1/2 | bar\n", {"fractionDiagram"}},
      {"Beside the sea.", {"custom"}},
  };
  std::string allLines;
  std::vector<std::string> allTypes = {"letsLearn"};
  for (const auto& [lines, types] : cases) {
    allLines += lines;
    allTypes.insert(allTypes.end(), types.begin(), types.end());
  }
  allTypes.push_back("break");
  EXPECT_EQ(LayoutTypes(allLines), allTypes);
}

TEST(ScrollingForm, TasksGetTheFieldsThatAreNeededToMarkThem) {
  std::pair<const char*, const char*> cases[] = {
      // The child can type as many characters as the answer has.
      {"number: Q | −1,200.5", R"({"type":"textInput","targetValue":"-1200.5","maxValue":7})"},
      {"gap: It is __. | [1/2] | less", R"({"text":"It is __.","dropdownOptions":["\\frac{1}{2}","less"]})"},
      // There's no box for wholes. With "=", equal fractions are right, too.
      {"fraction: Q | 3/4 | =",
       R"({"tileOptionValues":[0,3,4],"buttonsActive":[false,true,true],"mixedFractions":true})"},

      {"line: Q | 0..2 by 1/4 | 1 1/4",
       R"({"numberOfSteps":9,"step":"1/4","minTargetValue":"1 1/4","showFractions":true,"mixedFractions":true})"},
      // Positions are counted from 1. The arrow starts at the end that isn't the answer.
      {"line: Q | 0..10 | 0", R"({"startingPosition":11})"},
      {"show line: -5..5 | 2", R"({"firstValue":"-5","startingPosition":8,"isStatic":true,"ungraded":true})"},
      {"hops: Q | 0..10 | 3 to 7 | +2, -1", R"({"startingPosition":4,"maxTargetValue":"7","hops":["2","-1"]})"},

      // Each part has its value, and whether it's shown or asked for.
      {"parts: Q | £3 + ?£5 = £8 | 2, 4", R"({"partData":["3,1,0,light purple,,0,0","5,0,1,light blue,,0,0"],
                                            "labelData":["8,0,0,,0,0"],"symbol":"£","distractors":["2","4"]})"},
      {"compare: Q | 9 - 5 = ?4", R"({"barData":["9,1,0,light purple,,1,0,0","5,1,0,light blue,,1,0,0"],
                                     "labelData":["4,1,1,,1,0,0,0"]})"},

      // Times are in minutes. The decimal point stands for a digital readout, which only 24-hour times need.
      {"clock: Q | 12:05", R"({"finalValue":5,"numberOfSteps":5,"showDecimalPoint":null})"},
      {"clock: Q | 15:32", R"({"finalValue":932,"numberOfSteps":1,"showDecimalPoint":true})"},

      {"tenframe: Q | 12 to 6", R"({"startingCounterQuantityTenFrame":12,"finalValue":6,"twentyFrame":true})"},
      {"array: Q | 3 x 4 | loose", R"({"targetValueYAxis":3,"targetValueXAxis":4,"numberOfUnsortedCounters":12})"},
      {"show array: 1 x 2", R"j({"lockedValueCoordinates":"(0,0)(0,1)"})j"},
      // Values are in thousandths. Numbers below 10 get their missing columns on the left.
      {"places: Q | 30.5", R"({"finalValues":[30500],"minimumColumns":3,"showDecimalPoint":true})"},
      {"places: Q | 0.05", R"({"finalValues":[50],"minimumColumns":3,"wholeLabelsAfterModel":true})"},
      // Fifteen parts can't be in two equal rows, so the bar has a single row of up to twenty.
      {"shade: Q | 3/15 | bar", R"({"maxValue":15,"finalValue":3,"twentyFrame":true})"},
      // Without a question mark, there's nothing to fill in.
      {"table: Q\n  4 | 8", R"({"numberOfTilesAlongXAxis":2,"isStatic":true})"},
  };
  for (auto [line, members] : cases) {
    SCOPED_TRACE(line);
    const Json element = LastLayout(line)["frames"][0]["elements"][0];
    ExpectMembers(element, members);
  }
}

std::string ShownText(const std::string& line) {
  return FromJson<CDLayout>(LastLayout(line)).frames[0].elements[0].text;
}

TEST(ScrollingForm, SumsAndUnitsAreKeptTogetherByNonBreakingSpaces) {
  EXPECT_EQ(ShownText("It is 2 + 3. So go 5 m or 5 more."), "It is 2\u00A0+\u00A03. So go 5\u00A0m or 5 more.");
  EXPECT_EQ(ShownText("Weigh 2 + 3 kg."), "Weigh 2\u00A0+\u00A03\u00A0kg.");
}

TEST(ScrollingForm, TextThatNeedsTwoLinesIsBrokenAfterTheSentenceThatMakesThemMostEven) {
  EXPECT_EQ(ShownText("Thunder crashes. Amy grabs the hand of her dad. How does she feel now?"),
            "Thunder crashes. Amy grabs the hand of her dad.\nHow does she feel now?");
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

TEST(ScrollingForm, OnlyFractionsToTypeNeedRowsAsHighAsTheirBox) {
  const auto rowHeight = [](const std::string& lines) {
    const CDElement table = FromJson<CDLayout>(LastLayout(lines)).frames[0].elements[0];
    return table.height / table.numberOfTilesAlongYAxis;
  };
  constexpr int boxHeight = 260;
  EXPECT_GE(rowHeight("table: Double them.\n  1/4 | ?2/4"), boxHeight);
  EXPECT_GE(rowHeight("table: Double them.\n  [1/4] | ?[2/4]"), boxHeight);
  // If these rows were as high, there wouldn't be room for three.
  EXPECT_LT(rowHeight("pick: Tap the halves.\n  ?1/2 | 1/3\n  ?2/4 | 1/4\n  ?3/6 | 1/5"), boxHeight);
}

TEST(ScrollingForm, TilesAndCellsIncludeTheirAnswers) {
  const struct {
    const char *line, *tile;
    size_t index;  // of this tile among the layout's frames
    const char* answer;
  } tiles[] = {
      {"choice: Q | 1 | ?2 | ?3", "1", 0, R"({"correct":null})"},
      {"choice: Q | 1 | ?2 | ?3", "3", 2, R"({"correct":true})"},
      {"order: Q | a | b | c\n  set frame 3 lockInPosition: yes", "c", 2, R"({"order":3,"lockInPosition":true})"},
      // The first halves of all pairs come before the second ones.
      {"join: Q | a = b | c = d", "c", 1, R"({"target":"2","targetRow":"Right"})"},
      {"join down: Q | a = b | c = d", "b", 2, R"({"target":"1","targetRow":"Top"})"},
      {"sort: Q | A: a, b | B: c", "c", 2, R"({"categorySelected":1})"},
  };
  for (const auto& [line, tile, index, answer] : tiles) {
    SCOPED_TRACE(line);
    const Json frame = LastLayout(line)["frames"][index];
    EXPECT_EQ(frame["elements"][0]["text"].As<std::string>(), tile);
    ExpectMembers(frame, answer);
  }

  const Json lastCell = LastLayout("pick: Q\n  1 | 2\n  3 | ?4")["tableCellFrames"][3];
  ExpectMembers(lastCell, R"({"correct":true,"columnIndex":1,"rowIndex":1})");
}

TEST(ScrollingForm, RejectsWhatThePageWouldClampOrCouldNotMark) {
  std::pair<const char*, const char*> cases[] = {
      {"line: Q | 0..21 | 7", "labels on a line: expected 2 to 21, not 22"},
      {"line: Q | 0..10 | 7\n  set numberOfSteps: 30", "labels on a line: expected 2 to 21, not 30"},
      {"line: Q | 0..10 | 7.5", "7.5 is not a mark on the line"},
      {"hops: Q | 0..10 | 3 to 6 | +2", "these hops never reach 6"},
      {"tiles: Q | 4 to 10 | 5, 2", "these tiles can't make the number"},
      {"parts: Q | 3 + ?5 = 9", "the parts do not add up to the whole"},
      {"compare: Q | ?9 - 5 = 4\n  set barData: 9,0,1,green,,3,0,0 | 5,1,0,green,,1,0,0",
       "a bar to find cannot have several parts"},
      {"pick: Q\n  ?a | ?b", "several cells can only be right in maths"},
      {"sort down: Q | A: a, b, c, d, e, f | B: g", "tiles of a group: expected 1 to 5, not 6"},
      {"choice: Q | 1 | 1", "two tiles or options are the same"},
      {"choice: Q | 1 | 2\n  hint: Look.", "this task has no hint button"},
      {"order: Q | a | b | c | d | e | incomprehensible", "too long for its tile"},
      {"gap: No blank. | a | b", "the sentence needs exactly one blank"},
      {"array: Q | 5 x 5 | loose", "loose counters: expected 0 to 24, not 25"},
      {"places: Q | 1234.56", "columns: expected 1 to 5, not 6"},
      {"blocks: Q | 500", "blocks: expected 0 to 499, not 500"},
      {"show choice: 1 | 2", "only a model can be shown"},
      {"beside Nothing.", "the line before \"beside\" must fit in a column"},
      {"clock: Q | 3:30\nbeside Too wide.", "this needs the whole width"},
      {"point: A ten. | ten", "each phrase needs a line below it"},
  };
  for (auto [line, problem] : cases) {
    EXPECT_THAT([&] { MadeOf(line, "english"); },
                testing::ThrowsMessage<ContentError>(
                    AllOf(HasSubstr("a.txt:2: "), HasSubstr(problem), HasSubstr("correct line"))))
        << line;
  }
}

TEST(ScrollingForm, HintEndsWithTheAnswerUnlessTryingIsEnough) {
  const std::string usualHint = "Read the part above again.";
  const std::pair<const char*, std::vector<std::string>> cases[] = {
      {"number: 5000 + 21 = __ | 5021\n  hint: Add.", {"Add.", "The answer is 5,021."}},
      {"number: What is 2 - 5? | -3", {usualHint, "The answer is −3."}},
      {"number: 3 × £0.80 = £__ | 2.40", {usualHint, "The answer is 2.40."}},
      {"fraction: How much is left? | 1 3/4", {usualHint, R"(The answer is 1\frac{3}{4}.)"}},
      {"clock: Show half past three. | 3:30", {usualHint, "clock_3_30"}},
      {"clock: Show half past three in the afternoon. | 15:30", {usualHint, "The answer is 15:30."}},
      {"table: Double them.\n  4 | ?8\n  5 | ?10", {usualHint, "The answers are 8, then 10."}},
      {"pick: Tap the even numbers.\n  ?2 | 3 | ?4", {}},
      {"line: Find 7. | 0..10 | 7", {}}};
  for (const auto& [lines, steps] : cases)
    EXPECT_EQ(FromJson<CDLayout>(LastLayout(lines)).frames[0].elements.back().hintContent, steps) << lines;
}

TEST(ScrollingForm, SpeakersAndHintPagesHaveClipsAndPicturesHaveKeys) {
  MadeLesson made =
      MadeOf("#Cat A *cat*.\nnumber: 2 × __ | 4\n  say: Twice what?\n  hint: A.\n  hint: B.\n  hint: [1/2]");
  const char* const title = "Test";
  const char* const firstPageOfHint = "ay., B.";  // a page has two steps; the voice needs "ay" to say the letter A
  const char* const secondPageOfHint = "one half";
  const char* const secondPageWithAnswer = "one half, The answer is four.";
  std::map<std::string, std::string> clips;
  for (const char* spoken : {title, "A cat.", "Twice what?", firstPageOfHint, secondPageOfHint, secondPageWithAnswer})
    clips["CEA/KelvraCreator/" + *ConceptAudio::AudioKeyForProduct(spoken, "eng", 1)] = spoken;
  EXPECT_EQ(made.clips, clips);
  EXPECT_THAT(made.pictures, ElementsAre(testing::Pair("Scrolling/Cat", "Cat")));
}

}  // namespace
}  // namespace lessons::scrolling
