#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/storage/Files.h"
#include "support/TemporaryFolder.h"
#include "tools/content/sheet/Sheet.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Returns the letters that the sheet gives to these options.
std::string LettersOf(const SheetTask& task, const std::vector<std::string>& texts) {
  std::string letters;
  for (const std::string& text : texts) {
    const auto index = std::ranges::find(task.options, text) - task.options.begin();
    letters += char('a' + index);
  }
  return letters;
}

std::string FillIn(std::string sheet, const std::vector<std::string>& answers) {
  const std::string emptyLine = "  =\n";
  for (const std::string& answer : answers)
    sheet.replace(sheet.find(emptyLine), emptyLine.size(), "  = " + answer + " \n");
  return sheet;
}

class SheetTest : public testing::Test {
 protected:
  TemporaryFolder folder;

  std::vector<SheetTask> TasksOfQuestions(const std::string& file, const std::string& questions) {
    EXPECT_TRUE(Files::Write(folder.path / file, questions));
    return TasksOfFile(folder.path / file);
  }
};

constexpr char sums[] = R"(concept 1021, age 5.00: Sums
choice: Which is even? | 8 | 5 | 3
order: Smallest first. | 1 | 2 | 4
number: 60 + 17 = | 77
false: 7 is even.
  say: Seven is even.
---
number: {a} + 0 = | {a}
  where each a = 1..9
)";

constexpr char opposites[] = R"(lesson 2015
Hot is the opposite of cold.
boxes: hot | cold
choice: Which are warm? | ice | ?fire | ?sun
join: Find opposites. | hot = cold | up = down
number: 8 × 4 = __ | 32
pick: Tap the verb.
  The | dog | ?runs
table: Double them.
  4 | ?8
order: Build it. | c | at
  wrong: et
beside gap: Ice is __. | cold | hot
)";

constexpr char sentences[] = R"(concept 2021, age 5.00: Sentences
style insertwe: Fill the gaps. | We {{were}} late, so we {{ran}}. | was|run
style pwsent: Choose. | We {{were|was}} late.
style cursor: Put in the marks. | Yes{{/,}} it rains{{/.}}
style highlight: Paint the verb. | The dog {{barks}}[.]
style insertnl: Start a new line. | Hi. {{x}} Bye.
style linking: Link. | cat|kitten | dog|puppy
style sorting: Sort. | Nouns{{green}}|table,river | Verbs|sing,eat
)";

}  // namespace

TEST_F(SheetTest, HidesTheAnswersToQuestions) {
  const auto tasks = TasksOfQuestions("maths/year-1.txt", sums);
  constexpr size_t ownQuestions = 4, questionsFromRule = 3;  // of nine, because they only differ in their numbers
  EXPECT_EQ(tasks.size(), ownQuestions + questionsFromRule);
  const std::string sheet = PrintSheet(tasks);
  EXPECT_FALSE(sheet.contains("77"));
  EXPECT_THAT(sheet, HasSubstr("7 is even. (the child hears: Seven is even.)"));
}

TEST_F(SheetTest, ListsQuestionsWhereTheReaderDisagrees) {
  const auto tasks = TasksOfQuestions("maths/year-1.txt", sums);
  ASSERT_EQ(tasks.size(), 7u);
  const std::string sheet = PrintSheet(tasks);

  const std::vector<std::string> rightAnswers = {
      LettersOf(tasks[0], {"8"}), LettersOf(tasks[1], {"1", "2", "4"}), "77", "False", "1", "2", "3"};
  EXPECT_THAT(CompareSheet(tasks, FillIn(sheet, rightAnswers)), ElementsAre());

  const std::vector<std::string> answersWithMistakes = {
      LettersOf(tasks[0], {"8", "5"}), LettersOf(tasks[1], {"2", "1", "4"}), "77", "false", "1", "20"};
  EXPECT_THAT(CompareSheet(tasks, FillIn(sheet, answersWithMistakes)),
              ElementsAre(HasSubstr("year-1.txt:2: [1021.1]"), HasSubstr("year-1.txt:3:"),
                          HasSubstr("key: 2  reader: 20"), HasSubstr("reader: nothing")));
}

TEST_F(SheetTest, RightOptionCanBeAnywhere) {
  std::string lesson = "lesson 1001\n";
  for (int i = 0; i < 30; ++i) lesson += fmt::format("choice: Question {} | yes | no | maybe\n", i);
  std::set<std::string> rightLetters;
  for (auto& task : TasksOfLessons(LinesOfText(lesson, "lesson.txt"))) rightLetters.insert(task.keys.at(0));
  EXPECT_THAT(rightLetters, ElementsAre("A", "B", "C"));
}

