#include "services/pages/Work.h"

#include <algorithm>
#include <map>

#include "engine/storage/Files.h"
#include "engine/values/Chars.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/Pattern.h"
#include "state/ExerciseNames.h"

namespace Services {

constexpr int64_t day = 86400;

const char* NameOf(const Product& product) {
  static constexpr const char* names[] = {"Maths", "English", "Times tables", "Spelling"};
  return names[product.id - 1];
}

Json DocumentOf(Database& store, const Account& child) {
  const auto document = store.Find<Document>(child.id);
  return document ? Json::Parse(document->json) : Json::Object();
}

// Returns the previous level until a new level test has a result, because a parent can cancel the test.
double LearningAge(const Json& section) {
  const double known = section.Get("kelvraAge", 0.0), age = known > 0 ? known : section.Get("previousAge", 0.0);
  return age > 0 && age < 100 ? age : 0;
}

// --- Packaged questions

template <class Row, class... Values>
static std::vector<Row> Packaged(const Options& options, const Product& product, const std::string& sql,
                                 const Values&... values) {
  const auto file = options.content / "databases" / product.database;
  if (!Files::Exists(file)) return {};
  return Database(file, Database::Mode::ReadOnly).Query<Row>(sql, values...);
}

std::vector<Topic> TopicsOf(const Options& options, const Product& product, const std::vector<int>& ids) {
  if (ids.empty()) return {};
  const auto found = Packaged<Topic>(
      options, product, "SELECT * FROM Concept WHERE id IN (SELECT value FROM json_each(?))", ToJson(ids).Write());
  std::vector<Topic> inOrder;
  for (const int id : ids) {
    const auto topic = std::ranges::find(found, id, &Topic::id);
    if (topic != found.end()) inOrder.push_back(*topic);
  }
  return inOrder;
}

std::vector<Topic> StandardTopics(const Options& options, const Product& product) {
  return Packaged<Topic>(options, product, "SELECT * FROM Concept WHERE type_id = 1 AND kelvra_age > 0");
}

struct PackagedQuestion {
  int64_t id = 0;
  int32_t concept_id = 0;
  std::string question, question_type, a;
  RECORD(id, concept_id, question, question_type, a)
};

// Returns the question without its picture and marks. Some styles ask about a sentence in `a`, with the answer between
// "{{" and "}}". Returns "" if the question means nothing on its own, such as "… = 12", or without its speech, such as
// "Build the word that you hear." or "It ends with "g"." for a picture that is only named aloud.
static std::string QuotableText(const PackagedQuestion& question) {
  static const Pattern picture("(^|\\s)#\\S+"), mark("\\{\\{|\\}\\}|\\[|\\]"), gap("\\||\\\\n|\\s+");
  static const Pattern wordOrSum("\\p{L}|\\d[\\d.,]*[^\\d.,…]+\\d"), trueOrFalse("^t/?f\\b", Pattern::IgnoreCase);
  static const Pattern heard("(?<!What can|What do) you hear[.?]?$|^Listen[,.] |^It (starts with|ends with|has) \"");
  std::string text = picture.Replace(question.question, "");
  if (question.a.contains("{{")) text += " “" + question.a + "”";
  text = Chars::Trim(gap.Replace(mark.Replace(text, ""), " "));
  if (!wordOrSum.IsFoundIn(text) || heard.IsFoundIn(text)) return "";
  return (trueOrFalse.IsFoundIn(question.question_type) ? "True or false: " : "") + text;
}

// --- A week

int Week::StarsOn(int dayOfWeek) const {
  int stars = 0;
  for (const SubjectWork& subject : subjects) stars += subject.starsByDay[dayOfWeek];
  return stars;
}

int Week::Stars() const {
  int stars = 0;
  for (const SubjectWork& subject : subjects) stars += subject.stars;
  return stars;
}

int Week::Days() const {
  int days = 0;
  for (int dayOfWeek = 0; dayOfWeek < 7; ++dayOfWeek) days += StarsOn(dayOfWeek) > 0;
  return days;
}

bool Week::IsEmpty() const {
  return std::ranges::all_of(subjects, [](const SubjectWork& one) { return one.stars == 0 && one.exercises == 0; });
}

// Counts an exercise's stars as the app does for the day's record.
static int StarsOf(const Json& exercise) {
  const int points = exercise.Get("points", 0);
  return exercise.Get("exerciseTypeId", 0) == ExerciseNames::challenge.Id() ? points / 5 : points;
}

static void AddExercise(SubjectWork& work, std::vector<int>& learned, const Json& exercise) {
  ++work.exercises;
  work.minutes += std::clamp(exercise.Get("timeSpent", 0), 0, 3600);  // still in seconds
  static constexpr ExerciseKind lessons[] = {ExerciseNames::newThisWeek, ExerciseNames::learn,
                                             ExerciseNames::wordsTest};
  const int topic = exercise.Get("topic", 0);
  const bool isLesson = std::ranges::count(lessons, exercise.Get("exerciseTypeId", 0), &ExerciseKind::Id) > 0;
  if (isLesson && topic != 0 && std::ranges::count(learned, topic) == 0) learned.push_back(topic);
}

// If the child has missed a day, the app adds the next exercise to that day's record. Here, the exercise counts for the
// day on which it was really done. The record's other stars are from games, which have no time, so they count for the
// record's day. Only the week's total follows the records, so that it matches the child's gauge.
static void AddRecord(SubjectWork& work, std::vector<int>& learned, const Json& record, int64_t firstDay) {
  auto isInWeek = [&](int64_t time) { return time >= firstDay && time < firstDay + 7 * day; };
  const int64_t start = record.Get<int64_t>("unixTimestamp", 0);
  int starsLeft = std::clamp(record.Get("points", 0), 0, 100000);
  if (isInWeek(start)) work.stars += starsLeft;
  for (const Json& exercise : record["exercises"].Items()) {
    if (exercise.Get("improved", false)) continue;  // a later run has replaced it
    const int64_t known = exercise.Get<int64_t>("unixTimestamp", 0), time = known > 0 ? known : start;
    const int stars = std::clamp(StarsOf(exercise), 0, starsLeft);
    starsLeft -= stars;
    if (!isInWeek(time)) continue;
    work.starsByDay[(time - firstDay) / day] += stars;
    AddExercise(work, learned, exercise);
  }
  if (isInWeek(start)) work.starsByDay[(start - firstDay) / day] += starsLeft;
}

static SubjectWork WorkIn(const Call& call, const Product& product, const Json& section, int64_t firstDay,
                          bool withTopics) {
  SubjectWork work{.product = &product, .target = std::max(0, section.Get("targetStars", 0))};
  std::vector<int> learned;
  std::vector<Json> days = section["workDuringWeek"].Items();
  std::ranges::reverse(days);  // they are stored newest first
  for (const Json& record : days) AddRecord(work, learned, record, firstDay);
  work.minutes = (work.minutes + 59) / 60;
  if (withTopics) work.learned = TopicsOf(call.options, product, learned);
  return work;
}

static Week WeekFrom(Call& call, const Account& child, int weeksAgo, bool withTopics) {
  Week week{.firstDay = StartOfDay(call.now) - std::chrono::days(6 + 7 * weeksAgo)};
  const Json document = DocumentOf(call.store, child);
  for (const Product& product : products) {
    week.subjects.push_back(WorkIn(call, product, document[product.section], ToUnixSeconds(week.firstDay), withTopics));
  }
  // Use the parent's new targets, because the app only gets them when it next opens the learning zone.
  for (const StarTarget& wanted : call.store.Rows<StarTarget>("WHERE child_id = ?", child.id)) {
    week.subjects.at(wanted.product_id - 1).target = wanted.stars;
  }
  return week;
}

Week StarsOfWeek(Call& call, const Account& child, int weeksAgo) { return WeekFrom(call, child, weeksAgo, false); }

// --- What was difficult

static std::vector<int64_t> MissedQuestionIds(Database& store, const Account& child, const Product& product,
                                              DateTime from) {
  std::vector<int64_t> missed;
  for (const StoredAttempt& row : store.Rows<StoredAttempt>(
           "WHERE child_id = ? AND product_id = ? AND attempt_date >= ? AND attempt_date < ? ORDER BY attempt_date",
           child.id, product.id, TimeText(from), TimeText(from + std::chrono::days(7)))) {
    const Json attempt = Json::Parse(row.json);
    // Skip the placement test, which goes on until it's too hard, and further runs, which ask the same questions again.
    if (attempt.Get("exercise_type_id", 0) == ExerciseNames::assessment.Id() || attempt.Get("exercise_attempt", 1) > 1)
      continue;
    for (const Json& question : attempt["question_attempts"].Items()) {
      const Json tries = question["attempts"];
      if (tries.Size() > 0 && !tries[size_t(0)].Get("correct", true)) {
        missed.push_back(question.Get<int64_t>("question_id", 0));
      }
    }
  }
  return missed;
}

static std::vector<Difficulty> Difficulties(const Call& call, const Product& product,
                                            const std::vector<int64_t>& missed) {
  std::map<int, Difficulty> byTopic;
  if (missed.empty()) return {};
  const auto asked =
      Packaged<PackagedQuestion>(call.options, product,
                                 "SELECT * FROM Question WHERE concept_id IN "
                                 "(SELECT concept_id FROM Question WHERE id IN (SELECT value FROM json_each(?)))",
                                 ToJson(missed).Write());
  // Don't quote a question that is asked several times, such as "What is its first letter?" for many pictures: the
  // topic says enough. But times tables and words to spell are clear, however often they are asked.
  const bool isSumOrWord = product.section == timesTables || product.section == spelling;
  std::map<std::pair<int, std::string>, int> timesAsked;
  for (const PackagedQuestion& question : asked) ++timesAsked[{question.concept_id, QuotableText(question)}];
  for (const PackagedQuestion& question : asked) {
    if (std::ranges::count(missed, question.id) == 0) continue;
    Difficulty& difficulty = byTopic[question.concept_id];
    ++difficulty.mistakes;
    const std::string words = QuotableText(question);
    const bool isQuoted = std::ranges::count(difficulty.questions, words) > 0;
    if (!words.empty() && !isQuoted && (isSumOrWord || timesAsked[{question.concept_id, words}] == 1)) {
      difficulty.questions.push_back(words);
    }
  }
  std::vector<int> ids;
  for (const auto& [id, difficulty] : byTopic) ids.push_back(id);
  std::vector<Difficulty> difficult;
  for (const Topic& topic : TopicsOf(call.options, product, ids)) {
    difficult.push_back(std::move(byTopic[topic.id]));
    difficult.back().topic = topic;
  }
  std::ranges::sort(difficult, {}, [](const Difficulty& one) { return std::pair(-one.mistakes, one.topic.id); });
  return difficult;
}

Week WeekOf(Call& call, const Account& child, int weeksAgo) {
  Week week = WeekFrom(call, child, weeksAgo, true);
  for (SubjectWork& work : week.subjects) {
    work.difficult =
        Difficulties(call, *work.product, MissedQuestionIds(call.store, child, *work.product, week.firstDay));
  }
  return week;
}

}  // namespace Services
