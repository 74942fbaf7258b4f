// Creates a demo child's past. The app's own code chooses the questions and keeps stars, streaks, records and badges.
#include <algorithm>

#include "app/App.h"
#include "badges/BadgeManager.h"
#include "core/BuildSettings.h"
#include "demo/Demo.h"
#include "engine/scenes/Platform.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/Random.h"
#include "engine/values/culture/Culture.h"
#include "rewards/RewardKeys.h"
#include "rewards/wizard/Emporium.h"
#include "rewards/wizard/Wizard.h"
#include "scheduling/QuestionSchedulerManager.h"
#include "services/Call.h"
#include "state/ExerciseNames.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/ExerciseAttempt.h"
#include "state/progress/RecordManager.h"
#include "state/progress/StreakManager.h"
#include "state/progress/WorkRecordManager.h"
#include "support/Finish.h"
#include "travels/TravelRecord.h"
#include "travels/World.h"
#include "ui/tours/Walkthrough.h"

namespace {

using State = CurrentStateManager;
using Services::People;
using std::chrono::days, std::chrono::hours, std::chrono::minutes;

constexpr int daysInTheFeed = 10;
constexpr int maxExtraExercises = 8;  // keeps today's stars below the daily limit

// Returns how many days ago the child worked, earliest first: school weeks, and then the days of the streak.
std::vector<int> WorkingDays(const People::Child& child) {
  std::vector<int> workingDays;
  const int streak = std::max(1, child.streak);
  int ago = 0;
  for (int i = 0; i < child.daysOfWork; ++i) {
    const bool isBeforeWeekend = i >= streak && (i - streak) % 5 == 0;
    if (isBeforeWeekend) ago += 2;
    workingDays.push_back(ago);
    ++ago;
  }
  std::ranges::reverse(workingDays);
  return workingDays;
}

// Returns the exercise that a child did this many days ago. Only the last three weeks have new topics, so that a long
// past doesn't use up the curriculum.
ExerciseKind ExerciseOfDay(int ago) {
  const std::string product = State::GetProduct();
  if (product == "tables") return ExerciseNames::learn;
  if (product == "spell") {
    if (ago == 1) return ExerciseNames::wordsTest;
    return ago >= 2 && ago <= 4 ? ExerciseNames::words : ExerciseNames::revise;
  }
  const bool isDayOfNewTopic = ago < 21 && ago % 7 == 1;
  return isDayOfNewTopic ? ExerciseNames::newThisWeek : ExerciseNames::xADay;
}

Task<std::vector<Question>> QuestionsOf(ExerciseKind exercise) {
  if (exercise == ExerciseNames::learn) {
    constexpr int tables[] = {2, 10, 5, 3, 4, 8, 6};
    co_return co_await QuestionSchedulerManager::GetTimesTablesQuestions(tables[Random::Whole(0, std::size(tables))]);
  }

  // The scheduler has no exercise of its own for the test, so the demo's test asks all the new words.
  const bool isTest = exercise == ExerciseNames::wordsTest;
  const ExerciseKind scheduledKind = isTest ? ExerciseNames::words : exercise;
  const auto scheduled = co_await QuestionSchedulerManager::GetScheduledExerciseData(scheduledKind);
  co_return scheduled.questions;
}

// Returns the record of an exercise for the parents' pages.
Json AttemptOf(ExerciseKind exercise, const std::vector<QuestionResponse>& responses) {
  ExerciseAttempt attempt{.exercise_attempt = 1,
                          .exercise_type_id = exercise.Id(),
                          .attempt_date = Culture::Invariant().FormatDate(Clock::Local())};
  for (const QuestionResponse& response : responses) {
    attempt.question_attempts.push_back({.attempts = {{response.timeTaken, response.IsCorrectOnFirstAttempt(), {}}},
                                         .question_id = response.question->id});
  }
  return ToJson(attempt);
}

// Answers all the questions in an exercise. One answer in eight is wrong at first.
Task<Json> DoExercise(ExerciseKind exercise) {
  SceneParameters::LoadScene("", {.exercise = exercise});  // only stores the exercise, for the app's own code
  std::vector<QuestionResponse> responses;
  std::vector<Question> right;
  for (const Question& question : co_await QuestionsOf(exercise)) {
    const int secondsTaken = Random::Whole(4, 15);
    const int mistakes = Random::Whole(0, 8) == 0 ? 1 : 0;
    responses.push_back({.question = question, .timeTaken = secondsTaken, .grade = mistakes});
    if (responses.back().IsCorrectOnFirstAttempt()) right.push_back(question);
  }

  const int conceptId = SceneParameters::conceptId;  // set by the scheduler if the exercise is about one concept
  co_await WorkRecordManager::RecordExerciseInWorkRecords(exercise, int(right.size()), responses, right, conceptId);
  WorkRecordManager::FinaliseWorkRecordExercises();
  const auto lastWeeks = State::GetJsonPropertyList(StateKeys::workDuringWeek);
  State::SetJsonProperty(StateKeys::starsThisWeek, WorkRecordManager::StarsOfLastSevenDays(lastWeeks));
  State::SetJsonProperty(StateKeys::lastExerciseCompletedTimestamp, Clock::UnixSeconds());
  co_await BadgeManager::UpdateAllBadgesProgress();
  const Json attempt = AttemptOf(exercise, responses);
  Clock::Skip(minutes(1));  // because exercises are told apart by their time
  co_return attempt;
}

// Rates every times table as tricky, as a grown-up could in the app. So each table starts with its first question.
void RateTablesAsTricky() {
  const auto startQuestions = Util::LoadJson<QuestionSchedulerManager::TableThresholds>("ThresholdParametersTables", 0);
  const Json noAnswers = Json::Object({{"answered", 0}, {"correct", 0}});
  Json tables = Json::Object();
  for (int table = 1; table <= 12; ++table) {
    tables.Set(std::to_string(table), Json::Object({{"mastered", false},
                                                    {"locked", false},
                                                    {"question", startQuestions.trickyThreshold},
                                                    {"accuracyLearn", noAnswers},
                                                    {"accuracy60sLast", noAnswers},
                                                    {"accuracy60sPrev", noAnswers}}));
  }
  State::SetJsonProperty(StateKeys::timesTablesData, tables);
}

// Sets the records that some afternoons of games would leave behind.
Task<void> PlayGames(int daysOfWork) {
  const std::string product = State::GetProduct();
  // Returns a random number that is higher for children with more practice.
  const auto score = [&] { return 2 + Random::Whole(0, 4) + std::min(daysOfWork, 40) / 5; };
  if (product == "maths") {
    const std::pair<std::string, std::string> games[] = {{"cake", "bakery"}, {"bomb", "bomb"}, {"monkey", "monkey"}};
    for (const auto& [game, record] : games) {
      const int level = score();
      State::SetJsonProperty(game + "GamePlusHighestLevel", level, "maths");
      RecordManager::UpdateRecord(record + "GameLevel", level, false, "maths");
    }
  } else if (product == "english") {
    for (const char* game : {"XWords", "Wordsearch"}) State::UpdateStarsEarnedForGame(2 * score(), game);
    const int words = 2 * score();
    RecordManager::UpdateRecord("wordsearchMostWordsFoundTimed", words, false, "english");
    RecordManager::UpdateRecord("wordsearchMostStarsEarnedTimed", words / 5, false, "english");
  } else if (product == "tables") {
    RecordManager::UpdateRecord("best60Score", 8 + score(), false, "tables");
  } else {
    State::UpdateStarsEarnedForGame(2 * score(), "Spaceman");
    const int stars = score();
    RecordManager::UpdateRecord("muddleHighestPointsTimed", 5 * stars, false, "spell");
    RecordManager::UpdateRecord("muddleMostWordsFoundTimed", 2 * stars, false, "spell");
    RecordManager::UpdateRecord("muddleMostStarsEarnedTimed", stars, false, "spell");
  }
  co_await BadgeManager::UpdateAllBadgesProgress();
}

// Two products share a streak. If the days have already been played in the other one, removes the streak and the
// records that it has left here.
void RestartStreak() {
  State::RemoveJsonProperty(StreakManager::StreakKey(), "universal");
  State::RemoveJsonProperty("records", productSection);
}

// Puts the child where they are after the placement test and the first tour.
void SkipPlacement(const People::Child& child) {
  Walkthrough::MarkCompleted("learningZone");
  if (State::GetProduct() == "tables") return RateTablesAsTricky();
  State::SetJsonProperty(StateKeys::kelvraAge, Decimal(child.age));
  State::SetJsonProperty(StateKeys::assessmentDone, true);
  State::SetJsonProperty("baselineIntroductionShown", true, productSection);
}

// Marks the badges as seen by the child, so that only today's are still to be celebrated.
void MarkBadgesSeen() {
  auto entries = State::GetJsonPropertyList(StateKeys::badges);
  for (Json& entry : entries) entry.Remove("recentlyAchieved");
  State::SetJsonProperty(StateKeys::badges, entries);
}

// Starts at home, and adds one country for each week of work, with its first souvenir.
void Travel(const People::Child& child) {
  constexpr const char* route[] = {"UK",    "ireland", "france", "spain",  "italy",   "egypt",   "kenya",   "india",
                                   "china", "japan",   "russia", "poland", "germany", "denmark", "finland", "norway"};
  constexpr const char* pins[] = {"red", "green", "blue", "yellow", "purple", "orange"};
  const int count = std::min(1 + child.daysOfWork / 7, int(std::size(route)));
  const std::vector<SouvenirInformation> souvenirs = Travels::World::Load().souvenirs;
  Json visited = Json::Object();
  Json purchased = Json::Object();
  for (int i = 0; i < count; ++i) {
    const int weeksAgo = count - 1 - i;
    const int64_t date = ToUnixSeconds(Clock::Utc() - days(7 * weeksAgo));
    visited.Set(route[i], Json::Object({{"date", date}, {"pinColour", pins[i % std::size(pins)]}}));
    const auto souvenir = std::ranges::find(souvenirs, route[i], &SouvenirInformation::countryKey);
    if (souvenir != souvenirs.end()) purchased.Set(souvenir->key, 1);
  }

  State::SetJsonProperty(StateKeys::currentCountry, std::string(route[count - 1]));
  State::SetJsonProperty(StateKeys::countriesVisited, visited);
  State::SetJsonProperty("souvenirsPurchased", purchased, "english");
  for (const char* family : {"COUNTRIESVISITED", "SOUVENIRSPURCHASED"})
    Finish(BadgeManager::UpdateBadgeProgress(family));
}

// Buys these things and puts them on. `paints` has the colour of robot parts that have been painted.
void BuyAndWear(const std::vector<std::string>& things, const Json& paints = Json::Object()) {
  Json purchased = Json::Object();
  Json worn = Json::Object();
  for (const std::string& thing : things) {
    purchased.Set(thing, true);
    const bool isPaint = thing.ends_with("Paint");
    if (!isPaint) worn.Set(thing, paints.Has(thing) ? paints[thing] : Json(true));
  }
  State::SetJsonProperty(StateKeys::accessoriesPurchased, purchased);
  State::SetJsonProperty("accessoryIsOnScreen", worn, productSection);
}

// Gives the child a pet with accessories, or a complete robot after 100 days of work.
void GivePet(const People::Child& child) {
  static const std::pair<std::string, std::vector<std::string>> pets[] = {
      {"PetCat", {"topHat", "balloon", "football"}},        {"PetDragon", {"tiara", "guitar", "palmTreePotted"}},
      {"CoachOne", {"blackGlasses", "flag", "basketball"}}, {"PetDog", {"baseballCap", "medallion", "football"}},
      {"PetRabbit", {"redGlasses", "wand", "scooter"}},     {"PetPenguin", {"bobbleHat", "trumpet", "fish"}}};
  const auto& [pet, things] = pets[size_t(child.account.id) % std::size(pets)];
  const bool hasRobot = child.daysOfWork >= 100;
  State::SetJsonProperty(StateKeys::pet, hasRobot ? "RobotHeadOne" : pet);
  if (hasRobot) {
    constexpr int yellow = 3, aqua = 6, pink = 9;  // the indices of the paints
    State::SetJsonProperty("robotHeadColour", aqua, "maths");
    BuyAndWear(
        {"bodyParts1", "arms5", "arms6", "hands1", "hands2", "legs7", "legs8", "feet1", "feet2", "aquaPaint",
         "yellowPaint", "pinkPaint", "windupKey", "headphones", "football"},
        Json::Object({{"bodyParts1", yellow}, {"arms5", aqua}, {"arms6", aqua}, {"feet1", pink}, {"feet2", pink}}));
  } else {
    BuyAndWear(things);
  }
  for (const char* family : {"ROBOTBUILDER", "ACCESSORIESMATHS"}) Finish(BadgeManager::UpdateBadgeProgress(family));
}

void DressPanda() {
  const int level = State::GetJsonProperty(StateKeys::timesTablesLevel.In("tables"));
  BuyAndWear({level > 0 ? "yellowBelt" : "whiteBelt", "trainers", "stopwatch"});
  State::SetJsonProperty("pandaLastMessageShown", Clock::UnixSeconds(), "tables");
  Finish(BadgeManager::UpdateBadgeProgress("ACCESSORIESTABLES"));
}

// Gives the child a wizard that has changed every ten days of work, from C1 up to C11. To turn it into C2, the child
// has bought the potions A2 and B2 and mixed them, and so on. The child already has the potions for the next wizard.
void GiveWizard(const People::Child& child) {
  const int number = 1 + std::min(child.daysOfWork / 10, 10);
  const Wizard wizard = Wizard::FromKey("C" + std::to_string(number));
  std::vector<std::string> transformations;
  Json potions = Json::Object();
  const auto addPotionsFor = [&](int wizardNumber, int usesLeft) {
    for (const char* family : {"A", "B"}) potions.Set(family + std::to_string(wizardNumber), usesLeft);
  };
  for (int mixed = 2; mixed <= number; ++mixed) {
    transformations.push_back("C" + std::to_string(mixed));
    addPotionsFor(mixed, Emporium::usesPerPurchase - 1);
  }
  addPotionsFor(number + 1, Emporium::usesPerPurchase);

  Json things = Json::Object({{"cauldron", true}, {"wizardHat", true}});
  const bool hasBoughtStaff = child.daysOfWork >= 20;
  if (hasBoughtStaff) things.Set(wizard.staff, true);

  State::SetJsonProperty(StateKeys::currentWizard, wizard.key);
  State::SetJsonProperty("wizardsTransformedInto", transformations, "spell");
  State::SetJsonProperty("potionsOwned", potions, "spell");
  State::SetJsonProperty(StateKeys::potionsPurchasedCount, int(potions.Size()));
  State::SetJsonProperty(StateKeys::accessoriesPurchased.In("spell"), things);
  State::SetJsonProperty("accessoryIsOnScreen", things, "spell");
  State::SetJsonProperty("wizardLastMessageShown", Clock::UnixSeconds(), "spell");
}

class DaysOfChild {
 public:
  DaysOfChild(Services::Service& service, const People::Child& child, int productId, DateTime now, minutes zone)
      : service(service), child(child), productId(productId), now(now), zone(zone) {}

