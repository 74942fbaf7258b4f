#include "core/Util.h"
#include "engine/values/culture/Culture.h"
#include "network/operations/BackendCall.h"

using BackendCall::Ask;

static std::string PlatformInCapitals() { return Culture::Invariant().Upper(Util::GetPlatformName()); }

static Task<UpdateStudentResponse> AwaitProgressUpload(Ref<NetworkManager> client, Task<UpdateStudentResponse> upload) {
  UpdateStudentResponse reply = co_await upload;
  if (client) client->progressSavedOnServer = !reply.error;
  co_return reply;
}

Task<UpdateStudentResponse> NetworkManager::UpdateStudent(int userId, std::string apiToken, int productId,
                                                          std::string currentState) {
  const Task<UpdateStudentResponse> upload = Ask<UpdateStudentResponse>(
      *this, BuildSettings::Instance->updateStudent,
      {{"user_id", userId}, {"api_token", apiToken}, {"product_id", productId}, {"current_state", currentState}});
  return AwaitProgressUpload(this, upload);
}

Task<CheckUsernameResponse> NetworkManager::CheckUsername(std::string username, int type) {
  return Ask<CheckUsernameResponse>(*this, BuildSettings::Instance->checkUsername,
                                    {{"username", username}, {"type", type}});
}

Task<GetSchoolsResponse> NetworkManager::GetSchools(int userId, std::string apiToken, std::string schoolName,
                                                    int countryId) {
  return Ask<GetSchoolsResponse>(
      *this, BuildSettings::Instance->getSchools,
      {{"user_id", userId}, {"api_token", apiToken}, {"school_name", schoolName}, {"country_id", countryId}});
}

Task<GetDetailsFromClassCodeResponse> NetworkManager::GetDetailsFromClassCode(std::string classCode, int productId) {
  return Ask<GetDetailsFromClassCodeResponse>(*this, BuildSettings::Instance->getDetailsFromClassCode,
                                              {{"class_code", classCode}, {"product_id", productId}});
}

Task<UpdateMySettingsResponse> NetworkManager::UpdateMySettings(int userId, std::string apiToken,
                                                                UpdateMySettingsRequest::Settings settings) {
  return Ask<UpdateMySettingsResponse>(*this, BuildSettings::Instance->updateMySettings,
                                       {{"user_id", userId}, {"api_token", apiToken}, {"settings", ToJson(settings)}});
}

Task<AssignParentResponse> NetworkManager::AssignParent(int studentId, std::string studentApiToken,
                                                        std::optional<std::string> parentEmail,
                                                        std::optional<std::string> parentPassword,
                                                        std::optional<int> parentId,
                                                        std::optional<std::string> parentApiToken) {
  return Ask<AssignParentResponse>(*this, BuildSettings::Instance->assignParent,
                                   {{"student_id", studentId},
                                    {"api_token", studentApiToken},
                                    {"parent_email", ToJson(parentEmail)},
                                    {"parent_password", ToJson(parentPassword)},
                                    {"parent_user_id", ToJson(parentId)},
                                    {"parent_api_token", ToJson(parentApiToken)}});
}

// --- Adult checks

Task<UnlockAdultResponse> NetworkManager::UnlockAdult(int userId, std::string apiToken, int type,
                                                      std::string password) {
  return Ask<UnlockAdultResponse>(
      *this, BuildSettings::Instance->unlockAdult,
      {{"user_id", userId}, {"api_token", apiToken}, {"type", type}, {"password", password}});
}

Task<UnlockAdultPinResponse> NetworkManager::UnlockAdultByPin(int userId, std::string apiToken, std::string pin) {
  return Ask<UnlockAdultPinResponse>(*this, BuildSettings::Instance->unlockByPin,
                                     {{"user_id", userId}, {"api_token", apiToken}, {"pin", pin}});
}

// --- Signing up

Task<RegisterParentResponse> NetworkManager::RegisterParent(std::string firstName, std::string lastName,
                                                            std::string email, std::string password, int productId,
                                                            bool marketingOptIn, bool linking) {
  return Ask<RegisterParentResponse>(*this, BuildSettings::Instance->registerParent,
                                     {{"first_name", firstName},
                                      {"last_name", lastName},
                                      {"email", email},
                                      {"password", password},
                                      {"product_id", productId},
                                      {"linking", linking},
                                      {"marketing_opt_in", marketingOptIn}});
}

