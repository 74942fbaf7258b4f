#include "social/MyFriendsInitialData.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/progress/Days.h"

COMPONENT(MyFriendsInitialData)

// --- Fetching

Task<void> MyFriendsInitialData::GetInitialData() {
  ScopedLoadingOverlay cover;
  co_await GetEventData();
  co_await GetLeaderboardData();
}

bool MyFriendsInitialData::ShouldIncludeFamily() { return UserManager::student && UserManager::student->family_id; }

MyFriendsInitialData::AreaSettings MyFriendsInitialData::AreasOpenToClass() const {
  const bool hasClass = UserManager::student && UserManager::student->class_id;
  return hasClass && initialData && initialData->data ? initialData->data->settings : AreaSettings();
}

Task<void> MyFriendsInitialData::GetEventData() {
  eventData.clear();
  if (!UserManager::student) co_return;
  const auto reply = co_await NetworkManager::Instance->GetEvents(
      UserManager::student->id, UserManager::student->api_token, BuildSettings::Instance->productId,
      AreasOpenToClass().newsfeed_unlocked, ShouldIncludeFamily(), true);
  if (!reply.error) eventData = reply.data;
}

Task<void> MyFriendsInitialData::GetLeaderboardData() {
  leaderboardData.clear();
  filteredLeaderboardData.clear();
  if (!UserManager::student || (!UserManager::student->family_id && !UserManager::student->class_id)) co_return;
  auto ask = [id = UserManager::student->id, token = UserManager::student->api_token,
              withFamily = ShouldIncludeFamily()](bool withClass) {
    return NetworkManager::Instance->GetLeaderboardData(id, token, BuildSettings::Instance->productId, withFamily,
                                                        withClass);
  };
  const AreaSettings open = AreasOpenToClass();
  leaderboardData = UpdateStreaksInResponse(co_await ask(open.leaderboards_unlocked || open.secretfiles_unlocked));
  if (open.leaderboards_unlocked != open.secretfiles_unlocked)
    filteredLeaderboardData = UpdateStreaksInResponse(co_await ask(false));
}

// Resets the streaks of friends who worked neither today nor yesterday, because the backend still has what they last
// saved.
std::vector<MyFriendsInitialData::Row> MyFriendsInitialData::UpdateStreaksInResponse(GetLeaderboardDataResponse reply) {
  if (reply.error) return {};
  const int64_t today = Days::Today();
  for (Row& row : reply.data) {
    const auto record = std::ranges::find_if(row.records, [](const BackendData::LeaderboardValues& one) {
      return Friends::FindValue(one, "recordID").ToString() == "currentStreak";
    });
    const bool hasRecord = record != row.records.end();
    const Json date = hasRecord ? Friends::FindValue(*record, "date") : Json();
    if (date.GetKind() == Json::Kind::Integer && date.As<int64_t>() / Days::length >= today - 1) continue;
    row.current_streak = 0;
    if (hasRecord) (*record)["value"] = 0;  // the secret file shows it, too
  }
  return std::move(reply.data);
}

// --- Reading

const std::vector<MyFriendsInitialData::Row>& MyFriendsInitialData::RowsFor(bool AreaSettings::* area) const {
  if (initialData && initialData->data && initialData->data->settings.*area) return leaderboardData;
  const AreaSettings open = AreasOpenToClass();
  const bool classIsForOtherArea = open.leaderboards_unlocked != open.secretfiles_unlocked;
  return classIsForOtherArea || !filteredLeaderboardData.empty() ? filteredLeaderboardData : leaderboardData;
}

const MyFriendsInitialData::Row* MyFriendsInitialData::FindRow(int32_t studentId) const {
  auto row = std::ranges::find(leaderboardData, studentId, &Row::id);
  return row == leaderboardData.end() ? nullptr : &*row;
}

namespace Friends {

std::string ShortName(const BackendData::LeaderboardData& row) {
  const std::string last = Chars::Trim(row.last_name);
  // A child who signed up with a class code has one name, stored as both first and last name.
  if (last.empty() || last == Chars::Trim(row.first_name)) return row.first_name;
  const std::string initial = FirstToUpper(Chars::Part(last, 0, 1));
  static const Pattern chinese(R"(^\p{Han}+$)");  // the surname comes first
  return chinese.IsFoundIn(initial + row.first_name) ? initial + row.first_name : row.first_name + " " + initial;
}

bool IsCurrentStudent(int32_t studentId) { return UserManager::student && UserManager::student->id == studentId; }

std::string EmptyListMessage(const std::string& messageWhenOnline) {
  return NetworkManager::Instance->internetIsAvailable ? messageWhenOnline : Terms::messageFeatureUnavailableOffline();
}

Json FindValue(const BackendData::LeaderboardValues& values, const std::string& name) { return GetValue(values, name); }

Json ToJsonObject(const BackendData::LeaderboardValues& values) {
  Json object = Json::Object();
  for (const auto& [name, value] : values) object.Set(name, value);
  return object;
}

}  // namespace Friends
