#include "core/BuildSettings.h"
#include "data/PersonalMembers.h"
#include "data/StudentDAO.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "state/StateConnections.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/StateLimits.h"

static void SetTextUnlessBlank(StateKey<std::string> key, const std::string& text, const Json& document) {
  if (!Chars::IsBlank(text)) CurrentStateManager::SetJsonProperty(key, text, document);
}

static void SetBirthDate(const Student& student, const Json& document) {
  const auto date = ParseDateTime(student.date_of_birth);
  if (date) CurrentStateManager::SetJsonProperty(StateKeys::dateOfBirth, ToUnixSeconds(*date), document);
}

Json CurrentStateManager::UpdateCurrentStatePropertiesWithValuesFromStudent(Json document, const Student& student) {
  // Also store the ID under its second name, though this version of the app never reads that.
  SetJsonProperty("idstudent", student.id, "universal", document);
  SetJsonProperty(StateKeys::userId, student.id, document);
  SetTextUnlessBlank(StateKeys::username, student.username, document);
  SetJsonProperty(StateKeys::firstName, student.first_name, document);
  SetJsonProperty(StateKeys::lastName, student.last_name, document);
  if (!student.api_token.empty()) SetJsonProperty(StateKeys::apiToken, student.api_token, document);
  return document;
}

static Json NewDocument(const Student& student) {
  Json document = CurrentStateManager::GenerateNewCurrentState();
  const std::optional<Parent>& parent = UserManager::parent;
  if (parent) {
    const Json entry = Json::Object(
        {{"FIRSTNAME", ToJson(parent->first_name)}, {"LASTNAME", ToJson(parent->last_name)}, {"USERID", parent->id}});
    CurrentStateManager::SetJsonProperty(StateKeys::parentUserIds, Json::List({entry}), document);
  }
  CurrentStateManager::UpdateCurrentStatePropertiesWithValuesFromStudent(document, student);
  SetBirthDate(student, document);
  SetTextUnlessBlank(StateKeys::countryCode, student.country_code, document);
  return document;
}

Json CurrentStateManager::DocumentOf(const Student& student) {
  if (!student.HasDocument()) return {};
  try {
    Json document = Json::Parse(student.json);
    ClampCountsAndTimes(document);
    if (document.IsObject()) return document;
    Log::Error("The child's document is not an object.");
  } catch (const JsonError& error) {
    Log::Error("The child's document can't be read: {}", error.what());
  }
  return {};
}

static std::vector<std::string_view> LinesWithOneMember(std::string_view text) {
  std::vector<std::string_view> lines;
  size_t lineStart = 0;
  for (size_t i = 0; i + 1 < text.size(); ++i) {
    const char next = text[i + 1];
    const bool isEndOfMember = text[i] == ',' && (next == '"' || next == '{');
    if (!isEndOfMember) continue;
    lines.push_back(text.substr(lineStart, i + 1 - lineStart));
    lineStart = i + 1;
  }
  lines.push_back(text.substr(lineStart));
  return lines;
}

// Leaves out the token and all personal data.
static void LogDocument(const Json& original) {
  Json document = original.Copy();
  for (auto name : {"token", "password"}) document["universal"].Remove(name);
  for (const auto& member : PersonalMembers::universal) document["universal"].Remove(member.name);
  for (StateSection product : productSections) {
    for (const auto& member : PersonalMembers::ofProduct) document[product.Name()].Remove(member.name);
  }

  Log::Info("<b>Current state:</b>");
  const std::string text = document.Write();
  for (std::string_view line : LinesWithOneMember(text)) Log::Info("{}", line);
  Log::Info("<b>End of current state</b>");
}

// If the record's document is damaged, returns the one stored on this device. Without any, makes a new one.
static Json FindOrMakeDocument(Student& student) {
  Json document = CurrentStateManager::DocumentOf(student);
  const bool isDamaged = document.IsNull() && student.HasDocument();
  if (isDamaged && StudentDAO::Instance) {
    document = StudentDAO::Instance->GetCurrentStateFromDatabaseForStudentWithId(student.id);
  }
  if (!document.IsNull()) return document;

  document = NewDocument(student);
  student.json = document.Write();
  return document;
}

// The reply to the sign-in may have newer details than the document.
static void TakeOverDetails(const Student& student, const Json& document) {
  using State = CurrentStateManager;
  State::SetJsonProperty(StateKeys::classId, student.class_id, document);
  SetTextUnlessBlank(StateKeys::className, student.class_name, document);
  State::SetJsonProperty("familyid", student.family_id, "universal", document);
  SetBirthDate(student, document);
  SetTextUnlessBlank(StateKeys::schoolName, student.school_name, document);
  State::SetJsonProperty(StateKeys::schoolCountryId, student.school_country_id, document);
}

Task<void> CurrentStateManager::InitializeCurrentState() {
  if (!UserManager::student) co_return;
  const Json document = FindOrMakeDocument(*UserManager::student);
  if (BuildSettings::Instance->logCurrentState) LogDocument(document);
  currentState = document;
  AppHooks::ShowColouredOverlay();
  TakeOverDetails(*UserManager::student, currentState);
}
