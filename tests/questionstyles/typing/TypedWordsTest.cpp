// Tests the styles where the child types a word on the letter keyboard.
#include <gtest/gtest.h>

#include "core/colours/Palette.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/typing/QSLcwc.h"
#include "questionstyles/typing/QSTypeTe.h"
#include "questionstyles/typing/QSTypeThree.h"

// The style asks whether the child is sure, because the answer is wrong.
static void ConfirmMistake(StyleDriver& child) {
  EXPECT_FALSE(child.HasAnswered());
  child.Tap("ConfirmYes");
  EXPECT_TRUE(child.IsWrong());
}

// --- A short answer

TEST(QSTypeTeTest, WordCanBeTypedByTouch) {
  StyleDriver child({.question = "their", .question_type = "typete", .d = "They took their coats."}, "spell");
  QSTypeTe& style = child.Style<QSTypeTe>();
  EXPECT_TRUE(style.exampleSentence->IsActive());
  for (const char* key : {"T", "H", "E", "R", "E", "Done"}) child.Tap(key);
  const std::string sentence =
      style.exampleSentenceStart->GetText() + style.exampleAnswer->GetText() + style.exampleSentenceEnd->GetText();
  EXPECT_EQ(sentence, "They took there coats.");
  child.Tap("ConfirmNo");
  EXPECT_FALSE(child.HasAnswered());
  child.Tap("Done");
  ConfirmMistake(child);

  for (const char* key : {"Backspace", "Backspace", "I", "R", "Done"}) child.Tap(key);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSTypeTeTest, AnyOfTheAnswersIsAccepted) {
  struct Case {
    std::string a, typed;
    bool isCorrect;
  };
  const Case cases[] = {{"colour|color", " COLOR ", true},
                        {"twenty-one", "twenty-one", true},
                        {"colour|color", "colo", false},
                        {"don’t", "don't", true}};
  for (const Case& example : cases) {
    StyleDriver child({.question = "?", .question_type = "typete", .a = example.a}, "english", Window::Kind::NoDrawing,
                      /*inAssessment=*/true);
    child.Type(example.typed);
    child.Tap("Done");  // the placement test doesn't ask whether the child is sure
    EXPECT_EQ(child.IsCorrect(), example.isCorrect) << example.typed;
  }
}

TEST(QSTypeTeTest, ReturnDoesNothingBeforeSomethingIsTyped) {
  const std::pair<Question, const char*> cases[] = {{{.question_type = "typete", .a = "cat"}, "cat"},
                                                    {{.question_type = "cursortype", .a = "He ran{.}"}, "."},
                                                    {{.question_type = "inserttype", .a = "{It} ran."}, "It"}};
  for (const auto& [question, typed] : cases) {
    StyleDriver child(question, "english", TestWindowKind(), /*inAssessment=*/true);
    child.PressKey(Key::Return);  // an extra press that was meant for the previous question
    EXPECT_FALSE(child.HasAnswered()) << question.question_type;
    child.Type(typed);
    child.PressKey(Key::Return);
    EXPECT_TRUE(child.IsCorrect()) << question.question_type;
  }
}

// An extra tap meant for the previous word would cost a star, and in the placement test, the answer would be final.
TEST(QSTypeTeTest, EmptyBoxIsNotMarked) {
  for (const Question& question : {Question{.question_type = "typete", .a = "cat||"},
                                   {.question = "cat", .question_type = "lcwc"},
                                   {.question = "cat", .question_type = "type"},
                                   {.question_type = "inserttype", .a = "{It} ran."},
                                   {.question_type = "cursortype", .a = "It ran{.}"},
                                   {.question = "It ran.", .question_type = "dictation", .a = "It ran."}}) {
    for (bool inAssessment : {false, true}) {
      const bool isForSpelling = !question.question.empty();
      StyleDriver child(question, isForSpelling ? "spell" : "english", TestWindowKind(), inAssessment);
      const bool mustCoverWord = question.question == "cat";
      if (mustCoverWord) child.Tap("sliderTab");
      child.Tap("Done");
      EXPECT_FALSE(child.HasAnswered()) << question.question_type;
      child.AnswerRight();
      EXPECT_TRUE(child.IsCorrect()) << question.question_type;
    }
  }
}

TEST(QSTypeTeTest, SentenceIsOnlyShownIfItHasOneGapAndNoPicture) {
  struct Case {
    std::string word, sentence;
    bool isShown;
  };
  const Case cases[] = {{"etc.", "Pens, pencils etc. are here.", true},
                        {"why?", "He asked why? and left.", true},
                        {"(", "One ( and no more", true},
                        {"their", "their coats and their hats", false},  // the word occurs twice
                        {"cat", "#cat The cat sat.", false},             // also twice, once as a picture
                        {"cat", "#dog The cat sat.", false},             // has a picture
                        {"", "A sentence.", false},                      // there's no word to find
                        {"a.c", "The abc has letters.", false}};         // a full stop isn't a placeholder
  for (const Case& example : cases) {
    StyleDriver child({.question = example.word, .question_type = "typete", .a = "any", .d = example.sentence},
                      example.word.empty() ? "english" : "spell");  // spelling refuses a question without a word
    EXPECT_EQ(child.Find("exampleSentence")->IsActive(), example.isShown) << example.sentence;
  }
}

