#include <fmt/format.h>

#include "engine/storage/Encryption.h"
#include "network/operations/BackendCall.h"

using BackendCall::Ask;

// --- Start of the learning zone

Task<SetReassessmentResponse> NetworkManager::SetReassessment(int userId, std::string apiToken, int productId,
                                                              bool enterReassessment, std::optional<Decimal> kelvraAge,
                                                              std::optional<std::string> assessmentUuid) {
  return Ask<SetReassessmentResponse>(*this, BuildSettings::Instance->setReassessment,
                                      {{"user_id", userId},
                                       {"api_token", apiToken},
                                       {"product_id", productId},
                                       {"enter_reassessment", enterReassessment},
                                       {"kelvra_age", ToJson(kelvraAge)},
                                       {"assessment_uuid", ToJson(assessmentUuid)}});
}

Task<CheckReassessmentResponse> NetworkManager::CheckReassessment(int userId, std::string apiToken, int productId) {
  return Ask<CheckReassessmentResponse>(*this, BuildSettings::Instance->checkReassessment,
                                        {{"user_id", userId}, {"api_token", apiToken}, {"product_id", productId}});
}

Task<GetInitialDataResponse> NetworkManager::GetInitialData(int userId, std::string apiToken, int productId) {
  return Ask<GetInitialDataResponse>(*this, BuildSettings::Instance->getInitialData,
                                     {{"user_id", userId}, {"api_token", apiToken}, {"product_id", productId}});
}

// --- Assignments

Task<GetAddedExtrasResponse> NetworkManager::GetAssignments(int userId, std::string apiToken, int productId) {
  return Ask<GetAddedExtrasResponse>(*this, BuildSettings::Instance->getAddedExtras,
                                     {{"user_id", userId}, {"api_token", apiToken}, {"product_id", productId}});
}

Task<RemoveAddedExtraResponse> NetworkManager::RemoveAssignment(int userId, std::string apiToken, int assignmentId) {
  return Ask<RemoveAddedExtraResponse>(
      *this, BuildSettings::Instance->removeAddedExtra,
      {{"user_id", userId}, {"api_token", apiToken}, {"added_extra_id", assignmentId}});
}

// An empty reply counts as an error, but isn't logged as one that can't be read.
static Task<AssignAddedExtraResponse> AwaitNewAssignment(Task<NetworkManager::Response> answer) {
  const NetworkManager::Response response = co_await answer;
  const bool isEmpty = !response.error && response.data.empty();
  if (isEmpty) co_return {{.error = true}};
  co_return BackendCall::ReadReply<AssignAddedExtraResponse>(response);
}

Task<AssignAddedExtraResponse> NetworkManager::AssignAssignment(int userId, std::string apiToken, int topicId,
                                                                std::string dateToShow, bool returnAssignment,
                                                                int assignedBy) {
  const Json request = Json::Object({{"user_id", userId},
                                     {"api_token", apiToken},
                                     {"topic_id", topicId},
                                     {"return_extra", returnAssignment},
                                     {"assigned_by_user_type_id", assignedBy},
                                     {"date_to_show", dateToShow}});
  return AwaitNewAssignment(PerformNetworkRequest(BuildSettings::Instance->assignAddedExtra, request.WriteIndented(),
                                                  /*graphQL=*/false));
}

// --- Goals and rewards

Task<GetAvailableGoalsResponse> NetworkManager::GetAvailableGoals(int userId, std::string apiToken, int productId,
                                                                  std::string endDate) {
  return Ask<GetAvailableGoalsResponse>(
      *this, BuildSettings::Instance->getAvailableGoals,
      {{"user_id", userId}, {"api_token", apiToken}, {"product_id", productId}, {"end_date", endDate}});
}

Task<GetUsersGoalResponse> NetworkManager::GetUsersGoal(int userId, std::string apiToken, int productId) {
  return Ask<GetUsersGoalResponse>(*this, BuildSettings::Instance->getUsersGoal,
                                   {{"user_id", userId}, {"api_token", apiToken}, {"product_id", productId}});
}

