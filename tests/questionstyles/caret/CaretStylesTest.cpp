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
  const Ref<CaretText> sentence = style.sentence;
  EXPECT_EQ(sentence->GetText(), "Yes 12");
  EXPECT_FALSE(style.resetButton->Interactable());

  child.PressKey(Key::Right);  // does nothing, because the caret is already at the end
  child.PressKey(Key::Backspace);
  EXPECT_EQ(sentence->GetText(), "Yes 1");

  child.Tap(CaretPlace(*sentence->object, 0));
  for (Key key : {Key::Left, Key::Backspace}) child.PressKey(key);  // do nothing at the start
  child.Type("ab");
  EXPECT_EQ(sentence->GetText(), "abYes 1");
  EXPECT_LT(Distance(sentence->cursor->object->Position(), CaretPlace(*sentence->object, 2)), 1)
      << "the caret isn't after the two new letters";

  child.Tap("resetButton");
  EXPECT_EQ(sentence->GetText(), "Yes 12");
  EXPECT_FALSE(style.resetButton->Interactable());

  child.Type(" ");  // a space at the end isn't a mistake
  for (int i = 0; i < 2; ++i) child.PressKey(Key::Left);
  child.Type("-");
  EXPECT_EQ(sentence->GetText(), "Yes 1–2 ");
  child.Tap(CaretPlace(*sentence->object, 3));
  child.Type(",");
  EXPECT_EQ(sentence->GetText(), "Yes, 1–2 ");
  child.Tap("Done");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(CursorTypeTest, SingleQuotesAndDoubleSpacesAreAccepted) {
  const std::pair<const char*, bool> cases[] = {
      {"\"Go,\" he said.", true}, {"'Go,'  he said.", true}, {"\"Go,' he said.", false}, {"Go, he said.", false}};
  for (auto [typed, isCorrect] : cases) {
    StyleDriver child({.question_type = "cursortype", .a = "{\"}Go{,\"} he said."}, "english");
    child.Style<QSCursorType>().sentence->SetText("", 0);
    child.Type(typed);
    child.Tap("Done");
    EXPECT_EQ(child.IsCorrect(), isCorrect) << typed;
  }
}

TEST(CaretTextTest, TapNextToTheTextStillSetsTheCaret) {
  for (const char* code : {"cursortype", "dictation", "insertnl"}) {
    StyleDriver child({.question_type = code, .a = "I ran {x} home"}, "english");
    const Ref<CaretText> text = child.style->object->GetInSubtree<CaretText>();
    text->SetText("I ran", 3);
    const Rect box = text->object->LocalRect();
    const Vec2 rightOfText = {box.Right() + 20, box.Centre().y};
    child.TapAt(text->object->LocalToCanvas().Point(rightOfText));
    constexpr int afterLastLetter = 5;
    EXPECT_EQ(text->CaretIndex(), afterLastLetter) << "the caret isn't after the last letter in " << code;
  }
}