  void Play() {
    const std::vector<int> workingDays = WorkingDays(child);
    if (workingDays.empty()) return;

    GoToDay(workingDays.front());
    Demo::SignIn(service, child.account.username);
    RestartStreak();
    SkipPlacement(child);
    if (State::GetProduct() == "spell") GiveWizard(child);
    Finish(BadgeManager::CreateAllRequiredBadgeEntries());

    const int dayOfGames = workingDays[workingDays.size() / 2];
    for (int ago : workingDays) {
      PlayDay(ago);
      if (ago == dayOfGames) Finish(PlayGames(child.daysOfWork));
      if (ago > 0 && ago <= daysInTheFeed) Save();
    }
    ReachTarget();

    if (State::GetProduct() == "english") Travel(child);
    if (State::GetProduct() == "maths") GivePet(child);
    if (State::GetProduct() == "tables") DressPanda();
    State::SetJsonProperty(StateKeys::points, child.starsToSpend);
    Save();
  }

 private:
  void PlayDay(int ago) {
    GoToDay(ago);
    MarkBadgesSeen();
    const Json attempt = Finish(DoExercise(ExerciseOfDay(ago)));
    if (ago < 28) SendAttempt(attempt);
  }

  // Friends and games are only open to children who are on target.
  void ReachTarget() {
    for (int extra = 0; extra < maxExtraExercises; ++extra) {
      const int missingStars = Finish(State::StarsRequiredToReachGreenZone());
      if (missingStars <= 0) return;
      SendAttempt(Finish(DoExercise(ExerciseOfDay(0))));
    }
  }

