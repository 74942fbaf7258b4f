// A child, as stored in the user database and as sent by the backend. An empty string means "none". Only the names
// distinguish between missing (nullopt) and left blank (empty), but both come back from the database as missing.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/storage/Table.h"

struct Student {
  struct Class {
    int32_t id = 0;
    std::string name;
    RECORD(id, name)
  };

  int32_t id = 0;        // 0 for a guest
  std::string username;  // "Guest" for a guest
  std::string password;  // hashed, see EncryptionManager::GetHash
  std::optional<std::string> first_name, last_name;
  std::string api_token;  // a single space for a guest
  std::optional<int32_t> family_id;
  bool is_velmix_user = false;  // names, username and password can't be changed here
  std::string json;             // the state document; "" or "null" if there is none
  std::string updated_at;

  // --- Not stored: from the backend, the sign-up forms and the state document
  std::string created_at;
  std::optional<int32_t> current_stars;
  std::string country_code;
  std::optional<int32_t> school_country_id;
  std::string school_name;
  std::optional<int32_t> class_id;
  std::string class_name;
  std::string date_of_birth;  // "yyyy-MM-dd"
  int32_t actual_age = 0;
  std::optional<int32_t> signup_stars;
  std::vector<Class> classes;

  bool HasDocument() const { return !json.empty() && json != "null"; }
  // Checks the ID, too, because a pupil's username may also be "Guest".
  bool IsGuest() const { return id == 0 && username == "Guest"; }

  RECORD(id, username, password, first_name, last_name, api_token, family_id, is_velmix_user, json, updated_at,
         created_at, current_stars, country_code, school_country_id, school_name, class_id, class_name, date_of_birth,
         actual_age, signup_stars, classes)
  TABLE("Student", PrimaryKey(&Student::id), NotNull(&Student::username, &Student::first_name, &Student::api_token),
        Indexed(&Student::family_id),
        NotStored(&Student::created_at, &Student::current_stars, &Student::country_code, &Student::school_country_id,
                  &Student::school_name, &Student::class_id, &Student::class_name, &Student::date_of_birth,
                  &Student::actual_age, &Student::signup_stars))
};
