// Saves children: merges their documents with the copies on this device, tidies them and encrypts personal data.
#include <set>
#include <span>

#include "core/Util.h"
#include "data/Attempt.h"
#include "data/EncryptionManager.h"
#include "data/PersonalMembers.h"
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

void CopyMembers(const Json& from, Json to, std::span<const PersonalMembers::Member> members) {
  if (!from.IsObject() || !to.IsObject()) return;
  for (const PersonalMembers::Member& member : members) {
    if (from.Has(member.name)) to.Set(member.name, from[member.name]);
  }
}

// Returns the child's progress from the previous generation of the app, but with their current names and school.
Json LegacyDocument(StudentDAO& students, const Student& student, const Json& currentDocument) {
  Json legacy = students.GetCurrentStateFromOldAppDatabase(student.id);
  CopyMembers(currentDocument["universal"], legacy["universal"], PersonalMembers::universal);
  for (StateSection product : productSections) {
    CopyMembers(currentDocument[product.Name()], legacy[product.Name()], PersonalMembers::ofProduct);
  }
  // The old document has an unencrypted password. TidyDocument would remove it, but isn't called for every document.
  legacy["universal"].Remove("password");
  return legacy;
}

// --- Tidying the document

// Returns the latest day that isn't kept, or `lastDroppedBefore` if that is later.
int64_t LastDroppedDay(const std::vector<Json>& allDays, const std::vector<Json>& keptDays, int64_t lastDroppedBefore) {
  int64_t lastDropped = lastDroppedBefore;
  for (const Json& day : allDays) {
    const bool isLater = WorkDays::TimeOf(day) > lastDropped;
    const bool isLaterDropped = isLater && !StateValues::Contains(keptDays, day);
    if (isLaterDropped) lastDropped = WorkDays::TimeOf(day);
  }
  return lastDropped;
}

void TrimDays(Json product) {
  const std::vector<Json> allDays = product["workDuringWeek"].Items();
  const std::vector<Json> keptDays = WorkRecordManager::TrimWorkRecords(allDays);

  // Remember the latest dropped day, because the total already includes the stars up to then.
  const int64_t lastDroppedBefore = product.Get<int64_t>(WorkDays::lastDropped, 0);
  const int64_t lastDropped = LastDroppedDay(allDays, keptDays, lastDroppedBefore);
  if (lastDropped > lastDroppedBefore) product.Set(WorkDays::lastDropped, lastDropped);

  product.Set("workDuringWeek", ToJson(keptDays));
  product.Set("starsThisWeek", WorkRecordManager::StarsOfLastSevenDays(keptDays));
}

void TrimAnsweredQuestions(Json product) {
  std::vector<Json> answered = product["questionAnsweredArray"].Items();
  if (answered.size() <= maxQuestionAnswers) return;
  answered.erase(answered.begin(), answered.end() - maxQuestionAnswers);
  product.Set("questionAnsweredArray", ToJson(answered));
}

void TrimWork(const Json& product) {
  TrimDays(product);
  TrimAnsweredQuestions(product);
}

// Adds an entry if the device, platform or version has changed.
void RecordDevice(Json product) {
  const std::string platform = Util::GetPlatformName();
  const std::string version = Util::GetCurrentAppVersion();
  const std::string& model = Platform::ThisDevice().model;
  std::vector<Json> devices = product["deviceDetails"].Items();
  const bool isSameAsBefore = product.Get("previousPlatformName", "") == platform &&
                              product.Get("previousAppVersion", "") == version &&
                              product.Get("previousModel", "") == model;
  if (isSameAsBefore && !devices.empty()) return;

  devices.push_back(Json::Object({{"appVersion", version},
                                  {"model", model},
                                  {"platformName", platform},
                                  {"platformVersion", Platform::ThisDevice().system},
                                  {"targetAppStore", Util::GetTargetAppStore()},
                                  {"date", Days::Now()}}));
  if (devices.size() > maxDevices) devices.erase(devices.begin(), devices.end() - maxDevices);
  // The next save compares its device with these.
  product.Set("previousPlatformName", platform);
  product.Set("previousAppVersion", version);
  product.Set("previousModel", model);
  product.Set("deviceDetails", ToJson(devices));
}

