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
  if (name.starts_with("[MISSING") || !value || seconds < 0 || seconds > ToUnixSeconds(MakeDateTime(9999, 12, 31))) {
    Log::Warning("A friend's record is left out: {}", id);
    return {};
  }
  const DateTime date = FromUnixSeconds(seconds);
  return ShownRecord{id, name, ILocalizationManager::CurrentCulture().FormatDateInLocaleOrder(date, "d MMM yyyy"),
                     *value};
}

std::string OwnValue(const BackendData::LeaderboardData* mine, const std::string& recordId) {
  if (!mine) return Terms::myFriendsNoValue();
  for (const BackendData::LeaderboardValues& record : mine->records)
    if (FindValue(record, "recordID").ToString() == recordId)
      return FindValue(record, "value").As(Terms::myFriendsNoValue());
  return Terms::myFriendsNoValue();
}

}  // namespace
}  // namespace Friends

void SecretFilesRecordTab::ShowRecords() {
  for (const Ref<SceneObject>& row : recordsContent->Children())
    if (row->name != "Header") Destroy(row);
  const BackendData::LeaderboardData* theirs = object->GetInParents<FolderElement>()->Row();
  const BackendData::LeaderboardData* mine =
      UserManager::student ? object->GetInParents<MyFriendsInitialData>()->FindRow(UserManager::student->id) : nullptr;

  if (theirs) {
    const bool isFriend = theirs != mine;
    theirNameHeader->SetText(Friends::ShortName(*theirs));
    theirNameHeader->SetEnabled(isFriend);
    theirNameHeaderImage->SetEnabled(isFriend);
    for (const BackendData::LeaderboardValues& values : theirs->records) {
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
  const bool hasRecords = recordsContent->ChildCount() > 1;
  noRecordsText->SetActive(!hasRecords);
  recordsContent->SetActive(hasRecords);
  LayoutNow(*recordsContent);
  scrollView->Stop();
  scrollView->SetVerticalPosition(1);
}
