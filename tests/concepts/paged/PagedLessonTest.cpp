// Tests loading, fitting, events, speech, and the ways to leave a paged lesson.
#include <gmock/gmock.h>

#include "concepts/ConceptAudio.h"
#include "concepts/paged/PagedFixture.h"
#include "support/Finish.h"

using testing::ElementsAre;

class PagedLesson : public PagedFixture {
 protected:
  static std::string KeyOf(const std::string& sentence) { return *ConceptAudio::GetKey(sentence, "eng") + ".mp3"; }

  // Returns the clips that start in the next two seconds.
  std::vector<std::string> Listen() {
    std::vector<std::string> clips;
    bool wasPlaying = lesson->tts->IsPlaying();
    for (int frame = 0; frame < 120; ++frame) {
      app.Frame();
      const bool isPlaying = lesson->tts->IsPlaying();
      if (isPlaying && !wasPlaying) clips.push_back(lesson->tts->clip.name);
      wasPlaying = isPlaying;
    }
    return clips;
  }

  // Returns the keys of all clips that the lesson has requested, each only once.
  std::vector<std::string> RequestedClips() {
    std::vector<std::string> keys;
    for (const HttpRequest& request : backend.server.Requests()) {
      const std::string key = request.path.substr(1);
      const bool isClip = request.path.contains("/eng_");
      if (isClip && std::ranges::count(keys, key) == 0) keys.push_back(key);
    }
    return keys;
  }
  void TapTwice(const Ref<SceneObject>& target) {
    app.Tap(target);
    app.Wait(0.15);
    app.Tap(target->CanvasCentre());
  }
  void OpenForm() {
    Open(R"({"pages":[{"boxes":[{}]}]})");
    app.Tap("nextButton");
    app.Settle();
  }
  static constexpr char noHintsUsed[] = "[H:0] ";  // the form adds this to the child's message
};

TEST_F(PagedLesson, MissingOrDamagedLessonLeadsStraightToTheQuestions) {
  const struct {
    const char *fault, *document;
    bool isLogged;
  } cases[] = {{"no document", "", false},
               {"cut off", R"({"pages":[{"texts":)", true},
               {"no pages", R"({"pages":[]})", true},
               {"a text instead of a number", R"({"pages":[{"texts":[{"x":"left"}]}]})", true}};
  for (const auto& [fault, document, isLogged] : cases) {
    Open(document);
    EXPECT_EQ(Scenes::Active(), "Questions") << fault;
    EXPECT_EQ(SceneParameters::viewToShow, "");
    if (isLogged) app.ExpectError(std::to_string(conceptId));
  }
}

TEST_F(PagedLesson, PageSurvivesInvalidValuesAndMissingPictures) {
  OpenPage(
      R"("images":[{"sprite":"nothing","eventTag":"star"}], "texts":[{"fontSize":0,"width":-5,"fixedWidth":true,
          "color":"mauve"}],
              "boxes":[{"width":-1,"height":-1}], "lines":[{}], "brackets":[{"height":0}], "fractions":[{}],
                "pickerWheels":[{}],
              "jigsaws":[{"pattern":9,"jigsaws":"a|b"},{}], "linkings":[{"width":0}],
              "numberlines":[{"min":2147483647,"max":-2147483648},{"min":-2147483648,"max":2147483647}])");
  EXPECT_FALSE(Child().Element("Image1")->ActiveSelf());
  EXPECT_TRUE(screen->nextButton->Interactable());
}

TEST_F(PagedLesson, LaterLoadReplacesTheEarlierOne) {
  OpenPage(R"("boxes":[{}])");
  Serve(7002, R"({"pages":[{},{},{}]})", 0.1);
  Serve(7003, R"({"pages":[{"texts":[{"text":"Later"}]}]})");
  Task<bool> earlier = lesson->LoadConcept(7002, false);
  Task<bool> later = lesson->LoadConcept(7003, false);
  app.Wait(1);
  EXPECT_FALSE(Finish(earlier));
  EXPECT_TRUE(Finish(later));
  EXPECT_EQ(lesson->pageButtonGroup->ChildCount(), 1u);
  EXPECT_EQ(lesson->pageTemplate->Parent()->ChildCount(), 2u) << "the template and one page";
  for (int tap = 0; tap < 2; ++tap) app.Tap("speaker");  // a double tap reads the page only once
  EXPECT_THAT(Listen(), ElementsAre(KeyOf("Later")));
}

