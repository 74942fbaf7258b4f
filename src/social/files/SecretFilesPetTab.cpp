#include "social/files/SecretFilesPetTab.h"

#include "social/files/FolderElement.h"

COMPONENT(SecretFilesPetTab)

void SecretFilesPetTab::ShowPassport() {
  const BackendData::LeaderboardData* row = object->GetAbove<FolderElement>()->Row();
  const bool hasTravelled = row && row->englishLeaderboardData;
  passport->InitialiseStampsFromCurrentState(
      hasTravelled ? Friends::ObjectOf(row->englishLeaderboardData->countriesVisited) : Json::Object());
}
