// Tests reading aloud, the title dialog, hints, and the layouts that only display something.
#include <gmock/gmock.h>

#include "concepts/ConceptAudio.h"
#include "concepts/elements/boxes/CETextInput.h"
#include "concepts/elements/text/GlossaryToggle.h"
#include "concepts/scrolling/PageFixture.h"
#include "concepts/scrolling/around/GlossaryPopup.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/values/JsonRecords.h"
#include "flow/session/HandshakeManager.h"
#include "localisation/Terms.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"

class AroundThePage : public ScrollingPageFixture {
 protected:
  ~AroundThePage() override { SceneParameters::exercise = {}; }

  // Stores a clip for this text: one second of silence.
  void Record(const std::string& spoken) {
    const std::string emptyMp3Frame = "\xFF\xFB\x90\xC4" + std::string(413, '\0');
    std::string sound;
    for (int frame = 0; frame < 40; frame++) sound += emptyMp3Frame;

    const std::string key = *ConceptAudio::GetKey(spoken, "eng");
    const std::filesystem::path clip = DataFolder::Path() / ("CEA/KelvraCreator/" + key + ".mp3");
    std::filesystem::create_directories(clip.parent_path());
    ASSERT_TRUE(Files::Write(clip, sound));
  }
  // Loads a lesson with recorded speech, and leaves its title dialog open.
  void LoadSpokenLesson() {
    ConceptData lesson = LessonOf(
        "The 4 is worth 40.\nbeside The 3 is worth 3.\nNobody has recorded this.\n"
        "table: Here are some doubles.\n  1 | 2\n  3 | 4\n  5 | 6\n  7 | 8\n"
        "A double is always an even number.");
    lesson.title = lesson.spokenTitle = "Doubles";
    for (const char* spoken : {"Doubles", "The four is worth forty.", "The three is worth three.",
                               "Here are some doubles.", "one", "A double is always an even number."})
      Record(spoken);
    page->autoPlaying = true;
    Load(ToJson(lesson).Write());
    app.Wait(1);
    ASSERT_TRUE(page->ConceptLoaded);
  }
  // Returns the texts that are read aloud during this time.
  std::vector<std::string> Listen(int seconds) {
    std::vector<std::string> heard;
    for (int step = 0; step < seconds * 10; step++) {
      app.Settle();
      for (const Ref<TextSpeaker>& speaker : page->object->GetAllInSubtree<TextSpeaker>()) {
        const bool isNew = heard.empty() || heard.back() != speaker->content;
        if (speaker->CurrentlyPlaying() && isNew) heard.push_back(speaker->content);
      }
    }
    return heard;
  }
  Ref<TextSpeaker> SpeakerOf(size_t text) { return Nth<CEText>(text)->speaker; }

  // The hint has two texts, and then a picture on a page of its own.
  void OpenTaskWithHint() {
    ConceptData lesson = LessonOf(
        "your turn\nnumber: 8 × 4 = __ | 32\n  hint: Each full row is 10.\n"
        "  hint: You need 3 full rows and 2 more.\n  hint: Three.");
    CDElement& task = LastLayoutOf(lesson).frames.at(0).elements.at(0);
    task.hintContentTypes.at(2) = "image";
    task.hintContent.at(2) = "array_2_5";
    page->autoPlaying = false;
    Open(lesson);
    ASSERT_TRUE(ScrollTo(app, *page, *Nth<CETextInput>()->object));
  }
};

TEST_F(AroundThePage, ReadsTheVisibleTextsFromTheTopOnceTheTitleDialogIsClosed) {
  LoadSpokenLesson();
  EXPECT_TRUE(page->conceptTitleModal->titleSpeaker->played);
  Listen(3);
  EXPECT_FALSE(page->titleSpeaker->played);
  app.Tap(Vec2(40, 40));  // closes the dialog
  EXPECT_THAT(Listen(15),
              testing::ElementsAre("Doubles", SpeakerOf(0)->content, SpeakerOf(1)->content, "Here are some doubles."));
  page->scrollView->SetVerticalPosition(0);
  EXPECT_THAT(Listen(5), testing::ElementsAre("A double is always an even number."));
}

TEST_F(AroundThePage, TappedSpeakerOnlyInterruptsIfAutoplayIsOff) {
  LoadSpokenLesson();
  WaitForLesson(app);
  for (int waits = 0; waits < 50 && !SpeakerOf(0)->played; waits++) app.Settle();
  app.Tap(SpeakerOf(1));
  EXPECT_TRUE(SpeakerOf(0)->CurrentlyPlaying());
  app.Picture("around-reading");

  page->ToggleAutoplay();
  app.Tap(page->titleSpeaker);
  EXPECT_THAT(Listen(5), testing::ElementsAre("Doubles"));
}