  // Sets the clock to after school on that day, or to a few minutes ago if that's still to come today.
  void GoToDay(int ago) {
    const DateTime day = StartOfDay(now) - days(ago);
    const DateTime afterSchool = day + hours(16) + minutes(Random::Whole(0, 100));
    const DateTime latest = std::max(day, now - minutes(20));
    const DateTime time = std::min(afterSchool, latest);
    Clock::SetUtc(time - zone);
    Clock::SetTimeZone(zone);
  }

  void Save() { Send("updatestudent", {"current_state", State::currentState.Write()}); }
  void SendAttempt(const Json& attempt) { Send("recordexerciseattempt", {"exercise", attempt}); }

  void Send(const std::string& operation, const std::pair<std::string_view, Json>& member) {
    const Json request = Json::Object(
        {{"user_id", child.account.id}, {"api_token", child.account.token}, {"product_id", productId}, member});
    const Services::Answer answer = service.Respond({.path = "/api/" + operation, .body = request.Write()});
    const bool isAccepted = answer.status == 200 && !Json::Parse(answer.body).Get("error", true);
    if (!isAccepted) throw std::runtime_error(answer.body);
  }

  Services::Service& service;
  const People::Child& child;
  int productId;
  DateTime now;
  minutes zone;
};

}  // namespace

