#include <gmock/gmock.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/choice/QSMultipleChoice.h"

using testing::UnorderedElementsAreArray;

static std::vector<std::string> Options(StyleDriver& child) {
  std::vector<std::string> options;
  for (const Ref<QSMultipleChoice::MCButton>& option :
       child.style->object->GetAllInSubtree<QSMultipleChoice::MCButton>())
    options.push_back(option->value);
  return options;
}

static std::string ButtonOf(StyleDriver& child, const std::string& option) {
  for (const Ref<QSMultipleChoice::MCButton>& button :
       child.style->object->GetAllInSubtree<QSMultipleChoice::MCButton>())
    if (button->value == option) return button->object->name;
  return "the option " + option;
}

TEST(QSMultipleChoiceTest, LayoutDependsOnTheOptionsTexts) {
  struct Case {
    std::string product, question, a, b, c, layout;
    std::vector<std::string> options;
  };
  const std::string twenty(20, 'x'), sixtyOne(61, 'x');
  const Case cases[] = {
      {"english", "", "wide|Paris", "London", "", "LayoutWide", {"Paris", "London"}},
      {"maths", "", "regular|The elephant and the castle", "x", "", "Layout", {"The elephant and the castle", "x"}},
      {"english", "", "widest|x", "", "", "LayoutWidest", {"x"}},
      {"maths", "", twenty, "7", "", "Layout", {twenty, "7"}},
      {"english", "", "7", "sevens", "", "LayoutWide", {"7", "sevens"}},
      {"maths", "", sixtyOne, "7", "", "LayoutWidest", {sixtyOne, "7"}},
      {"maths", "", "wide|7", sixtyOne, "", "LayoutWide", {"7", sixtyOne}},
      {"maths",
       "",
       "widest|A very long option for a number",
       "#cat",
       "|",
       "Layout",
       {"A very long option for a number", "#cat"}},
      {"maths", "", "1", "2|3", " | ", "Layout", {"1", "2|3"}},
      {"spell", "mistake", "mis|mistayk|misteak", "", "", "LayoutWide", {"mistake", "mistayk", "misteak"}},
      {"spell", "their", "their| there |thier", "", "", "LayoutWide", {"their", " there ", "thier"}},
      {"spell", "a", "a|b|c|d|e|f|g|h", "", "", "Layout", {"a", "b", "c", "d", "e", "f", "g", "h"}},
  };
  for (const Case& one : cases) {
    StyleDriver child({.question = one.question, .question_type = "multiplechoice", .a = one.a, .b = one.b, .c = one.c},
                      one.product);
    EXPECT_THAT(Options(child), UnorderedElementsAreArray(one.options));
    EXPECT_TRUE(child.Find(one.layout)->IsActive()) << one.a;
    EXPECT_LT(child.Find("option1")->CanvasBounds().Top(), child.style->object->CanvasBounds().Top() + 1) << one.a;
    child.Tap(ButtonOf(child, one.options.front()));
    EXPECT_TRUE(child.IsCorrect()) << one.a;
  }
}

TEST(QSMultipleChoiceTest, WrongOptionPopsUpAgainAndTheFirstChoiceIsRecorded) {
  StyleDriver child({.question = "What is 3 + 4?", .question_type = "multiplechoice", .a = "7", .b = "8", .c = "9"});
  std::string wrong = ButtonOf(child, "8");
  float height = child.Find(wrong)->Height();
  child.Press(wrong);
  EXPECT_FALSE(child.HasAnswered());
  EXPECT_FLOAT_EQ(child.Find(wrong)->Height(), height - 6);
  child.Release();
  EXPECT_TRUE(child.IsWrong());
  EXPECT_FLOAT_EQ(child.Find(wrong)->Height(), height);
  child.Tap(ButtonOf(child, "9"));
  EXPECT_TRUE(child.IsWrong());
  EXPECT_EQ(child.style->AnswerChosen(), "8");

  child.Tap(ButtonOf(child, "7"));
  child.Tap(ButtonOf(child, "9"));
  EXPECT_TRUE(child.IsCorrect()) << "later taps don't change the answer";
  EXPECT_FLOAT_EQ(child.Find(ButtonOf(child, "7"))->Height(), height - 6);
}

TEST(QSMultipleChoiceTest, SlidingOffAnOptionDoesntAnswer) {
  StyleDriver child({.question = "What is 3 + 4?", .question_type = "multiplechoice", .a = "7", .b = "8", .c = "9"});
  const std::string wrong = ButtonOf(child, "8");
  const float height = child.Find(wrong)->Height();
  child.Press(wrong);
  child.MoveTo(ButtonOf(child, "7"));
  child.Release();
  EXPECT_FALSE(child.HasAnswered());
  EXPECT_FLOAT_EQ(child.Find(wrong)->Height(), height);
}

TEST(QSMultipleChoiceTest, PlacementTestDoesntShowWhetherTheAnswerWasRight) {
  StyleDriver child({.question_type = "multiplechoice", .a = "7", .b = "8"}, "maths", Window::Kind::NoDrawing, true);
  float height = child.Find("option1")->Height();
  child.Tap(ButtonOf(child, "8"));
  EXPECT_TRUE(child.IsWrong());
  EXPECT_FLOAT_EQ(child.Find(ButtonOf(child, "8"))->Height(), height - 6);
  EXPECT_EQ(child.style->AnswerChosen(), std::nullopt);
}
