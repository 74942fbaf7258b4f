#include "DataFixture.h"
#include "data/EncryptionManager.h"

using namespace EncryptionManager;

namespace {
class EncryptedFields : public DataFixture {
 protected:
  const std::string document = R"({"maths":{"points":5,"className":"Owls","teachers":[],"saveTimestampUnix":7},)"
                               R"("spell":{"className":"","teachers":[{"name":"Mr Reed"}]},)"
                               R"("universal":{"name":"Ann","lastName":"Lee","user":"annlee","dateOfBirth":1420070400,)"
                               R"("parentUserIds":[{"FIRSTNAME":"Joy","USERID":4}],"school":{"name":"Hill"},)"
                               R"("token":"t0k3n","countryCode":"eng"}})";
};
}  // namespace

TEST_F(EncryptedFields, ValuesCanBeDecrypted) {
  for (std::string text : {"T", "sixteen letters.", "Zoë 小明 😀", " "}) {
    std::string cipherText = Encrypt(text);
    EXPECT_NE(cipherText, text);
    EXPECT_EQ(cipherText, Encrypt(text)) << "user names are looked up by their cipher text";
    EXPECT_EQ(Decrypt<std::string>(cipherText), text);
  }
  EXPECT_EQ(Decrypt<std::optional<int64_t>>(Encrypt(std::optional<int64_t>(-1'200'000'000))), -1'200'000'000);
  Json school = Json::Parse(R"({"id":3,"name":"Hill"})");
  EXPECT_EQ(Decrypt<Json>(Encrypt(school)), school);
}

TEST_F(EncryptedFields, TextThatFillsItsBlockGetsABlockOfPadding) {
  constexpr size_t twoBlocksInBase64 = 44;
  EXPECT_EQ(Encrypt("sixteen letters.").size(), twoBlocksInBase64);
}

TEST_F(EncryptedFields, EmptyValuesStayEmpty) {
  EXPECT_EQ(Encrypt(""), "");
  EXPECT_EQ(Encrypt(std::optional<int64_t>()), "");
  EXPECT_EQ(Encrypt(Json::List()), "");
}

TEST_F(EncryptedFields, AnythingElseDecryptsToNothing) {
  for (std::string plain : {"Tom", "Anna", "Mary Ann", "A===", "1234567890123456", ""}) {
    EXPECT_EQ(Decrypt<std::string>(plain), "") << plain;
    EXPECT_TRUE(Decrypt<Json>(plain).IsNull()) << plain;
  }
  // Tokens look like encrypted text. A few even have valid padding by chance, but they don't decrypt to valid text.
  for (int i = 0; i < 2000; i++) EXPECT_EQ(Decrypt<std::string>(GetHash(std::to_string(i))), "") << i;
  EXPECT_EQ(Decrypt<std::optional<int64_t>>(Encrypt("twelve")), std::nullopt);
}

TEST_F(EncryptedFields, PlainTokenOfAnOlderRowIsStillRead) {
  EXPECT_EQ(DecryptStudent({.api_token = "plain-token"}).api_token, "plain-token");
}

TEST_F(EncryptedFields, DocumentHidesTheChildsPersonalDetails) {
  const Json original = Json::Parse(document);
  const std::string stored = EncryptCurrentState(original);
  for (const char* secret : {"Owls", "Reed", "Ann", "Lee", "annlee", "1420070400", "Joy", "Hill", "t0k3n"}) {
    EXPECT_FALSE(stored.contains(secret)) << secret;
  }
  EXPECT_EQ(original.Write(), document) << "encrypting doesn't change the original document";
}

TEST_F(EncryptedFields, DocumentCanBeDecryptedEvenIfItNeverWasEncrypted) {
  EXPECT_EQ(DecryptCurrentState(EncryptCurrentState(document)), document);
  EXPECT_EQ(DecryptCurrentState(document), document) << "stored before there was encryption";
}

TEST_F(EncryptedFields, DateOfBirthFromSignUpIsTextThatBecomesANumber) {
  const std::string stored = EncryptCurrentState(R"({"universal":{"dateOfBirth":"1420070400"}})");
  EXPECT_FALSE(stored.contains("1420070400"));
  EXPECT_EQ(DecryptCurrentState(stored), R"({"universal":{"dateOfBirth":1420070400}})");
}

TEST_F(EncryptedFields, DocumentCanBeMissingButNotAList) {
  EXPECT_EQ(EncryptCurrentState("null"), "");
  EXPECT_EQ(DecryptCurrentState("null"), "null");
  EXPECT_THROW(EncryptCurrentState("[1]"), JsonError);
}

TEST_F(EncryptedFields, PasswordOnlyMatchesItsOwnHash) {
  const std::string digest = "5e884898da28047151d0e56f8dc6292773603d0d6aabbdd62a11ef721d1542d8";
  EXPECT_EQ(GetHash("password"), digest);
  EXPECT_TRUE(VerifyHash("password", "5E884898DA28047151D0E56F8DC6292773603D0D6AABBDD62A11EF721D1542D8"));
  EXPECT_FALSE(VerifyHash("Password", digest));
  EXPECT_FALSE(VerifyHash("", ""));
}
