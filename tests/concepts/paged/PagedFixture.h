// Opens a paged lesson from a document that the test writes and the backend serves.
#pragma once

#include <gtest/gtest.h>

#include "concepts/paged/PagedChild.h"
#include "concepts/paged/PreExerciseManager.h"
#include "engine/assets/Catalogue.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/Files.h"
#include "network/ConceptDocuments.h"
#include "network/NetworkManager.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "support/TemporaryFolder.h"
#include "support/WholeApp.h"
#include "support/backend/TestBackend.h"

class PagedFixture : public testing::Test {
 protected:
  static constexpr int conceptId = 7001;  // no packaged lesson has this ID

  TemporaryFolder folder;
  WholeApp app;
  TestBackend backend;
  Ref<PreExerciseManager> screen;
  Ref<PagedConceptManager> lesson;

  explicit PagedFixture(std::string product = "maths")
      : app({.product = product, .dataFolder = folder.path, .firstScene = "Questions"}) {
    app.EmptyScenesExcept({"ConceptExplanation"});
    app.Wait(2);
    NetworkManager::Instance->internetIsAvailable = true;
    CurrentStateManager::SetJsonProperty("autoRead", false, productSection);
    const std::string sound = *Files::Read(Assets::FilePath(Assets::Kind::Sound, "press"));
    backend.server.On("GET", "/eng_", [=](const HttpRequest&) { return HttpAnswer{.body = sound}; });
  }

  void Serve(int id, const std::string& document, double delay = 0) {
    backend.server.AnswerNext("GET", "/" + ConceptDocumentKey(id, false), {.body = document, .delay = delay});
  }
  void Open(const std::string& document, const std::string& exercise = "newThisWeek") {
    if (!document.empty()) Serve(conceptId, document);
    SceneParameters::LoadScene(
        "ConceptExplanation",
        {.questions = {Question()}, .conceptId = conceptId, .exercise = ExerciseKind::Called(exercise)});
    app.Wait(2);
    screen = Stage::Scene().GetInSubtree<PreExerciseManager>();
    lesson = screen ? screen->conceptManager : Ref<PagedConceptManager>();
  }
  // Opens a page with these members of a lesson's document, such as "boxes":[{…}]. The event tag "star" earns a star,
  // and "incorrect" counts as a mistake.
  void OpenPage(const std::string& lists) {
    Open(R"({"pages":[{)" + lists + R"(},{"boxes":[{}]}],
             "events":[{"eventTag":"star","earnStar":true},{"eventTag":"incorrect","markIncorrect":true}]})");
  }

  PagedChild Child() { return {app, lesson}; }
  Ref<ConceptElement> Element(const std::string& name) { return Child().Element(name)->Get<ConceptElement>(); }
  bool HasErred() const { return lesson->GetNumberOfIncorrectEventsTriggered() > 0; }
};
