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

TEST_F(CatalogueFixture, FindsAssetsByKeyAndKind) {
  EXPECT_EQ(Assets::LoadText("cat").text, "It purrs.\r\n");
  EXPECT_EQ(Assets::LoadPicture("cat").name, "Cat");
  EXPECT_EQ(Assets::LoadPicture("cat").Size(), Vec2(20, 10));
  Picture named;
  ParseFieldValue("cat", named);  // what picture="cat" does in a layout file
  EXPECT_EQ(named, Assets::LoadPicture("cat"));
  EXPECT_EQ(Instantiate({"Menu"}, &Stage::Scene())->Find("card")->Width(), 5);

  EXPECT_TRUE(Assets::Has("Menu"));
  EXPECT_FALSE(Assets::Has("menu"));
  EXPECT_FALSE(Assets::Has(Assets::Kind::Sound, "cat"));
  EXPECT_EQ(Assets::Keys(Assets::Kind::Picture, "icons"), (std::vector<std::string>{"icons/a/c", "icons/b"}));
  EXPECT_EQ(Assets::Keys(Assets::Kind::Picture).size(), 6u);
}

TEST_F(CatalogueFixture, MissingAssetIsEmptyAndGivesOneWarning) {
  for (const char* key : {"none", "", "../index", "broken", "lost"}) {
    CollectedLog log;
    EXPECT_FALSE(Assets::LoadPicture(key)) << key;
    EXPECT_EQ(log.warnings.size(), 1u) << key;
  }
  CollectedLog log;
  EXPECT_EQ(Assets::LoadExistingPictures({"none", "cat", "icons/b"}).size(), 2u);
  EXPECT_FALSE(Assets::LoadText("none"));
  EXPECT_FALSE(Assets::LoadSound("cat"));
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

TEST_F(CatalogueFixture, LayoutFilesCanComeFromTheSourceFolder) {
  Add("source/ui/cards/Card.xml", R"(<object size="7 7"/>)");
  Add("source/ui/Pet.xml", R"(<object size="8 8"/>)");
  Add("source/rewards/pet/Pet.xml", R"(<scene size="9 9"/>)");
  Add("Outside.xml", "<object/>");
  Layouts::SetSourceFolder(folder.path / "source");
  for (auto [name, width] : {std::pair{"ui/Card", 7}, {"Card", 7}, {"ui/Pet", 8}, {"Pet", 9}}) {
    EXPECT_EQ(Instantiate({name}, &Stage::Scene())->SizeDelta().x, width) << name;
  }
  for (const char* name : {"ui/cards/Card", "../Outside"}) {
    EXPECT_THROW(Instantiate({name}, &Stage::Scene()), LayoutError) << name;
  }

  // Two layouts with the same name in one top folder
  Add("source/ui/dialogs/Card.xml", "<object/>");
  EXPECT_THROW(Layouts::SetSourceFolder(folder.path / "source"), LayoutError);
}
