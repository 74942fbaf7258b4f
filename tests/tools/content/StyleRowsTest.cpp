#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/values/Json.h"
#include "support/TemporaryFolder.h"
#include "tools/content/checks/RowCheck.h"
#include "tools/content/curriculum/SpellingWords.h"
#include "tools/content/questions/PackQuestions.h"
#include "tools/content/questions/QuestionClips.h"
#include "tools/content/questions/RowPictures.h"

namespace {

std::vector<CurriculumQuestion> SamplesOf(const std::string& text,
                                          CurriculumProduct product = CurriculumProduct::Maths) {
  return ReadSamples(LinesOfText(text, "s.txt"))[product];
}

std::vector<std::string> FieldsOf(const CurriculumQuestion& row) {
  return {row.type, row.question, row.a, row.b, row.c, row.d};
}

struct StyleRowsTest : testing::Test {
  TemporaryFolder folder;
  PackagePart part{folder.path};
};

}  // namespace

// A style line is "style CODE: question | a | b | c | d".
TEST_F(StyleRowsTest, FieldsAreCopiedUnchangedExceptForValuesAndFractions) {
  std::pair<const char*, std::vector<std::string>> cases[] = {
      {"style grid: Plot (4, 2). | (4,2) | | AXIS | 3|points",
       {"grid", "Plot (4, 2).", "(4,2)", "", "AXIS", "3|points"}},
      {"style gap: Look!|Fill. | We {{were|was}}[,] {{ran}}.",
       {"gap", "Look!|Fill.", "We {{were|was}}[,] {{ran}}.", "", "", ""}},
      // A value only gets a comma in the question, which children read. Double braces mark a fraction or a gap.
      {"style t/f: Is {n} [1/2]? | {n} | {{{n}}} | {{a {n+1}}}\n  where n = 2000",
       {"t/f", "Is 2,000 {{1/2}}?", "2000", "{{2000}}", "{{a 2001}}", ""}}};
  for (auto& [line, fields] : cases) {
    auto rows = SamplesOf(std::string("product: maths\n") + line);
    ASSERT_EQ(rows.size(), 1u) << line;
    EXPECT_EQ(FieldsOf(rows[0]), fields);
  }
}

// "x3" asks for three questions, and they must all be different. These only differ in one field.
TEST_F(StyleRowsTest, RowsThatDifferInAnyFieldAreDifferentQuestions) {
  EXPECT_EQ(SamplesOf("product: maths\nx3 style jigsaw: Make it. | #cat | | | {n}\n  where n = 2..4").size(), 3u);
  EXPECT_THAT([] { SamplesOf("product: maths\nx4 style jigsaw: Make it. | #cat | {n}\n  where n = 2..4"); },
              testing::ThrowsMessage<ContentError>(testing::HasSubstr("only makes 3 questions")));
}

TEST_F(StyleRowsTest, RuleSkipsValuesThatWouldDivideByZero) {
  for (const std::string formula : {"12 / n", "div(12, n)", "mod(12, n)", "round(12, n)"}) {
    const std::string rule = "product: maths\nx3 style eqn: {n} | {" + formula + "}\n  where n = 0..2";
    EXPECT_THAT([&] { SamplesOf(rule); },
                testing::ThrowsMessage<ContentError>(testing::HasSubstr("only makes 2 questions: division by zero")));
  }
}

// Every third word is asked again at the end. The first of them is shown.
TEST_F(StyleRowsTest, StyleLineCountsAsOneOfTheWordsInSpelling) {
  auto rows = MakeSpellingQuestions({{"cat"}, {"dog"}, {"style prefix: happy | un|dis | | | x"}}, "Listen.");
  ASSERT_EQ(rows.size(), 4u);
  EXPECT_THAT(FieldsOf(rows[2]), testing::ElementsAre("prefix", "happy", "un|dis", "", "", "x"));
  constexpr char copyTheWord[] = "lcwc";
  EXPECT_THAT(FieldsOf(rows[3]), testing::ElementsAre(copyTheWord, "happy", "", "", "", ""));
}

