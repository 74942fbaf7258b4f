// Measures how long the child waits for the next question of each style, using its sample rows, and how long a frame
// takes while something is dragged, falls or is traced.
#include <set>

#include "Measure.h"
#include "app/SampleRows.h"
#include "engine/assets/Catalogue.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/storage/Files.h"
#include "exercise/ExerciseManager.h"

namespace {

// Shows a question of another style, which is followed by these rows.
Ref<ExerciseManager> ShowQuestionBefore(BenchedApp& app, std::vector<Question> rows) {
  rows.insert(rows.begin(), {.id = 1, .question = "Is 3 odd?", .question_type = "tf", .a = "true"});
  app.Load("Questions", {.questions = rows, .responses = std::vector(rows.size(), QuestionResponse{.grade = 1})});
  app.Wait(1);
  return Stage::Scene().GetInSubtree<ExerciseManager>();
}

void ShowNextQuestion(BenchedApp& app, ExerciseManager& screen) {
  const int indexBefore = screen.questionIndex;
  screen.LoadNextQuestion(indexBefore);
  const bool hasDrawn = app.Frame();
  const bool isNext = screen.questionStyle && screen.questionIndex != indexBefore;
  if (!hasDrawn || !isNext) throw std::runtime_error("the next question never appeared");
}

void NextQuestion(benchmark::State& state, const std::string& product, const std::vector<Question>& rows) {
  BenchedApp app(product);
  const Ref<ExerciseManager> screen = ShowQuestionBefore(app, rows);
  MeasureLongest(state, [&] { ShowNextQuestion(app, *screen); }, [&] { app.Wait(0.2); });
}

// In these styles, a caret blinks or things fall.
const std::set<std::string> livelyStyles = {"clockadd", "cursortype", "ddmc",       "dictation", "eqn",
                                            "fraction", "insertnl",   "inserttype", "lcwc",      "npop",
                                            "text",     "type",       "typete",     "wpop"};

void QuestionsAtRest(benchmark::State& state, const std::string& product) {
  BenchedApp app(product);
  std::set<std::string> done = livelyStyles;
  for (auto _ : state) {
    for (const Question& row : SampleRows::Load(product)) {
      const bool isNewStyle = done.insert(row.StyleCode()).second;
      if (!isNewStyle) continue;
      ShowNextQuestion(app, *ShowQuestionBefore(app, {row}));
      state.counters["pictures"].value += app.PicturesAtRest();
    }
  }
}

const Question sixLetters = {.question = "Trace the word.", .question_type = "tracing", .a = "bridge"};

struct Motion {
  Question row;
  // Name of the object that a finger drags, in the direction in which the object points. Empty if things move by
  // themselves.
  std::string dragged;
  double secondsBefore = 1;
};

const Motion motions[] = {
    {{.question_type = "dd", .a = "3", .b = "20"}, "fruit0"},
    {{.question_type = "ddmc", .a = "18", .b = "20", .c = "19|18", .d = "1"}, "", 0},
    {{.question_type = "jigsaw", .a = "#farm", .b = "3"}, "Piece0"},
    {{.question_type = "cursor", .a = "Yes{/,} it is raining{/.}"}, "Tile0"},
    {{.question_type = "npop", .a = "2|4|6", .b = "1|3"}, "", 10},
    {sixLetters, "arrow"},
};

void FrameOfStyle(benchmark::State& state, const Motion& motion) {
  BenchedApp app;
  ShowNextQuestion(app, *ShowQuestionBefore(app, {motion.row}));  // at first, any fruit is still on the tree
  app.Wait(motion.secondsBefore);

  const bool moveByThemselves = motion.dragged.empty();
  if (moveByThemselves) return MeasureFrames(state, app, [](int) {});

  const Ref<SceneObject> dragged = Stage::Find(motion.dragged);
  if (!dragged) return state.SkipWithError("there is nothing to drag");
  Vec2 finger = dragged->Position();
  Input::ReportPointerPressed(0, finger);
  MeasureFrames(state, app, [&](int) {
    // Goes down, but follows the arrow for tracing, which is drawn pointing down and turns along the letters.
    const Vec2 ahead = dragged->LocalToCanvas().Point({0, -6});
    finger += ahead - dragged->Position();
    Input::ReportPointerMoved(0, finger);
  });
}

void AddNextQuestion(const std::string& name, const std::string& product, const std::vector<Question>& rows) {
  benchmark::RegisterBenchmark(("NextQuestion/" + name).c_str(), NextQuestion, product, rows)
      ->Iterations(int(rows.size()));
}

}  // namespace

// Registers one benchmark for each code that has sample rows. The codes are only known once the catalogue is open.
void RegisterStyleBenchmarks() {
  Assets::Open(Files::ContentFolder());
  std::set<std::string> codes;
  for (const std::string& product : SampleRows::products) {
    for (const Question& row : SampleRows::Load(product)) {
      const std::string code = row.StyleCode();
      const bool isNewCode = codes.insert(code).second;
      if (isNewCode) AddNextQuestion(code, product, SampleRows::Load(product, code));
    }
  }
  AddNextQuestion("sixLettersToTrace", "english", {sixLetters});

  for (const char* product : {"maths", "english", "spell"})
    benchmark::RegisterBenchmark(fmt::format("PicturesAtRest/{}Questions", product).c_str(), QuestionsAtRest, product)
        ->Iterations(1);

  for (const Motion& motion : motions)
    benchmark::RegisterBenchmark(("FrameOfStyle/" + motion.row.question_type).c_str(), FrameOfStyle, motion)
        ->Iterations(50);
}
