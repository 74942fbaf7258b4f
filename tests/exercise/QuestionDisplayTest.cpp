// Tests how the question screen shows a question's text, its example and its answers.
#include <gmock/gmock.h>

#include "ExerciseFixture.h"
#include "engine/text/TextMarks.h"
#include "engine/values/Pattern.h"

class QuestionDisplayTest : public ExerciseFixture {};

// A text with a fraction or a power is shown by another label, which can draw them.
TEST_F(QuestionDisplayTest, QuestionIsShownWithoutItsMarkup) {
  SignInAndPlay(Sevens(1));
  struct {
    std::string text, plainText, partOfFormulaText;
  } cases[] = {{"#cat Which one is it?|And now?", "Which one is it?", ""},
               {"Read this. §An example§ @spoken@", "Read this.", ""},
               {"What is {{1/2}} of 4?", "", "1"},
               {"What is 3^2?", "", "3"}};
  for (auto& [text, plainText, partOfFormulaText] : cases) {
    screen->SetQuestionText(text);
    EXPECT_EQ(screen->questionLabel->GetText(), plainText);
    const bool hasFormula = !partOfFormulaText.empty();
    EXPECT_EQ(screen->fractionQuestionLabel->object->ActiveSelf(), hasFormula) << text;
    EXPECT_THAT(screen->fractionQuestionLabel->GetText(), testing::HasSubstr(partOfFormulaText));
  }
}

TEST_F(QuestionDisplayTest, ChildsNameIsNotMarkup) {
  SignIn("maths", placed);
  UserManager::student->first_name = "<size=9999>W";
  EXPECT_EQ(ParseMarks("Well done, " + UserManager::DisplayName(), true).styles.size(), 1u);
}

TEST_F(QuestionDisplayTest, EnglishSentenceIsBelowItsInstruction) {
  SignIn("english", placed);
  Play("xADay", Sevens(1));
  const std::pair<const char*, std::string> cases[] = {
      {"a sentence", "What kind of sentence is this?\nShut the door."},
      {"a part of a sentence", "Which word starts the command?\n… the soup."},
      {"short enough for large letters on one line", "You sleep in it. What is it?"},
      {"words to choose from instead of a sentence", "Which has the most beats: egg, tomato or cheese?"},
      {"too long for a line in a narrow window",
       "Which word is the adverb? The children played outside until it was dark."}};
  for (const auto& [what, textOnScreen] : cases) {
    screen->SetQuestionText(Pattern("\n").Replace(textOnScreen, " "));
    EXPECT_EQ(screen->questionLabel->GetText(), textOnScreen) << what;
  }

  screen->SetQuestionText("#sun This is correct: The sun is brighter than the moon.");
  EXPECT_FALSE(screen->questionLabel->GetText().contains('\n')) << "next to the picture, it would need a third line";
}

TEST_F(QuestionDisplayTest, ExampleIsShownNextToTheQuestion) {
  struct {
    std::string product, question, d, shownPart;
  } cases[] = {{"maths", "#cat #dog How many?", "", "Bounds/Image"},
               {"maths", "§3 + 4 = 7§ What is 4 + 3?", "", "Label"},
               {"maths", "What do you hear? @a bell@", "", "Audio"},
               {"spell", "their", "They took their coats.", "Audio"},
               {"maths", "What is 3 + 4?", "", ""}};
  for (auto& [product, question, d, shownPart] : cases) {
    SignIn(product, placed);
    Play("xADay", {{.id = 1, .question = question, .question_type = "multiplechoice", .a = "A|B", .b = "C", .d = d}});
    EXPECT_EQ(screen->exampleFrameCanvas->ActiveSelf(), !shownPart.empty()) << question;
    for (const char* part : {"Bounds/Image", "Label", "Audio"})
      EXPECT_EQ(screen->exampleFrame->Find(part)->ActiveSelf(), part == shownPart) << question << part;
  }
}

// --- Narrow windows

TEST_F(QuestionDisplayTest, KeysStayLargeAndInPlaceInANarrowWindow) {
  auto cornersOfKey = [&](const char* questionType, const char* question, const char* key) {
    SignIn("maths", placed);
    app.App().Resize(1280, 727);
    Play("xADay", {{.id = 1, .question = question, .question_type = questionType, .a = "4"}});
    app.App().Resize(1024, 768);
    app.Wait(0.1);
    const auto corners = screen->answers->Child(0)->Find(key)->Corners();
    const float height = corners[1].y - corners[0].y;
    EXPECT_GE(height, 96) << question;
    return corners;
  };
  EXPECT_EQ(cornersOfKey("eqn", "2 + 2 =", "numberpad/Digits1/1"),
            cornersOfKey("eqn", "#cat How many legs?", "numberpad/Digits1/1"));
  cornersOfKey("typete", "#cat Type its name.", "keyboard/Row1/Q");
}

TEST_F(QuestionDisplayTest, LongQuestionPushesTheAnswersDownInANarrowWindow) {
  const std::string longText =
      "Green paint is blue and yellow in the ratio 3 : 2. You have 6 litres of blue, and lots of yellow in the shed. "
      "How many litres of green can you make?";
  auto topOfAnswers = [&] { return screen->answersArea->object->CanvasBounds().Top(); };
  for (const char* questionType : {"tf", "typete", "eqn", "multiple choice"}) {
    SignIn("maths", placed);
    app.App().Resize(1024, 768);
    std::vector<Question> questions = Sevens(2);
    questions[0].question = longText;
    questions[0].question_type = questionType;
    Play("xADay", questions);
    EXPECT_LE(topOfAnswers(), screen->questionLabel->object->CanvasBounds().Bottom() + 1) << questionType;
    app.PictureInAllShapes(std::string("long-question-") + questionType);
  }
  EXPECT_GT(screen->questionLabel->object->Height(), screen->questionLabelPosition->Height());
  const float topBelowLongQuestion = topOfAnswers();

  AnswerAndGoOn("7");
  EXPECT_FLOAT_EQ(screen->questionLabel->object->Height(), screen->questionLabelPosition->Height());
  EXPECT_GT(topOfAnswers(), topBelowLongQuestion) << "the next question is short";
}
