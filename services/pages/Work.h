// Reads what a child has done from their document, and from the attempts that the app sends after each exercise.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "services/Call.h"

namespace Services {

const char* NameOf(const Product& product);                // "Times tables"
inline constexpr std::string_view timesTables = "tables";  // they have no level, and parents can't set assignments
inline constexpr std::string_view spelling = "spell";

// A concept, as the packaged questions describe it to grown-ups.
struct Topic {
  int32_t id = 0;
  std::string title, description;
  double kelvra_age = 0;
  RECORD(id, title, description, kelvra_age)
};

// Returns the topics with these IDs. Leaves out those that are no longer packaged.
std::vector<Topic> TopicsOf(const Options& options, const Product& product, const std::vector<int>& ids);
// Returns the topics that every child learns.
std::vector<Topic> StandardTopics(const Options& options, const Product& product);

struct Difficulty {
  Topic topic;
  int mistakes = 0;                    // questions with a wrong first answer
  std::vector<std::string> questions;  // those that can be quoted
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
  std::vector<SubjectWork> subjects;  // one for each product

  int StarsOn(int day) const;
  int Stars() const;
  int Days() const;  // days with stars
  bool IsEmpty() const;
};

// Returns the seven days up to today, or the same days `weeksAgo` weeks earlier. The app keeps four weeks.
inline constexpr int weeksKept = 4;
Week WeekOf(Call& call, const Account& child, int weeksAgo);
// The same without topics and difficult questions, for an overview.
Week StarsOfWeek(Call& call, const Account& child, int weeksAgo = 0);

// Returns the child's document, or an empty one. It's stored as the app has sent it, so any value may be missing or
// wrong.
Json DocumentOf(Database& store, const Account& child);
double LearningAge(const Json& section);  // 0 before the first level test

}  // namespace Services
