#include <gmock/gmock.h>

#include <fstream>

#include "Refusal.h"
#include "concepts/paged/CEStructures.h"
#include "engine/values/JsonRecords.h"
#include "support/TemporaryFolder.h"
#include "tools/content/lessons/LessonForms.h"
#include "tools/content/lessons/paged/Stories.h"

namespace lessons::paged {
namespace {

using CEStructures::Explanation;
using testing::HasSubstr;
using enum CurriculumProduct;

std::vector<Lesson> Written(const std::string& text) {
  LessonReader reader({{1070, {Maths, "Arrays"}}, {2040, {English, "Stories"}}, {5030, {Spelling, "Magic e"}}});
  reader.Read(LinesOfText(text, "a.txt"));
  return reader.lessons;
}
MadeLesson Made(const std::string& lines, const std::string& head = "lesson 5030") {
  return MakeLesson(Written(head + "\n" + lines)[0]);
}
Explanation DocumentOf(const std::string& lines) { return FromJson<Explanation>(Made(lines).document); }

std::string Repeated(const std::string& text, int times) { return times == 0 ? "" : text + Repeated(text, times - 1); }

TEST(PagedLessonForm, StartsANewPageAtBreaksSecondTasksAndWhenOneIsFull) {
  const struct {
    const char* what;
    std::string lines;
    size_t pages;
  } cases[] = {{"two sentences", "A.\nB.", 1},
               {"breaks never make empty pages", "---\nA.\n---\nyour turn\nB.\nchallenge", 2},
               {"a second task", "A.\nchoice: Q | a | b\nB.\ngap: __ | a | b", 2},
               {"a sentence, and then a story", "A.\nstory: B.\nstory: C.", 2},
               {"as many sentences as fit", Repeated("A.\n", 7), 1},
               {"one sentence too many", Repeated("A.\n", 8), 2}};
  for (const auto& [what, lines, pages] : cases) EXPECT_EQ(DocumentOf(lines).pages.size(), pages) << what;
}

TEST(PagedLessonForm, ErrorsNameTheLineThatCouldNotBePlayed) {
  const std::pair<std::string, const char*> cases[] = {
      {"choice: Q | a", "a.txt:2: \"choice\" needs 3 to 5"},
      {"choice: Q | a | a", "a.txt:2: two of these are the same"},
      {"gap: No blank. | a | b", "a.txt:2: the sentence needs one blank"},
      {"gap: A __. | #cat | b", "a.txt:2: pictures can't be used here"},
      {"order: Q | a | b\n  wrong: b", "a.txt:2: a wrong piece looks like a right one"},
      {"order: Q" + Repeated(" | wonderful", 5), "a.txt:2: this is too much for one page"},
      {"join: Q | a = b | c", "a.txt:2: \"c\" is not a pair"},
      {"join: Q | a = b | c = b", "a.txt:2: two of these are the same"},
      {"numbers: Q | 1..5 | 6", "a.txt:2: 6 is not among the tiles"},
      {"numbers: Q | 1..99 | 6", "a.txt:2: there must be 1 to 30 tiles"},
      {"A.\n  yes: Good.", "a.txt:3: \"yes: Good.\" cannot be indented"},
      {"boxes: a\n  set 2 color: red", "a.txt:3: the line above has nothing that this"},
      {"boxes: a\n  set dotted: yes", "a.txt:3: there is no key \"dotted\""},
      {"story: A.\nB.", "a.txt:3: nothing can follow the story"},
      {"story: A.\nstory: " + Repeated("On and on. ", 40), "a.txt:3: the story is too long"},
      {"clock: Show it. | 3:30", "a.txt:2: a line can't begin with \"clock:\""}};
  for (const auto& [lines, problem] : cases) EXPECT_THAT(RefusalOf([&] { Made(lines); }), HasSubstr(problem));
}

// Writers mark a wrong piece that could begin or end the word with a hyphen, so that its shape doesn't give it away. A
// lone hyphen is a piece like any other.
TEST(PagedLessonForm, WrongPieceHasTheShapeOfTheRightOne) {
  const Explanation document = DocumentOf("order: Build it. | im | pati | ent\n  wrong: in- | pashi | -ant | -");
  EXPECT_EQ(document.pages[0].jigsaws[0].wrongJigsaws, "in{start}|pashi|ant{end}|-");
}

TEST(PagedLessonForm, LongGapSentenceIsSplitIntoFewEvenLines) {
  const std::pair<std::string, std::vector<std::string>> cases[] = {
      {"I fly my __.", {"I fly my", "."}},
      {"I felt __ before the test.", {"I felt", "before the test."}},
      {"Before the big test I felt very __.", {"Before the big test I", "felt very", "."}}};
  for (const auto& [sentence, pieces] : cases) {
    std::vector<std::string> shown;
    const Explanation document = DocumentOf("gap: " + sentence + " | anxious | ankshus");
    for (const auto& text : document.pages[0].texts) shown.push_back(text.text);
    EXPECT_EQ(shown, pieces);
  }
}

TEST(PagedLessonForm, TilesAreWideEnoughForWordsAndFitThePage) {
  const struct {
    const char* tiles;
    bool areWide;
  } cases[] = {{"91..120", false}, {"f, sh, 7, [1 1/4]", false}, {"match, witch, fetch, hatch, ditch, watch, 7", true}};
  for (const auto& [tiles, areWide] : cases) {
    const Explanation document = DocumentOf(fmt::format("numbers: Q | {0} | {0}", tiles));
    const CEStructures::ACDNumberline& grid = document.pages[0].numberlines[0];
    const int columns = std::stoi(grid.overrideNumbers.substr(grid.overrideNumbers.find('|') + 1));
    constexpr int usualTileWidth = 104, gap = 16, pageWidth = 1200;
    EXPECT_EQ(grid.tileWidth > usualTileWidth, areWide) << tiles;
    EXPECT_LE(columns * (grid.tileWidth + gap) - gap, pageWidth) << tiles;
  }
}

TEST(PagedLessonForm, SetAppliesToTheOptionInTheOrderOfTheSource) {
  const Explanation document = DocumentOf("choice: Q | a | b | c\n  set 1 color: red");
  for (const auto& box : document.pages[0].boxes) {
    const bool isFirstInSource = box.eventTag == "star01";  // the right option comes first there, and earns the star
    EXPECT_EQ(box.color == "red", isFirstInSource);
  }
}

TEST(PagedLessonForm, SetEventAppliesToTheRightAnswer) {
  const Explanation document = DocumentOf("choice: Q | a | b | c\n  set event spokenText: Super");
  EXPECT_EQ(std::ranges::find(document.events, true, &CEStructures::CEEvent::earnStar)->spokenText, "Super");
}

// The order of options and pieces only depends on the text of their question, so it's the same in every run.
TEST(PagedLessonForm, RightOptionCanBeAnywhere) {
  std::set<float> positionsOfRightOption;
  for (int i = 0; i < 12; ++i) {
    const Explanation document = DocumentOf(fmt::format("choice: Q{} | a | b | c", i));
    const auto rightOption = std::ranges::find(document.pages[0].boxes, "star01", &CEStructures::ACDBox::eventTag);
    positionsOfRightOption.insert(rightOption->x);
  }
  EXPECT_EQ(positionsOfRightOption.size(), 3u);
}

TEST(PagedLessonForm, JigsawNeverStartsSolved) {
  for (int i = 0; i < 12; ++i) {
    const Explanation document = DocumentOf(fmt::format("order: Q{} | a | b", i));
    const auto& piecesAtStart = document.pages[0].jigsaws[0].jigsawPositions;
    EXPECT_GT(piecesAtStart[0].x, piecesAtStart[1].x) << "a must be to the right of b";
  }
}

// In spelling, the wrong options sound like the right one.
TEST(PagedLessonForm, OptionsAreSpokenExceptInSpelling) {
  const std::string spellingLesson = "lesson 5030", mathsLesson = "lesson 1070, paged";
  auto spokenTexts = [](const std::string& head) {
    std::set<std::string> texts;
    for (const auto& [key, text] : Made("choice: Choose if 3 < 5. | made | mayd\n  hint: Look.", head).clips)
      texts.insert(text);
    return texts;
  };
  EXPECT_THAT(spokenTexts(spellingLesson), testing::ElementsAre("Choose if three is less than five.", "Look."));
  EXPECT_THAT(spokenTexts(mathsLesson), testing::IsSupersetOf({"made", "mayd"}));
}

// A "story" question is shown next to the story that its concept's lesson has told.
class StoryQuestions : public testing::Test {
 protected:
  const TemporaryFolder folder;