TEST_F(PagedLesson, NoPageIsSkippedWhileTheSpeechLoads) {
  OpenPage(R"("boxes":[{}])");
  Serve(7002, R"({"pages":[{"texts":[{"text":"Slow"}]},{}]})");
  Task<bool> load = lesson->LoadConcept(7002, false);
  for (int frame = 0; frame < 100 && lesson->PageCount() == 0; ++frame) {
    Web::Wait(0.05);
    FrameLoop::Run(1 / 60.0);
  }
  ASSERT_EQ(lesson->PageCount(), 2);
  lesson->pageButtons[1]->object->Get<Button>()->Press();
  EXPECT_TRUE(Finish(load));
  EXPECT_EQ(lesson->PageIndex(), 0);
}

TEST_F(PagedLesson, SlowSpeechDoesntDelayTheLessonAndPlaysOnceLoaded) {
  const std::string sound = *Files::Read(Assets::FilePath(Assets::Kind::Sound, "press"));
  backend.server.On("GET", "/eng_", [=](const HttpRequest&) { return HttpAnswer{.body = sound, .delay = 0.2}; });

  std::string texts = R"({"text":"First"})";
  for (int i = 0; i < 12; ++i) texts += fmt::format(R"(,{{"text":"Sentence {}"}})", i);
  Serve(conceptId, R"({"pages":[{"texts":[)" + texts + R"(]},{"texts":[{"text":"Last"}]}]})");
  SceneParameters::LoadScene("ConceptExplanation", {.questions = {Question()}, .conceptId = conceptId});
  auto isOpen = [&] {
    screen = Stage::Scene().GetInSubtree<PreExerciseManager>();
    return screen && screen->nextButton->Interactable();
  };
  for (int frame = 0; frame < 1000 && !isOpen(); ++frame) {
    Web::Wait(0.005);
    FrameLoop::Run(0.1);
  }
  ASSERT_TRUE(isOpen());
  EXPECT_GT(Web::PendingRequestCount(), 0);

  lesson = screen->conceptManager;
  screen->nextButton->button->Press();
  EXPECT_EQ(lesson->PageIndex(), 1);
  lesson->PlayCurrentPageTTS();
  EXPECT_THAT(Listen(), ElementsAre(KeyOf("Last")));
}

TEST_F(PagedLesson, ClipsLoadInTheLessonsOrderAndCanPlayAsSoonAsTheyArrive) {
  OpenPage(R"("boxes":[{}])");
  backend.server.ClearRequests();
  backend.server.On("GET", "/" + KeyOf("Lost"), [](const HttpRequest&) { return HttpAnswer{.status = 404}; });
  backend.server.On("GET", "/" + KeyOf("Second"), [](const HttpRequest&) { return HttpAnswer{.delay = 3}; });
  // A page needs its own texts first, in order of their depth z, and then what the child hears after a tap.
  Serve(7002, R"({"pages":[{"texts":[{"z":2,"text":"Second"},{"z":1,"text":"First"},{"z":0,"text":"Lost"}],
                            "boxes":[{"eventTag":"tap"}]},
                           {"texts":[{"text":"Last"}]}],
                  "events":[{"eventTag":"other","spokenText":"Unused"},{"eventTag":"tap","spokenText":"Tapped"}]})");
  const Task<bool> load = lesson->LoadConcept(7002, false);
  for (int frame = 0; frame < 1000 && !lesson->tts->IsPlaying(); ++frame) {
    const bool triesToPlay = lesson->PageCount() == 2 && frame % 100 == 50;  // each attempt needs some frames to begin
    if (triesToPlay) lesson->PlayCurrentPageTTS();
    Web::Wait(0.005);
    FrameLoop::Run(1 / 60.0);
  }
  EXPECT_EQ(lesson->tts->clip.name, KeyOf("First"));
  EXPECT_THAT(RequestedClips(), ElementsAre(KeyOf("Lost"), KeyOf("First"), KeyOf("Second")))
      << "the second clip is still loading";

  Finish(load);
  EXPECT_THAT(RequestedClips(),
              ElementsAre(KeyOf("Lost"), KeyOf("First"), KeyOf("Second"), KeyOf("Tapped"), KeyOf("Last")));
}