TEST_F(StyleRowsTest, ErrorsNameTheLineThatCannotBePlayed) {
  std::pair<const char*, const char*> cases[] = {
      {"style tf: Yes? | true", "s.txt:1: a line such as \"product"},
      {"product: music", "s.txt:1: there is no product called \"music\""},
      {"product: maths\nstyle tf: 1 | 2 | 3 | 4 | 5 | 6", "s.txt:2: a style has at most five fields"},
      {"product: maths\nstyle eqn: {n} | 1", "s.txt:2: there is nothing called \"n\""},
      {"product: maths\nstyle unheardof: Why? | 1", "s.txt:2: there is no style called \"unheardof\""},
      {"product: maths\nstyle lcwc: cat", "s.txt:2: \"lcwc\" cannot be played in maths"},
      {"product: maths\nstyle tf: Is 2^2 four? | true", "s.txt:2: # @ ^ and §"},
      {"product: maths\nstyle tf: Yes? | true\nstyle eqn: 1 − 3 = | -2",
       "s.txt:3: the answer must be a number of up to five characters, without a minus"},
      {"product: maths\nstyle multiplechoice: Half? | 0.5 | [1/2]",
       "s.txt:2: the wrong option {{1/2}} has the same value"},
      {"product: maths\nstyle ordering: Smallest first. | 9 | 8", "s.txt:2: 9 and 8 are in the wrong order"},
      {"product: maths\nstyle ordering: From smallest to biggest. | 9 | 8", "s.txt:2: 9 and 8 are in the wrong order"}};
  for (auto [text, problem] : cases) {
    auto pack = [&] { PackQuestionsOf(part, CurriculumProduct::Maths, {}, SamplesOf(text)); };
    EXPECT_THAT(pack, testing::ThrowsMessage<ContentError>(testing::HasSubstr(problem)));
  }
}

TEST_F(StyleRowsTest, WrongOptionCanHaveTheRightNumberWithAnotherUnit) {
  const auto rows = SamplesOf("product: maths\nstyle multiplechoice: How big is the area? | 5 cm² | 5 cm");
  EXPECT_EQ(RowProblem({rows.at(0), CurriculumProduct::Maths}), "");
}

TEST_F(StyleRowsTest, TilesCanBeInTheOrderThatTheQuestionAsksFor) {
  const std::string playable[] = {
      "Put the numbers in order, from the least to the greatest. | 3 | 5",
      "Put the numbers in order, with the greatest last. | 3 | 5",
      "Put the largest number last. | 3 | 5",
      "End with the largest. | 3 | 5",
      "Put the smallest last and the biggest first. | 5 | 3",
      "You need at least two tiles. Start with the biggest. | 5 | 3",
      "Count down in halves. | [3/2] | 1 | [1/2]",
      "Build the mixed number. | 2 | [1/2]",
  };
  for (const std::string& row : playable) {
    const auto rows = SamplesOf("product: maths\nstyle ordering: " + row);
    EXPECT_EQ(RowProblem({rows.at(0), CurriculumProduct::Maths}), "") << row;
  }
}

TEST_F(StyleRowsTest, LengthCanBeRoundedToHalfCentimetresIfTheQuestionSaysSo) {
  for (auto [question, isAccepted] :
       {std::pair("How long is it, to the nearest half centimetre?", true), {"How long is it?", false}}) {
    const auto rows = SamplesOf(std::string("product: maths\nstyle measureruler: Measure the line.|") + question +
                                " | 4.7 | 90 | 4.5 cm|4 cm | 2");
    EXPECT_EQ(RowProblem({rows.at(0), CurriculumProduct::Maths}).empty(), isAccepted) << question;
  }
}

