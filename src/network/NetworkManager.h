// The client for the app's backend. Signs users in, saves their work, uploads finished exercises and checks the
// connection. The types of the replies are in BackendRecords.h.
//
//   if (!NetworkManager::Instance->internetIsAvailable) return ShowOffline();
//   auto reply = co_await NetworkManager::Instance->UpdateRewardStatus(student.id, student.api_token, rewardId);
//   if (reply.error) co_return ShowMessage(reply.message);
//
// When offline, operations return an error within seconds. A reply that can't be read is an error, too. `apiToken` must
// belong to the user whose ID is passed with it.
//
// No screen uses these yet, and the local services refuse them: the content lists (GetQuestions, GetConcepts,
// GetCountries, GetAREs), CheckReassessment, UnlockAdult, RecordEvent, the goals and the messages.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"
#include "engine/values/Decimal.h"
#include "network/operations/BackendRecords.h"
#include "state/progress/ExerciseAttempt.h"

class NetworkManager : public Component {
 public:
  static Ref<NetworkManager> Instance;

  // --- Connection (Connectivity.cpp)
  // Timeouts for a call and for a connection test, in seconds without progress. They're short, because a child may be
  // waiting.
  static inline double callTimeout = 5, probeTimeout = 3;
  bool internetIsAvailable = true;  // as far as we know
  // Checks if the backend can be reached, and sets `internetIsAvailable`. Unless forced, skips checks that come too
  // soon after the last one. The interval grows while the app is offline.
  Task<void> CheckInternetConnection(bool forceCheck);
  static std::string CheckInternetConnectionType();  // "None", "Carrier" or "LAN"
  void HideOfflineFlag();
  void ResetSecondsBeforeNextConnectivityCheck() { secondsBeforeNextConnectivityCheck = 5; }
  int secondsBeforeNextConnectivityCheck = 5;
  int64_t lastConnectivityCheck = 0;  // unix seconds

  // --- Accounts (AccountOperations.cpp)
  bool progressSavedOnServer = true;  // true if the last UpdateStudent succeeded
  std::string verifiedBy;             // the adult who passed the last check: "parent" or "teacher"

  // `currentState` is the state document as compact JSON.
  Task<UpdateStudentResponse> UpdateStudent(int userId, std::string apiToken, int productId, std::string currentState);
  Task<CheckUsernameResponse> CheckUsername(std::string username, int type);  // Constants::UserTypes
  Task<GetSchoolsResponse> GetSchools(int userId, std::string apiToken, std::string schoolName, int countryId);
  Task<GetDetailsFromClassCodeResponse> GetDetailsFromClassCode(std::string classCode, int productId);
  Task<UpdateMySettingsResponse> UpdateMySettings(int userId, std::string apiToken,
                                                  UpdateMySettingsRequest::Settings settings);
  // Pass the parent's email address and password, or their ID and token.
  Task<AssignParentResponse> AssignParent(int studentId, std::string studentApiToken,
                                          std::optional<std::string> parentEmail,
                                          std::optional<std::string> parentPassword, std::optional<int> parentId,
                                          std::optional<std::string> parentApiToken);
  Task<UnlockAdultResponse> UnlockAdult(int userId, std::string apiToken, int type, std::string password);
  Task<UnlockAdultPinResponse> UnlockAdultByPin(int userId, std::string apiToken, std::string pin);

  Task<RegisterParentResponse> RegisterParent(std::string firstName, std::string lastName, std::string email,
                                              std::string password, int productId, bool marketingOptIn, bool linking);
  Task<RegisterHomeStudentResponse> RegisterHomeStudent(int parentId, std::string apiToken, int productId,
                                                        std::string firstName, std::string dateOfBirth,
                                                        std::optional<std::string> lastName = {});
  Task<RegisterSchoolStudentResponse> RegisterSchoolStudent(std::string username, std::string password,
                                                            std::string firstName, std::string lastName,
                                                            std::string dateOfBirth, int productId, int schoolId,
                                                            int classId);

  Task<AuthenticateParentResponse> AuthenticateParentWithEmail(std::string email, std::string password, int productId);
  Task<AuthenticateParentResponse> AuthenticateParentWithApiToken(std::string userId, std::string apiToken,
                                                                  int productId);
  // Pass either a password or a token.
  Task<AuthenticateStudentResponse> AuthenticateStudent(std::string username, int productId,
                                                        std::optional<std::string> password,
                                                        std::optional<std::string> apiToken);
  Task<AuthenticateStudentResponse> AuthenticateStudentWithLoginToken(std::string loginToken, int productId);

  Task<GrowthBookFeatureEnabledResponse> IsGrowthBookFeatureEnabled(int userId, std::string apiToken,
                                                                    std::string featureName);

  // --- This build and its content (ContentOperations.cpp)
  Task<CheckForForcedUpdateResponse> CheckForForcedUpdate();  // throws a JsonError if the reply can't be read
  Task<std::string> GetUserCountry();                         // "GB", or "Unknown"
  // Returns everything that has changed since the newest content on this device.
  Task<CheckDatabaseResponse> CheckDatabase(int userId, std::string apiToken, int productId);
  Task<GetQuestionsResponse> GetQuestions(int userId, std::string apiToken, int productId);
  Task<GetConceptsResponse> GetConcepts(int userId, std::string apiToken, int productId);
  Task<GetCountriesResponse> GetCountries(int userId, std::string apiToken);
  Task<GetAREsResponse> GetAREs(int userId, std::string apiToken);