TEST_F(PagedLesson, MissingClipDoesntSilenceTheOthers) {
  for (const HttpAnswer& answer : {HttpAnswer{.status = 404}, HttpAnswer{.kind = HttpAnswer::Kind::Garbage}}) {
    backend.server.On("GET", "/" + KeyOf("Lost"), [=](const HttpRequest&) { return answer; });
    OpenPage(R"("texts":[{"z":1,"text":"Lost"},{"z":2,"text":"Second"},{"z":3,"text":"Third"}])");
    lesson->PlayCurrentPageTTS();
    EXPECT_THAT(Listen(), ElementsAre(KeyOf("Second"), KeyOf("Third")));
  }
}

TEST_F(PagedLesson, ElementsAreDrawnInOrderOfDepth) {
  OpenPage(R"("texts":[{"z":3},{"z":1},{"z":3}], "boxes":[{"z":2}], "lines":[{}], "numberlines":[{"z":0}])");
  std::vector<std::string> names;
  for (const Ref<SceneObject>& child : lesson->currentPage->Children()) names.push_back(child->name);
  EXPECT_THAT(names, ElementsAre("Numberline1", "Text2", "Box1", "Text1", "Text3", "Line1"))
      << "lines have no depth, and are in front of everything";
}

TEST_F(PagedLesson, PositionsAreRoundedToWholeNumbers) {
  OpenPage(R"("boxes":[{"x":10.5,"y":11.5}])");
  EXPECT_EQ(Child().Element("Box1")->LocalPosition(), Vec2(10, 12));
}

TEST_F(PagedLesson, TallPageScrollsAndLowPageIsCentred) {
  Open(R"({"pages":[{"boxes":[{"x":-100,"y":300,"height":1600}]}, {"boxes":[{"x":-100,"y":300,"height":100}]}]})");
  auto positionInView = [&](Vec2 pointInBox) {
    return Child().Element("Box1")->ConvertPointTo(*lesson->object, pointInBox);
  };
  auto isVisible = [&](Vec2 pointInBox) { return lesson->object->LocalRect().Contains(positionInView(pointInBox)); };
  const Vec2 top = {0, 0};
  const Vec2 bottomOfTallBox = {0, -1600};
  const Vec2 middleOfLowBox = {100, -50};
  for (int visit = 0; visit < 2; ++visit) {
    EXPECT_TRUE(isVisible(top));
    EXPECT_TRUE(lesson->scroll->scrollBar->ActiveSelf());
    for (int swipe = 0; swipe < 4; ++swipe) app.Drag(Vec2(400, 250), Vec2(400, 850));
    app.Wait(2);
    EXPECT_TRUE(isVisible(bottomOfTallBox));

    app.Tap("nextButton");
    EXPECT_FALSE(lesson->scroll->scrollBar->ActiveSelf());
    EXPECT_NEAR(positionInView(middleOfLowBox).y, 0, 1) << "0 is the middle of the view";
    app.Tap("previousButton");
  }
}

TEST_F(PagedLesson, PageShrinksToShowElementsAtItsFarLeft) {
  OpenPage(R"("boxes":[{"x":-1200,"y":50,"height":100}])");
  const Vec2 topLeft = Child().Element("Box1")->ConvertPointTo(*lesson->object, {0, 0});
  EXPECT_TRUE(lesson->object->LocalRect().Contains(topLeft));
}

// Tapping an element with the tag "a" or "b" hides Box2, whose tag contains "part", and shows Box3, whose tag contains
// "extra". Until then, Box3 is hidden.
TEST_F(PagedLesson, EventsShowAndHideElementsByPartOfTheirTagAndEachVisitStartsAfresh) {
  Open(
      R"({"pages":[{"boxes":[{"x":-500,"eventTag":"x | b"},{"x":-200,"eventTag":"part1"},{"x":100,
          "eventTag":"B|extra"}]},{}],
           "events":[{"eventTag":"a | b","hideElementTag":"part","showElementTag":"extra"}]})");
  auto expectOnly = [&](const std::string& visible, const std::string& hidden) {
    EXPECT_TRUE(Element(visible)->IsVisible()) << visible;
    EXPECT_FALSE(Element(hidden)->IsVisible()) << hidden;
  };
  Child().Touch("Box3");  // does nothing while it's hidden
  expectOnly("Box2", "Box3");
  Child().Touch("Box1");
  expectOnly("Box3", "Box2");

  app.Tap("nextButton");
  app.Tap("previousButton");
  expectOnly("Box2", "Box3");
}

