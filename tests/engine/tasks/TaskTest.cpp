#include <gtest/gtest.h>

#include "engine/objects/Component.h"
#include "engine/objects/Stage.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"

namespace {
std::string taskLog;

// The clock advances by at most 0.1 s per frame.
void StepTasks(double seconds = 1 / 60.0) {
  for (double left = seconds; left > 1e-6; left -= 0.1) Clock::BeginFrame(std::min(left, 0.1));
  Tasks::Step(WaitStep::Frame);
}

struct TaskTestGuard {
  std::string name;
  ~TaskTestGuard() { taskLog += "~" + name + " "; }
};

class TaskScreen : public Component {
 public:
  Ref<TaskScreen> other;

  Task<int> Answer() {
    TaskTestGuard guard{"answer"};
    co_await Seconds(0.1);
    co_return 42;
  }
  Task<void> Ask() {
    TaskTestGuard guard{"ask"};
    int value = co_await other->Answer();
    taskLog += "got " + std::to_string(value) + " ";
  }
  Task<void> Fail() {
    co_await NextFrame();
    throw std::runtime_error("broken");
  }
  Task<void> CatchFailure() {
    try {
      co_await Fail();
    } catch (const std::exception& error) {
      taskLog += error.what();
    }
  }
  Task<void> DestroySelf() {
    TaskTestGuard guard{"self"};
    co_await NextFrame();
    Destroy(object);
    taskLog += "after ";
    co_await NextFrame();
    taskLog += "never ";
  }
  Routine Blink() {
    TaskTestGuard guard{"blink"};
    while (true) co_await NextFrame();
  }
  Task<void> Stay() {
    co_await Seconds(0.5);
    taskLog += "stayed ";
  }
};
COMPONENT(TaskScreen)

struct TaskFixture : testing::Test {
  void SetUp() override { StepTasks(); }
  Ref<TaskScreen> Make(const char* name) { return SceneObject::Create(name, &Stage::Scene())->Add<TaskScreen>(); }
  void TearDown() override {
    Stage::Clear();
    StepTasks();
    taskLog.clear();
  }
};
}  // namespace

TEST_F(TaskFixture, WaitsEndInTheRightFrame) {
  auto screen = Make("screen");
  Task<int> answer = screen->Answer();
  for (int i = 0; i < 5; ++i) StepTasks();  // the answer takes 0.1 s, which are six frames
  EXPECT_TRUE(answer.IsRunning());
  StepTasks();
  EXPECT_TRUE(answer.IsDone());
  EXPECT_EQ(taskLog, "~answer ");
}

TEST_F(TaskFixture, CallerOfAnEndedTaskContinuesAFrameLaterWithAnEmptyResult) {
  auto asking = Make("asking");
  auto answering = Make("answering");
  asking->other = answering;
  asking->Ask();
  Destroy(answering->object);
  // The ended task's variables are released straight away, but the waiting task doesn't continue inside Destroy.
  EXPECT_EQ(taskLog, "~answer ");
  StepTasks();
  EXPECT_EQ(taskLog, "~answer got 0 ~ask ");
}

TEST_F(TaskFixture, ATaskThatDestroysItsOwnScreenEndsAtItsNextWait) {
  Make("screen")->DestroySelf();
  StepTasks();
  EXPECT_EQ(taskLog, "after ~self ");
  Stage::FreeDestroyedObjects();
  StepTasks();
  EXPECT_EQ(taskLog, "after ~self ");
}

TEST_F(TaskFixture, HidingEndsRoutinesButNotTasks) {
  auto screen = Make("screen");
  Routine blink = screen->Blink();
  screen->Stay();
  StepTasks();
  screen->object->SetActive(false);
  EXPECT_FALSE(blink.IsRunning());
  EXPECT_EQ(taskLog, "~blink ");

  Routine blinkWhileHidden = screen->Blink();
  EXPECT_FALSE(blinkWhileHidden.IsRunning());
  EXPECT_EQ(taskLog, "~blink ~blink ") << "it starts, but ends at its first wait";

  StepTasks(/*seconds=*/1);
  EXPECT_EQ(taskLog, "~blink ~blink stayed ");
}

TEST_F(TaskFixture, ErrorsReachTheCallerOrTheLog) {
  std::string logged;
  const auto sinkBefore = Log::SetSink([&](Log::Level, const std::string& line) { logged += line; });
  const auto screen = Make("screen");
  screen->CatchFailure();
  StepTasks();
  Tasks::LogUnobservedErrors();
  EXPECT_EQ(taskLog, "broken");
  EXPECT_EQ(logged, "");

  screen->Fail();
  StepTasks();
  Tasks::LogUnobservedErrors();
  EXPECT_EQ(logged, "Scene/screen (TaskScreen): broken");

  logged.clear();
  After(0, screen.Get(), [] { throw std::runtime_error("broken later"); });
  StepTasks();
  Tasks::LogUnobservedErrors();
  EXPECT_EQ(logged, "Scene/screen (TaskScreen): broken later");
  Log::SetSink(sinkBefore);
}
