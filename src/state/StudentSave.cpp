// Saves children: merges their documents with the copies on this device, tidies them and stores them encrypted.
#include <algorithm>
#include <set>

#include "core/Util.h"
#include "data/Attempt.h"
#include "data/EncryptionManager.h"
#include "data/StudentDAO.h"
#include "engine/scenes/Platform.h"
#include "engine/values/culture/Culture.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateChecker.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "state/progress/WorkDays.h"
#include "state/progress/WorkRecordManager.h"

namespace {

constexpr size_t maxQuestionAnswers = 500, maxDevices = 5;

std::string SaveTimeText() { return Culture::Invariant().FormatDate(Clock::Local()); }

bool IsSignedIn(const Student& student) { return UserManager::student && UserManager::student->id == student.id; }

void CopyMembers(const Json& from, Json to, const std::vector<const char*>& names) {
  if (!from.IsObject() || !to.IsObject()) return;
  for (const char* name : names) {
    if (from.Has(name)) to.Set(name, from[name]);
  }
}

// Returns the child's progress from the previous generation of the app, but with their current names and school.
Json LegacyDocument(StudentDAO& students, const Student& student, const Json& given) {
  Json legacy = students.GetCurrentStateFromOldAppDatabase(student.id);
  CopyMembers(given["universal"], legacy["universal"],
              {"name", "lastName", "user", "dateOfBirth", "parentUserIds", "school"});
  for (const char* product : {"maths", "english", "tables", "spell"}) {
    CopyMembers(given[product], legacy[product], {"className", "teachers"});
  }
  // The old document has an unencrypted password. Tidy would remove it, but not every document is tidied before it's
  // stored.
  legacy["universal"].Remove("password");
  return legacy;
}

// --- Tidying the document

void TrimWork(Json product) {
  const auto all = product["workDuringWeek"].Items();
  const auto days = WorkRecordManager::TrimWorkRecords(all);
  for (const Json& day : all) {
    const int64_t time = WorkDays::TimeOf(day);
    if (time <= product.Get<int64_t>(WorkDays::lastDropped, 0)) continue;
    if (!StateValues::Contains(days, day)) product.Set(WorkDays::lastDropped, time);
  }
  product.Set("workDuringWeek", ToJson(days));
  product.Set("starsThisWeek", WorkRecordManager::StarsOfLastSevenDays(days));

  auto answered = product["questionAnsweredArray"].Items();
  if (answered.size() <= maxQuestionAnswers) return;
  answered.erase(answered.begin(), answered.end() - maxQuestionAnswers);
  product.Set("questionAnsweredArray", ToJson(answered));
}

// Adds an entry if the device, platform or version has changed.
void RecordDevice(Json product, int64_t now) {
  const std::string platform = Util::GetPlatformName(), version = Util::GetCurrentAppVersion();
  const std::string& model = Platform::ThisDevice().model;
  auto devices = product["deviceDetails"].Items();
  bool known = product.Get("previousPlatformName", "") == platform &&
               product.Get("previousAppVersion", "") == version && product.Get("previousModel", "") == model;
  if (!devices.empty() && known) return;

  devices.push_back(Json::Object({{"appVersion", version},
                                  {"model", model},
                                  {"platformName", platform},
                                  {"platformVersion", Platform::ThisDevice().system},
                                  {"targetAppStore", Util::GetTargetAppStore()},
                                  {"date", now}}));
  if (devices.size() > maxDevices) devices.erase(devices.begin(), devices.end() - maxDevices);
  product.Set("previousPlatformName", platform);
  product.Set("previousAppVersion", version);
  product.Set("previousModel", model);
  product.Set("deviceDetails", ToJson(devices));
}

// Only gives sections a new timestamp if they differ from `before`. That way, just opening the app on one device
// doesn't undo what the child has since built or chosen on another.
void PrepareForSave(Json document, const Json& before) {
  Json universal = document.GetOrAddObject("universal");
  Json product = document.GetOrAddObject(CurrentStateManager::GetProduct());
  int64_t now = Days::Now();

  for (Json section : {universal, product}) {
    if (section["totalStarsEarned"].IsNull()) section.Set("totalStarsEarned", 0);
  }
  TrimWork(product);
  // Also tidy the old copy, because the two are compared below. On a new day, the week's stars would differ even if the
  // child has done nothing.
  if (const Json known = before[CurrentStateManager::GetProduct()]; known.IsObject()) TrimWork(known);
  RecordDevice(product, now);
  product.Set("appVersion", Util::GetProduct());
  universal.Remove("password");
  for (const std::string& name : {std::string("universal"), CurrentStateManager::GetProduct()}) {
    if (document[name] == before[name]) continue;
    CurrentStateManager::UpdateSaveTimestamp(document[name]);
    document[name].Set("saveTimestamp", SaveTimeText());
  }
}

// --- The document to save

bool HoldsLiveDocument(const Student& student) {
  const Json& live = CurrentStateManager::currentState;
  return IsSignedIn(student) && live.IsObject() && (!student.HasDocument() || student.json == live.Write());
}

// If the record holds the live document, returns that. Otherwise, merges the record's document with the copy on this
// device, or returns null if there's neither.
Json DocumentToSave(StudentDAO& students, Student& student) {
  const Json given = HoldsLiveDocument(student) ? Json() : CurrentStateManager::DocumentOf(student);
  if (given.IsNull()) student.json.clear();  // an unreadable document counts as missing

  Json stored = students.GetCurrentStateFromDatabaseForStudentWithId(student.id);
  // The live document is newer than the stored one. Don't merge them, because that would undo purchases and settings.
  if (HoldsLiveDocument(student)) {
    PrepareForSave(CurrentStateManager::currentState, stored);
    return CurrentStateManager::currentState;
  }

  if (stored.IsNull()) stored = LegacyDocument(students, student, given);
  if (given.IsNull()) return stored;

  Json document = stored.IsNull()
                      ? given
                      : CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(stored, given).first;
  PrepareForSave(document, document);
  return document;
}

// --- Storing the row

// Returns false if the child isn't stored yet and has no token, because a new row needs one.
bool StoreStudent(Database& database, const Student& student, const Json& document) {
  Student row = EncryptionManager::EncryptStudent(student, document);
  row.updated_at = SaveTimeText();
  auto stored = database.QueryFirst<Student>("SELECT password, api_token FROM Student WHERE id = ?", student.id);
  if (!stored) {
    if (student.api_token.empty()) return false;
    database.Insert(row);
    return true;
  }
  // Keep the stored password and token. Signing in through a link or a parent doesn't provide them, but the child needs
  // them to sign in offline.
  if (row.password.empty()) row.password = stored->password;
  if (row.api_token.empty()) row.api_token = stored->api_token;
  return database.Update(row);
}

}  // namespace

