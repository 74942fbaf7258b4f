#include <gmock/gmock.h>

#include "app/developer/NetworkDiagnostics.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/text/Text.h"
#include "support/AppDriver.h"
#include "support/backend/TestBackend.h"

class NetworkDiagnosticsTest : public testing::Test {
 protected:
  NetworkDiagnosticsTest() { backend.emplace(); }
  void Open() {
    Instantiate({"app/NetworkDiagnostics"}, &Stage::Scene());
    app.Wait(0.5);
  }
  // Returns the list of failures, such as "1 HTTP status 503 (503)".
  std::vector<std::string> ShownErrors() {
    std::vector<std::string> lines;
    for (const Ref<SceneObject>& row : app.Find("resultsContainerError")->Children()) {
      if (!row->IsActive()) continue;
      const std::string number = row->Find("ErrorNumber")->Get<Text>()->GetText();
      const std::string error = row->Find("ErrorText")->Get<Text>()->GetText();
      lines.push_back(number + " " + error);
    }
    return lines;
  }
  bool IsShown(const std::string& name) { return app.Find(name)->IsActive(); }

  AppDriver app;
  std::optional<TestBackend> backend;
};

TEST_F(NetworkDiagnosticsTest, ReportsSuccessIfEverythingIsReachable) {
  Open();
  EXPECT_TRUE(IsShown("resultsContainerSuccess"));
  EXPECT_FALSE(IsShown("resultsContainerError"));
  for (const char* name : {"Api", "GraphQl", "Catalogue", "Lessons", "Audio", "KelvraSpellAudio", "LessonsAudio"}) {
    EXPECT_TRUE(IsShown(std::string("successImage") + name)) << name;
    EXPECT_FALSE(IsShown(std::string("failImage") + name)) << name;
  }
}

TEST_F(NetworkDiagnosticsTest, ListsFailuresInTheOrderOfTheChecks) {
  backend->server.AnswerNext("GET", "/api/checkconnection", {.status = 503, .delay = 0.2});
  backend->server.AnswerNext("POST", "/graphql", {.status = 404});
  Open();
  EXPECT_THAT(ShownErrors(), testing::ElementsAre("1 HTTP status 503 (503)", "2 HTTP status 404 (404)"));
  EXPECT_TRUE(IsShown("failImageApi"));
  EXPECT_TRUE(IsShown("successImageLessons"));
}

TEST_F(NetworkDiagnosticsTest, ListsAllServicesWithoutANetwork) {
  backend->server.SwitchOff();
  Open();
  ASSERT_EQ(ShownErrors().size(), 7u);
  for (const std::string& line : ShownErrors()) EXPECT_TRUE(line.ends_with(" (0)")) << line;
}
