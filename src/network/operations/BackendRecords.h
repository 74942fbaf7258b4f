// The backend's replies, with one type for each operation of NetworkManager. Members have the same names as in the
// JSON.
//
//   auto reply = co_await NetworkManager::Instance->CheckUsername(name, Constants::Student);
//   if (reply.error || !reply.data) …   // reply.message says why
//   if (reply.data->available) …
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "data/records/AddedExtra.h"
#include "data/records/Country.h"
#include "data/records/Parent.h"
#include "data/records/Question.h"
#include "engine/values/JsonRecords.h"
#include "network/operations/BackendData.h"

template <class Data>
struct BackendReply {
  bool error = true;    // true until a reply says otherwise, because an interrupted operation hasn't succeeded
  std::string message;  // from the backend, or the reason why it didn't reply
  Data data{};
  bool wasAnswered = true;        // if false, the request may never have arrived
  bool hasBackendMessage = true;  // if false, the message only says how the request failed, such as "HTTP status 500"
  RECORD(error, message, data)
};

// --- The replies. Refer to their data types by the names given here, such as GetInitialDataResponse::InitialData.

// These only say if the operation succeeded.
using PlainResponse = BackendReply<std::string>;
using UpdateStudentResponse = PlainResponse;
using UpdateMySettingsResponse = PlainResponse;
using RecordExerciseAttemptResponse = PlainResponse;
using SetReassessmentResponse = PlainResponse;
using RemoveAddedExtraResponse = PlainResponse;
using SetUserGoalResponse = PlainResponse;
using RemoveUserGoalResponse = PlainResponse;
using ConceptFeedbackResponse = PlainResponse;
using ReportQuestionResponse = PlainResponse;
using ReportConceptResponse = PlainResponse;
using SendMessageResponse = PlainResponse;
using UpdateMessageResponse = PlainResponse;
using RecordEventResponse = PlainResponse;
using LikeEventResponse = PlainResponse;

// Accounts
struct CheckUsernameResponse : BackendReply<std::optional<BackendData::CheckUsernameData>> {
  using CheckUsernameData = BackendData::CheckUsernameData;
};
struct GetSchoolsResponse : BackendReply<std::optional<BackendData::GetSchoolsData>> {
  using GetSchoolsData = BackendData::GetSchoolsData;
};
struct GetDetailsFromClassCodeResponse : BackendReply<std::optional<BackendData::GetDetailsFromClassCodeData>> {
  using GetDetailsFromClassCodeData = BackendData::GetDetailsFromClassCodeData;
};
using AssignParentResponse = BackendReply<std::optional<Parent>>;
struct UnlockAdultResponse : BackendReply<std::optional<BackendData::AdultPasswordCheck>> {
  using UnlockAdultData = BackendData::AdultPasswordCheck;
};
struct UnlockAdultPinResponse : BackendReply<std::optional<BackendData::AdultPinCheck>> {
  using UnlockAdultData = BackendData::AdultPinCheck;
};
struct RegisterParentResponse : BackendReply<std::optional<BackendData::NewParent>> {
  using Parent = BackendData::NewParent;
};
struct RegisterHomeStudentResponse : BackendReply<std::optional<BackendData::NewHomeStudent>> {
  using Student = BackendData::NewHomeStudent;
};
struct RegisterSchoolStudentResponse : BackendReply<std::optional<BackendData::NewSchoolStudent>> {
  using Student = BackendData::NewSchoolStudent;
};
struct AuthenticateParentResponse : BackendReply<std::optional<BackendData::ParentAuthentication>> {
  using ParentAuthentication = BackendData::ParentAuthentication;
};
struct AuthenticateStudentResponse : BackendReply<std::optional<BackendData::StudentAuthentication>> {
  using StudentAuthentication = BackendData::StudentAuthentication;
};
struct GrowthBookFeatureEnabledResponse : BackendReply<std::optional<BackendData::GrowthBookFeatureEnabledData>> {
  using GrowthBookFeatureEnabledData = BackendData::GrowthBookFeatureEnabledData;
};

// Content
struct CheckDatabaseResponse : BackendReply<std::optional<BackendData::CheckDatabaseData>> {
  using CheckDatabaseData = BackendData::CheckDatabaseData;
};
using GetQuestionsResponse = BackendReply<std::vector<Question>>;
struct GetConceptsResponse : BackendReply<std::optional<BackendData::GetConceptsData>> {
  using GetConceptsData = BackendData::GetConceptsData;
};
using GetCountriesResponse = BackendReply<std::vector<Country>>;
struct GetAREsResponse : BackendReply<std::optional<BackendData::GetAREsData>> {
  using GetAREsData = BackendData::GetAREsData;
};

// Learning
struct GetAvailableGoalsResponse : BackendReply<std::vector<std::optional<BackendData::AvailableGoal>>> {
  using Goal = BackendData::AvailableGoal;
};
struct GetUsersGoalResponse : BackendReply<std::map<std::string, std::optional<BackendData::UserGoal>>> {  // by user id
  using UserGoal = BackendData::UserGoal;
};
struct GetUsersGoalsByProductResponse
    : BackendReply<std::map<std::string, std::optional<BackendData::GoalsByProduct>>> {
  using UserGoal = BackendData::GoalsByProduct;
};
struct CheckReassessmentResponse : BackendReply<std::optional<BackendData::Reassessment>> {
  using Reassessment = BackendData::Reassessment;
};
using GetAddedExtrasResponse = BackendReply<std::optional<std::vector<AddedExtra>>>;
struct AssignAddedExtraResponse : BackendReply<std::optional<BackendData::AddedExtraData>> {
  using AddedExtraData = BackendData::AddedExtraData;
};
struct UpdateRewardStatusResponse : BackendReply<BackendData::UpdateRewardResponseData> {
  using UpdateRewardResponseData = BackendData::UpdateRewardResponseData;
  using Reward = BackendData::Reward;
};
struct GetInitialDataResponse : BackendReply<std::optional<BackendData::InitialData>> {
  using InitialData = BackendData::InitialData;
};

// Friends
struct GetLeaderboardDataResponse : BackendReply<std::vector<BackendData::LeaderboardData>> {
  using LeaderboardData = BackendData::LeaderboardData;
};
struct GetConversationalMessagesResponse : BackendReply<std::vector<std::optional<BackendData::Message>>> {
  using Message = BackendData::Message;
};
struct GetUnreadMessagesCountResponse : BackendReply<std::optional<BackendData::Count>> {
  using Count = BackendData::Count;
};
struct GetEventsResponse : BackendReply<std::vector<BackendData::Event>> {
  using Event = BackendData::Event;
};

// --- A reply that isn't a BackendReply

struct CheckForForcedUpdateResponse {
  int32_t status = 0;                  // 0 up to date, 1 there is an update, 2 it is required
  std::optional<std::string> message;  // for the user
  std::string upgradeURL;
  RECORD(status, message, upgradeURL)
};

// --- Requests

struct UpdateMySettingsRequest {
  // Members that are left empty don't change.
  struct Settings {
    std::optional<std::string> date_of_birth, first_name, last_name;
    std::optional<int32_t> school_id, class_id_maths, class_id_english, family_id;
    std::optional<std::string> username, password, parent_first_name, parent_last_name, parent_email;
    RECORD(date_of_birth, first_name, last_name, school_id, class_id_maths, class_id_english, family_id, username,
           password, parent_first_name, parent_last_name, parent_email)
  };
};
