// What the backend tells about the child's family and class, fetched each time the friends' view opens. A call that
// fails leaves its list empty.
#pragma once

#include <string>
#include <vector>

#include "flow/session/InitialData.h"

class MyFriendsInitialData : public Component {
 public:
  using Row = BackendData::LeaderboardData;
  using AreaSettings = InitialData::Data::Settings;

  Ref<InitialData> initialData;
  std::vector<Row> leaderboardData;          // family and class, the child's own row among them
  std::vector<Row> filteredLeaderboardData;  // without the class, when only one of two areas may show it
  std::vector<BackendData::Event> eventData;

  Task<void> GetInitialData();
  Task<void> GetEventData();
  Task<void> GetLeaderboardData();
  static std::vector<Row> UpdateStreaksInResponse(GetLeaderboardDataResponse reply);
  static bool ShouldIncludeFamily();

  // Those that an area may show: RowsFor(&AreaSettings::leaderboards_unlocked)
  const std::vector<Row>& RowsFor(bool AreaSettings::* area) const;
  const Row* FindRow(int32_t studentId) const;

 private:
  AreaSettings AreasOpenToClass() const;  // none without a class, or without the start data
};

namespace Friends {
std::string ShortName(const BackendData::LeaderboardData& row);  // "Ana B"
bool IsMe(int32_t studentId);
// In place of a list: the text, or offline that nobody knows now what there is.
std::string WhyEmpty(const std::string& nothingYet);
Json MemberOf(const BackendData::LeaderboardValues& values, const std::string& name);  // null without one
Json ObjectOf(const BackendData::LeaderboardValues& values);
}  // namespace Friends