  // --- Learning (LearningOperations.cpp)
  Task<SetReassessmentResponse> SetReassessment(int userId, std::string apiToken, int productId, bool enterReassessment,
                                                std::optional<Decimal> kelvraAge,
                                                std::optional<std::string> assessmentUuid);
  Task<CheckReassessmentResponse> CheckReassessment(int userId, std::string apiToken, int productId);
  Task<GetInitialDataResponse> GetInitialData(int userId, std::string apiToken, int productId);

  Task<GetAddedExtrasResponse> GetAssignments(int userId, std::string apiToken, int productId);
  Task<RemoveAddedExtraResponse> RemoveAssignment(int userId, std::string apiToken, int assignmentId);
  // `assignedBy` is one of Constants::UserTypes.
  Task<AssignAddedExtraResponse> AssignAssignment(int userId, std::string apiToken, int topicId, std::string dateToShow,
                                                  bool returnAssignment, int assignedBy);

  Task<GetAvailableGoalsResponse> GetAvailableGoals(int userId, std::string apiToken, int productId,
                                                    std::string endDate);
  Task<GetUsersGoalResponse> GetUsersGoal(int userId, std::string apiToken, int productId);
  Task<GetUsersGoalsByProductResponse> GetUsersGoalsByProduct(std::vector<int> userIds, std::string apiToken,
                                                              int parentId);
  Task<SetUserGoalResponse> SetUserGoal(int userId, std::string apiToken, int goalId, std::string endDate);
  Task<RemoveUserGoalResponse> RemoveUserGoal(int userId, std::string apiToken, int productId);
  Task<UpdateRewardStatusResponse> UpdateRewardStatus(int userId, std::string apiToken, int rewardId);

  Task<ConceptFeedbackResponse> SubmitConceptFeedback(int userId, std::string apiToken, int64_t conceptId,
                                                      std::string conceptType, int hintsUsed, int rating,
                                                      std::string message, std::string appVersion,
                                                      std::string platformName);
  static std::string FormatConceptFeedback(const std::string& message, int hintsUsed);
  // `screenshot` holds the bytes of a JPEG file.
  Task<ReportQuestionResponse> ReportQuestion(int userId, std::string apiToken, int64_t questionId, std::string message,
                                              std::string appVersion, std::string deviceModel, std::string platformName,
                                              std::string platformVersion, std::string screenshot, int userType);
  Task<ReportConceptResponse> ReportConcept(int userId, std::string apiToken, int64_t conceptId, std::string message,
                                            std::string appVersion, std::string deviceModel, std::string platformName,
                                            std::string platformVersion, std::string screenshot, int userType);

  // --- Friends (SocialOperations.cpp)
  Task<GetLeaderboardDataResponse> GetLeaderboardData(int userId, std::string apiToken, int productId, bool withFamily,
                                                      bool withClass);
  Task<GetEventsResponse> GetEvents(int userId, std::string apiToken, int productId, bool withClass, bool withFamily,
                                    bool withLikes);
  Task<RecordEventResponse> RecordEvent(int userId, std::string apiToken, int productId, std::string tag,
                                        Json parameters);
  Task<LikeEventResponse> LikeEvent(int userId, std::string apiToken, int eventId);
  Task<SendMessageResponse> SendMessage(int senderUserId, std::string apiToken, int receiverUserId,
                                        std::string messageBody);
  Task<UpdateMessageResponse> UpdateMessage(int receiverUserId, std::string apiToken, std::vector<int> messageIds,
                                            bool read, bool deleteThem);
  Task<GetConversationalMessagesResponse> GetConversationalMessages(int userId, std::string apiToken,
                                                                    int partnerUserId);
  Task<GetUnreadMessagesCountResponse> GetUnreadMessagesCount(int userId, std::string apiToken);

  // --- Finished exercises (ExerciseUpload.cpp, file: AttemptBacklog.h)
  using UploadFailure = std::function<void(const ExerciseAttempt& attempt, const std::string& message)>;
  // Adds the attempts to those in the file, and uploads the signed-in child's, newest first, one every 3 seconds.
  // Attempts that can't be uploaded now wait for the next call, and other children's attempts wait until those children
  // sign in. Does nothing for guests.
  void UploadExerciseAttemptBacklog(std::optional<std::vector<ExerciseAttempt>> attempts = {},
                                    UploadFailure responseErrorCallback = {});
  Task<RecordExerciseAttemptResponse> RecordExerciseAttempt(int userId, std::string apiToken,
                                                            ExerciseAttempt exerciseAttempt);
  std::vector<ExerciseAttempt> cachedAttempts;         // of the signed-in child, the newest last
  std::vector<ExerciseAttempt> nonUserCachedAttempts;  // other children's
  bool uploadingQuestions = false;                     // true while attempts are being uploaded

  // --- Transport (Transport.cpp)
  struct Response {
    bool error = false;
    std::string data;  // the reply, or the reason why there's none
    bool wasAnswered = true;
  };
  // `url` is the operation's path, or the whole address for GraphQL. Only throws for GraphQL without a signed-in child.
  Task<Response> PerformNetworkRequest(std::string url, std::string requestJson, bool graphQL);
  Task<Response> PerformGraphQLRequest(std::string query, Json variables);

  void Awake() override;
  void Start() override;

 private:
  Task<void> CheckAndLogConnection();

  // The current upload run, or the last one.
  struct UploadRun {
    int studentId = 0;
    int budget = 0;  // how many more uploads the run may make
    UploadFailure onFailure;
  } run;
  static bool IsSignedIn(int studentId);
  void MergeIntoBacklog(std::vector<ExerciseAttempt> attempts);
  void Forget(const ExerciseAttempt& sent);
  bool IsConnectionCheckDue() const;
  void StoreBacklog();
  Task<void> RetryStoringBacklog();
  bool backlogIsStored = true;
  Task<void> UploadAttempts();
  Task<void> UploadNewestAttempt();
};
