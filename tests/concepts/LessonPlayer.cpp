#include "concepts/LessonPlayer.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

#include "app/SampleRows.h"
#include "concepts/ConceptFeedbackView.h"
#include "engine/assets/Catalogue.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "engine/values/Chars.h"
#include "engine/values/JsonRecords.h"
#include "state/SceneParameters.h"
#include "support/TemporaryFolder.h"
#include "support/WholeApp.h"

namespace LessonPlayer {

static auto& Players() {
  static std::map<std::string, void (*)(const LessonPlay&)> players;
  return players;
}

bool Add(const std::string& scene, void (*play)(const LessonPlay&)) { return Players().emplace(scene, play).second; }
bool IsInLesson() { return Players().contains(Scenes::Active()); }

void Play(const LessonPlay& play) {
  ASSERT_TRUE(IsInLesson()) << "there is no player for " << Scenes::Active();
  Players()[Scenes::Active()](play);
  play.app.Settle();
  if (const auto form = Stage::Scene().GetInSubtree<ConceptFeedbackView>()) play.app.Tap(form->skipButton);
  play.app.Settle();
  EXPECT_EQ(Scenes::Active(), "Questions");
}

std::vector<ListedLesson> AllLessons() {
  return FromJson<std::vector<ListedLesson>>(Json::Parse(Assets::LoadText(ListedLesson::listKey).text));
}

bool HasClip(const std::string& key) {
  static const std::vector<std::string> lines = Chars::Split(Assets::LoadText("ClipKeys").text, "\n");
  static const std::set<std::string> keys(lines.begin(), lines.end());
  return keys.contains(key);
}

void PlayAll(const std::vector<ListedLesson>& lessons, bool makesMistakes, bool tapsTwice) {
  std::map<int, std::vector<ListedLesson>> lessonsByProduct;
  for (const ListedLesson& lesson : lessons) lessonsByProduct[lesson.product].push_back(lesson);

  for (const auto& [productId, lessonsOfProduct] : lessonsByProduct) {
    const TemporaryFolder folder;
    const std::string product = SampleRows::products.at(productId - 1);
    WholeApp app({.product = product, .dataFolder = folder.path, .firstScene = "Questions"});
    app.EmptyScenesExcept({"ConceptExplanation", "ScrollingConceptExplanation"});
    app.Wait(2);

    for (const ListedLesson& lesson : lessonsOfProduct) {
      SCOPED_TRACE("lesson " + lesson.name);
      const std::string scene = lesson.form == "paged" ? "ConceptExplanation" : "ScrollingConceptExplanation";
      SceneParameters::LoadScene(scene, {.conceptId = lesson.id, .showLoadingIndicator = false});
      app.Settle();
      Play({app, makesMistakes, tapsTwice});
    }
  }
}

}  // namespace LessonPlayer