TEST(DictationTest, AcceptsEachFormAndIgnoresSpacesButNotCapitals) {
  const std::string acceptedForms = "The well-fed dog ran.| The well–fed dog ran|The dog’s “Woof” rang.";
  const std::string emptyForm = " |";  // is ignored
  const std::pair<const char*, bool> cases[] = {{"The well-fed dog ran.", true},
                                                {" The  well-fed dog ran", true},
                                                {"the well-fed dog ran.", false},
                                                {"The dog's \"Woof\" rang.", true}};
  for (auto [typed, isCorrect] : cases) {
    StyleDriver child({.question_type = "dictation", .a = emptyForm + acceptedForms}, "english");
    child.Tap("listenButton");  // does nothing, because there's no clip
    child.Type(typed);
    child.Tap("Done");
    EXPECT_EQ(child.HasAnswered(), isCorrect) << typed;
    if (!isCorrect) child.Tap("ConfirmYes");  // after a mistake, the keyboard first asks "Are you sure?"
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
}

TEST(DictationTest, LastLetterCanBeDeletedFromInFrontOfIt) {
  StyleDriver child({.question_type = "dictation", .a = "It ran."}, "english");
  child.Type("x");
  child.PressKey(Key::Left);
  child.PressKey(Key::Backspace);
  EXPECT_EQ(child.Style<QSDictation>().sentence->GetText(), "");
}

// Makes a clip available while it exists, as if the app had loaded the question's speech.
class ScopedQuestionAudio {
 public:
  explicit ScopedQuestionAudio(const std::string& name) {
    Clip clip;
    ParseFieldValue("right", clip);  // any sound will do
    clip.name = name;
    AssetManager::SetQuestionAudio({clip});
  }
  ~ScopedQuestionAudio() { AssetManager::ReleaseQuestionAudio(); }
  ScopedQuestionAudio(const ScopedQuestionAudio&) = delete;
};

TEST(DictationTest, ListenButtonWaitsUntilTheQuestionHasBeenRead) {
  const ScopedQuestionAudio audio("77_answer");
  StyleDriver child({.id = 77, .question_type = "dictation", .a = "It ran."}, "english");
  const Ref<AudioSource> sentence = child.Style<QSDictation>().answerAudioSource;
  for (bool isReading : {true, false}) {
    child.screen->isReading = isReading;
    child.Tap("listenButton");
    EXPECT_EQ(sentence->IsPlaying(), !isReading);
  }
}

TEST(DictationTest, ListenButtonRequestsAMissingClipAgain) {
  StyleDriver child({.id = 78, .question_type = "dictation", .a = "It ran."}, "english");
  const Ref<AudioSource> sentence = child.Style<QSDictation>().answerAudioSource;
  EXPECT_FALSE(sentence->clip) << "there's no clip yet, as if the device were offline";

  const ScopedQuestionAudio audio("78_answer");
  child.Tap("listenButton");
  EXPECT_TRUE(sentence->IsPlaying());
}

TEST(InsertNLTest, ReturnReplacesTheSpaceWithALineBreakAndBackspaceUndoesIt) {
  StyleDriver child({.question_type = "insertnl", .a = "Hi. {new line} Hello."}, "english");
  QSInsertNL& style = child.Style<QSInsertNL>();
  EXPECT_FALSE(style.doneButton->Interactable());

  child.Tap(CaretPlace(*style.paragraph->object, 4));
  for (int presses = 0; presses < 2; ++presses) child.PressKey(Key::Return);  // a double press only counts once
  EXPECT_EQ(style.paragraph->GetText(), "Hi.\nHello.");
  child.PressKey(Key::Backspace);
  EXPECT_EQ(style.paragraph->GetText(), "Hi. Hello.");

  child.Wait(0.5);  // or Return would still be ignored as a double press
  child.PressKey(Key::Return);
  EXPECT_EQ(style.paragraph->GetText(), "Hi.\nHello.");
}

TEST(InsertNLTest, DoubleTapAddsOneLineBreak) {
  StyleDriver child({.question_type = "insertnl", .a = "Hi. {new line} Hello."}, "english");
  const Ref<CaretText> paragraph = child.Style<QSInsertNL>().paragraph;
  child.Tap(CaretPlace(*paragraph->object, 4));
  const Vec2 newLineButton = child.Find("newLineButton")->CanvasCentre();
  child.TapAt(newLineButton);
  child.Wait(0.3);  // a slow double tap
  child.TapAt(newLineButton);
  EXPECT_EQ(paragraph->GetText(), "Hi.\nHello.");
}

TEST(InsertNLTest, UpToTenLinesCanBeMadeAndResetJoinsThemAgain) {
  StyleDriver child({.question_type = "insertnl", .a = "Hi. {new line} Hello."}, "english");
  const Ref<CaretText> paragraph = child.Style<QSInsertNL>().paragraph;
  for (int taps = 0; taps < 12; ++taps) child.Tap("newLineButton");  // waits long enough not to be a double tap
  EXPECT_EQ(paragraph->Label()->Layout().Lines().size(), 10u);
  child.Tap("resetButton");
  EXPECT_EQ(paragraph->GetText(), "Hi. Hello.");
}

TEST(InsertNLTest, ReturnIsIgnoredWhileTheKeyboardIsSwitchedOff) {
  StyleDriver child({.question_type = "insertnl", .a = "Hi. {new line} Hello."}, "english");
  child.style->SetKeyboardInteractionEnabled(false);
  child.PressKey(Key::Return);
  EXPECT_FALSE(child.Style<QSInsertNL>().doneButton->Interactable()) << "a line break has been added";
}
