// The signed-in child's state document: all progress, in five sections ("maths", "english", "tables", "spell" and
// "universal"; "versioned" means the one of this build's product). Everybody reads and changes it through this class:
//
//   int points = CurrentStateManager::GetJsonProperty(StateKeys::points);
//   CurrentStateManager::SetJsonProperty("currentLevel", level, "versioned");  // a member that only one file uses
//
// While nobody is signed in, every read gives its default and every write does nothing. Keep no object that you read
// from the document across a wait: a save or a sign-in may have put another document in its place.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Constants.h"
#include "data/records/AssessmentData.h"
#include "data/records/ConceptMistakes.h"
#include "data/records/Student.h"
#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"
#include "state/document/StateKeys.h"
#include "state/document/StateValues.h"
#include "state/progress/ExerciseKinds.h"

class CurrentStateManager : public Component {
 public:
  static Ref<CurrentStateManager> Instance;
  // The live document; null while nobody is signed in.
  static Json currentState;
  static Json tempCurrentState;

  // --- Reading one member (CurrentStateManager.cpp). `document` is a copy that is not, or not yet, the live one.
  // Null when there is no such member. An object is the document's own, everything else a value.
  static Json GetJsonProperty(std::string_view property, StateSection section) {
    return Member(property, section, currentState);
  }
  // The member if it is of this kind, else the default. int and float are strict: 3 is no float, 3.0 no int. int64_t,
  // texts and Decimal take what can be read so. Kinds: int, int64_t, float, bool, std::string, Decimal, Json (an
  // object), and an optional of each.
  template <class T>
  static T GetJsonProperty(std::string_view property, StateSection section, T defaultValue = {},
                           const Json& document = currentState);
  static std::string GetJsonProperty(std::string_view property, StateSection section, const char* defaultValue,
                                     const Json& document = currentState) {
    return GetJsonProperty<std::string>(property, section, defaultValue, document);
  }
  // A list of its own. Entries that can't be read as T are 0 or empty. Kinds: int, int64_t, std::string, Json.
  template <class T>
  static std::vector<T> GetJsonPropertyList(std::string_view property, StateSection section,
                                            std::vector<T> defaultValue = {}, const Json& document = currentState);

  // --- Writing. Null and empty optionals change nothing; Decimals become texts.
  template <class T>
  static void SetJsonProperty(std::string_view property, const T& value, StateSection section,
                              const Json& document = currentState, bool updateTimeStamp = true) {
    SetJsonValue(property, StateValues::ToStored(value), section, document, updateTimeStamp);
  }
  // Only when there is nothing yet.
  template <class T>
  static void SetJsonPropertyDefault(std::string_view property, const T& defaultValue, StateSection section,
                                     const Json& document = currentState) {
    if (Member(property, section, document).IsNull()) SetJsonProperty(property, defaultValue, section, document);
  }
  // The same with the temporary document.
  static Json GetTempJsonProperty(std::string_view property, StateSection section) {
    return Member(property, section, tempCurrentState);
  }
  template <class T>
  static void SetTempJsonProperty(std::string_view property, const T& value, StateSection section) {
    SetJsonProperty(property, value, section, tempCurrentState);
  }
  static void RemoveJsonProperty(std::string_view property, StateSection section, const Json& document = currentState);
  // Takes members out of an object such as the owned songs; the numbers don't matter.
  static void RemoveValuesInJsonProperty(std::string_view property,
                                         const std::map<int, std::vector<std::string>>& values, StateSection section);

