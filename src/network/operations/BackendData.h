// The data in the backend's replies (BackendRecords.h). Members have the same names as in the JSON.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "data/records/ARE.h"
#include "data/records/AddedExtra.h"
#include "data/records/Concept.h"
#include "data/records/Country.h"
#include "data/records/Parent.h"
#include "data/records/Question.h"
#include "data/records/Student.h"
#include "engine/values/JsonRecords.h"

namespace BackendData {

struct CheckUsernameData {
  bool available = false;
  std::string message;
  RECORD(available, message)
};

struct GetSchoolsData {
  struct School {
    int32_t id = 0;
    std::string name, city, postcode;
    RECORD(id, name, city, postcode)
  };
  std::vector<School> schools;
  RECORD(schools)
};

struct GetDetailsFromClassCodeData {
  struct School {
    int32_t school_id = 0;
    std::string school_name, postcode, city, country;
    std::string address_line_one, address_line_two, address_line_three, address_line_four;
    RECORD(school_id, school_name, postcode, city, country, address_line_one, address_line_two, address_line_three,
           address_line_four)
  } school;
  struct Class {
    int32_t class_id = 0;
    std::string class_name, year_group;
    int32_t product_id = 0;
    RECORD(class_id, class_name, year_group, product_id)
  } class_object;
  RECORD(school, class_object)
};

struct AdultPasswordCheck {
  bool authenticated = false;
  RECORD(authenticated)
};

struct AdultPinCheck {
  bool authenticated = false;
  int32_t type = 0;  // whose PIN it was, see Constants::UserTypes
  RECORD(authenticated, type)
};

struct NewParent {
  int32_t user_id = 0;
  std::string name, email;
  int32_t family_id = 0;
  std::string api_token;
  RECORD(user_id, name, email, family_id, api_token)
};

struct NewHomeStudent {
  int32_t user_id = 0;
  std::string username;
  int32_t family_id = 0;
  std::string api_token;
  RECORD(user_id, username, family_id, api_token)
};

struct NewSchoolStudent {
  int32_t user_id = 0;
  std::string api_token;
  RECORD(user_id, api_token)
};

struct ParentAuthentication {
  bool authenticated = false;
  std::optional<Parent> parent;
  std::optional<std::vector<Student>> students;  // all children of the family
  RECORD(authenticated, parent, students)
};

struct StudentAuthentication {
  bool authenticated = false;
  std::optional<Student> student;
  std::optional<Parent> parent;
  RECORD(authenticated, student, parent)
};

struct GrowthBookFeatureEnabledData {
  bool is_feature_enabled = false;
  RECORD(is_feature_enabled)
};

struct CheckDatabaseData {
  std::vector<Question> questions;
  std::vector<Concept> concepts;
  std::vector<ConceptToCountry> concept_to_countries;
  std::vector<ARE> ares;
  std::vector<AREToConcept> are_to_concepts;
  std::vector<AREToCountry> are_to_countries;
  RECORD(questions, concepts, concept_to_countries, ares, are_to_concepts, are_to_countries)
};

struct GetConceptsData {
  std::vector<Concept> concepts;
  std::vector<ConceptToCountry> concept_to_countries;
  RECORD(concepts, concept_to_countries)
};

struct GetAREsData {
  std::vector<ARE> ares;
  std::vector<AREToConcept> are_to_concepts;
  std::vector<AREToCountry> are_to_countries;
  RECORD(ares, are_to_concepts, are_to_countries)
};

struct AvailableGoal {
  int32_t id = 0, type = 0;
  std::string name;
  double kelvra_age_goal = 0;
  int32_t target_stars = 0;
  RECORD(id, type, name, kelvra_age_goal, target_stars)
};

struct Goal {
  int32_t user_id = 0, goal_id = 0;
  std::string created_at, end_date;
  int32_t target_stars = 0, product_id = 0;
  std::string name;
  RECORD(user_id, goal_id, created_at, end_date, target_stars, product_id, name)
};

struct UserGoal {
  std::optional<Goal> goal;
  RECORD(goal)
};

struct GoalProgress {
  int32_t total = 0, weekly_average = 0;
  std::string status, achieved_on;
  RECORD(total, weekly_average, status, achieved_on)
};

struct ProductGoal {
  struct Eligibility {
    bool can_have_goal = false;
    std::string reason;
    RECORD(can_have_goal, reason)
  } eligibility;
  std::optional<Goal> goal;
  std::optional<GoalProgress> progress;
  RECORD(eligibility, goal, progress)
};

struct GoalsByProduct {
  ProductGoal maths, tables, english, spell;
  RECORD(maths, tables, english, spell)
};

struct Reassessment {
  bool in_reassessment = false;
  std::string assessment_uuid;
  RECORD(in_reassessment, assessment_uuid)
};

struct AddedExtraData {
  AddedExtra added_extra;
  RECORD(added_extra)
};

struct Reward {
  int32_t id = 0;
  std::string reward;  // "A trip to the pool"
  int32_t stars_required = 0, reward_status_id = 0;
  int32_t created_by_user_type = 0;  // see Constants::UserTypes
  std::string created_at, updated_at;
  RECORD(id, reward, stars_required, reward_status_id, created_by_user_type, created_at, updated_at)
};

struct UpdateRewardResponseData {
  BackendData::Reward reward;
  RECORD(reward)
};

// The data that the learning zone and the friends area need when they open.
struct InitialData {
  using Reward = BackendData::Reward;
  struct Settings {
    bool secretfiles_unlocked = false, leaderboards_unlocked = false, newsfeed_unlocked = false;
    RECORD(secretfiles_unlocked, leaderboards_unlocked, newsfeed_unlocked)
  };
  struct FeatureFlags {
    bool streak_saver_enabled = false, badges_redesign_enabled = false;
    std::optional<bool> christmas_features_enabled, seasonal_challenges_enabled;
    RECORD(streak_saver_enabled, badges_redesign_enabled, christmas_features_enabled, seasonal_challenges_enabled)
  };
  struct BetaTests {
    bool streak_saver_enabled = false;
    RECORD(streak_saver_enabled)
  };

