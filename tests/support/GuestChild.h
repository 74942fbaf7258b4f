// Drives the real app as a guest would, from the first screen through to the exercises.
#pragma once

#include "concepts/LessonPlayer.h"
#include "exercise/PlayingChild.h"
#include "learningzone/LearningZone.h"
#include "learningzone/path/LZUpcomingExercise.h"
#include "login/LoginTest.h"
#include "ui/buttons/CTAButton.h"

class GuestChild : public LoginTest {
 protected:
  std::string product;
  int birthYear = 2019;  // born in April; the tests run in March 2026
  int table = 2;         // the times table that the child chooses
  struct Family {
    std::string child = "mia", parent = "jo", lastName = "moss";
  } family;

  virtual bool KnowsAnswer(const Question& question) = 0;  // if it returns false, the child's first answer is wrong
  virtual void Picture(const std::string& name) {}

  void TapAndWait(const std::string& name) {
    Tap(name);
    WaitForLoad();
  }

  void GetStarted() {
    Open(product);
    Picture("first-screen");
    Tap("getStartedButton");
    if (product == "maths") {
      Picture("region");
      Next();
    }
    Picture("curriculum");
    Next();
    WaitForLoad();
  }

  // --- With a backend
  void FillInSignUp() {
    Picture("sign-up-child");
    TypeInto("createChildView/form/content/firstNameInput", family.child);
    Next();
    Picture("sign-up-parent");
    TypeInto("createParentView/form/content/names/firstNameInput", family.parent);
    TypeInto("createParentView/form/content/names/lastNameInput", family.lastName);
    Next();
    TypeInto("createParentOptionsView/form/content/account/emailInput", "jo@no-such-host.example");
    TypeInto("createParentOptionsView/form/content/account/passwordInput", "Otters-42");
    Tap("termsAgreementToggle/box");
    Picture("sign-up-account");
    Next();
    WaitForLoad();
    Picture("signed-up");
  }
  void OpenSettings() {
    Tap("mainMenuButton");
    Tap("settingsMenuButton");
    app->Wait(1);
  }
  void PickFirstChild() {
    Picture("family");
    TapAndWait("studentTilesView/form/tilesScroll/tilesContent/StudentTile/button");
  }

  // --- In the learning zone
  Ref<LearningZone> Zone() { return Stage::Scene().GetInSubtree<LearningZone>(); }
  std::vector<std::string> OfferedExercises() {
    std::vector<std::string> names;
    for (const Ref<SceneObject>& node : Zone()->availableExercises) {
      names.push_back(node->Get<LZUpcomingExercise>()->exercise.Name());
    }
    return names;
  }
  size_t CompletedExerciseCount() {
    auto isExercise = [](const Ref<SceneObject>& node) { return bool(node->Get<LearningZoneActivity>()); };
    return size_t(std::ranges::count_if(Zone()->completedExercises, isExercise));
  }
  void TapNode(const std::string& exercise) {
    for (const Ref<SceneObject>& node : Zone()->availableExercises) {
      if (node->Get<LZUpcomingExercise>()->exercise.Name() != exercise) continue;
      app->TapAt(node->Position());
      app->Wait(1);
      return;
    }
    FAIL() << exercise << " is not offered";
  }
  // Goes on to the tour's next step, or closes a notice. Returns false if nothing covers the path.
  bool CloseNextNotice() {
    const Ref<LearningZone> zone = Zone();
    if (zone->walkthrough->object->IsActive()) {
      Picture("tour");
      Tap("walkthrough/tooltip/nextButton");
    } else if (zone->streakSaverModal->object->IsActive()) {
      Tap("streakSaverModal/modal/closeButton");
    } else if (zone->targetOverviewPopup->object->IsActive()) {
      Tap("targetOverviewPopup/modal/closeButton");
    } else if (zone->choiceModal->object->IsActive()) {
      Tap("LearnView/choiceModal/modal/buttons/primaryButton");
    } else if (zone->okPopup->object->IsActive()) {
      app->TapAt(zone->okPopup->okButton->object->Position());
    } else {
      return false;
    }
    return true;
  }
  // Follows the tour of the first visits as far as it goes, and closes the day's notices.
  void FollowTour() {
    constexpr int maxSteps = 12, maxVainSteps = 2;
    int vainSteps = 0;  // steps that found nothing to close
    for (int step = 0; step < maxSteps && vainSteps < maxVainSteps; ++step) {
      app->Wait(2);
      const bool hasClosedNotice = CloseNextNotice();
      if (!hasClosedNotice) ++vainSteps;
    }
    if (app->Find("drawer")->IsActive()) {  // the last step opens the menu
      Picture("menu");
      Tap("MainMenu/overlayButton");
    }
  }

  void EnterBirthDate() {
    if (!app->Find("calibrationDateOfBirthPopup")->IsActive()) return;  // the school has already provided it
    Picture("birth-date");
    Tap("openPicker");
    Picture("years");
    constexpr int firstYearInList = 2012;
    Tap(fmt::format("year{}", birthYear - firstYearInList));
    Picture("months");
    Tap("month3");
    Picture("birth-date-entered");
    Tap("calibrationDateOfBirthPopup/modal/buttons/primaryButton");
  }
  void ConfirmIntroduction() {
    Picture("introduction");
    Tap("baselineIntroPopup/content/buttons/primaryButton");
  }
  void EnterPlacement() {
    ConfirmIntroduction();
    EnterBirthDate();
    Tap("segment4");
    Picture("confidence");
    TapAndWait("calibrationConfidencePopup/modal/buttons/primaryButton");
    // This must be saved by now, or a child who leaves here would be asked again.
    EXPECT_EQ(Saved()["universal"]["dateOfBirth"], State::currentState["universal"]["dateOfBirth"]);
    EXPECT_EQ(Saved()[product]["assessmentData"], State::currentState[product]["assessmentData"]);
  }
  void RateTables() {
    EnterBirthDate();
    for (int page = 0; page < 3; ++page) {
      Picture("tables");
      Tap("turning/nextButton");
      app->Wait(0.5);
    }
    TapAndWait("turning/confirmButton");
  }

