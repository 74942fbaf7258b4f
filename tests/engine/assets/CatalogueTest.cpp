#include <gtest/gtest.h>

#include "engine/assets/Catalogue.h"
#include "engine/drawing/pictures/Pixels.h"
#include "engine/objects/Stage.h"
#include "engine/storage/Files.h"
#include "engine/values/CollectedLog.h"
#include "support/TemporaryFolder.h"

namespace {

struct CatalogueFixture : testing::Test {
  TemporaryFolder folder;

  void SetUp() override {
    // Each line has an asset's kind, key, file and name.
    Add("index",
        "text\tcat\ttexts/cat.txt\tcat\n"
        "picture\tcat\tcat.svg\tCat\n"
        "picture\ticonsmall\tcat.svg\ticonsmall\n"
        "picture\ticons/b\tcat.svg\tb\n"
        "picture\ticons/a/c\tcat.svg\tc\n"
        "picture\tbroken\ttexts/cat.txt\tbroken\n"
        "picture\tlost\tlost.svg\tlost\n"
        "template\tui/Card\tCard.xml\tCard\n"
        "scene\tMenu\tMenu.xml\tMenu\n");
    Add("texts/cat.txt", "It purrs.\r\n");
    Add("cat.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10"/>)");
    Add("Card.xml", R"(<object size="5 5"/>)");
    Add("Menu.xml", R"(<object><use template="ui/Card" name="card"/></object>)");
    ASSERT_TRUE(Assets::Open(folder.path));
    Layouts::ClearCache();
  }
  void TearDown() override {
    Stage::Clear();
    Layouts::ClearCache();
  }
  void Add(const char* name, const char* content) { ASSERT_TRUE(Files::Write(folder.path / name, content)); }
};

}  // namespace

TEST_F(CatalogueFixture, LoadsTextsPicturesAndLayouts) {
  EXPECT_EQ(Assets::LoadText("cat").text, "It purrs.\r\n");
  EXPECT_EQ(Assets::LoadPicture("cat").name, "Cat");
  EXPECT_EQ(Assets::LoadPicture("cat").Size(), Vec2(20, 10));
  Picture named;
  ParseFieldValue("cat", named);  // what picture="cat" does in a layout file
  EXPECT_EQ(named, Assets::LoadPicture("cat"));
  EXPECT_EQ(Instantiate({"Menu"}, &Stage::Scene())->Find("card")->Width(), 5);
}

TEST_F(CatalogueFixture, KeysBelongToAKindAndAreCaseSensitive) {
  EXPECT_TRUE(Assets::Has("Menu"));
  EXPECT_FALSE(Assets::Has("menu"));
  EXPECT_FALSE(Assets::Has(Assets::Kind::Sound, "cat")) << "only a text and a picture have this key";
}

TEST_F(CatalogueFixture, ListsTheKeysOfAKindOrFolder) {
  using Keys = std::vector<std::string>;
  EXPECT_EQ(Assets::Keys(Assets::Kind::Picture), (Keys{"broken", "cat", "icons/a/c", "icons/b", "iconsmall", "lost"}));
  EXPECT_EQ(Assets::Keys(Assets::Kind::Picture, "icons"), (Keys{"icons/a/c", "icons/b"}))
      << "iconsmall isn't in the folder icons";
}

TEST_F(CatalogueFixture, MissingOrDamagedAssetIsEmptyAndGivesOneWarning) {
  // The file of "broken" isn't a picture, and that of "lost" doesn't exist.
  for (const char* key : {"none", "", "../index", "broken", "lost"}) {
    CollectedLog log;
    EXPECT_FALSE(Assets::LoadPicture(key)) << key;
    EXPECT_EQ(log.warnings.size(), 1u) << key;
  }
  CollectedLog log;
  EXPECT_FALSE(Assets::LoadText("none"));
  EXPECT_FALSE(Assets::LoadSound("cat"));
  EXPECT_EQ(log.warnings.size(), 2u);
}

TEST_F(CatalogueFixture, ListOfPicturesLeavesOutMissingOnes) {
  const CollectedLog expectedWarning;
  EXPECT_EQ(Assets::LoadExistingPictures({"none", "cat", "icons/b"}).size(), 2u);
}

TEST_F(CatalogueFixture, FolderWithoutCatalogueIsAnError) {
  CollectedLog log;
  EXPECT_FALSE(Assets::Open(folder.path / "elsewhere"));
  EXPECT_EQ(log.errors.size(), 1u);
}

TEST_F(CatalogueFixture, FreesUnusedPictures) {
  const Picture used = Assets::LoadPicture("cat");
  const std::weak_ptr<Pixels> unused = Assets::LoadPicture("icons/b").Shared();
  EXPECT_FALSE(unused.expired());
  Assets::FreeUnused();
  EXPECT_TRUE(unused.expired());
  EXPECT_EQ(Assets::LoadPicture("cat"), used);
}

// A layout's name is its top folder and its file name, without the folders in between.
TEST_F(CatalogueFixture, LayoutFilesCanComeFromTheSourceFolder) {
  Add("source/ui/cards/Card.xml", R"(<object size="7 7"/>)");
  Add("source/ui/Pet.xml", R"(<object size="8 8"/>)");
  Add("source/rewards/pet/Pet.xml", R"(<scene size="9 9"/>)");
  Add("Outside.xml", "<object/>");
  Layouts::SetSourceFolder(folder.path / "source");
  struct {
    const char* name;
    int width;
    const char* why;
  } cases[] = {{"ui/Card", 7, "the folder cards isn't part of the name"},
               {"Card", 7, "the file name is enough if only one file has it"},
               {"ui/Pet", 8, "the template"},
               {"Pet", 9, "if several files have this name, it means the scene"}};
  for (auto [name, width, why] : cases) {
    EXPECT_EQ(Instantiate({name}, &Stage::Scene())->SizeDelta().x, width) << name << ": " << why;
  }
  for (const char* unknown : {"ui/cards/Card", "../Outside"}) {
    EXPECT_THROW(Instantiate({unknown}, &Stage::Scene()), LayoutError) << unknown;
  }
}

TEST_F(CatalogueFixture, TwoLayoutsInATopFolderCantHaveTheSameName) {
  Add("source/ui/cards/Card.xml", "<object/>");
  Add("source/ui/dialogs/Card.xml", "<object/>");
  EXPECT_THROW(Layouts::SetSourceFolder(folder.path / "source"), LayoutError);
}
