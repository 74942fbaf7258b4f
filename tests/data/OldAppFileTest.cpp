// Tests that children keep what they did in the app's previous generation.
#include <fmt/format.h>

#include "DatabasesAtStart.h"

class OldAppFile : public DatabasesAtStart {
 protected:
  const std::string documentWith90Stars = R"({"maths":{"totalStarsEarned":90,"pet":"Zoë+50%"},)"
                                          R"("universal":{"name":"Old","password":"owl","totalStarsEarned":90}})";

  OldAppFile() { std::filesystem::create_directories(data); }

  // Encodes a document as the old app did, which was as in a web address, but without encoding "+" and "%".
  static std::string Encoded(const std::string& document) {
    std::string encoded;
    for (const unsigned char character : document) {
      const bool staysAsItIs = isalnum(character) || character == '+' || character == '%';
      encoded += staysAsItIs ? std::string(1, char(character)) : fmt::format("%{:02X}", character);
    }
    return encoded;
  }
  // Writes the file with this encoded document for child 5.
  void Write(const std::string& lastLogin, const std::string& document) {
    std::filesystem::remove(data / "localData.vqz");
    Database file(data / "localData.vqz");
    file.Execute("CREATE TABLE userDefaults (id integer primary key, key varchar, value varchar)");
    file.Execute("INSERT INTO userDefaults VALUES (1, 'lastLoginUserType', ?)", lastLogin);
    const std::string emptyDocument = "%7B%7D";
    AddDocument(file, "studentRecords", emptyDocument);  // for English and spelling
    AddDocument(file, "studentRecords508", document);    // for maths and times tables
  }

 private:
  static void AddDocument(Database& file, const std::string& table, const std::string& document) {
    file.Execute("CREATE TABLE " + table + " (id integer primary key, userid integer, studentJSONData varchar)");
    file.Execute("INSERT INTO " + table + " VALUES (1, 5, ?)", document);
  }
};

// The old document has more stars, so its progress wins. But the names and the class are those of the new one.
TEST_F(OldAppFile, DocumentIsTakenOverAtTheFirstSave) {
  Write("parent", Encoded(documentWith90Stars));
  StartApp();
  SaveChild(5, "annlee", R"({"maths":{"totalStarsEarned":2,"className":"Owls"},"universal":{"name":"Ann"}})");
  const Json document = Students().GetCurrentStateFromDatabaseForStudentWithId(5);
  EXPECT_EQ(document["maths"].Get("totalStarsEarned", 0), 90);
  EXPECT_EQ(document["maths"].Get("pet", ""), "Zoë+50%");
  EXPECT_EQ(document["maths"].Get("className", ""), "Owls");
  EXPECT_EQ(document["universal"].Get("name", ""), "Ann");
}

TEST_F(OldAppFile, EachChildAndSubjectHasItsOwnDocument) {
  Write("parent", Encoded(documentWith90Stars));
  StartApp();
  BuildSettings::Instance->productId = Constants::ENGLISH;
  EXPECT_EQ(Students().GetCurrentStateFromOldAppDatabase(5), Json::Object()) << "English has another document";
  EXPECT_TRUE(Students().GetCurrentStateFromOldAppDatabase(6).IsNull()) << "the file only has child 5";
}

TEST_F(OldAppFile, DocumentIsUsedWithoutItsPasswordIfTheBackendHasNone) {
  Write("parent", Encoded(documentWith90Stars));
  StartApp();
  SaveChild(5, "annlee", "null");
  const Json document = Students().GetCurrentStateFromDatabaseForStudentWithId(5);
  EXPECT_EQ(document["maths"].Get("totalStarsEarned", 0), 90);
  EXPECT_FALSE(document["universal"].Has("password"));
}

TEST_F(OldAppFile, LastSignInIsOnlyReadAtTheFirstLaunch) {
  for (auto& [stored, expected] : std::vector<std::pair<std::string, std::string>>{
           {"teacher", "unset"}, {"parent", "parent"}, {"student", "student"}}) {
    StoredSettings::DeleteAll();
    StoredSettings::SetText("lastLoginType", "unset");
    Write(stored, "");
    StartApp();
    EXPECT_EQ(StoredSettings::GetText("lastLoginType"), expected);
    CloseApp();
  }
  Write("parent", "");
  StartApp();
  EXPECT_EQ(StoredSettings::GetText("lastLoginType"), "student") << "only the first launch reads it";
}

TEST_F(OldAppFile, DamagedFileIsIgnored) {
  for (std::string document : {"%7B", "[1]", ""}) {
    Write("parent", document);
    StartApp();
    SaveChild(5, "annlee", R"({"maths":{"totalStarsEarned":2}})");
    EXPECT_EQ(Students().GetCurrentStateFromDatabaseForStudentWithId(5)["maths"].Get("totalStarsEarned", 0), 2);
    Students().DeleteStudentFromId(5);
    CloseApp();
  }
  StoredSettings::DeleteAll();
  ASSERT_TRUE(Files::Write(data / "localData.vqz", "no database"));
  StartApp();
  SaveChild(5, "annlee");
}
