#include "social/MyFriendsInitialData.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "localisation/Terms.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/progress/Days.h"

COMPONENT(MyFriendsInitialData)

// --- Fetching

Task<void> MyFriendsInitialData::GetInitialData() {
  co_await GetEventData();
  co_await GetLeaderboardData();
}

bool MyFriendsInitialData::ShouldIncludeFamily() { return UserManager::student && UserManager::student->family_id; }

MyFriendsInitialData::AreaSettings MyFriendsInitialData::AreasOpenToClass() const {
  const bool hasClass = UserManager::student && UserManager::student->class_id;
  if (!hasClass || !initialData || !initialData->data) return {};
  return initialData->data->settings;
}

Task<void> MyFriendsInitialData::GetEventData() {
  eventData.clear();
  if (!UserManager::student) co_return;
  const auto reply = co_await NetworkManager::Instance->GetEvents(
      UserManager::student->id, UserManager::student->api_token, BuildSettings::Instance->productId,
      AreasOpenToClass().newsfeed_unlocked, ShouldIncludeFamily(), /*withLikes=*/true);
  if (!reply.error) eventData = reply.data;
}

Task<void> MyFriendsInitialData::GetLeaderboardData() {
  leaderboardData.clear();
  filteredLeaderboardData.clear();
  if (!UserManager::student) co_return;
  const Student& student = *UserManager::student;
  const bool hasFriends = student.family_id || student.class_id;
  if (!hasFriends) co_return;

  // Copies the child's details, because they may be signed out between the two requests.
  auto requestRows = [id = student.id, token = student.api_token, withFamily = ShouldIncludeFamily()](bool withClass) {
    return NetworkManager::Instance->GetLeaderboardData(id, token, BuildSettings::Instance->productId, withFamily,
                                                        withClass);
  };
  const AreaSettings open = AreasOpenToClass();
  const bool anyAreaShowsClass = open.leaderboards_unlocked || open.secretfiles_unlocked;
  const bool onlyOneAreaShowsClass = open.leaderboards_unlocked != open.secretfiles_unlocked;
  leaderboardData = UpdateStreaksInResponse(co_await requestRows(anyAreaShowsClass));
  if (onlyOneAreaShowsClass) {  // ask again, because the rows don't say who is from the class
    filteredLeaderboardData = UpdateStreaksInResponse(co_await requestRows(/*withClass=*/false));
  }
}

static bool IsCurrentStreak(const BackendData::LeaderboardValues& record) {
  return Friends::FindValue(record, "recordID").ToString() == "currentStreak";
}

// Resets the streaks of friends who worked neither today nor yesterday, because the backend still has what they last
// saved.
std::vector<MyFriendsInitialData::Row> MyFriendsInitialData::UpdateStreaksInResponse(GetLeaderboardDataResponse reply) {
  if (reply.error) return {};

  const int64_t yesterday = Days::Today() - 1;
  for (Row& row : reply.data) {
    const auto record = std::ranges::find_if(row.records, IsCurrentStreak);
    const bool hasRecord = record != row.records.end();
    const Json date = hasRecord ? Friends::FindValue(*record, "date") : Json();
    const bool hasDate = date.GetKind() == Json::Kind::Integer;
    const bool isStillRunning = hasDate && date.As<int64_t>() / Days::length >= yesterday;
    if (isStillRunning) continue;
    row.current_streak = 0;
    if (hasRecord) (*record)["value"] = 0;  // the secret file shows it, too
  }
  return std::move(reply.data);
}

// --- Reading

const std::vector<MyFriendsInitialData::Row>& MyFriendsInitialData::RowsFor(bool AreaSettings::* area) const {
  const bool showsClass = initialData && initialData->data && initialData->data->settings.*area;
  if (showsClass) return leaderboardData;

  // If only the other area shows the class, leaderboardData includes it, so use the rows without the class, even if
  // their request has failed. If neither area does, leaderboardData is already without the class.
  const AreaSettings open = AreasOpenToClass();
  const bool onlyOtherAreaShowsClass = open.leaderboards_unlocked != open.secretfiles_unlocked;
  const bool wasFiltered = !filteredLeaderboardData.empty();  // the settings may have changed since the request
  const bool hasSeparateRows = onlyOtherAreaShowsClass || wasFiltered;
  return hasSeparateRows ? filteredLeaderboardData : leaderboardData;
}

const MyFriendsInitialData::Row* MyFriendsInitialData::FindRow(int32_t studentId) const {
  auto row = std::ranges::find(leaderboardData, studentId, &Row::id);
  return row == leaderboardData.end() ? nullptr : &*row;
}

namespace Friends {

std::string ShortName(const BackendData::LeaderboardData& row) {
  const std::string lastName = Chars::Trim(row.last_name);
  // A child who signed up with a class code has one name, stored as both first and last name.
  const bool hasOneName = lastName.empty() || lastName == Chars::Trim(row.first_name);
  if (hasOneName) return row.first_name;

  const std::string initial = FirstToUpper(Chars::Part(lastName, 0, 1));
  static const Pattern chinese(R"(^\p{Han}+$)");
  const bool surnameComesFirst = chinese.IsFoundIn(initial + row.first_name);
  return surnameComesFirst ? initial + row.first_name : row.first_name + " " + initial;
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
