#include "core/CoreFixture.h"
#include "engine/objects/Stage.h"
#include "network/ConceptDocuments.h"
#include "network/NetworkManager.h"

struct ConceptDocuments : CoreFixture {
  Ref<NetworkManager> network = SceneObject::Create("network", &Stage::Lasting())->Add<NetworkManager>();
  ~ConceptDocuments() override { Stage::Clear(); }

  bool online = true;

  std::string NameOf(int id, bool scrolling) {
    network->internetIsAvailable = online;  // set directly, because a real check can't succeed in this test
    return Finish(Util::LoadConceptFromS3(id, scrolling)).name;
  }
};

TEST_F(ConceptDocuments, AreLoadedFromTheBucketOrElseFromTheApp) {
  ScopedProductSettings maths("maths");
  // The bucket only has a scrolling lesson for concept 1001. The app has one too, and paged lessons for 1001 and 1002.
  Package({"text scrolling_1001", "text paged_1001", "text paged_1002", "text eng_glossary_1"});
  Store(packaged.path / "text", "{}");
  PutInBucket("/2.8/concepts/eng_1001.json", "{}");
  EXPECT_EQ(NameOf(1001, /*scrolling=*/true), "2.8/concepts/eng_1001.json");
  EXPECT_EQ(NameOf(1002, /*scrolling=*/true), "paged_1002");
  EXPECT_EQ(NameOf(1002, /*scrolling=*/false), "paged_1002");
  EXPECT_EQ(AskedFor(), (std::vector<std::string>{"/2.8/concepts/eng_1001.json", "/2.8/concepts/eng_1002.json",
                                                  "/1.5/concepts/concept_eng_1002.json"}));

  // The bucket's lesson can't be read.
  PutInBucket("/2.8/concepts/eng_1001.json", "<html>Sorry, something went wrong.</html>");
  EXPECT_EQ(NameOf(1001, /*scrolling=*/true), "scrolling_1001");

  online = false;
  bucket.ClearRequests();
  EXPECT_EQ(NameOf(1001, /*scrolling=*/true), "scrolling_1001");
  EXPECT_EQ(NameOf(1003, /*scrolling=*/true), "") << "this concept has no lesson anywhere";
  EXPECT_EQ(Finish(Util::LoadGlossaryFromS3("shapes")).name, "eng_glossary_1");
  EXPECT_TRUE(AskedFor().empty());
}
