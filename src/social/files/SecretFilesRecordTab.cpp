#include "social/files/SecretFilesRecordTab.h"

#include "engine/ui/Layout.h"
#include "engine/values/Log.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "social/files/FolderElement.h"
#include "state/UserManager.h"

COMPONENT(RecordRow)
COMPONENT(SecretFilesRecordTab)

void RecordRow::ShowTheirValues(bool show) {
  theirValue->SetEnabled(show);
  theirValueImage->SetEnabled(show);
}

namespace Friends {
namespace {

struct ShownRecord {
  std::string id, name, date, value;
};

std::optional<ShownRecord> ReadRecord(const BackendData::LeaderboardValues& record) {
  const std::string id = FindValue(record, "recordID").As<std::string>();
  const std::string name = ILocalizationManager::GetTranslation(id);
  const int64_t seconds = FindValue(record, "date").As<int64_t>(-1);
  const std::optional<std::string> value = FindValue(record, "value").ToString();

  const bool isKnown = !name.starts_with("[MISSING");  // this app has a name for the record
  const bool hasValidDate = seconds >= 0 && seconds <= ToUnixSeconds(MakeDateTime(9999, 12, 31));
  if (!isKnown || !value || !hasValidDate) {
    Log::Warning("A friend's record is left out: {}", id);
    return {};
  }
  const Culture& culture = ILocalizationManager::CurrentCulture();
  const std::string date = culture.FormatDateInLocaleOrder(FromUnixSeconds(seconds), "d MMM yyyy");
  return ShownRecord{.id = id, .name = name, .date = date, .value = *value};
}

std::string OwnValue(const BackendData::LeaderboardData* mine, const std::string& recordId) {
  if (!mine) return Terms::myFriendsNoValue();
  for (const BackendData::LeaderboardValues& record : mine->records) {
    const bool isSameRecord = FindValue(record, "recordID").ToString() == recordId;
    if (isSameRecord) return FindValue(record, "value").ToString().value_or(Terms::myFriendsNoValue());
  }
  return Terms::myFriendsNoValue();
}

}  // namespace
}  // namespace Friends

void SecretFilesRecordTab::ShowRecords() {
  for (const Ref<SceneObject>& row : recordsContent->Children()) {
    if (row->name != "Header") Destroy(row);
  }

  const BackendData::LeaderboardData* theirs = object->GetInParents<FolderElement>()->Row();
  const BackendData::LeaderboardData* mine = nullptr;
  if (UserManager::student) mine = object->GetInParents<MyFriendsInitialData>()->FindRow(UserManager::student->id);
  if (theirs) AddRecords(*theirs, mine);

  const bool hasRecords = recordsContent->ChildCount() > 1;  // the first child is the header
  noRecordsText->SetActive(!hasRecords);
  recordsContent->SetActive(hasRecords);
  LayoutNow(*recordsContent);
  scrollView->SetVerticalPosition(1);
}

void SecretFilesRecordTab::AddRecords(const BackendData::LeaderboardData& theirs,
                                      const BackendData::LeaderboardData* mine) {
  const bool isFriend = !Friends::IsCurrentStudent(theirs.id);  // otherwise, this is the child's own folder
  theirNameHeader->SetText(Friends::ShortName(theirs));
  theirNameHeader->SetEnabled(isFriend);
  theirNameHeaderImage->SetEnabled(isFriend);

  for (const BackendData::LeaderboardValues& values : theirs.records) {
    const std::optional<Friends::ShownRecord> record = Friends::ReadRecord(values);
    if (!record) continue;
    const Ref<RecordRow> row = Instantiate<RecordRow>(recordRow, recordsContent.Get());
    row->ShowTheirValues(isFriend);
    row->record->SetText(record->name);
    row->date->SetText(record->date);
    row->theirValue->SetText(record->value);
    row->myValue->SetText(Friends::OwnValue(mine, record->id));
  }
}