TEST_F(PagedLesson, PageIsReadInOrderWithoutSilentOrHiddenTexts) {
  CurrentStateManager::SetJsonProperty("autoRead", true, productSection);
  Open(R"({"pages":[{},{"texts":[{"z":3,"text":"<b>Last</b>"},{"z":1,"text":"1","spokenText":"One\nTwo"},
                                 {"text":"Mute","spokenText":"  "},{"text":"Hidden","eventTag":"proof"}],
                        "fractions":[{"z":2,"spokenText":"Half"}]}],
           "events":[{"showElementTag":"proof"}]})");
  app.Tap("nextButton");
  EXPECT_THAT(Listen(), ElementsAre(KeyOf("One"), KeyOf("Two"), KeyOf("Half"), KeyOf("Last")));
}

TEST_F(PagedLesson, HidingTheLessonStopsTheReading) {
  OpenPage(R"("texts":[{"text":"One"}])");
  app.Tap("speaker");
  EXPECT_THAT(Listen(), ElementsAre(KeyOf("One")));

  app.Tap("speaker");
  lesson->object->SetActive(false);
  lesson->object->SetActive(true);
  EXPECT_THAT(Listen(), testing::IsEmpty());
}

TEST_F(PagedLesson, StarIsOnlyEarnedOnceAndTappingItIsNotAMistake) {
  OpenPage(R"("boxes":[{"x":-300,"eventTag":"star"},{"x":-100,"y":100,"eventTag":"incorrect"}])");
  const Vec2 rightBox = Child().Element("Box1")->CanvasCentre();
  const Vec2 wrongBox = Child().Element("Box2")->CanvasCentre();
  for (const Vec2 box : {rightBox, rightBox, wrongBox}) app.Tap(box);
  app.Wait(0.4);
  app.Tap(wrongBox);  // by now, the earned star covers this box
  EXPECT_FALSE(HasErred());
  EXPECT_FALSE(lesson->tooltip->object->ActiveSelf());

  app.Wait(2);
  EXPECT_EQ(screen->starCounter->GetInSubtree<Text>()->GetText(), "+1");
  app.PictureInAllShapes("paged-star");
  app.Settle();
  app.Tap(Child().Element("Box2"));
  EXPECT_TRUE(HasErred()) << "the star has gone";
}

TEST_F(PagedLesson, BubbleTouchesItsArrowAndIsAlwaysInTheSamePlace) {
  OpenPage(R"("boxes":[{"x":-300,"eventTag":"star"}])");
  const SceneObject& bubble = *lesson->tooltip->object;
  app.Tap(Child().Element("Box1"));
  app.Wait(2.4);
  ASSERT_TRUE(bubble.ActiveSelf());
  EXPECT_LT(lesson->tooltip->arrow->LocalPosition().x, bubble.Width() * 0.36f);
  const Vec2 firstPosition = bubble.Position();

  app.Settle();  // the bubble shrinks and disappears
  lesson->ShowTooltip("That's right!", PagedConceptManager::TooltipStyles::CORRECT);
  EXPECT_NEAR(Distance(bubble.Position(), firstPosition), 0, 1) << "the next bubble is positioned by its full size";
}

