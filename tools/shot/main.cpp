// Takes pictures of the app's screens, for developers.
#include <cstdio>

#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "program/Arguments.h"
#include "shot/AllSizes.h"
#include "shot/DemoVisit.h"
#include "shot/LessonSheet.h"
#include "shot/QuestionSheet.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "support/TemporaryFolder.h"

namespace {
constexpr char help[] =
    R"(Takes a picture of a screen of the real app, without a display, and prints what the screen check finds on it:
  shot --demo --sizes all --do "wait 6; tap mainMenuButton; settle" out.png
  shot --state '{"points":500,"universal":{"countryCode":"usa"}}' --date 2026-12-24 --do "wait 3" out.png

What it shows; without any of these, the app's start
  --scene NAME      a scene from src/core/ProductScenes.h, without its folder. ExerciseIntro also needs --exercise KIND
  --template NAME   one layout alone: ui/OkPopup
  --style CODE      a question style with its first sample, or with --sample N
  --questions IDS   shipped questions, such as 1076001,1076002, on one sheet. With --do, opens them to play
  --lesson NAME     a whole sample lesson, or a concept's lesson by its ID, on one sheet. With --do, opens it to play
  --try YEAR        five questions from a school year, for a visitor
  --preview ID      a concept's lesson as a grown-up sees it
  --demo            the main menu, online, as the first child of content/demo.txt or as --child lee9
  --state JSON      the main menu, after adding these members to the child's document. Those outside a section go into
                    the product's own
How
  --product NAME    maths, english, tables or spell; --dev adds the developers' switches
  --size 1280x727   sets the window's size. --sizes all shows the usual, narrow and wide windows side by side
  --date DAY        sets the clock
  --data FOLDER     uses this data folder instead of a copy of this device's own
  --layouts FOLDER  uses layout files from this folder, such as src, instead of the packaged ones
  --do STEPS        does what a child would do before the picture is taken

Steps: wait SECONDS, settle, tap PLACE, drag PLACE PLACE, press PLACE, move PLACE, release, stroke PLACE PLACE …,
throw PLACE X,Y (units per second), pinch PLACE GAP GAP, type TEXT, key NAME, show NAME, hide NAME, picture FILE.
A PLACE is an object's name or path, or X,Y on the canvas. The exit code is 1 if a step fails or an error is logged.
)";

bool hasFailed = false;

const char* PrefixOf(Log::Level level) {
  if (level == Log::Level::Error) return "error: ";
  if (level == Log::Level::Warning) return "warning: ";
  return "";
}

void WatchLog() {
  Log::SetSink([](Log::Level level, const std::string& line) {
    if (level == Log::Level::Error) hasFailed = true;
    std::fprintf(stderr, "%s%s\n", PrefixOf(level), line.c_str());
  });
}

void SetState(const Json& state) {
  for (const auto& [name, value] : state.Members()) {
    Json section = CurrentStateManager::currentState[name];
    const bool isSection = value.IsObject() && section.IsObject();
    if (isSection) {
      for (const auto& [member, inner] : value.Members()) section.Set(member, inner);
    } else {
      CurrentStateManager::SetJsonProperty(name, value, productSection);
    }
  }
}

void SetDate(const std::string& text) {
  const bool isOnlyDay = text.size() == 10;
  const std::optional<DateTime> date = ParseDateTime(isOnlyDay ? text + " 15:00:00" : text);
  if (!date) throw std::runtime_error("--date needs a value such as 2026-12-24");
  Clock::SetUtc(*date);
}

// Returns the scene that the app opens by itself. Returns an empty name if it should only sign the child in.
std::string FirstScene(const Arguments& arguments, const std::string& usualScene) {
  const bool isDemo = !arguments.Get("demo").empty();
  const bool namesScene = !arguments.Get("scene").empty();
  if (isDemo && !namesScene) return "MainMenu";

  const bool showsQuestions = !arguments.Get("questions").empty();
  if (showsQuestions) return "";  // OpenQuestions or SaveQuestionSheet opens their scene later

  const bool changesState = !arguments.Get("state").empty();
  if (changesState && usualScene == "Splash") return "MainMenu";  // the splash screen wouldn't call `whenSignedIn`
  return usualScene;
}

