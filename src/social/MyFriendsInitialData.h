// The backend's data about the child's family and class, fetched each time the friends' view opens. If a call fails,
// its list stays empty.
#pragma once

#include <string>
#include <vector>

#include "flow/session/InitialData.h"

class MyFriendsInitialData : public Component {
 public:
  using Row = BackendData::LeaderboardData;
  using AreaSettings = InitialData::Data::Settings;

  Ref<InitialData> initialData;
  std::vector<Row> leaderboardData;  // the child, the family, and the class if any area may show it
  // Without the class. Only filled if either the leaderboards or the secret files may show the class, but not both.
  std::vector<Row> filteredLeaderboardData;
  std::vector<BackendData::Event> eventData;

  Task<void> GetInitialData();
  Task<void> GetEventData();
  Task<void> GetLeaderboardData();
  static std::vector<Row> UpdateStreaksInResponse(GetLeaderboardDataResponse reply);
  static bool ShouldIncludeFamily();

  // Returns the rows that an area may show: RowsFor(&AreaSettings::leaderboards_unlocked)
  const std::vector<Row>& RowsFor(bool AreaSettings::* area) const;
  const Row* FindRow(int32_t studentId) const;

 private:
  AreaSettings AreasOpenToClass() const;  // none if there's no class or no initial data
};

namespace Friends {
std::string ShortName(const BackendData::LeaderboardData& row);  // "Ana B"
bool IsCurrentStudent(int32_t studentId);
// Returns the text for an empty list: `messageWhenOnline`, or a message about being offline.
std::string EmptyListMessage(const std::string& messageWhenOnline);
Json FindValue(const BackendData::LeaderboardValues& values, const std::string& name);  // null if it's missing
Json ToJsonObject(const BackendData::LeaderboardValues& values);
}  // namespace Friends