void Demo::PlayDaysInRunningApp(Services::Service& service, const People& people) {
  const DateTime now = Clock::Local();
  const auto zone = std::chrono::round<minutes>(now - UtcToDateTime(Clock::Utc()));
  for (const People::Child& child : people.children)
    DaysOfChild(service, child, BuildSettings::Instance->productId, now, zone).Play();
}

void Demo::PlayDays(Services::Service& service, const People& people, int productId,
                    const std::filesystem::path& device) {
  static std::string firstError;  // outlives this call, because the log keeps the function that writes to it
  Log::SetSink([](Log::Level level, const std::string& line) {
    if (level == Log::Level::Error && firstError.empty()) firstError = line;
  });
  Random::Seed(productId);
  // Keeps the app offline, because the demo sends the saves straight to the service.
  Platform::OverrideReachability(Platform::Reachability::None);
  bool hasStarted = false;
  const auto app = StartApp({.product = Services::products.at(productId - 1).section,
                             .dataFolder = device,
                             .firstScene = "",
                             .window = Window::Kind::NoDrawing,
                             .whenSignedIn = [&] { hasStarted = true; }});
  for (int frame = 0; frame < 600 && !hasStarted; ++frame) app->RunFrame(1 / 60.0);
  if (!hasStarted) throw std::runtime_error("The app does not start.");

  PlayDaysInRunningApp(service, people);
  if (!firstError.empty()) throw std::runtime_error(firstError);
}
