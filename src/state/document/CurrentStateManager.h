// The signed-in child's state document, which holds all progress. It has five sections: "maths", "english", "tables",
// "spell" and "universal". `productSection` is that of this build's product. All code reads and changes the document
// through this class:
//
//   int points = CurrentStateManager::GetJsonProperty(StateKeys::points);
//   CurrentStateManager::SetJsonProperty("currentLevel", level, productSection);  // a member that only one file uses
//
// While nobody is signed in, reads return their default and writes do nothing. Don't hold on to an object from the
// document across a co_await, because a save or a sign-in may replace the document.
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

  // --- Reading one member (CurrentStateManager.cpp). Pass a `document` to read a copy other than the live one.
  // Returns null if there's no such member. Objects are shared with the document; anything else is a copy.
  static Json GetJsonProperty(std::string_view property, StateSection section) {
    return Member(property, section, currentState);
  }
  // Returns the member, or the default if it has another type. int, float and bool are strict: 3 isn't a float, and 3.0
  // isn't an int. int64_t, std::string and Decimal convert what they can. T can be int, int64_t, float, bool,
  // std::string, Decimal, Json (for an object), or an optional of any of these.
  template <class T>
  static T GetJsonProperty(std::string_view property, StateSection section, T defaultValue = {},
                           const Json& document = currentState);
  static std::string GetJsonProperty(std::string_view property, StateSection section, const char* defaultValue,
                                     const Json& document = currentState) {
    return GetJsonProperty<std::string>(property, section, defaultValue, document);
  }
  // Returns a copy of the list. Items that can't be converted to T become 0 or empty. T can be int, int64_t,
  // std::string or Json.
  template <class T>
  static std::vector<T> GetJsonPropertyList(std::string_view property, StateSection section,
                                            std::vector<T> defaultValue = {}, const Json& document = currentState);

  // --- Writing. Null and empty optionals are ignored; Decimals are stored as strings.
  template <class T>
  static void SetJsonProperty(std::string_view property, const T& value, StateSection section,
                              const Json& document = currentState, bool updateTimeStamp = true) {
    SetJsonValue(property, StateValues::ToStoredJson(value), section, document, updateTimeStamp);
  }
  // Only writes the default if there's no value yet.
  template <class T>
  static void SetJsonPropertyDefault(std::string_view property, const T& defaultValue, StateSection section,
                                     const Json& document = currentState) {
    if (Member(property, section, document).IsNull()) SetJsonProperty(property, defaultValue, section, document);
  }
  static Json GetTempJsonProperty(std::string_view property, StateSection section) {
    return Member(property, section, tempCurrentState);
  }
  template <class T>
  static void SetTempJsonProperty(std::string_view property, const T& value, StateSection section) {
    SetJsonProperty(property, value, section, tempCurrentState);
  }
  static void RemoveJsonProperty(std::string_view property, StateSection section, const Json& document = currentState);
  // Removes the named members from an object, such as the songs owned. Takes names by day, as the winter calendar lists
  // its gifts, but the days don't matter.
  static void RemoveValuesInJsonProperty(std::string_view property,
                                         const std::map<int, std::vector<std::string>>& namesByDay,
                                         StateSection section);

  // --- Reading and writing with a key from StateKeys.h. Values have the key's type. To read a member as another type,
  // use GetJsonPropertyAs. A key of type Json returns any kind of member.
  template <class T>
  static T GetJsonProperty(StateKey<T> key, typename StateKey<T>::Value defaultValue = {},
                           const Json& document = currentState) {
    if constexpr (std::is_same_v<T, Json>) {
      Json member = Member(key.property, key.section, document);
      if (member.IsNull()) return defaultValue;
      return member;
    } else {
      return GetJsonProperty<T>(key.property, key.section, defaultValue, document);
    }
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
  static void UpdateSaveTimestamp(Json section);
  static std::string GetProduct();  // this build's section, such as "maths"
  static Constants::Region UserRegion();

  // --- Signing in (StateInitialisation.cpp)
  // Loads the document of UserManager's student, or makes a new one.
  static Task<void> InitializeCurrentState();
  static Json DocumentOf(const Student& student);  // null if it's missing or damaged
  static Json UpdateCurrentStatePropertiesWithValuesFromStudent(Json document, const Student& student);

  // --- Derived from the document (DerivedState.cpp)
  static bool IsAssessmentDone();
  // If there's no assessment yet, returns nullopt, or a new one if `orNew` is true.
  static std::optional<AssessmentData> GetAssessmentData(bool orNew = false);
  // Returns the mistakes by concept ID. To change the mistakes, change the map and write it back as "conceptMistakes".
  static std::map<int, ConceptMistakes> GetConceptMistakes();
  static int GetActualAge();     // 0 when the birth date is unknown
  static bool IsInEarlyYears();  // true for the youngest children, who have the donkey game instead of the explosion
  static std::optional<std::string> GetDateOfBirthString(std::string_view format = "yyyy-MM-dd");
  static std::string GetTestGroup();  // also stores it

  // --- Stars and the weekly target (Stars.cpp)
  static void AddStars(int starsEarned);
  static void UpdateTodaysWorkRecordForGames(int starsEarned, int timeSpent);
  static void UpdateStarsEarnedForGame(int starsEarned, const std::string& game);
  static int StarsEarnedToday();
  static Task<int> GetDefaultTargetStars();
  static Task<int> GetTargetStars();           // also stores the target once the placement is done
  static Task<bool> IsUserMeetingTarget();     // also stores `applyTarget` the first time the target is met
  static Task<std::string> GetTargetStatus();  // "Green", "Amber", "Red", "Overuse"
  static Task<int> StarsRequiredToReachGreenZone();
  static Task<int> StarsRequiredToReachAmberZone();
  static bool IsHealthyUsageExceeded();  // also stores missing settings, so don't call it in every frame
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
