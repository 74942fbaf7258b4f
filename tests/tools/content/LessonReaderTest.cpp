#include <gmock/gmock.h>

#include "Refusal.h"
#include "concepts/scrolling/ConceptData.h"
#include "tools/content/lessons/LessonMarks.h"
#include "tools/content/lessons/LessonWords.h"
#include "tools/content/lessons/RecordKeys.h"

namespace lessons {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using enum CurriculumProduct;

std::vector<Lesson> LessonsOf(const std::string& text) {
  LessonReader reader({{1070, {Maths, "Arrays", 2}}, {3001, {Tables, "Twos", 2}}, {5030, {Spelling, "Magic e", 8}}});
  reader.Read(LinesOfText(text, "a.txt"));
  return reader.lessons;
}

TEST(LessonReader, HeadingsNameAConceptOrTheTitleOfASample) {
  LessonReader reader({{1070, {.product = Maths, .title = "Arrays", .schoolYear = 2}},
                       {5030, {.product = Spelling, .title = "Magic e", .schoolYear = 8}}});
  reader.Read(
      LinesOfText("lesson 1070\nA.\n\n"
                  "# a comment\n"
                  "lesson 5030\nB.\n"
                  "sample dots, maths, paged: Rows: dots\nC.",
                  "a.txt"));
  const std::vector<Lesson>& lessons = reader.lessons;
  ASSERT_EQ(lessons.size(), 3u);
  auto headingOf = [](const Lesson& lesson) {
    return std::tuple(lesson.id, lesson.title, lesson.yearTag, lesson.form);
  };
  EXPECT_EQ(headingOf(lessons[0]), std::tuple(1070, "Arrays", "Y2", "scrolling"));
  EXPECT_EQ(headingOf(lessons[1]), std::tuple(5030, "Magic e", "KS3", "paged")) << "lessons in spelling are paged";
  constexpr int firstSampleId = 9001;
  EXPECT_EQ(headingOf(lessons[2]), std::tuple(firstSampleId, "Rows: dots", "", "paged"));
}

TEST(LessonReader, ErrorsNameTheWrongLine) {
  std::pair<const char*, const char*> cases[] = {
      {"A text.", "a.txt:1: a lesson must begin with its heading"},
      {"lesson 7", "a.txt:1: there is no concept 7"},
      {"lesson 3001", "a.txt:1: times tables have no lessons"},
      {"lesson 1070\nA.\nlesson 1070", "a.txt:3: lesson 1070 is already in a.txt:1"},
      {"lesson 1070\n  hint: Look.", "a.txt:2: an indented line"},
      {"lesson 1070\nA.\nlesson 5030 paged", "a.txt:3: cannot read this heading"},
      {"sample dots, art: Dots", "a.txt:1: a sample must be for"},
  };
  for (auto [text, problem] : cases) EXPECT_THAT(RefusalOf([&] { LessonsOf(text); }), HasSubstr(problem));
}

TEST(LessonReader, DistinguishesTasksFromSentences) {
  WordExamples words;
  for (const char* example : {"choice: Which? | a | b", "join down: Join. | a = b", "your turn"}) words.Add(example);
  auto cut = [&](const std::string& line) { return words.Cut(LessonsOf("lesson 1070\n" + line)[0].lines[0]); };

  EXPECT_THAT(cut("Choice :  Is it  3:30? |yes| no").fields, ElementsAre("Is it 3:30?", "yes", "no"));
  EXPECT_EQ(cut("JOIN DOWN: a | b").word, "join down");
  EXPECT_EQ(cut("Your turn").word, "your turn");
  EXPECT_EQ(cut("Remember: ten ones make a ten.").word, "");
  for (const char* slip : {"choise: Which?", "Choise: Which? | a | b"})
    EXPECT_THAT(RefusalOf([&] { cut(slip); }), HasSubstr("correct line: choice: Which? | a | b"));
}

// Words before the key, such as "frame 2" or "lesson", say which record to change. This test passes the record itself.
TEST(LessonReader, SetChecksKeysAndTypes) {
  auto set = [](auto record, const std::string& line) {
    Set(record, LessonsOf("lesson 1070\nA.\n  " + line)[0].lines[0].settings.at(0));
    return WithoutDefaults(record);
  };
  EXPECT_EQ(set(CDElement(), "set showArrow: no"), Json::Parse(R"({"showArrow":false})"));
  EXPECT_EQ(set(CDElement(), "set frame 2 hops: 2 | -1"), Json::Parse(R"({"hops":["2","-1"]})"));
  EXPECT_EQ(set(CDElement(), "set fillColor: #FF0000"), Json::Parse(R"({"fillColor":{"r":1.0,"a":1.0}})"));
  EXPECT_EQ(set(ConceptData(), "set lesson highlights: x 0, y -300, color blue"),
            Json::Parse(R"({"highlights":[{"y":-300,"color":"blue"}]})"));
  for (const char* wrong : {"set colour: red", "set width: 1.5", "set isStatic: true", "set fillColor: red"})
    EXPECT_THAT(RefusalOf([&] { set(CDElement(), wrong); }), HasSubstr("a.txt:3: ")) << wrong;
}

TEST(LessonReader, MarksAreShownAndSpoken) {
  EXPECT_EQ(WithBoldMarks("kit*e* is 3 * 4 * 5"), "kit<b>e</b> is 3 * 4 * 5");
  EXPECT_EQ(WithBoldMarks("/sh/ is for ship and/or shop."), "<b>sh</b> is for ship and/or shop.");
  EXPECT_THROW(WithBoldMarks("/qz/ is for nothing."), std::runtime_error);
  EXPECT_EQ(AsFormula("*Add* [1 3/4]"), "Add 1\\frac{3}{4}");
  EXPECT_EQ(SpokenLessonText("#cat *Half* 🍎 is [1 1/2] + __."), "Half is one and one half plus blank.");
}

}  // namespace
}  // namespace lessons