  // --- The same by a key of StateKeys.h. It is read as its own kind unless another is named; Json is whatever is
  // there.
  template <class T>
  static T GetJsonProperty(StateKey<T> key, typename StateKey<T>::Value defaultValue = {},
                           const Json& document = currentState) {
    if constexpr (!std::is_same_v<T, Json>)
      return GetJsonProperty<T>(key.property, key.section, defaultValue, document);
    else if (Json found = Member(key.property, key.section, document); !found.IsNull()) return found;
    else return defaultValue;
  }
  template <class As, class T>
  static As GetJsonPropertyAs(StateKey<T> key, As defaultValue = {}, const Json& document = currentState) {
    return GetJsonProperty<As>(key.property, key.section, std::move(defaultValue), document);
  }
  template <class T>
  static std::vector<T> GetJsonPropertyList(StateKey<std::vector<T>> key) {
    return GetJsonPropertyList<T>(key.property, key.section);
  }
  template <class T, class Value>
  static void SetJsonProperty(StateKey<T> key, const Value& value, const Json& document = currentState,
                              bool updateTimeStamp = true) {
    SetJsonProperty(key.property, value, key.section, document, updateTimeStamp);
  }
  template <class T, class Value>
  static void SetJsonPropertyDefault(StateKey<T> key, const Value& value, const Json& document = currentState) {
    SetJsonPropertyDefault(key.property, value, key.section, document);
  }
  template <class T>
  static void RemoveJsonProperty(StateKey<T> key, const Json& document = currentState) {
    RemoveJsonProperty(key.property, key.section, document);
  }

  // --- The document as a whole
  static Json GenerateNewCurrentState();
  static void NullCurrentState();
  static void StampSection(Json section);
  static std::string GetProduct();  // the section of this build: "maths"
  static Constants::Region UserRegion();

  // --- Signing in (StateInitialisation.cpp)
  // Loads the document of UserManager's student, or makes a new one.
  static Task<void> InitializeCurrentState();
  static Json DocumentOf(const Student& student);  // null when the record has none, or a damaged one
  static Json UpdateCurrentStatePropertiesWithValuesFromStudent(Json document, const Student& student);

  // --- What follows from the document (DerivedState.cpp)
  static bool IsAssessmentDone();
  // None when there is no assessment yet; with `defaultValue` a new one.
  static std::optional<AssessmentData> GetAssessmentData(bool defaultValue = false);
  // By concept. Change the map and write it back as "conceptMistakes".
  static std::map<int, ConceptMistakes> GetConceptMistakes();
  static int GetActualAge();  // 0 when the birth date is unknown
  static std::optional<std::string> GetDateOfBirthString(std::string_view format = "yyyy-MM-dd");
  static std::string GetTestGroup();  // writes it, too

  // --- Stars and the week's target (Stars.cpp)
  static void AddStars(int starsEarned);
  static void UpdateTodaysWorkRecordForGames(int starsEarned, int timeSpent);
  static void UpdateStarsEarnedForGame(int starsEarned, const std::string& game);
  static int StarsEarnedToday();
  static Task<int> GetDefaultTargetStars();
  static Task<int> GetTargetStars();           // writes the target once the placement is done
  static Task<bool> IsUserMeetingTarget();     // writes that the target applies, the first time it is met
  static Task<std::string> GetTargetStatus();  // "Green", "Amber", "Red", "Overuse"
  static Task<int> StarsRequiredToReachGreenZone();
  static Task<int> StarsRequiredToReachAmberZone();
  static bool IsHealthyUsageExceeded();  // writes missing settings: call it once, not in each frame
  static bool QuestionsAnsweredAtLeastOnceToday();
  static bool ExercisesCompletedTodayIncludeAnyOf(const std::vector<ExerciseKind>& exerciseTypes);

  void Awake() override;

 private:
  static Json Section(StateSection section, const Json& document);
  static Json Member(std::string_view property, StateSection section, const Json& document) {
    return Section(section, document)[property];
  }
  static void SetJsonValue(std::string_view property, const Json& value, StateSection section, Json document,
                           bool updateTimeStamp);
};

template <class T>
T CurrentStateManager::GetJsonProperty(std::string_view property, StateSection section, T defaultValue,
                                       const Json& document) {
  auto found = StateValues::Read<StateValues::Plain<T>>(Member(property, section, document));
  return found ? T(std::move(*found)) : std::move(defaultValue);
}

template <class T>
std::vector<T> CurrentStateManager::GetJsonPropertyList(std::string_view property, StateSection section,
                                                        std::vector<T> defaultValue, const Json& document) {
  Json list = Member(property, section, document);
  return list.IsList() ? StateValues::ReadList<T>(list) : std::move(defaultValue);
}
