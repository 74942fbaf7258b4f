#include <gmock/gmock.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/choice/QSMultipleChoice.h"

using testing::UnorderedElementsAreArray;

static std::vector<Ref<QSMultipleChoice::MCButton>> ButtonsOf(StyleDriver& child) {
  return child.style->object->GetAllInSubtree<QSMultipleChoice::MCButton>();
}

static std::vector<std::string> Options(StyleDriver& child) {
  std::vector<std::string> options;
  for (const auto& button : ButtonsOf(child)) options.push_back(button->value);
  return options;
}

// Returns the name of the option's button. If there's none, returns a name that makes Tap complain.
static std::string ButtonOf(StyleDriver& child, const std::string& option) {
  for (const auto& button : ButtonsOf(child)) {
    if (button->value == option) return button->object->name;
  }
  return "the option " + option;
}

// Authors can also ask for a layout, with "regular|", "wide|" or "widest|" before the right option.
TEST(QSMultipleChoiceTest, LayoutDependsOnTheOptionsTexts) {
  struct Case {
    std::string product;
    Question question;
    std::string layout;
    std::vector<std::string> options;  // the first is right
  };
  const std::string twenty(20, 'x');
  const std::string sixtyOne(61, 'x');
  const Case cases[] = {
      {"english", {.a = "wide|Paris", .b = "London"}, "LayoutWide", {"Paris", "London"}},
      {"maths", {.a = "regular|The elephant and the castle", .b = "x"}, "Layout", {"The elephant and the castle", "x"}},
      {"english", {.a = "widest|x"}, "LayoutWidest", {"x"}},
      {"maths", {.a = twenty, .b = "7"}, "Layout", {twenty, "7"}},
      {"english", {.a = "7", .b = "sevens"}, "LayoutWide", {"7", "sevens"}},
      {"maths", {.a = sixtyOne, .b = "7"}, "LayoutWidest", {sixtyOne, "7"}},
      {"maths", {.a = "wide|7", .b = sixtyOne}, "LayoutWide", {"7", sixtyOne}},
      {"maths",
       {.a = "widest|A very long option for a number", .b = "#cat", .c = "|"},
       "Layout",
       {"A very long option for a number", "#cat"}},
      {"maths", {.a = "1", .b = "2|3", .c = " | "}, "Layout", {"1", "2|3"}},
      {"spell", {.question = "mistake", .a = "mis|mistayk|misteak"}, "LayoutWide", {"mistake", "mistayk", "misteak"}},
      {"spell", {.question = "their", .a = "their| there |thier"}, "LayoutWide", {"their", " there ", "thier"}},
      {"spell", {.question = "a", .a = "a|b|c|d|e|f|g|h"}, "Layout", {"a", "b", "c", "d", "e", "f", "g", "h"}},
  };
  for (auto [product, question, layout, options] : cases) {
    SCOPED_TRACE(question.a);
    question.question_type = "multiplechoice";
    StyleDriver child(question, product);
    EXPECT_THAT(Options(child), UnorderedElementsAreArray(options));
    EXPECT_TRUE(child.Find(layout)->IsActive());
    const float topOfAnswers = child.style->object->CanvasBounds().Top();
    EXPECT_LT(child.Find("option1")->CanvasBounds().Top(), topOfAnswers + 1);
    child.Tap(ButtonOf(child, options.front()));
    EXPECT_TRUE(child.IsCorrect());
  }
}

static constexpr float pressDepth = 6;  // how much lower a button is while it's down

TEST(QSMultipleChoiceTest, WrongOptionPopsUpAgainAndTheFirstChoiceIsRecorded) {
  StyleDriver child({.question = "What is 3 + 4?", .question_type = "multiplechoice", .a = "7", .b = "8", .c = "9"});
  const std::string wrong = ButtonOf(child, "8");
  const float height = child.Find(wrong)->Height();
  child.Press(wrong);
  EXPECT_FALSE(child.HasAnswered());
  EXPECT_FLOAT_EQ(child.Find(wrong)->Height(), height - pressDepth);
  child.Release();
  EXPECT_TRUE(child.IsWrong());
  EXPECT_FLOAT_EQ(child.Find(wrong)->Height(), height);

  child.Tap(ButtonOf(child, "9"));
  EXPECT_TRUE(child.IsWrong());
  EXPECT_EQ(child.style->AnswerChosen(), "8");

  child.Tap(ButtonOf(child, "7"));
  child.Tap(ButtonOf(child, "9"));
  EXPECT_TRUE(child.IsCorrect()) << "later taps don't change the answer";
  EXPECT_FLOAT_EQ(child.Find(ButtonOf(child, "7"))->Height(), height - pressDepth);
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
  StyleDriver child({.question_type = "multiplechoice", .a = "7", .b = "8"}, "maths", Window::Kind::NoDrawing,
                    /*inAssessment=*/true);
  const float height = child.Find("option1")->Height();
  child.Tap(ButtonOf(child, "8"));
  EXPECT_TRUE(child.IsWrong());
  EXPECT_FLOAT_EQ(child.Find(ButtonOf(child, "8"))->Height(), height - pressDepth) << "the button stays down";
  EXPECT_EQ(child.style->AnswerChosen(), std::nullopt);
}
