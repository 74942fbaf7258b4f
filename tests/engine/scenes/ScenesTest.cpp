#include <gtest/gtest.h>

#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Application.h"
#include "engine/scenes/Scenes.h"
#include "engine/web/WebRequest.h"
#include "support/backend/HttpServer.h"

namespace {
std::string scenesLog;

class ScenesLogger : public Component {
 public:
  void Awake() override { scenesLog += object->name + ":awake "; }
  void Start() override { scenesLog += object->name + ":start "; }
};
COMPONENT(ScenesLogger)

// A manager that allows only one instance.
class ScenesManager : public Component {
 public:
  void Awake() override {
    if (Stage::Lasting().GetAllInSubtree<ScenesManager>(true).size() > 1) Destroy(object);
  }
  void Start() override { scenesLog += "manager:start "; }
};
COMPONENT(ScenesManager)

struct ScenesGuard {
  std::string name;
  ~ScenesGuard() { scenesLog += "~" + name + " "; }
};

class ScenesWaiter : public Component {
 public:
  Ref<ScenesWaiter> next;
  std::string address;

  Task<int> Ask() {
    ScenesGuard guard{object->name};
    if (next) {
      co_await next->Ask();
    } else {
      co_await Web::Get(address);
    }
    scenesLog += object->name + ":went on ";
    co_return 1;
  }
  Task<void> Wait() {
    const int answer = co_await next->Ask();
    const bool wasAnswered = answer == 1;  // a task that is ended returns 0
    scenesLog += object->name + (wasAnswered ? ":answered " : ":unanswered ");
  }
};
COMPONENT(ScenesWaiter)

Task<void> ScenesOpen(std::string name) {
  SceneLoadResult result = co_await Scenes::Load(name);
  scenesLog += name + (result.succeeded ? ":open " : ":" + result.error + " ");
}

struct ScenesFixture : testing::Test {
  Application app{{.title = "Test", .window = Window::Kind::NoDrawing}};
  std::map<std::string, std::string> layouts = {
      {"First", "<scene name=\"first\" component=\"ScenesLogger\"/>"},
      {"Second", "<scene name=\"second\" component=\"ScenesLogger\" worldUnit=\"10\"/>"},
      {"Broken", "<scene>\n<objekt/></scene>"},
      {"Manager", "<object component=\"ScenesManager\"/>"}};

  void SetUp() override {
    Layouts::SetSource([this](const std::string& name) -> std::optional<std::string> {
      auto text = layouts.find(name);
      return text == layouts.end() ? std::nullopt : std::optional(text->second);
    });
    Scenes::SetList({{"first", "First"}, {"second", "Second"}, {"broken", "Broken"}});
    scenesLog.clear();
  }
  std::string TakeLog() { return std::exchange(scenesLog, ""); }
  void Frame() { app.RunFrame(1 / 60.0); }
};
}  // namespace

TEST_F(ScenesFixture, SceneStartsInOrderWhileTheOldOneKeepsRunning) {
  Scenes::loaded.Add(&Stage::Lasting(), [](std::string name) { scenesLog += name + ":loaded "; });
  Scenes::onActiveSceneChanged.Add(&Stage::Lasting(), [](std::string name) { scenesLog += name + ":active "; });
  ScenesOpen("first");
  Frame();
  EXPECT_EQ(TakeLog(), "first:awake first:loaded first:active first:open first:start ");

  ScenesOpen("second");
  EXPECT_TRUE(Scenes::IsLoading() && Stage::Find("first"));
  EXPECT_EQ(Scenes::Active(), "first");
  Frame();
  EXPECT_EQ(TakeLog(), "second:awake second:loaded second:active second:open second:start ");
  EXPECT_FALSE(Stage::Find("first"));
}

TEST_F(ScenesFixture, LastRequestedSceneWins) {
  for (const char* name : {"second", "first", "second"}) ScenesOpen(name);
  EXPECT_EQ(TakeLog(), "second:another scene was requested first:another scene was requested ");
  Frame();
  EXPECT_EQ(TakeLog(), "second:awake second:open second:start ");
}

TEST_F(ScenesFixture, SceneSetsItsWorldUnit) {
  ScenesOpen("second");
  Frame();
  EXPECT_EQ(Stage::CanvasUnitsPerWorldUnit(), 10);
}

TEST_F(ScenesFixture, OldSceneStaysIfTheNewOneFailsToLoad) {
  ScenesOpen("first");
  Frame();
  TakeLog();
  for (auto [name, error] : {std::pair("unknown", "unknown:there is no scene called unknown "),
                             std::pair("broken", "broken:Broken.xml:2: there is no element called objekt ")}) {
    ScenesOpen(name);
    Frame();
    EXPECT_EQ(TakeLog(), error);
    EXPECT_TRUE(Stage::Find("first") && Scenes::Active() == "first" && !Scenes::IsLoading());
  }
}

TEST_F(ScenesFixture, TasksEndWithTheirSceneButPersistentCallersContinue) {
  HttpServer server;
  server.On("GET", "/", [](const HttpRequest&) { return HttpAnswer{.kind = HttpAnswer::Kind::Hang}; });

  // The lasting object waits for `a`, which waits for `b`, which waits for `c`, which waits for the server.
  const auto screen = SceneObject::Create("screen", &Stage::Scene());
  const auto a = SceneObject::Create("a", screen.Get())->Add<ScenesWaiter>();
  const auto b = SceneObject::Create("b", screen.Get())->Add<ScenesWaiter>();
  const auto c = SceneObject::Create("c", screen.Get())->Add<ScenesWaiter>();
  const auto lasting = SceneObject::Create("lasting", &Stage::Lasting())->Add<ScenesWaiter>();
  lasting->next = a;
  a->next = b;
  b->next = c;
  c->address = server.Address() + "/silence";
  lasting->Wait();
  Frame();
  EXPECT_EQ(TakeLog(), "");

  Scenes::Load("first");
  Frame();
  EXPECT_EQ(TakeLog(), "~c ~b ~a first:awake first:start lasting:unanswered ");
  server.SwitchOff();  // this ends the request, but nobody is waiting for its answer any more
  while (Web::PendingRequestCount() > 0) {
    Web::Wait(0.1);
    Frame();
  }
  Frame();
  EXPECT_EQ(TakeLog(), "");
}

TEST_F(ScenesFixture, ASecondManagerRemovesItselfBeforeItStarts) {
  auto first = InstantiateLasting({"Manager"});
  EXPECT_FALSE(InstantiateLasting({"Manager"}));
  Frame();
  EXPECT_EQ(TakeLog(), "manager:start ");
  Scenes::Load("first");
  Frame();
  EXPECT_TRUE(first);
}