TEST_F(AroundThePage, SpeakerStillWorksIfItsClipArrivesWhilePlaybackIsOff) {
  LoadSpokenLesson();
  page->ttsAudioSource->SetEnabled(false);
  WaitForLesson(app);
  // The page starts to read its first text. The clip arrives within a second, and can't be played.
  page->loadingTTS = true;
  SpeakerOf(0)->Play();
  Listen(1);

  page->ttsAudioSource->SetEnabled(true);
  EXPECT_THAT(Listen(10), testing::Contains(SpeakerOf(0)->content));
}

TEST_F(AroundThePage, LessonIsSilentWhileTheChildRatesIt) {
  LoadSpokenLesson();
  WaitForLesson(app);
  page->scrollView->SetVerticalPosition(0);
  app.Settle();
  app.Tap(page->loadQuestionsButton);
  EXPECT_TRUE(page->conceptFeedbackView->object->IsActive());
  EXPECT_THAT(Listen(5), testing::IsEmpty());
}

TEST_F(AroundThePage, WebPageAroundTheAppCanStopTheReading) {
  LoadSpokenLesson();
  WaitForLesson(app);
  auto isFetchingNextText = [&] { return page->loadingTTS && !page->ttsAudioSource->IsPlaying(); };
  for (int frames = 0; frames < 600 && !isFetchingNextText(); frames++) app.Frame();
  ASSERT_TRUE(isFetchingNextText());
  HandshakeManager::Instance->StopAllAudio();
  EXPECT_THAT(Listen(5), testing::IsEmpty());

  page->scrollView->SetVerticalPosition(0);
  EXPECT_THAT(Listen(5), testing::ElementsAre("A double is always an even number."));
}

TEST_F(AroundThePage, TitleDialogMatchesTheExercise) {
  SceneParameters::exercise = ExerciseNames::powerUp;
  LoadSpokenLesson();
  EXPECT_EQ(page->conceptTitleModal->title->GetText(), Terms::titlePowerUpLessonIntro());
  EXPECT_TRUE(page->conceptTitleModal->iconArea->object->IsActive());
  app.PictureInAllShapes("around-title");
}

TEST_F(AroundThePage, TitleDialogShrinksIntoTheMenuButtonAfterADoubleTap) {
  SceneParameters::exercise = ExerciseNames::powerUp;
  LoadSpokenLesson();
  const Ref<ConceptTitleModal> dialog = page->conceptTitleModal;
  const Vec2 startButton = dialog->primaryButton->object->Position();
  for (int tap = 0; tap < 2; tap++) app.Tap(startButton);
  app.Wait(0.55);
  EXPECT_LT(Distance(dialog->modal->Position(), page->menuButton->Position()), 200);
  app.Picture("around-title-leaves");
  app.Settle();
  EXPECT_FALSE(dialog->object->IsActive());
  EXPECT_EQ(page->menuButtonGlow->Opacity(), 0);
}

TEST_F(AroundThePage, TitleDialogHasNoIconInTheHelpMenu) {
  SceneParameters::exercise = ExerciseNames::powerUp;
  LoadSpokenLesson();
  const Ref<ConceptTitleModal> dialog = page->conceptTitleModal;
  const float xOfStartButton = dialog->primaryButton->object->Position().x;
  page->isHelpMenu = true;
  LoadSpokenLesson();
  EXPECT_EQ(dialog->title->GetText(), Terms::titleTakeAnotherLook());
  EXPECT_FALSE(dialog->iconArea->object->IsActive());
  EXPECT_EQ(dialog->primaryButton->object->Position().x, xOfStartButton);
}

TEST_F(AroundThePage, HintShowsTwoStepsPerPage) {
  OpenTaskWithHint();
  const Ref<HintModal> hint = page->toolbox->hintModal;
  app.Tap("hintButton");
  EXPECT_EQ(hint->pageCount->GetText(), "1 / 2");
  EXPECT_EQ(hint->contentArea->ChildCount(), 2u);
  app.PictureInAllShapes("around-hint");

  app.Tap(hint->nextPageButton);
  EXPECT_TRUE(hint->contentArea->GetInSubtree<Image>());
  EXPECT_FALSE(hint->hintSpeaker->object->IsActive()) << "a picture can't be read aloud";
  EXPECT_FALSE(hint->nextPageButton->IsPressable());
  app.Picture("around-hint-picture");
}