// Adds what is missing in the sections that this app writes, and removes what needn't be kept.
void TidyDocument(Json document) {
  Json universal = document.GetOrAddObject("universal");
  Json product = document.GetOrAddObject(CurrentStateManager::GetProduct());
  for (Json section : {universal, product}) {
    if (section["totalStarsEarned"].IsNull()) section.Set("totalStarsEarned", 0);
  }
  TrimWork(product);
  RecordDevice(product);
  product.Set("appVersion", Util::GetProduct());  // despite its name, it holds the product, such as "Maths"
  universal.Remove("password");
}

// Only gives sections a new timestamp if they differ from the stored document. That way, just opening the app on one
// device doesn't undo what the child has since built or chosen on another.
void StampChangedSections(const Json& document, const Json& storedDocument) {
  const std::string productName = CurrentStateManager::GetProduct();
  // `document` is tidy, so tidy the stored product, too. On a new day, the week's stars would differ even if the child
  // has done nothing.
  const Json storedProduct = storedDocument[productName];
  if (storedProduct.IsObject()) TrimWork(storedProduct);

  for (const std::string& name : {std::string("universal"), productName}) {
    const bool hasChanged = document[name] != storedDocument[name];
    if (!hasChanged) continue;
    CurrentStateManager::UpdateSaveTimestamp(document[name]);  // "saveTimestampUnix", a number that merges compare
    document[name].Set("saveTimestamp", SaveTimeText());       // the same time as text
  }
}

// --- The document to save

// Returns the document in the child's record, or null if that is only the text of the live document, or can't be read.
Json NewDocumentOf(const Student& student, const Json& liveDocument) {
  const bool holdsLiveText = liveDocument.IsObject() && student.json == liveDocument.Write();
  return holdsLiveText ? Json() : CurrentStateManager::DocumentOf(student);
}

// Returns null if there's no document at all.
Json DocumentToSave(StudentDAO& students, const Student& student) {
  const Json liveDocument = IsSignedIn(student) ? CurrentStateManager::currentState : Json();
  const Json newDocument = NewDocumentOf(student, liveDocument);  // for example, from the backend
  const Json storedDocument = students.GetCurrentStateFromDatabaseForStudentWithId(student.id);

  const bool savesLiveDocument = newDocument.IsNull() && liveDocument.IsObject();
  if (savesLiveDocument) {
    // The live document is newer than the stored one. Don't merge them, because that would undo purchases and settings.
    TidyDocument(liveDocument);
    StampChangedSections(liveDocument, storedDocument);
    return liveDocument;
  }

  const Json copyOnDevice = storedDocument.IsNull() ? LegacyDocument(students, student, newDocument) : storedDocument;
  if (newDocument.IsNull()) return copyOnDevice;  // there's nothing to add, so it stays as it is

  Json document = newDocument;
  if (!copyOnDevice.IsNull()) {
    document = CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(copyOnDevice, newDocument).first;
  }
  TidyDocument(document);
  return document;
}

// --- Storing the rows

void DeleteUnlistedSiblings(Database& database, int32_t familyId, std::span<const Student> listed) {
  std::set<int32_t> listedIds;
  for (const Student& student : listed) listedIds.insert(student.id);
  const auto storedIds = database.Query<int32_t>("SELECT id FROM Student WHERE family_id = ?", familyId);
  for (int32_t id : storedIds) {
    if (!listedIds.contains(id)) database.Delete<Student>(id);
  }
}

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
    if (document.IsNull()) {
      student.json.clear();  // it may hold something unreadable, which mustn't pass for a document
    } else {
      if (updateJsonProperties) {
        CurrentStateManager::UpdateCurrentStatePropertiesWithValuesFromStudent(document, student);
      }
      student.json = document.Write();
      // Sign-in saves the child first, and only then tells UserManager.
      const bool isSigningIn = !UserManager::student;
      if (isSigningIn || IsSignedIn(student)) CurrentStateManager::currentState = document;
    }
    return StoreStudent(Open(database), student, document);
  });
}

void StudentDAO::InsertParentWithStudents(const std::optional<Parent>& parent, std::span<Student> students,
                                          bool wholeFamily) {
  AttemptToSave("InsertParentWithStudents", [&] {
    if (!parent) return true;
    Transaction transaction(Open(database));
    if (wholeFamily) DeleteUnlistedSiblings(*database, parent->family_id, students);
    Parent row = EncryptionManager::EncryptParent(*parent);
    row.updated_at = SaveTimeText();
    database->InsertOrReplace(row);
    transaction.Commit();
    return true;
  });
  for (Student& student : students) InsertOrUpdateStudent(student, /*updateJsonProperties=*/true);
}