  std::vector<CurriculumQuestion> Read(const std::string& lines, CurriculumProduct product) {
    const std::string file = folder.path / "q.txt";
    std::ofstream(file) << "concept 2040, age 6: Stories\n" << lines;
    return ReadConceptFile(file, product).at(0).questions;
  }
};

TEST_F(StoryQuestions, AreMarkedInTheirLine) {
  const auto questions = Read("story choice: Who? | Tom | Ann\n---\nchoice: What? | hat | cat\n", English);
  EXPECT_TRUE(questions.at(0).showsStory);
  EXPECT_FALSE(questions.at(1).showsStory);
}

TEST_F(StoryQuestions, AreOnlyAllowedInEnglishAndOutsideThePlacementTest) {
  EXPECT_THAT(RefusalOf([&] { Read("story choice: Who? | Tom | Ann\n", Maths); }), HasSubstr("q.txt:2: only english"));

  // This line makes eleven questions, and the placement test asks the last one.
  EXPECT_THAT(RefusalOf([&] { Read("x11 story choice: Who is {n}? | Tom | Ann\n  where n = 1..20\n", English); }),
              HasSubstr("q.txt:2: the placement test asks question 11, but can't show a story"));
}

TEST_F(StoryQuestions, NeedALessonThatEndsWithAStory) {
  const LessonConcepts asking = {{2040, {.product = English, .storyQuestion = "q.txt:2"}}};
  EXPECT_THAT(RefusalOf([&] { CheckStories(asking, Written("lesson 2040, paged\nA.")); }), HasSubstr("q.txt:2"));
  EXPECT_EQ(RefusalOf([&] { CheckStories(asking, Written("lesson 2040, paged\nA.\nstory: B.")); }), "accepted");
}

}  // namespace
}  // namespace lessons::paged