AppOptions ReadShotOptions(const Arguments& arguments) {
  AppOptions options = ReadAppOptions(arguments);
  options.window = Window::Kind::Offscreen;
  options.moreScenes = {{"Gallery", "gallery/Gallery"}};

  const std::string stateText = arguments.Get("state");
  if (!stateText.empty()) {
    const Json state = Json::Parse(stateText);
    if (!state.IsObject()) throw std::runtime_error("--state needs a value such as {\"points\":500}");
    options.whenSignedIn = [state] { SetState(state); };
  }

  options.firstScene = FirstScene(arguments, options.firstScene);
  return options;
}

// Sets up what the app finds when it starts: the date, the exercise for its first scene, and the demo's children.
void PrepareStart(const Arguments& arguments) {
  const std::string exercise = arguments.Get("exercise");
  if (!exercise.empty()) ParseFieldValue(exercise, SceneParameters::exercise);
  const std::string date = arguments.Get("date");
  if (!date.empty()) SetDate(date);
  const bool isDemo = !arguments.Get("demo").empty();
  if (isDemo) Demo::Fill(DemoVisit::filledFolder);
}

void ShowTemplate(ShotHand& hand, const std::string& name) {
  constexpr float canvasUnitsPerWorldUnit = 100;  // as in most scenes

  hand.Wait(5);  // until the app has started, and its loading overlay has gone
  Stage::SetScene(nullptr, canvasUnitsPerWorldUnit);
  Instantiate({name}, &Stage::Scene());
}

// Without steps, a lesson or questions go on a sheet. With steps, they are opened to play.
bool IsSheet(const Arguments& arguments) { return arguments.Get("do").empty(); }

// Shows what the arguments ask for, if the app's first scene isn't enough.
void OpenView(ShotHand& hand, const Arguments& arguments, bool isTrial) {
  hand.Frame();
  const std::string templateName = arguments.Get("template");
  if (!templateName.empty()) ShowTemplate(hand, templateName);
  hand.Wait(isTrial ? 2 : 0.1);  // a sample question or a lesson takes a moment to appear

  const std::string questions = arguments.Get("questions");
  if (!questions.empty() && !IsSheet(arguments)) OpenQuestions(hand, questions);
}

void SaveView(ShotHand& hand, Application& app, const Arguments& arguments, const ShotHand::FileOfPicture& fileOf) {
  const std::string& file = arguments.rest[0];
  const std::string questions = arguments.Get("questions");
  const bool isLesson = !arguments.Get("lesson").empty();
  if (IsSheet(arguments) && isLesson) SaveLessonSheet(hand, app, fileOf(file));
  else if (IsSheet(arguments) && !questions.empty()) SaveQuestionSheet(hand, app, questions, fileOf(file));
  else hand.Save(file);
}

bool ShootOnce(const Arguments& arguments, AppOptions options, const ShotHand::FileOfPicture& fileOf) try {
  std::optional<DemoVisit> demo;
  if (!arguments.Get("demo").empty()) demo.emplace(options, arguments.Get("child"));
  const auto app = StartApp(options);
  app->DrawOnlyForScreenshots();
  ShotHand hand(*app, fileOf);

  OpenView(hand, arguments, options.trial.has_value());
  hand.Do(arguments.Get("do"));
  const bool namesFile = !arguments.rest.empty();  // otherwise, the steps have taken all the pictures
  if (namesFile) SaveView(hand, *app, arguments, fileOf);
  return !hasFailed;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return false;
}
}  // namespace

int main(int count, char** words) try {
  WatchLog();
  const Arguments arguments(count, words, help, 1);
  const bool namesPicture = !arguments.rest.empty() || arguments.Get("do").contains("picture ");
  if (!namesPicture) Arguments::ExitWithHelp("Which file should the picture be written to?", help);
  AppOptions options = ReadShotOptions(arguments);
  PrepareStart(arguments);
  const TemporaryFolder scratch;
  const Shoot shoot = std::bind_front(ShootOnce, arguments);

  const std::string sizes = arguments.Get("sizes");
  if (sizes == "all") return ShootAllSizes(options, scratch.path, shoot) ? 0 : 1;
  if (!sizes.empty()) throw std::runtime_error("--sizes needs the value all");
  // Uses a copy, so that a real child on this device keeps their own stars and days.
  if (options.dataFolder.empty()) UseCopyOfData(options, scratch.path / "data");
  return shoot(options, std::identity()) ? 0 : 1;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
