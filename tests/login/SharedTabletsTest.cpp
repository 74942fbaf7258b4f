// Four pupils share two tablets for some days. What they do is random, but the same in every run. Each pupil must find
// their own work, and the backend must get every exercise once, from the right pupil.
#include <random>

#include "data/QuestionDAO.h"
#include "exercise/results/ResultsManager.h"
#include "flow/AppDelegate.h"
#include "flow/session/Logout.h"
#include "login/LoginTest.h"
#include "login/signin/LoginStudent.h"
#include "scheduling/today/LearningZoneManager.h"
#include "services/Service.h"
#include "support/Finish.h"

class SharedTablets : public LoginTest {
 protected:
  struct Pupil {
    int id;
    std::string username, password;
    int stars;        // the totals start 1000 apart, so that each shows whose it is
    int tablet = -1;  // the tablet that the pupil used last, which has all their work
    bool isSent = true;
    std::set<std::string> exercises = {};  // by date
    std::set<int> homework = {};           // IDs of open homework
  };
  Pupil pupils[4] = {{104, "kim8", "plums", 1000},
                     {102, "ann8", "figs", 2000},
                     {103, "bo8", "dates", 3000},
                     {107, "dot8", "pears", 4000}};
  Pupil* present = nullptr;  // who is signed in
  int tablet = 0, lastHomework = 500;
  bool isOnline = true;

  void Begin() {
    GoOnline();
    for (const Pupil& pupil : pupils) {
      Json section = Json::Object({{"assessmentDone", true}, {"kelvraAge", "7"}, {"totalStarsEarned", pupil.stars}});
      const Json universal = Json::Object({{"countryCode", "eng"}});
      backend->SetState(pupil.id, Json::Object({{"universal", universal}, {"english", section}}).Write());
    }
    Open("english");
  }

  // --- Actions
  void SignOut() {
    Stage::Scene().GetInSubtree<Logout>()->ProceedWithLogout();
    WaitForLoad();
    present = nullptr;
    Check();
  }
  void SignIn(Pupil& pupil) {
    // If only the other tablet has all of the pupil's work, don't sign in here, or the work would be split in two.
    const bool hasAllWorkHere = pupil.tablet == tablet || (isOnline && pupil.isSent);
    if (!hasAllWorkHere) return;

    if (present) SignOut();
    const auto login = Stage::Scene().GetInSubtree<LoginStudent>(true);
    login->studentLoginView->Show(false);
    login->username->inputField->SetText(pupil.username);
    login->password->inputField->SetText(pupil.password);
    login->StudentLoginOnClick();
    app->UseLongFrames();
    app->Wait(1);
    if (!isOnline) login->choiceModal->PrimaryButtonPressed();
    WaitForLoad();
    ASSERT_EQ(Scenes::Active(), "MainMenu") << pupil.username;
    present = &pupil;
    pupil.tablet = tablet;
    pupil.isSent = isOnline;
  }
  // Finishes an exercise with five stars, which is homework if there's any.
  void Work() {
    const std::vector<AddedExtra> homework = Finish(LearningZoneManager::GetAssignments());
    SceneParameters::Parameters exercise = {.conceptId = AnyConcept(), .exercise = "xADay"};
    if (!homework.empty()) {
      exercise.exercise = "addedExtra";
      exercise.assignmentId = homework[0].id;
      present->homework.erase(homework[0].id);
    }
    exercise.questions = Finish(QuestionDAO::Instance->GetQuestionsFromConceptId(exercise.conceptId, 1, 5));
    for (const Question& question : exercise.questions)
      exercise.responses.push_back({.attempts = {{.correct = true, .exerciseAttempt = 1}}, .question = question});
    SceneParameters::LoadScene("Results", exercise);
    WaitForLoad();

    present->stars += 5;
    present->exercises.insert(SceneParameters::previousExerciseAttemptDate);
    present->isSent = isOnline;
    Stage::Scene().GetInSubtree<ResultsManager>()->CollectStarsPressed();
    app->Wait(6);
    WaitForLoad();
  }
  static int AnyConcept() { return Finish(QuestionDAO::Instance->GetAllConceptIdsAndKelvraAgesWithColumns())[0].id; }
  void SetHomework(Pupil& pupil) {
    ++lastHomework;
    const Services::Assignment homework{lastHomework, pupil.id, 2, AnyConcept(), 3, "2026-03-01 00:00:00"};
    backend->Service().Change([&](Database& store) { store.Insert(homework); });
    pupil.homework.insert(homework.id);
  }
  void SwitchNetwork() {
    isOnline = !isOnline;
    if (isOnline) backend->server.SwitchOn();
    else backend->server.SwitchOff();
    AppDelegate::Instance->CheckInternetConnection();
    app->Wait(1);
  }
  void TakeOtherTablet() {
    present = nullptr;
    TakeOtherDevice();
    tablet = 1 - tablet;
    Clock::Skip(std::chrono::hours(7));
    Open("english");
  }

  // --- Checks
  void Check() {
    constexpr int nobody = 0;
    const int signedInId = UserManager::student ? UserManager::student->id : nobody;
    ASSERT_EQ(signedInId, present ? present->id : nobody);
    if (!present) return;
    EXPECT_EQ(State::GetJsonProperty(StateKeys::totalStarsEarned), present->stars);
    for (const AddedExtra& assignment : Finish(LearningZoneManager::GetAssignments()))
      EXPECT_TRUE(present->homework.contains(assignment.id));
  }
  void CheckBackend() {
    std::map<int, std::multiset<std::string>> exercisesByPupil;  // a multiset, so that duplicates are found
    backend->Service().Change([&](Database& store) {
      for (const auto& exercise : store.Rows<Services::StoredAttempt>(""))
        exercisesByPupil[exercise.child_id].insert(exercise.attempt_date);
    });
    for (const Pupil& pupil : pupils) {
      EXPECT_EQ(Json::Parse(backend->StateOf(pupil.id))["english"].Get("totalStarsEarned", 0), pupil.stars);
      EXPECT_TRUE(std::ranges::equal(exercisesByPupil[pupil.id], pupil.exercises)) << pupil.username;
    }
  }
};

TEST_F(SharedTablets, KeepTheWorkOfEachPupilApart) {
  Begin();
  std::mt19937 chance(3);
  for (int visit = 0; visit < 14 && !HasFailure(); ++visit) {
    SCOPED_TRACE(visit);
    Pupil& pupil = pupils[chance() % 4];
    switch (chance() % 6) {
      case 0: SwitchNetwork(); break;
      case 1: TakeOtherTablet(); break;
      case 2: SetHomework(pupil); break;
    }
    SignIn(pupil);
    if (present) Work();
    Check();
  }

  // Everyone signs in again where they worked last, so that all their work is sent.
  if (!isOnline) SwitchNetwork();
  for (int visitedTablets = 0; visitedTablets < 2; ++visitedTablets) {
    for (Pupil& pupil : pupils) {
      if (pupil.tablet == tablet) SignIn(pupil);
      app->Wait(20);  // exercises are sent one at a time
    }
    TakeOtherTablet();
  }
  CheckBackend();
}