TEST_F(AroundThePage, HintSpeakerStopsAtTheSecondTap) {
  OpenTaskWithHint();
  app.Tap("hintButton");
  const Ref<TextSpeaker> speaker = page->toolbox->hintModal->hintSpeaker;
  Record(speaker->content);
  for (bool plays : {true, false}) {
    app.Tap(speaker);
    EXPECT_EQ(speaker->CurrentlyPlaying(), plays);
  }
}

TEST_F(AroundThePage, HintThatIsOpenedAgainStartsOverButCountsOnce) {
  OpenTaskWithHint();
  const Ref<HintModal> hint = page->toolbox->hintModal;
  app.Tap("hintButton");
  app.Tap(hint->nextPageButton);
  app.Tap("hintButton");
  EXPECT_FALSE(hint->object->IsActive());

  // The child opens the number pad, and then the same hint again.
  app.Tap(Nth<CETextInput>());
  app.Settle();
  app.Tap("hintButton");
  EXPECT_EQ(hint->pageCount->GetText(), "1 / 2");
  EXPECT_EQ(page->hintsUsed, 1);
  app.Picture("around-hint-pad");
}

TEST_F(AroundThePage, HintHasTheAnswerOnceTheChildHasTriedWithoutIt) {
  // The sentence or table has the hint, but the mistake is in its box.
  for (const char* task : {"number: 8 × 4 = __ | 32\n  hint: Each full row is 10.", "table: Double it.\n  16 | ?32"}) {
    SCOPED_TRACE(task);
    OpenTask<CETextInput>(task);
    const auto lastStep = [&] {
      Tap("hintButton");
      const std::string text = page->toolbox->hintModal->segments.back().content;
      Tap("hintButton");
      return text;
    };
    const std::string answer = "The answer is 32.";
    EXPECT_NE(lastStep(), answer);
    Check();
    EXPECT_NE(lastStep(), answer) << "an empty box isn't a mistake";

    Tap(Nth<CETextInput>());
    for (const Key key : {Key::Digit1, Key::Return}) app.PressKey(key);
    EXPECT_EQ(lastStep(), answer);
  }
}

TEST_F(AroundThePage, OpenHintWithoutTheAnswerClosesAfterASecondMistake) {
  OpenTask<CETextInput>("number: 8 × 4 = __ | 32\n  hint: Each full row is 10.");
  const Ref<HintModal> hint = page->toolbox->hintModal;
  const auto makeMistake = [&] {
    for (const Key key : {Key::Digit1, Key::Return}) app.PressKey(key);
    app.Settle();
  };
  Tap(Nth<CETextInput>());
  Tap("hintButton");
  makeMistake();
  EXPECT_TRUE(hint->object->IsActive()) << "the child may still need it";
  makeMistake();
  EXPECT_FALSE(hint->object->IsActive()) << "the child never finds out that it has the answer now";

  Tap("hintButton");
  EXPECT_EQ(hint->segments.back().content, "The answer is 32.");
  makeMistake();
  EXPECT_TRUE(hint->object->IsActive()) << "the child is copying the answer";
}

TEST_F(AroundThePage, SpeakerOfAWordDoesntWaitForThePreviousWord) {
  page->autoPlaying = false;
  OpenLesson("An array is even.");
  const Ref<TextSpeaker> speaker = page->glossary->Get<GlossaryPopup>()->glossarySpeaker;
  for (size_t word : {0, 1}) {
    app.Tap(Nth<GlossaryToggle>(word));  // opens the word's explanation
    EXPECT_FALSE(speaker->CurrentlyPlaying()) << "nobody has asked for this explanation to be read yet";
    Record(speaker->content);
    app.Tap(speaker);
    EXPECT_TRUE(speaker->CurrentlyPlaying());
  }
}

TEST_F(AroundThePage, OnlyBreaksUseTheirOwnHeightAndProblemsCanBeHalfWidth) {
  Open({.layouts = {{.type = "section", .height = 300, .section = "yourTurn"},
                    {.type = "wordProblem", .isHalfWidth = true},
                    {.type = "section", .height = 300, .section = "break"}}});
  const auto layouts = page->page->GetAllInSubtree<Layout>(true);
  EXPECT_EQ(layouts.at(0)->Height(), PageMetrics::sectionHeight);
  EXPECT_EQ(layouts.at(1)->object->Width(), 600);
  EXPECT_EQ(layouts.at(2)->Height(), 300);
}
