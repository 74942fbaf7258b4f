// Starts the app with databases from earlier starts, and with content of different versions.
#pragma once

#include <signal.h>
#include <sys/resource.h>

#include <fstream>

#include "DataFixture.h"
#include "engine/storage/Rows.h"

class DatabasesAtStart : public DataFixture {
 protected:
  // Packages questions whose text begins with this version.
  void PackageVersion(const std::string& version) {
    const std::string name = "questionsMaths.db";
    std::filesystem::create_directories(packaged);
    std::filesystem::remove(packaged / name);
    Database content(packaged / name);
    content.CreateTable<Question>();
    std::vector<Question> questions;
    for (int i = 1; i <= 300; i++) questions.push_back({.id = i, .question = version + std::string(50, '.')});
    content.InsertAll(questions);
    BuildSettings::Instance->appVersionMaths = version;
    Package({{.kind = "data", .key = name, .file = name, .name = name}});
  }
  std::string ContentVersion() {
    const auto question = Now(Questions().GetQuestionFromId(1));
    if (!question) return "";
    const std::string text = question->question;
    return text.substr(0, text.find(".."));
  }
  // Stores a teacher's word list, which has a single word.
  void StoreWordList(int id = 700, const std::string& word = "receive") {
    Questions().InsertOrUpdateQuestionsAndConcepts(
        {{.id = id * 10, .concept_id = id, .question_number = 1, .question = word}},
        {{.id = id, .title = "Week 3", .type_id = Constants::Custom}});
  }
  // Saves a child as after an exercise. Fails the test if that isn't possible.
  void SaveChild(int id, const std::string& name, const std::string& json = R"({"universal":{}})") {
    Student student{.id = id, .username = name, .api_token = "token", .json = json};
    Students().InsertOrUpdateStudent(student, false);
    ASSERT_TRUE(Students().progressSavedOnDevice);
  }
  // Overwrites part of the file, by default up to its end.
  void Damage(const std::string& name, size_t start, size_t maxLength = std::string::npos) {
    const size_t lengthToEnd = std::filesystem::file_size(data / name) - start;
    std::fstream file(data / name, std::ios::in | std::ios::out | std::ios::binary);
    file.seekp(start);
    file << std::string(std::min(maxLength, lengthToEnd), 'x');
  }
  // Overwrites the first page of a table or an index in the content.
  void DamageFirstPageOf(const std::string& tableOrIndex) {
    constexpr size_t pageSize = 4096;
    const std::string name = "questionsMaths.db";
    const auto page =
        Database(data / name).QueryFirst<int64_t>("SELECT rootpage FROM sqlite_master WHERE name = ?", tableOrIndex);
    Damage(name, (page.value() - 1) * pageSize, pageSize);  // SQLite counts pages from 1
  }
};

// While this object exists, no file can grow beyond `room` bytes.
class FullDisk {
 public:
  explicit FullDisk(rlim_t room) : signalBefore(signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{room, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
  }
  FullDisk(const FullDisk&) = delete;
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, signalBefore);
  }

 private:
  rlimit before;
  void (*signalBefore)(int);
};
