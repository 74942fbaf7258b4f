#include <gtest/gtest.h>

#include "core/content/Dictionaries.h"
#include "engine/assets/Catalogue.h"
#include "engine/objects/Stage.h"
#include "engine/storage/Files.h"
#include "support/TemporaryFolder.h"

namespace {

struct DictionariesTest : testing::Test {
  TemporaryFolder folder;
  Ref<Dictionaries> dictionaries;

  void SetUp() override { dictionaries = SceneObject::Create("Words", &Stage::Scene())->Add<Dictionaries>(); }
  void TearDown() override { Stage::Clear(); }

  void Pack(const std::string& words, const std::string& badWords) {
    ASSERT_TRUE(Files::Write(folder.path / "words", words));
    ASSERT_TRUE(Files::Write(folder.path / "bad", badWords));
    ASSERT_TRUE(Files::Write(folder.path / "index", "text\tWordDictionary\twords\tw\ntext\tBadWords\tbad\tb\n"));
    ASSERT_TRUE(Assets::Open(folder.path));
  }
};

}  // namespace

TEST_F(DictionariesTest, ListsAreReadInUpperCaseAndSplitAtCrLf) {
  Pack("zoo\r\nélan\r\n", "abc\r\n\r\nAbc\r\nd e\r\n");
  dictionaries->LoadBadWords(/*loadForbiddenWords=*/false);
  EXPECT_EQ(std::vector(dictionaries->badWords.begin(), dictionaries->badWords.end()),
            (std::vector<std::string>{"ABC", "D E"}));
  dictionaries->CreateDictionaryOfWordsBeginningWith(/*minLength=*/1, /*maxLength=*/6);
  EXPECT_TRUE(dictionaries->IsWordValid("ÉLAN"));
  EXPECT_FALSE(dictionaries->IsWordValid("zoo"));

  Pack("", "one\ntwo\n");  // lines must end with "\r\n", so a line feed alone doesn't separate words
  dictionaries->LoadBadWords(/*loadForbiddenWords=*/false);
  EXPECT_EQ(dictionaries->badWords.Size(), 1);
}

TEST_F(DictionariesTest, BadWordsAreIndexedByTheirFirstLetter) {
  const std::string tooLong = "buttons\r\n", notOnlyLetters = "b-d\r\nb4d\r\n";
  Pack("", "bum\r\n" + tooLong + notOnlyLetters + "bad\r\n");
  dictionaries->CreateDictionaryOfBadWordsBeginningWith(/*maxLength=*/6);
  EXPECT_EQ(dictionaries->badWordsBeginningWith, (Dictionaries::Index{{"B", {"BUM", "BAD"}}}));
}

TEST_F(DictionariesTest, WordsAreIndexedByTheirFirstTwoLetters) {
  const std::string badWord = "bum\r\n", tooLong = "bananas\r\n";
  Pack("cat\r\nat\r\n" + tooLong + "cab\r\na\r\nélan\r\n" + badWord, badWord);
  dictionaries->LoadBadWords(/*loadForbiddenWords=*/false);
  dictionaries->CreateDictionaryOfWordsBeginningWith(/*minLength=*/3, /*maxLength=*/6);
  EXPECT_EQ(dictionaries->wordsBeginningWith, (Dictionaries::Index{{"CA", {"CAT", "CAB"}}, {"ÉL", {"ÉLAN"}}}));
  dictionaries->CreateDictionaryOfWordsBeginningWith(/*minLength=*/1, /*maxLength=*/2);
  EXPECT_EQ(dictionaries->wordsBeginningWith, (Dictionaries::Index{{"A", {"A"}}, {"AT", {"AT"}}}));
}