// The placement test asks question 10 of each concept in maths, and question 11 in English.
TEST_F(StyleRowsTest, ChecksAreToldWhichQuestionThePlacementTestUses) {
  CurriculumConcept topic{.id = 1001, .age = "4.0"};
  for (int line = 1; line <= 12; line++)
    topic.questions.push_back({.type = "tf", .question = "Yes?", .a = "true", .place = std::to_string(line)});
  for (auto [product, problem] : {std::pair(CurriculumProduct::Maths, "10: too easy to guess for the placement test"),
                                  {CurriculumProduct::English, "11: too easy to guess for the placement test"}}) {
    EXPECT_THAT([&] { PackQuestionsOf(part, product, {topic}, {}); },
                testing::ThrowsMessage<ContentError>(testing::StartsWith(problem)));
  }
}

TEST_F(StyleRowsTest, SamplesGetIdsClipsAndPicturesForEachProduct) {
  const char* text = "product: maths english\nstyle tf: #cat Look!|Is it a cat? | true\n  hint: It purrs.";
  std::set<int64_t> ids;
  for (auto [product, name] : {std::pair(CurriculumProduct::Maths, "maths"), {CurriculumProduct::English, "english"}}) {
    PackQuestionsOf(part, product, {}, SamplesOf(text, product));
    const Json row = Json::Parse(ReadSource(folder.path / "SampleRows" / (std::string(name) + ".json")))[0];
    const int64_t id = row.Get("id", int64_t{0});
    const bool isNewId = ids.insert(id).second;
    EXPECT_TRUE(isNewId);
    EXPECT_EQ(row.Get("concept_id", -1), 0);
    const auto& clips = part.GetWishes().clips;
    EXPECT_EQ(clips.at("CEA/" + std::to_string(id) + "_questionB"), "Is it a cat?");
    EXPECT_EQ(clips.at("CEA/" + std::to_string(id) + "_hint"), "It purrs.");
  }
  EXPECT_EQ(part.GetWishes().pictures.at("cat"), "s.txt:2");
}

TEST_F(StyleRowsTest, SpokenTextCanDifferFromTheShownText) {
  const std::string text = R"(product: english
choice: Tap the word that you hear. | map | mop | mat
  say: Tap the word "map". Look at the map.
choice: Which one starts with /s/? | #sock | #dog | #hat
true: #ink It starts with "i".
  say: "Ink" starts with /i/.
true: #ink It starts with "i".
  say: "Insect" starts with /i/.
)";
  const auto rows = SamplesOf(text, CurriculumProduct::English);
  ASSERT_EQ(rows.size(), 4u);
  EXPECT_EQ(rows[1].question, R"(Which one starts with "s"?)");
  PackQuestionsOf(part, CurriculumProduct::English, {}, rows);
  EXPECT_FALSE(ReadSource(folder.path / "SampleRows/english.json").contains("Look at the map"));
  // The voice makes the sounds /s/ and /i/ when it reads these made-up words.
  const std::string soundS = "thessound", soundI = "theisound";
  std::vector<std::string> spoken;
  for (auto& [key, clip] : part.GetWishes().clips) spoken.push_back(clip);
  EXPECT_THAT(spoken, testing::ElementsAre(
                          R"(Tap the word "map". Look at the map.)", "Which one starts with, " + soundS + "?",
                          R"("Ink" starts with, )" + soundI + ".", R"("Insect" starts with, )" + soundI + "."));
}

TEST_F(StyleRowsTest, DictationSpeaksItsFirstAnswer) {
  Question dictation{.id = 7, .question = "Type it.", .question_type = "dictation", .a = "It ran.|It ran"};
  EXPECT_EQ(QuestionClips(CurriculumProduct::English, {dictation}).at("CEA/7_answer"), "It ran.");
}

TEST_F(StyleRowsTest, PicturesAreFoundInAllFieldsButAScaleIsNotAPicture) {
  EXPECT_THAT(PicturesOf({.type = "sliding", .question = "#QUARTERS Slide."}), testing::IsEmpty());
  EXPECT_THAT(PicturesOf({.type = "dd", .question = "#tree Pick.", .b = "5|#DDAPPLE,#pear"}),
              testing::ElementsAre("DDAPPLE", "pear", "tree"));
}
