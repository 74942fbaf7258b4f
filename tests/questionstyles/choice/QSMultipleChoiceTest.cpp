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

// The longest option decides how wide the buttons are: up to 20 letters fit on a regular one in maths and times tables,
// but only 5 in English and spelling. Except in spelling, more than 60 letters need the widest ones, and authors can
// ask for a width, with "regular|", "wide|" or "widest|" before the right option.
TEST(QSMultipleChoiceTest, LayoutDependsOnTheOptionsTexts) {
  struct Case {
    const char* reason;
    std::string product;
    Question question;
    std::string layout;
    std::vector<std::string> options;  // the first is right
  };
  const std::string regular = "Layout", wide = "LayoutWide", widest = "LayoutWidest";
  const std::string twenty(20, 'x');
  const std::string sixtyOne(61, 'x');
  const std::string longText = "The elephant and the castle";
  const Case cases[] = {
      {"20 letters, in maths", "maths", {.a = twenty, .b = "7"}, regular, {twenty, "7"}},
      {"6 letters, in english", "english", {.a = "7", .b = "sevens"}, wide, {"7", "sevens"}},
      {"61 letters", "maths", {.a = sixtyOne, .b = "7"}, widest, {sixtyOne, "7"}},
      {"wide on request", "english", {.a = "wide|Paris", .b = "London"}, wide, {"Paris", "London"}},
      {"wide on request, in spite of a long text", "maths", {.a = "wide|7", .b = sixtyOne}, wide, {"7", sixtyOne}},
      {"regular on request", "maths", {.a = "regular|" + longText, .b = "x"}, regular, {longText, "x"}},
      {"widest on request", "english", {.a = "widest|x"}, widest, {"x"}},
      {"pictures are always on regular buttons",
       "maths",
       {.a = "widest|A very long option for a number", .b = "#cat", .c = "|"},
       regular,
       {"A very long option for a number", "#cat"}},
      {"a bar in another option isn't a request", "maths", {.a = "1", .b = "2|3", .c = " | "}, regular, {"1", "2|3"}},
      {"7 letters, in spelling, where \"mis\" stands for the word",
       "spell",
       {.question = "mistake", .a = "mis|mistayk|misteak"},
       wide,
       {"mistake", "mistayk", "misteak"}},
      {"7 letters with the spaces",
       "spell",
       {.question = "their", .a = "their| there |thier"},
       wide,
       {"their", " there ", "thier"}},
      {"many short options",
       "spell",
       {.question = "a", .a = "a|b|c|d|e|f|g|h"},
       regular,
       {"a", "b", "c", "d", "e", "f", "g", "h"}},
  };
  for (auto [reason, product, question, layout, options] : cases) {
    SCOPED_TRACE(reason);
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
  EXPECT_FLOAT_EQ(child.Find(ButtonOf(child, "8"))->Height(), height - pressDepth)
      << "a wrong button should stay down, as a right one does";
}

TEST(QSMultipleChoiceTest, WrongChoiceIsOnlyRecordedOutsideThePlacementTest) {
  for (bool inAssessment : {false, true}) {
    StyleDriver child({.question_type = "multiplechoice", .a = "7", .b = "8"}, "maths", Window::Kind::NoDrawing,
                      inAssessment);
    child.Tap(ButtonOf(child, "8"));
    EXPECT_EQ(child.style->AnswerChosen().has_value(), !inAssessment);
  }
}