Task<GetUsersGoalsByProductResponse> NetworkManager::GetUsersGoalsByProduct(std::vector<int> userIds,
                                                                            std::string apiToken, int parentId) {
  return Ask<GetUsersGoalsByProductResponse>(
      *this, BuildSettings::Instance->getUsersGoalsByProduct,
      {{"user_ids", ToJson(userIds)}, {"api_token", apiToken}, {"parent_id", parentId}});
}

Task<SetUserGoalResponse> NetworkManager::SetUserGoal(int userId, std::string apiToken, int goalId,
                                                      std::string endDate) {
  return Ask<SetUserGoalResponse>(
      *this, BuildSettings::Instance->setUserGoal,
      {{"user_id", userId}, {"api_token", apiToken}, {"goal_id", goalId}, {"end_date", endDate}});
}

Task<RemoveUserGoalResponse> NetworkManager::RemoveUserGoal(int userId, std::string apiToken, int productId) {
  return Ask<RemoveUserGoalResponse>(*this, BuildSettings::Instance->removeUserGoal,
                                     {{"user_id", userId}, {"api_token", apiToken}, {"product_id", productId}});
}

Task<UpdateRewardStatusResponse> NetworkManager::UpdateRewardStatus(int userId, std::string apiToken, int rewardId) {
  return Ask<UpdateRewardStatusResponse>(*this, BuildSettings::Instance->updateRewardStatus,
                                         {{"user_id", userId},
                                          {"api_token", apiToken},
                                          {"reward_id", rewardId},
                                          {"product_id", BuildSettings::Instance->productId}});
}

// --- Feedback and reports

std::string NetworkManager::FormatConceptFeedback(const std::string& message, int hintsUsed) {
  return fmt::format("[H:{}] {}", hintsUsed, message);
}

Task<ConceptFeedbackResponse> NetworkManager::SubmitConceptFeedback(int userId, std::string apiToken, int64_t conceptId,
                                                                    std::string conceptType, int hintsUsed, int rating,
                                                                    std::string message, std::string appVersion,
                                                                    std::string platformName) {
  return Ask<ConceptFeedbackResponse>(*this, BuildSettings::Instance->topicFeedback,
                                      {{"user_id", userId},
                                       {"api_token", apiToken},
                                       {"topic_id", conceptId},
                                       {"topic_type", conceptType},
                                       {"hintsUsed", 0},  // the number is in the message instead
                                       {"rating", rating},
                                       {"message", FormatConceptFeedback(message, hintsUsed)},
                                       {"app_version", appVersion},
                                       {"platform_name", platformName}});
}

Task<ReportQuestionResponse> NetworkManager::ReportQuestion(int userId, std::string apiToken, int64_t questionId,
                                                            std::string message, std::string appVersion,
                                                            std::string deviceModel, std::string platformName,
                                                            std::string platformVersion, std::string screenshot,
                                                            int userType) {
  return Ask<ReportQuestionResponse>(*this, BuildSettings::Instance->reportQuestion,
                                     {{"user_id", userId},
                                      {"api_token", apiToken},
                                      {"question_id", questionId},
                                      {"message", message},
                                      {"screenshot", Encryption::Base64(screenshot)},
                                      {"device_model", deviceModel},
                                      {"app_version", appVersion},
                                      {"platform_name", platformName},
                                      {"platform_version", platformVersion},
                                      {"type", userType}});
}

Task<ReportConceptResponse> NetworkManager::ReportConcept(int userId, std::string apiToken, int64_t conceptId,
                                                          std::string message, std::string appVersion,
                                                          std::string deviceModel, std::string platformName,
                                                          std::string platformVersion, std::string screenshot,
                                                          int userType) {
  return Ask<ReportConceptResponse>(*this, BuildSettings::Instance->reportTopic,
                                    {{"api_token", apiToken},
                                     {"user_id", userId},
                                     {"topic_id", conceptId},
                                     {"message", message},
                                     {"screenshot", Encryption::Base64(screenshot)},
                                     {"app_version", appVersion},
                                     {"device_model", deviceModel},
                                     {"platform_name", platformName},
                                     {"platform_version", platformVersion},
                                     {"type", userType}});
}
