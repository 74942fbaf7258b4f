#include "app/Flavours.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "app/SceneList.h"
#include "concepts/LessonList.h"
#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/colours/Themes.h"
#include "data/DatabaseFiles.h"
#include "data/DatabaseManager.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Log.h"
#include "engine/values/culture/Culture.h"
#include "flow/session/FlavourConnections.h"
#include "flow/session/HandshakeManager.h"
#include "scheduling/QuestionSchedulerManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"

namespace Flavours {
namespace {

FlavourRequest chosen;
int ownProduct = 0;    // the product that the data folder belongs to
Json lessonToPreview;  // as ReceiveConceptData expects it; null if the web page around the app will send the lesson

// Returns the request that a web page would send to open this lesson.
Json RequestForLesson(int conceptId) {
  const std::vector<ListedLesson> lessons = ReadLessonList();
  const auto lesson = std::ranges::find(lessons, conceptId, &ListedLesson::id);
  if (lesson == lessons.end()) throw std::runtime_error(fmt::format("There is no lesson {}", conceptId));
  return Json::Object({{"conceptId", conceptId}, {"productId", lesson->product}, {"autoLoadNextScene", true}});
}

Json LessonToPreview(int conceptId) {
  const bool isLessonGiven = conceptId > 0;
  if (isLessonGiven) return RequestForLesson(conceptId);
  if (!HandshakeManager::CanBeControlledByHostPage())
    throw std::runtime_error("No lesson was given, and there is no surrounding page to choose one");
  return {};
}

Task<void> PlaySampleQuestions() {
  // Only a browser has to wait for this.
  auto isSceneDownloaded = [] { return Scenes::DownloadProgress("Questions") == 1; };
  co_await Until(isSceneDownloaded);
  const auto samples = co_await QuestionSchedulerManager::GetScheduledExerciseData(ExerciseNames::sampleQuestions);
  if (samples.questions.empty()) Log::Error("There are no sample questions");
  SceneParameters::LoadScene("Questions", {.questions = samples.questions, .exercise = ExerciseNames::sampleQuestions});
}

Task<void> Start() {
  if (BuildSettings::Instance->sampleQuestionsBuild) co_return co_await PlaySampleQuestions();
  if (!lessonToPreview.IsNull()) co_await HandshakeManager::Instance->ReceiveConceptData(lessonToPreview.Write());
}

// Opens the questions of the current product, which may not be `ownProduct`. Always copies them from the package first,
// because an app update only replaces the copy for `ownProduct`.
void OpenQuestions(DatabaseManager& manager) {
  const std::string name = DatabaseFiles::ContentFileName();
  DatabaseFiles::InstallContentDatabase(name);
  manager.questionDAO->ClearCache();
  manager.questionsDatabase = DatabaseFiles::OpenContentDatabase(name).database;
  manager.questionDAO->database = manager.questionsDatabase;
}

// Switches to another product, but keeps the other build settings and the data folder.
void LoadProduct(int productId) {
  BuildSettings& settings = *BuildSettings::Instance;
  if (productId == settings.productId) return;
  settings.productId = productId;
  settings.buildProduct = "kelvra" + Culture::Invariant().Lower(Util::GetProduct());
  Scenes::SetList(ScenesOfThisBuild());
  KelvraUIThemeManager::Instance->themeList.SetThemeByProductId(productId);
  OpenQuestions(*DatabaseManager::Instance);
}

void Leave() {
  BuildSettings::Instance->sampleQuestionsBuild = false;
  BuildSettings::Instance->previewExtrasBuild = false;
  LoadProduct(ownProduct);
  Scenes::SetList(ScenesOfThisBuild());  // LoadProduct only does this if the product has changed
}

}  // namespace

void Choose(FlavourRequest request) { chosen = request; }

void Apply() {
  const FlavourRequest flavour = std::exchange(chosen, {});
  const bool isSample = flavour.kind == FlavourRequest::SampleQuestions;
  const bool isPreview = flavour.kind == FlavourRequest::PreviewExtras;
  ownProduct = BuildSettings::Instance->productId;
  BuildSettings::Instance->sampleQuestionsBuild = isSample;
  BuildSettings::Instance->previewExtrasBuild = isPreview;

  if (isSample) {
    const int schoolYear = flavour.number;
    const bool isYearGiven = schoolYear >= 0;  // reception is 0
    if (isYearGiven) StoredSettings::SetNumber("SampleQuestionsLevel", schoolYear);
  }
  lessonToPreview = isPreview ? LessonToPreview(/*conceptId=*/flavour.number) : Json();

  AppHooks::StartFlavour = Start;
  AppHooks::LeaveFlavour = Leave;
  AppHooks::LoadProduct = LoadProduct;
}

}  // namespace Flavours