TEST_F(SheetTest, QuotesTheLessonAboveItsTasksAndHidesTheirAnswers) {
  const std::string sheet = PrintSheet(TasksOfLessons(LinesOfText(opposites, "lesson.txt")));
  EXPECT_THAT(sheet, HasSubstr("> Hot is the opposite of cold.\n> boxes: hot | cold\n[2015 task 1]"));
  EXPECT_THAT(sheet, HasSubstr("Double them. [4 | __]"));
  EXPECT_FALSE(sheet.contains("8]")) << sheet;
}

TEST_F(SheetTest, ListsLessonTasksWhereTheReaderDisagrees) {
  const auto tasks = TasksOfLessons(LinesOfText(opposites, "lesson.txt"));
  ASSERT_EQ(tasks.size(), 7u);
  const std::string wrongSum = "33";
  const std::vector<std::string> answers = {LettersOf(tasks[0], {"sun", "fire"}),
                                            LettersOf(tasks[1], {"cold", "down"}),
                                            wrongSum,
                                            LettersOf(tasks[3], {"runs"}),
                                            "8",
                                            LettersOf(tasks[5], {"c", "at"}),
                                            LettersOf(tasks[6], {"cold"})};
  EXPECT_THAT(CompareSheet(tasks, FillIn(PrintSheet(tasks), answers)),
              ElementsAre(HasSubstr("lesson.txt:6: [2015 task 3]")));
}

TEST_F(SheetTest, NumbersToTapCanBeInAnyOrder) {
  const std::string line = "numbers: Tap the fours. | 1..21 | 4, 12\n";
  const auto tasks = TasksOfLessons(LinesOfText("lesson 1001\n" + line + line, "lesson.txt"));
  const std::vector<std::string> answers = {"12, 4", "21, 4"};
  EXPECT_THAT(CompareSheet(tasks, FillIn(PrintSheet(tasks), answers)), ElementsAre(HasSubstr("reader: 21, 4")));
}

TEST_F(SheetTest, AnswerComesAfterTheNumberLine) {
  const auto tasks = TasksOfLessons(
      LinesOfText("lesson 1001\nline: Find 7. | 0..10 | 7\nhops: Add 4. | 0..10 | 3 to 7 | +2", "lesson.txt"));
  ASSERT_EQ(tasks.size(), 2u);
  EXPECT_THAT(tasks[0].keys, ElementsAre("7"));
  EXPECT_THAT(tasks[1].keys, ElementsAre("3 to 7"));
}

TEST_F(SheetTest, ErrorNamesTheTaskWithoutAnAnswer) {
  EXPECT_THAT([] { TasksOfLessons(LinesOfText("lesson 1001\nnumber: 3 + 4 =", "lesson.txt")); },
              testing::ThrowsMessage<ContentError>("lesson.txt:2: this task has no answer"));
}

TEST_F(SheetTest, AsksForAWordInEachOfItsGroups) {
  const auto tasks = TasksOfLessons(LinesOfText("lesson 2001\nsort: Sort. | Nouns: run | Verbs: run", "lesson.txt"));
  EXPECT_THAT(tasks.at(0).question, HasSubstr("run = ? run = ?"));
}

TEST_F(SheetTest, HidesTheAnswersInStyleLines) {
  const std::string sheet = PrintSheet(TasksOfQuestions("english/year-1.txt", sentences));
  for (const char* answer : {"{{", "[.]", "Yes,"}) EXPECT_FALSE(sheet.contains(answer)) << sheet;
}

TEST_F(SheetTest, ComparesTheAnswersToStyleLines) {
  const auto tasks = TasksOfQuestions("english/year-1.txt", sentences);
  ASSERT_EQ(tasks.size(), 7u);
  const std::string sheet = PrintSheet(tasks);
  std::vector<std::string> answers = {
      LettersOf(tasks[0], {"were", "ran"}),     "were",          "Yes, it rains.", "barks", "Hi. / Bye.",
      LettersOf(tasks[5], {"kitten", "puppy"}), tasks[6].keys[0]};
  EXPECT_THAT(CompareSheet(tasks, FillIn(sheet, answers)), ElementsAre());

  answers[2] = "Yes it rains.";
  EXPECT_THAT(CompareSheet(tasks, FillIn(sheet, answers)), ElementsAre(HasSubstr("[2021.3]")));
}