void StudentDAO::InsertOrUpdateStudent(Student& student, bool updateJsonProperties) {
  progressSavedOnDevice = AttemptToSave("InsertOrUpdateStudent", [&] {
    if (student.username.empty()) return false;
    Json document = DocumentToSave(*this, student);
    if (!document.IsNull()) {
      if (updateJsonProperties) {
        CurrentStateManager::UpdateCurrentStatePropertiesWithValuesFromStudent(document, student);
      }
      student.json = document.Write();
      if (!UserManager::student || IsSignedIn(student)) CurrentStateManager::currentState = document;
    }
    return StoreStudent(Open(database), student, document);
  });
}

void StudentDAO::InsertParentWithStudents(const std::optional<Parent>& parent, std::span<Student> students,
                                          bool wholeFamily) {
  AttemptToSave("InsertParentWithStudents", [&] {
    if (!parent) return true;
    Transaction together(Open(database));
    std::set<int32_t> listed;
    for (const Student& student : students) listed.insert(student.id);
    auto family = database->Query<int32_t>("SELECT id FROM Student WHERE family_id = ?", parent->family_id);
    for (int32_t id : family) {
      if (wholeFamily && !listed.contains(id)) database->Delete<Student>(id);
    }
    Parent row = EncryptionManager::EncryptParent(*parent);
    row.updated_at = SaveTimeText();
    database->InsertOrReplace(row);
    together.Commit();
    return true;
  });
  for (Student& student : students) InsertOrUpdateStudent(student, true);
}