  Reassessment reassessment;
  std::map<std::string, UserGoal> user_goal;            // by user id
  std::optional<std::vector<AddedExtra>> added_extras;  // if null, the stored assignments are kept
  Settings settings;
  int32_t events_liked = 0;
  Json badge_progress;
  std::optional<std::vector<Reward>> rewards;
  FeatureFlags feature_flags;
  BetaTests beta_tests;
  int32_t set_by_type_id = 0;
  bool delete_button_active = false, delete_button_active_8_4_onwards = false;
  int64_t timestamp_unix = 0;  // the server's clock
  RECORD(reassessment, user_goal, added_extras, settings, events_liked, badge_progress, rewards, feature_flags,
         beta_tests, set_by_type_id, delete_button_active, delete_button_active_8_4_onwards, timestamp_unix)
};

using LeaderboardValues = std::map<std::string, Json>;

struct MathsLeaderboardData {
  std::string currentPet;
  Json robotHeadColour;
  LeaderboardValues accessoryIsOnScreen;
  RECORD(currentPet, robotHeadColour, accessoryIsOnScreen)
};
struct EnglishLeaderboardData {
  LeaderboardValues countriesVisited;
  RECORD(countriesVisited)
};
struct TablesLeaderboardData {
  LeaderboardValues timesTables, accessoryIsOnScreen;
  RECORD(timesTables, accessoryIsOnScreen)
};
struct SpellLeaderboardData {
  std::string currentWizard;
  LeaderboardValues accessoryIsOnScreen;
  RECORD(currentWizard, accessoryIsOnScreen)
};

struct LeaderboardData {
  int32_t id = 0;
  std::string first_name, last_name;
  int32_t seven_days_stars = 0, all_time_stars = 0, current_streak = 0, longest_streak = 0;
  std::vector<LeaderboardValues> records, badges;
  std::optional<MathsLeaderboardData> mathsLeaderboardData;
  std::optional<EnglishLeaderboardData> englishLeaderboardData;
  std::optional<TablesLeaderboardData> tablesLeaderboardData;
  std::optional<SpellLeaderboardData> spellLeaderboardData;
  RECORD(id, first_name, last_name, seven_days_stars, all_time_stars, current_streak, longest_streak, records, badges,
         mathsLeaderboardData, englishLeaderboardData, tablesLeaderboardData, spellLeaderboardData)
};

struct Message {
  int32_t id = 0, sender_user_id = 0, receiver_user_id = 0;
  std::string message_body;
  int32_t read = 0;
  std::string created_at;
  RECORD(id, sender_user_id, receiver_user_id, message_body, read, created_at)
};

struct Count {
  int32_t count = 0;
  RECORD(count)
};

struct Event {
  int32_t id = 0, user_id = 0;
  std::optional<int32_t> family_id;
  int32_t product_id = 0;
  std::string created_at, tag, message;
  std::vector<int32_t> likes;  // ids of users
  RECORD(id, user_id, family_id, product_id, created_at, tag, message, likes)
};

}  // namespace BackendData