TEST(QSTypeTeTest, FullBoxRefusesMoreLettersIfTheAnswerIsShort) {
  StyleDriver child({.question_type = "typete", .a = "mmm"}, "english");
  child.Type(std::string(80, 'm'));
  const Ref<Text> typed = child.Get<Text>("visibleAnswer");
  EXPECT_EQ(typed->EffectiveFontSize(), 80) << "the letters keep their usual size";
  EXPECT_LT(typed->PreferredSize().x, child.Find("maxWidth")->Width()) << "the box can't get wider than this";
}

TEST(QSTypeTeTest, FullBoxShrinksTheLettersIfTheAnswerIsLong) {
  constexpr int answerLength = 50;
  StyleDriver child({.question_type = "typete", .a = std::string(answerLength, 'm')}, "english");
  child.Type(std::string(80, 'm'));
  const Ref<Text> typed = child.Get<Text>("visibleAnswer");
  EXPECT_LT(typed->EffectiveFontSize(), 80) << "the letters no longer have their usual size";
  EXPECT_GT(typed->PreferredSize().x, child.Find("maxWidth")->Width()) << "at that size, they'd be wider than the box";
  EXPECT_EQ(typed->GetText().size(), answerLength + 9u) << "the box accepts nine letters too many, and then no more";
}

// --- Look, cover, write, check

TEST(QSLcwcTest, WordCanOnlyBeTypedWhileCovered) {
  StyleDriver child({.question = "don’t", .question_type = "lcwc"}, "spell");
  QSLcwc& style = child.Style<QSLcwc>();
  EXPECT_EQ(style.sliderTab->coveredWord->GetText(), "don't");
  child.Type("x");
  EXPECT_EQ(style.keyboard->target->GetText(), "");

  // If the slider is only dragged halfway, part of the word can still be read.
  child.Drag("sliderTab", child.Find("sliderTab")->Position() + Vec2(255, 0));
  EXPECT_TRUE(style.keyboard->IsDisabled());
  child.Drag("sliderTab", child.Find("sliderTab")->Position() + Vec2(400, 0));
  EXPECT_FLOAT_EQ(style.sliderTab->cover->Fill(), 1);
  EXPECT_FALSE(style.keyboard->IsDisabled());

  child.Tap("D");
  child.Tap("sliderTab");  // uncovers the word again
  EXPECT_TRUE(style.keyboard->IsDisabled());
  EXPECT_EQ(style.sliderTab->cover->Fill(), 0);
  child.Tap("sliderTab");
  child.Tap("Done");
  ConfirmMistake(child);
  child.Type("on't");
  child.Tap("Done");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSLcwcTest, SlidingTapCoversAndUncoversTheWord) {
  StyleDriver child({.question = "home", .question_type = "lcwc"}, "spell");
  for (bool isCovered : {true, false}) {
    child.Drag("sliderTab", child.Find("sliderTab")->CanvasCentre() + Vec2(15, 0));
    EXPECT_EQ(child.Style<QSLcwc>().keyboard->IsDisabled(), !isCovered);
  }
}

TEST(QSLcwcTest, LookingAtTheWordClosesTheConfirmationButKeepsTheLetters) {
  StyleDriver child({.question = "said", .question_type = "lcwc"}, "spell");
  // Covers the word, types one letter, and looks at the word instead of confirming the mistake.
  for (const char* key : {"sliderTab", "S", "Done", "sliderTab"}) child.Tap(key);
  EXPECT_FALSE(child.Find("confirmationOverlay")->IsActive());

  child.Tap("sliderTab");
  child.Type("aid");  // after the "S", which is still there
  child.Tap("Done");
  EXPECT_TRUE(child.IsCorrect());
}

// Covers the word and types it, all by keyboard.
static void CoverAndType(StyleDriver& child, const std::string& typed) {
  child.PressKey(Key::Right);
  child.Type(typed);
}

TEST(QSLcwcTest, CapitalsAccentsSpacesAndKindsOfQuotesDontMatter) {
  for (auto [word, typed] :
       {std::pair("twenty-one", "TWENTY-one "), {"café", "cafe"}, {"“Stop!”  she said.", "\"Stop!\" she said."}}) {
    StyleDriver child({.question = word, .question_type = "lcwc"}, "spell", Window::Kind::NoDrawing,
                      /*inAssessment=*/true);
    CoverAndType(child, typed);
    child.PressKey(Key::Return);
    EXPECT_TRUE(child.IsCorrect()) << word;
  }
}

