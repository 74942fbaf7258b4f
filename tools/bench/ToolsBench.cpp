// Measures the question screen's help and tools: how long they take to open, and how long a frame takes while
// they're in use.
#include <cmath>

#include "Measure.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "exercise/ExerciseManager.h"
#include "exercise/tools/Toolbar.h"
#include "ui/shapes/DrawingSheet.h"

namespace {

struct QuestionWithTools {
  BenchedApp app;
  Ref<ExerciseManager> screen;
  Ref<Toolbar> tools;

  QuestionWithTools() {
    Question question{.id = 1, .question = "What is 3 + 4?", .question_type = "eqn", .a = "7"};
    question.hint = "#array_2_5 Count on.";
    app.Open("Questions", {.questions = {question}});
    screen = Stage::Scene().GetInSubtree<ExerciseManager>();
    tools = screen->toolbar->tools;
  }

  // Moves a finger in circles around the middle of the screen.
  void Circle(benchmark::State& state) {
    app.Wait(0.5);
    const Vec2 middle = Stage::Size() / 2;
    app.RunUntil([&] { return !Input::IgnoresPressAt(middle); });
    Input::ReportPointerPressed(0, middle);
    app.Frame();
    Vec2 finger;
    MeasureFrames(state, app, [&](int frame) {
      finger = middle + Vec2(std::cos(float(frame) / 10), std::sin(float(frame) / 10)) * 200;
      Input::ReportPointerMoved(0, finger);
    });
    Input::ReportPointerReleased(0, finger);
  }
};

void OpenHelpOrTool(benchmark::State& state, void (*open)(QuestionWithTools&)) {
  QuestionWithTools question;
  MeasureLongest(state, [&] {
    open(question);
    question.app.Frame();
  });
  question.app.Wait(1);
}

void OpenHint(QuestionWithTools& question) { question.screen->helpMenu->ShowHint(); }
void OpenPad(QuestionWithTools& question) { question.tools->object->SetActive(true); }
void OpenSquare(QuestionWithTools& question) {
  OpenPad(question);
  question.tools->SetManipulative(question.tools->object->Find("MultiplicationSquare")->Get<Manipulative>());
}

void DrawOverTwoHundredStrokes(benchmark::State& state) {
  QuestionWithTools question;
  OpenPad(question);
  question.app.Frame();
  DrawingSheet& sheet = *question.tools->kelvraPad->canvas;
  for (int stroke = 0; stroke < 200; ++stroke) {
    sheet.BeginStroke({100.f + 80 * (stroke % 20), 100.f + 70 * (stroke / 20)});
    Line& line = *sheet.lines.back();
    const Vec2 start = line.Points().front();
    for (int step = 1; step < 30; ++step) line.Add(start + Vec2(2.f * step, 30 * std::sin(step / 4.f)));
  }
  question.Circle(state);
  if (sheet.lines.size() != 201) state.SkipWithError("the finger drew nothing");
}

void DragTheLens(benchmark::State& state) {
  QuestionWithTools question;
  question.tools->SetMagnifier(true);
  question.Circle(state);
  if (question.tools->magnifier->LocalPosition() == Vec2()) state.SkipWithError("the lens did not move");
}

}  // namespace

BENCHMARK_CAPTURE(OpenHelpOrTool, hint, OpenHint)->Iterations(1);
BENCHMARK_CAPTURE(OpenHelpOrTool, pad, OpenPad)->Iterations(1);
BENCHMARK_CAPTURE(OpenHelpOrTool, square, OpenSquare)->Iterations(1);
BENCHMARK(DrawOverTwoHundredStrokes)->Iterations(120);
BENCHMARK(DragTheLens)->Iterations(120);
