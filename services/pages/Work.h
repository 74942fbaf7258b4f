// What a child has done: read from its document, and from the attempts that the app sends after each exercise.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "services/Call.h"

namespace Services {

const char* NameOf(const Product& product);                // "Times tables"
inline constexpr std::string_view timesTables = "tables";  // they have neither a level nor assignments
inline constexpr std::string_view spelling = "spell";

// A concept, as the packaged questions describe it to a grown-up.
struct Topic {
  int32_t id = 0;
  std::string title, description;
  double kelvra_age = 0;
  RECORD(id, title, description, kelvra_age)
};

// Those that questions or lessons name by their ids. One that is packaged no longer is left out.
std::vector<Topic> TopicsOf(const Options& options, const Product& product, const std::vector<int>& ids);
// Those that every child comes to.
std::vector<Topic> StandardTopics(const Options& options, const Product& product);

struct Difficulty {
  Topic topic;
  int mistakes = 0;                    // questions that were answered wrongly at first
  std::vector<std::string> questions;  // those of them that can be quoted
};

struct SubjectWork {
  const Product* product = nullptr;
  std::array<int, 7> starsByDay = {};
  int stars = 0, target = 0, exercises = 0, minutes = 0;
  std::vector<Topic> learned;
  std::vector<Difficulty> difficult;  // the most mistakes first
};

struct Week {
  DateTime firstDay;
  std::vector<SubjectWork> subjects;  // of the four products

  int StarsOn(int day) const;
  int Stars() const;
  int Days() const;  // on which there were stars
  bool IsEmpty() const;
};

// Seven days that end today, or so many weeks earlier. The app keeps four.
inline constexpr int weeksKept = 4;
Week WeekOf(Call& call, const Account& child, int weeksAgo);
// The same without lessons and questions, for a glance.
Week StarsOfWeek(Call& call, const Account& child, int weeksAgo = 0);

// The child's document, or an empty one. Nobody has checked what the app has put into it.
Json DocumentOf(Database& store, const Account& child);
double LearningAge(const Json& section);  // 0 before the first level test

}  // namespace Services