TEST(QSLcwcTest, LongWordsAndATeachersSentenceFitIntoTheBox) {
  for (const char* text : {"responsibilities", "My well-read Aunt Ida isn't at home today.", "“Stop!”  she said."}) {
    StyleDriver child({.question = text, .question_type = "lcwc"}, "spell", Window::Kind::NoDrawing,
                      /*inAssessment=*/true);
    CoverAndType(child, text);
    const Ref<Text> answer = child.Style<QSLcwc>().keyboard->target;
    EXPECT_LE(answer->TextBounds().width, answer->object->Width()) << text;
    child.PressKey(Key::Return);
    EXPECT_TRUE(child.IsCorrect()) << text;
  }
}

TEST(QSLcwcTest, ReturnMarksAWordCoveredWithTheFocusRing) {
  StyleDriver child({.question = "said", .question_type = "lcwc"}, "spell");
  for (Key key : {Key::Escape, Key::Return}) child.PressKey(key);  // shows the focus ring, and presses what it's on
  child.Wait(1);
  ASSERT_FALSE(child.Style<QSLcwc>().keyboard->IsDisabled());
  child.Type("said");
  child.PressKey(Key::Return);
  EXPECT_TRUE(child.IsCorrect());
}

// --- Typing a word three times

TEST(QSTypeThreeTest, WordCanBeTypedThreeTimesByTouch) {
  StyleDriver child({.question = "in", .question_type = "type"}, "spell");
  QSTypeThree& style = child.Style<QSTypeThree>();
  child.Tap("secondAnswer");  // does nothing until the word is covered
  EXPECT_FALSE(child.Find("confirmationOverlay")->IsActive());

  child.Tap("sliderTab");
  for (const char* key : {"I", "N", "secondAnswer", "I", "Done"}) child.Tap(key);
  ConfirmMistake(child);

  child.Tap("N");
  child.Tap("thirdAnswer");
  EXPECT_FALSE(child.HasAnswered());
  EXPECT_EQ(style.keyboard->target, style.answers[2]->labelText);
  for (const char* key : {"I", "N", "Done"}) child.Tap(key);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSTypeThreeTest, NextBoxCanBeTappedAfterDeletingAWrongLetter) {
  StyleDriver child({.question = "in", .question_type = "type"}, "spell");
  for (const char* key : {"sliderTab", "I", "N", "N", "secondAnswer", "ConfirmNo", "Backspace", "secondAnswer"})
    child.Tap(key);
  const QSTypeThree& style = child.Style<QSTypeThree>();
  EXPECT_EQ(style.keyboard->target, style.answers[1]->labelText);
}

TEST(QSTypeThreeTest, DoubleTapOnDoneDoesntMarkTheNextBox) {
  StyleDriver child({.question = "in", .question_type = "type"}, "spell");
  for (const char* key : {"sliderTab", "I", "N", "Done"}) child.Tap(key);
  child.TapAt(child.Find("Done")->CanvasBounds().Centre());
  EXPECT_FALSE(child.Find("confirmationOverlay")->IsActive());
}

TEST(QSTypeThreeTest, BoxShowsImmediatelyWhetherTheWordIsRightSoFar) {
  StyleDriver child({.question = " ice cream’s ", .question_type = "type"}, "spell");
  child.PressKey(Key::Right);  // covers the word
  QSTypeThree& style = child.Style<QSTypeThree>();
  for (auto [typed, isCorrect] : {std::pair{"Ice", true},
                                  {"ick", false},
                                  {"ice ", true},
                                  {"ic ", false},
                                  {"i.e", false},
                                  {" ice cream's", true}}) {
    child.Type(typed);
    EXPECT_EQ(style.cursor->GetColor(), isCorrect ? Palette::success : Palette::error) << typed;
    EXPECT_NE(style.answers[0]->cross->object->IsActive(), isCorrect) << typed;
    for (size_t i = 0; i < std::string(typed).size(); ++i) child.PressKey(Key::Backspace);
    EXPECT_EQ(style.cursor->GetColor(), Palette::success);
  }

  for (int i = 0; i < 3; ++i) {
    child.Type("ice cream's");
    child.PressKey(Key::Return);
  }
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSTypeThreeTest, CoveringTheWordChangesWhatIsReadAloud) {
  StyleDriver child({.question = " ice cream’s ", .question_type = "type"}, "spell");
  child.PressKey(Key::Right);  // covers the word
  const std::vector<std::string> typeThisWord = {"lcwc_type_word", "icecreams"};
  EXPECT_EQ(child.screen->audioToRead, typeThisWord);
}

TEST(QSTypeThreeTest, LettersAreNotMarkedInThePlacementTest) {
  StyleDriver child({.question = "in", .question_type = "type"}, "spell", TestWindowKind(), /*inAssessment=*/true);
  child.Tap("sliderTab");
  child.Type("x");
  EXPECT_FALSE(child.Style<QSTypeThree>().answers[0]->cross->object->IsActive());
}