Task<RegisterHomeStudentResponse> NetworkManager::RegisterHomeStudent(int parentId, std::string apiToken, int productId,
                                                                      std::string firstName, std::string dateOfBirth,
                                                                      std::optional<std::string> lastName) {
  return Ask<RegisterHomeStudentResponse>(*this, BuildSettings::Instance->registerHomeStudent,
                                          {{"parent_id", parentId},
                                           {"api_token", apiToken},
                                           {"product_id", productId},
                                           {"first_name", firstName},
                                           {"date_of_birth", dateOfBirth},
                                           {"last_name", ToJson(lastName)}});
}

Task<RegisterSchoolStudentResponse> NetworkManager::RegisterSchoolStudent(std::string username, std::string password,
                                                                          std::string firstName, std::string lastName,
                                                                          std::string dateOfBirth, int productId,
                                                                          int schoolId, int classId) {
  return Ask<RegisterSchoolStudentResponse>(*this, BuildSettings::Instance->registerSchoolStudent,
                                            {{"username", username},
                                             {"password", password},
                                             {"first_name", firstName},
                                             {"last_name", lastName},
                                             {"date_of_birth", dateOfBirth},
                                             {"product_id", productId},
                                             {"school_id", schoolId},
                                             {"class_id", classId}});
}

// --- Signing in. Each way of signing in sends null for the values that it doesn't use.

struct ParentCredentials {
  Json email, password, userId, apiToken;
};

static Task<AuthenticateParentResponse> PerformAuthenticateParentRequest(NetworkManager& client,
                                                                         const ParentCredentials& parent,
                                                                         int productId) {
  return Ask<AuthenticateParentResponse>(client, BuildSettings::Instance->authenticateParent,
                                         {{"email", parent.email},
                                          {"password", parent.password},
                                          {"user_id", parent.userId},
                                          {"api_token", parent.apiToken},
                                          {"app_version", Util::GetCurrentAppVersion()},
                                          {"platform", PlatformInCapitals()},
                                          {"product_id", productId},
                                          {"is_main_apps", true}});
}

Task<AuthenticateParentResponse> NetworkManager::AuthenticateParentWithEmail(std::string email, std::string password,
                                                                             int productId) {
  return PerformAuthenticateParentRequest(*this, {.email = email, .password = password}, productId);
}

Task<AuthenticateParentResponse> NetworkManager::AuthenticateParentWithApiToken(std::string userId,
                                                                                std::string apiToken, int productId) {
  return PerformAuthenticateParentRequest(*this, {.userId = userId, .apiToken = apiToken}, productId);
}

struct StudentCredentials {
  Json username, password, apiToken, loginToken;
};

static Task<AuthenticateStudentResponse> PerformAuthenticateStudentRequest(NetworkManager& client,
                                                                           const StudentCredentials& student,
                                                                           int productId) {
  return Ask<AuthenticateStudentResponse>(client, BuildSettings::Instance->authenticateStudent,
                                          {{"username", student.username},
                                           {"api_token", student.apiToken},
                                           {"password", student.password},
                                           {"login_token", student.loginToken},
                                           {"app_version", Util::GetCurrentAppVersion()},
                                           {"platform", PlatformInCapitals()},
                                           {"product_id", productId}});
}

Task<AuthenticateStudentResponse> NetworkManager::AuthenticateStudent(std::string username, int productId,
                                                                      std::optional<std::string> password,
                                                                      std::optional<std::string> apiToken) {
  return PerformAuthenticateStudentRequest(
      *this, {.username = username, .password = ToJson(password), .apiToken = ToJson(apiToken)}, productId);
}

Task<AuthenticateStudentResponse> NetworkManager::AuthenticateStudentWithLoginToken(std::string loginToken,
                                                                                    int productId) {
  return PerformAuthenticateStudentRequest(*this, {.loginToken = loginToken}, productId);
}

Task<GrowthBookFeatureEnabledResponse> NetworkManager::IsGrowthBookFeatureEnabled(int userId, std::string apiToken,
                                                                                  std::string featureName) {
  return Ask<GrowthBookFeatureEnabledResponse>(
      *this, BuildSettings::Instance->getGrowthBookFeatureEnabled,
      {{"user_id", userId}, {"api_token", apiToken}, {"feature_name", featureName}});
}