TEST_F(PagedLesson, LeavingAfterEarningAStarAsksFirst) {
  OpenPage(R"("boxes":[{"eventTag":"star"}])");
  app.Tap(Child().Element("Box1"));
  app.Wait(2);
  app.Tap("header/backButton");
  app.Settle();
  app.Tap(screen->confirmationPopup->secondaryButton);
  app.Settle();
  ASSERT_TRUE(lesson);

  app.Tap("header/backButton");
  app.Settle();
  app.Tap(screen->confirmationPopup->primaryButton);
  app.Wait(1);
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

TEST_F(PagedLesson, DoubleTapSkipsNoPageAndLeavesThePickerOpen) {
  Open(R"({"pages":[{"boxes":[{}]},{"pickerWheels":[{"fontSize":60,"rightOptions":"4","wrongOptions":"3"}]},{}]})");
  TapTwice(screen->nextButton->object);
  ASSERT_EQ(lesson->PageIndex(), 1);
  TapTwice(Child().Element("PW1"));
  EXPECT_TRUE(lesson->pickerModal->object->ActiveSelf());
}

TEST_F(PagedLesson, DoubleTapOutsideThePickerClosesItButDoesntLeaveTheLesson) {
  OpenPage(R"("pickerWheels":[{"fontSize":60,"rightOptions":"4","wrongOptions":"3"}])");
  app.Tap(Child().Element("PW1"));
  app.Wait(0.5);
  const Vec2 backButton = screen->object->Find("header/backButton")->CanvasCentre();  // behind the open picker
  app.Tap(backButton);
  app.Wait(0.15);
  app.Tap(backButton);
  ASSERT_TRUE(lesson) << "the child has left the lesson, and its stars are lost";
  EXPECT_FALSE(lesson->pickerModal->object->ActiveSelf());
}

TEST_F(PagedLesson, FeedbackFormSendsOnceWithoutWaitingForTheReply) {
  const std::string operation = BuildSettings::Instance->topicFeedback;
  OpenForm();
  const char* invalidReply = "<html>";  // doesn't matter, because nothing uses the reply
  backend.server.AnswerNext("POST", "/api/" + operation, {.body = invalidReply});
  app.PictureInAllShapes("lesson-form");
  app.Tap("rating3");
  app.Settle();
  app.Tap("messageButton");
  app.Type("Fun");
  app.Settle();

  const auto form = screen->conceptFeedbackView;
  form->primaryButton->button->Press();
  form->secondaryButton->button->Press();
  EXPECT_TRUE(SceneParameters::sceneLoading);
  app.Wait(1);
  EXPECT_EQ(Scenes::Active(), "Questions");

  auto sent = backend.server.Requests();
  std::erase_if(sent, [&](const HttpRequest& request) { return !request.path.contains(operation); });
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_THAT(sent[0].body,
              testing::AllOf(testing::HasSubstr(R"("rating": 3)"), testing::HasSubstr(std::string(noHintsUsed) + "Fun"),
                             testing::HasSubstr("Paged")));
}

TEST_F(PagedLesson, BlockedWordsAreNeverSent) {
  OpenForm();
  const auto form = screen->conceptFeedbackView;
  const std::string word = *form->dictionaries->badWords.begin();
  app.Tap("messageButton");
  app.Type("you " + word);
  app.Settle();
  EXPECT_FALSE(form->primaryButton->Interactable());
  app.PictureInAllShapes("lesson-form-blocked");

  const auto skipButton = form->secondaryButton;  // sends the form without the message
  app.Tap(skipButton);
  app.Wait(1);
  EXPECT_EQ(Scenes::Active(), "Questions");
  const std::string emptyMessage = fmt::format("\"{}\"", noHintsUsed);
  EXPECT_THAT(backend.server.Requests().back().body, testing::HasSubstr(emptyMessage));
}

class PagedSpellingLesson : public PagedFixture {
 protected:
  PagedSpellingLesson() : PagedFixture("spell") {}
};

// The same lesson comes before each quarter of the words, so the child is only asked for feedback in the first. Added
// words have quarters of their own, and here, the child is still in their first.
TEST_F(PagedSpellingLesson, FeedbackIsAskedInTheFirstQuarterOfAddedWords) {
  CurrentStateManager::SetJsonProperty(StateKeys::currentQuarter, 2);
  Open(R"({"pages":[{"boxes":[{}]}]})", "addedExtra");
  app.Tap("nextButton");
  EXPECT_TRUE(screen->conceptFeedbackView->object->ActiveSelf());
}

TEST_F(PagedSpellingLesson, DoubleTapInTheSecondQuarterLeavesOnceWithoutAskingForFeedback) {
  CurrentStateManager::SetJsonProperty(StateKeys::currentQuarter, 2);
  Open(R"({"pages":[{"boxes":[{}]}]})", "words");
  int loads = 0;
  const auto loader = std::exchange(SceneParameters::loader, [&](const std::string&) {
    ++loads;
    SceneParameters::sceneLoading = false;
  });
  app.Tap("nextButton");
  app.Tap("nextButton");
  SceneParameters::loader = loader;
  EXPECT_EQ(loads, 1);
  EXPECT_EQ(SceneParameters::viewToShow, "AnimatingConceptStars");
}
