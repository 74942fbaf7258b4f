#include <gtest/gtest.h>

#include "core/content/AssetManager.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/caret/CaretPlace.h"
#include "questionstyles/caret/QSCursorType.h"
#include "questionstyles/caret/QSDictation.h"
#include "questionstyles/caret/QSInsertNL.h"

TEST(CursorTypeTest, EditsAtTheCaretAndResets) {
  StyleDriver child({.question_type = "cursortype", .a = "Yes{,} 1{–}2"}, "english");
  QSCursorType& style = child.Style<QSCursorType>();
  EXPECT_FALSE(style.resetButton->Interactable());

  child.PressKey(Key::Right);
  child.PressKey(Key::Backspace);
  child.Tap(CaretPlace(*style.sentence->object, 0));
  child.PressKey(Key::Left);
  child.PressKey(Key::Backspace);
  child.Type("ab");
  EXPECT_EQ(style.sentence->GetText(), "abYes 1");
  EXPECT_LT(Distance(style.sentence->cursor->object->Position(), CaretPlace(*style.sentence->object, 2)), 1);

  child.Tap("resetButton");
  EXPECT_FALSE(style.resetButton->Interactable());

  child.Type(" ");
  for (int i = 0; i < 2; ++i) child.PressKey(Key::Left);
  child.Type("-");
  child.Tap(CaretPlace(*style.sentence->object, 3));
  child.Type(",");
  child.Tap("Done");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(CursorTypeTest, SingleQuotesAndDoubleSpacesAreAccepted) {
  const std::pair<const char*, bool> cases[] = {
      {"\"Go,\" he said.", true}, {"'Go,'  he said.", true}, {"\"Go,' he said.", false}, {"Go, he said.", false}};
  for (auto [typed, isCorrect] : cases) {
    StyleDriver child({.question_type = "cursortype", .a = "{\"}Go{,\"} he said."}, "english");
    child.Style<QSCursorType>().sentence->SetText("", -1);
    child.Type(typed);
    child.Tap("Done");
    EXPECT_EQ(child.IsCorrect(), isCorrect) << typed;
  }
}

TEST(CaretTextTest, TapNextToTheTextStillSetsTheCaret) {
  for (const char* code : {"cursortype", "dictation", "insertnl"}) {
    StyleDriver child({.question_type = code, .a = "I ran {x} home"}, "english");
    const Ref<CaretText> text = child.style->object->GetInSubtree<CaretText>();
    text->SetText("I ran", 2);
    const Rect box = text->object->LocalRect();
    const Vec2 besideText = {box.Right() + 20, box.Centre().y};
    child.TapAt(text->object->LocalToCanvas().Point(besideText));
    EXPECT_EQ(text->CursorIndex(), 4) << code;
  }
}

TEST(DictationTest, AcceptsEachFormAndIgnoresSpacesButNotCapitals) {
  const std::pair<const char*, bool> cases[] = {{"The well-fed dog ran.", true},
                                                {" The  well-fed dog ran", true},
                                                {"the well-fed dog ran.", false},
                                                {"The dog's \"Woof\" rang.", true}};
  for (auto [typed, isCorrect] : cases) {
    StyleDriver child(
        {.question_type = "dictation", .a = " |The well-fed dog ran.| The well–fed dog ran|The dog’s “Woof” rang."},
        "english");
    child.Tap("listenButton");  // does nothing, because there's no clip
    child.Type(typed);
    child.Tap("Done");
    EXPECT_EQ(child.HasAnswered(), isCorrect) << typed;
    if (!isCorrect) child.Tap("ConfirmYes");
    EXPECT_EQ(child.IsCorrect(), isCorrect) << typed;
  }
}

TEST(DictationTest, GivesThreeHintsAndIgnoresTypingDuringThem) {
  StyleDriver child({.question = "Type.", .question_type = "dictation", .a = "It ran.|It ran"}, "english");
  QSDictation& style = child.Style<QSDictation>();
  for (int hint = 1; hint <= 4; ++hint) {
    child.Tap("hintButton");
    EXPECT_EQ(style.hiddenContent->IsActive(), hint <= 3);
    if (hint == 2) child.Picture("dictation-hint");
    child.Type("x");
    child.Tap("myAnswerButton");
  }
  EXPECT_EQ(style.hiddenContent->GetInSubtree<Text>(true)->GetText(), "It ran.");
  EXPECT_EQ(style.sentence->GetText(), "x") << "only the letter typed after the fourth, refused hint counts";

  child.PressKey(Key::Left);
  child.PressKey(Key::Backspace);
  EXPECT_EQ(style.sentence->GetText(), "") << "the last letter can be deleted even if the caret is in front of it";
}

// Makes this clip available, as if the app had just loaded the question's speech.
static void ProvideQuestionAudio(const std::string& name) {
  Clip clip;
  ParseFieldValue("right", clip);  // any sound will do
  clip.name = name;
  AssetManager::SetQuestionAudio({clip});
}

TEST(DictationTest, ListenButtonWaitsUntilTheQuestionHasBeenRead) {
  ProvideQuestionAudio("77_answer");
  StyleDriver child({.id = 77, .question_type = "dictation", .a = "It ran."}, "english");
  AssetManager::ReleaseQuestionAudio();
  const Ref<AudioSource> sentence = child.Style<QSDictation>().answerAudioSource;
  for (bool isReading : {true, false}) {
    child.screen->isReading = isReading;
    child.Tap("listenButton");
    EXPECT_EQ(sentence->IsPlaying(), !isReading);
  }
}

TEST(DictationTest, ListenButtonRequestsAMissingClipAgain) {
  StyleDriver child({.id = 78, .question_type = "dictation", .a = "It ran."}, "english");
  ProvideQuestionAudio("78_answer");
  child.Tap("listenButton");
  AssetManager::ReleaseQuestionAudio();
  EXPECT_TRUE(child.Style<QSDictation>().answerAudioSource->IsPlaying());
}

TEST(InsertNLTest, LineBreakReplacesTheSpaceAndADoublePressIsIgnored) {
  StyleDriver child({.question_type = "insertnl", .a = "Hi. {new line} Hello."}, "english");
  QSInsertNL& style = child.Style<QSInsertNL>();
  EXPECT_FALSE(style.doneButton->Interactable());

  // By keyboard
  child.Tap(CaretPlace(*style.paragraph->object, 4));
  for (int presses = 0; presses < 2; ++presses) child.PressKey(Key::Return);
  EXPECT_EQ(style.paragraph->GetText(), "Hi.\nHello.");
  child.PressKey(Key::Backspace);
  EXPECT_EQ(style.paragraph->GetText(), "Hi. Hello.");
  child.Wait(0.5);
  child.PressKey(Key::Return);
  child.Wait(0.5);
  child.Tap("resetButton");

  // By touch
  child.Tap(CaretPlace(*style.paragraph->object, 4));
  for (int taps = 0; taps < 2; ++taps) {
    child.Wait(0.3);
    child.TapAt(child.Find("newLineButton")->CanvasCentre());
  }
  EXPECT_EQ(style.paragraph->GetText(), "Hi.\nHello.");

  for (int taps = 0; taps < 12; ++taps) {
    child.Wait(0.3);
    child.Tap("newLineButton");
  }
  EXPECT_EQ(style.paragraph->Label()->Layout().Lines().size(), 10u) << "there's no space for more lines";
  child.Tap("resetButton");
  EXPECT_EQ(style.paragraph->GetText(), "Hi. Hello.");

  style.SetKeyboardInteractionEnabled(false);
  child.Wait(0.3);
  child.PressKey(Key::Return);
  EXPECT_FALSE(style.doneButton->Interactable());
}
