#include "core/CoreFixture.h"
#include "engine/objects/Stage.h"
#include "network/ConceptDocuments.h"
#include "network/NetworkManager.h"

// The app has a scrolling lesson for concept 1001, paged lessons for 1001 and 1002, and the glossary for maths.
struct ConceptDocuments : CoreFixture {
  Ref<NetworkManager> network = SceneObject::Create("network", &Stage::Lasting())->Add<NetworkManager>();
  ScopedProductSettings maths{"maths"};
  bool online = true;

  ConceptDocuments() {
    Package({"text scrolling_1001", "text paged_1001", "text paged_1002", "text eng_glossary_1"});
    Store(packaged.path / "text", "{}");
  }
  ~ConceptDocuments() override { Stage::Clear(); }

  // Returns the name of the document that's used for this concept's lesson, or "" if there's none.
  std::string LessonFor(int conceptId, bool scrolling) {
    network->internetIsAvailable = online;  // set directly, because a real check can't succeed in this test
    return Finish(Util::LoadConceptFromS3(conceptId, scrolling)).name;
  }
};

// In the bucket, the number of the format is the first folder: 2.8 for scrolling lessons, and 1.5 for paged ones.
TEST_F(ConceptDocuments, LessonsComeFromTheBucketOrElseFromTheApp) {
  PutInBucket("/2.8/concepts/eng_1001.json", "{}");
  EXPECT_EQ(LessonFor(1001, /*scrolling=*/true), "2.8/concepts/eng_1001.json");
  EXPECT_EQ(LessonFor(1002, /*scrolling=*/true), "paged_1002");
  EXPECT_EQ(LessonFor(1002, /*scrolling=*/false), "paged_1002");
  EXPECT_EQ(AskedFor(), (std::vector<std::string>{"/2.8/concepts/eng_1001.json", "/2.8/concepts/eng_1002.json",
                                                  "/1.5/concepts/concept_eng_1002.json"}));
}

TEST_F(ConceptDocuments, PackagedLessonReplacesOneThatCannotBeRead) {
  PutInBucket("/2.8/concepts/eng_1001.json", "<html>Sorry, something went wrong.</html>");
  EXPECT_EQ(LessonFor(1001, /*scrolling=*/true), "scrolling_1001");
}

TEST_F(ConceptDocuments, AreOnlyLookedForInTheAppWhileItIsOffline) {
  PutInBucket("/2.8/concepts/eng_1001.json", "{}");
  online = false;
  EXPECT_EQ(LessonFor(1001, /*scrolling=*/true), "scrolling_1001");
  EXPECT_EQ(LessonFor(1003, /*scrolling=*/true), "") << "this concept has no lesson anywhere";
  EXPECT_EQ(Finish(Util::LoadGlossaryFromS3("shapes")).name, "eng_glossary_1") << "there's no glossary called shapes";
  EXPECT_TRUE(AskedFor().empty());
}
