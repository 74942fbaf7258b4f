#include "core/BuildSettings.h"
#include "data/StudentDAO.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "state/StateConnections.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/StateLimits.h"

static void SetText(std::string_view property, const std::string& text, StateSection section, const Json& document) {
  if (!Chars::IsBlank(text)) CurrentStateManager::SetJsonProperty(property, text, section, document);
}

static void SetBirthDate(const Student& student, const Json& document) {
  if (auto date = ParseDateTime(student.date_of_birth)) {
    CurrentStateManager::SetJsonProperty(StateKeys::dateOfBirth, ToUnixSeconds(*date), document);
  }
}

Json CurrentStateManager::UpdateCurrentStatePropertiesWithValuesFromStudent(Json document, const Student& student) {
  SetJsonProperty("idstudent", student.id, "universal", document);
  SetJsonProperty(StateKeys::userId, student.id, document);
  SetText("user", student.username, "universal", document);
  SetJsonProperty(StateKeys::firstName, student.first_name, document);
  SetJsonProperty(StateKeys::lastName, student.last_name, document);
  if (!student.api_token.empty()) SetJsonProperty(StateKeys::apiToken, student.api_token, document);
  return document;
}

static Json NewDocument(const Student& student) {
  Json document = CurrentStateManager::GenerateNewCurrentState();
  if (auto& parent = UserManager::parent) {
    Json entry = Json::Object(
        {{"FIRSTNAME", ToJson(parent->first_name)}, {"LASTNAME", ToJson(parent->last_name)}, {"USERID", parent->id}});
    CurrentStateManager::SetJsonProperty(StateKeys::parentUserIds, Json::List({entry}), document);
  }
  CurrentStateManager::UpdateCurrentStatePropertiesWithValuesFromStudent(document, student);
  SetBirthDate(student, document);
  SetText("countryCode", student.country_code, "universal", document);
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

// Leaves out the token and all personal data.
static void LogDocument(const Json& original) {
  Json document = original.Copy();
  for (auto name : {"token", "password", "user", "name", "lastName", "dateOfBirth", "parentUserIds", "school"}) {
    document["universal"].Remove(name);
  }
  for (auto section : {"maths", "english", "tables", "spell"}) {
    for (auto name : {"className", "teachers"}) document[section].Remove(name);
  }
  Log::Info("<b>Current state:</b>");
  std::string text = document.Write();
  size_t begin = 0;
  for (size_t i = 0; i + 1 < text.size(); ++i) {
    if (text[i] != ',' || (text[i + 1] != '"' && text[i + 1] != '{')) continue;
    Log::Info("{}", std::string_view(text).substr(begin, i + 1 - begin));
    begin = i + 1;
  }
  Log::Info("{}", std::string_view(text).substr(begin));
  Log::Info("<b>End of current state</b>");
}

Task<void> CurrentStateManager::InitializeCurrentState() {
  if (!UserManager::student) co_return;
  Student& student = *UserManager::student;
  Json document = DocumentOf(student);
  if (document.IsNull() && student.HasDocument() && StudentDAO::Instance)
    document = StudentDAO::Instance->GetCurrentStateFromDatabaseForStudentWithId(student.id);
  if (document.IsNull()) {
    document = NewDocument(student);
    student.json = document.Write();
  }
  if (BuildSettings::Instance->logCurrentState) LogDocument(document);
  currentState = document;
  AppHooks::ShowColouredOverlay();

  SetJsonProperty(StateKeys::classId, student.class_id);
  SetText("className", student.class_name, "versioned", currentState);
  SetJsonProperty("familyid", student.family_id, "universal");
  SetBirthDate(student, currentState);
  SetText("schoolName", student.school_name, "universal", currentState);
  SetJsonProperty(StateKeys::schoolCountryId, student.school_country_id);
}