  // --- In an exercise
  // Answers each question. After a mistake, the second try is right. If the child plays the exercise a second time,
  // they know all answers.
  void Play(bool isSecondTime = false) {
    ASSERT_EQ(Scenes::Active(), "Questions");
    constexpr int maxQuestions = 60;
    for (int count = 0; count < maxQuestions && Scenes::Active() == "Questions"; ++count) {
      const Ref<ExerciseManager> screen = Stage::Scene().GetInSubtree<ExerciseManager>();
      const Question question = screen->questionData;
      SCOPED_TRACE(fmt::format("question {}: {}", question.id, question.question_type));
      const int index = screen->questionIndex;
      auto isStillThere = [&] { return screen && screen->questionIndex == index; };  // the last one closes the screen

      Picture("question-" + question.question_type);
      const bool knowsAnswer = isSecondTime || KnowsAnswer(question);
      AnswerQuestion(*screen, /*rightly=*/knowsAnswer);
      if (isStillThere()) {
        Picture("second-try");
        AnswerQuestion(*screen, /*rightly=*/true);
      }
      ASSERT_FALSE(isStillThere()) << question.question << " " << question.a;
    }
    WaitForLoad();
  }
  // Also answers rightly if the question style doesn't allow mistakes.
  void AnswerQuestion(const ExerciseManager& screen, bool rightly) {
    PlayingChild child(*app, PlayingChild::Hands::Finger);
    const bool hasMadeMistake = !rightly && child.AnswerWrong(screen);
    if (!hasMadeMistake) child.AnswerRight(screen);
    app->Wait(2.5);
  }
  bool CanPress(const std::string& button) { return app->Get<CTAButton>(button)->Interactable(); }
  void ImproveScore() {
    Tap("improveScore");
    TapAndWait("noticeModal/modal/buttons/primaryButton");
    Play(/*isSecondTime=*/true);
  }
  void CollectStars() {
    Picture("results");
    if (Scenes::Active() == "ResultsBaseline") Tap("rating3");
    else if (!CanPress("collectStars")) ASSERT_NO_FATAL_FAILURE(ImproveScore());
    // This must be saved by now, because many children close the app here. If it were missing, their next day would
    // start with a welcome back and the placement test.
    const char* lastWork = "lastExerciseCompletedTimestamp";
    EXPECT_EQ(Saved()[product][lastWork], State::currentState[product][lastWork]);
    Tap("collectStars");
    app->Wait(1);
    Picture("stars");
    for (int i = 0; i < 10 && Scenes::Active() != "MainMenu"; ++i) app->Wait(1);
    WaitForLoad();
    ASSERT_EQ(Scenes::Active(), "MainMenu");
  }
  void StartFromIntro() {
    ASSERT_EQ(Scenes::Active(), "ExerciseIntro");
    app->Wait(1);
    Picture("intro");
    if (product == "tables") return StartTable();

    const std::string startButton = "exerciseView/card/buttons/primaryButton";
    const std::string practiceButton = "exerciseView/card/buttons/secondaryButton";
    // New words must be practised before their test opens.
    TapAndWait(CanPress(startButton) ? startButton : practiceButton);
  }
  // Starts the child's table, or the next one that isn't mastered, because mastered tables are locked.
  void StartTable() {
    constexpr int tableCount = 12;
    auto button = [this] { return fmt::format("learnView/card/tablesSelection/{}", table); };
    for (int tries = 0; tries < tableCount && !app->Get<Button>(button())->IsPressable(); ++tries) {
      table = table % tableCount + 1;
    }
    TapAndWait(button());
  }
  void DoPlacement() {
    TapNode("assessment");
    EnterPlacement();
    for (int round = 0; round < 5 && !HasFatalFailure(); ++round) {
      Play();
      CollectStars();
      Picture("zone");
      if (State::IsAssessmentDone()) return;
      FollowTour();
      TapNode("assessment");
      WaitForLoad();
      StartFromIntro();
    }
    FAIL() << "the placement test doesn't end";
  }
  void DoFirstTable() {
    TapNode("learn");
    RateTables();
    ASSERT_NO_FATAL_FAILURE(StartFromIntro());
    ASSERT_NO_FATAL_FAILURE(Play());
    ASSERT_NO_FATAL_FAILURE(CollectStars());
  }
  // Opens an exercise up to its first question.
  void OpenExercise(const std::string& exercise) {
    ASSERT_NO_FATAL_FAILURE(TapNode(exercise));
    WaitForLoad();
    if (Scenes::Active() == "Questions") return;  // the child has already done the lesson
    // A scrolling lesson replaces the intro screen.
    if (!LessonPlayer::IsInLesson()) ASSERT_NO_FATAL_FAILURE(StartFromIntro());
    if (LessonPlayer::IsInLesson()) {
      Picture("lesson");
      LessonPlayer::Play({*app});
    }
    WaitForLoad();
  }
  void DoExercise(const std::string& exercise) {
    ASSERT_NO_FATAL_FAILURE(OpenExercise(exercise));
    ASSERT_NO_FATAL_FAILURE(Play());
    CollectStars();
  }
};
