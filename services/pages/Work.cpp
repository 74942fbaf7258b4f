#include "services/pages/Work.h"

#include <algorithm>
#include <map>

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
  const double newAge = section.Get("kelvraAge", 0.0);
  const double age = newAge > 0 ? newAge : section.Get("previousAge", 0.0);
  const bool isPossible = age > 0 && age < 100;
  return isPossible ? age : 0;
}

// --- Packaged questions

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
  static const Pattern picture("(^|\\s)#\\S+");                       // "#cat"
  static const Pattern mark("\\{\\{|\\}\\}|\\[|\\]");                 // "{{", "}}", "[" and "]"
  static const Pattern gap("\\||\\\\n|\\s+");                         // "|", "\n" and several spaces
  static const Pattern wordOrSum("\\p{L}|\\d[\\d.,]*[^\\d.,…]+\\d");  // "cat" or "3 + 4", but not "… = 12"
  // "Which word do you hear?", but not "Tick-tock, tick-tock! What can you hear?"
  static const Pattern heard("(?<!What can|What do) you hear[.?]?$|^Listen[,.] |^It (starts with|ends with|has) \"");
  static const Pattern trueOrFalse("^t/?f\\b", Pattern::IgnoreCase);  // "tf" or "T/F"

  std::string text = picture.Replace(question.question, "");
  if (question.a.contains("{{")) text += " “" + question.a + "”";
  text = mark.Replace(text, "");
  text = Chars::Trim(gap.Replace(text, " "));
  const bool isClear = wordOrSum.IsFoundIn(text) && !heard.IsFoundIn(text);
  if (!isClear) return "";
  const bool isTrueOrFalse = trueOrFalse.IsFoundIn(question.question_type);
  return isTrueOrFalse ? "True or false: " + text : text;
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
  for (int dayOfWeek = 0; dayOfWeek < 7; ++dayOfWeek) {
    if (StarsOn(dayOfWeek) > 0) ++days;
  }
  return days;
}

bool Week::IsEmpty() const {
  return std::ranges::all_of(subjects, [](const SubjectWork& work) { return work.stars == 0 && work.exercises == 0; });
}

// Counts an exercise's stars as the app does for the day's record. In the 60-second challenge, a point isn't a star,
// but a right answer.
static int StarsOf(const Json& exercise) {
  constexpr int answersPerStar = 5;
  const int points = exercise.Get("points", 0);
  const bool isChallenge = exercise.Get("exerciseTypeId", 0) == ExerciseNames::challenge.Id();
  return isChallenge ? points / answersPerStar : points;
}

// Adds up a child's work in one subject during one week.
struct WorkCounter {
  int64_t firstDay;
  SubjectWork work;
  int seconds = 0;
  std::vector<int> learnedTopics;  // in the order of the lessons, each topic once

  bool IsInWeek(int64_t time) const { return time >= firstDay && time < firstDay + 7 * day; }
  int& StarsOnDayOf(int64_t time) { return work.starsByDay[(time - firstDay) / day]; }

  void AddExercise(const Json& exercise) {
    static constexpr ExerciseKind lessons[] = {ExerciseNames::newThisWeek, ExerciseNames::learn,
                                               ExerciseNames::wordsTest};
    ++work.exercises;
    seconds += std::clamp(exercise.Get("timeSpent", 0), 0, 3600);

    const int topic = exercise.Get("topic", 0);
    const bool isLesson = std::ranges::count(lessons, exercise.Get("exerciseTypeId", 0), &ExerciseKind::Id) > 0;
    const bool isListed = std::ranges::count(learnedTopics, topic) > 0;
    if (isLesson && topic != 0 && !isListed) learnedTopics.push_back(topic);
  }

  // If the child has missed a day, the app adds the next exercise to that day's record. Here, the exercise counts for
  // the day on which it was really done. The record's other stars are from games, which have no time, so they count for
  // the record's day. Only the week's total follows the records, so that it matches the child's gauge.
  void AddRecord(const Json& record) {
    const int64_t recordTime = record.Get<int64_t>("unixTimestamp", 0);
    int starsLeft = std::clamp(record.Get("points", 0), 0, 100000);
    if (IsInWeek(recordTime)) work.stars += starsLeft;

    for (const Json& exercise : record["exercises"].Items()) {
      const bool wasReplaced = exercise.Get("improved", false);  // by a later run
      if (wasReplaced) continue;
      const int64_t exerciseTime = exercise.Get<int64_t>("unixTimestamp", 0);
      const int64_t time = exerciseTime > 0 ? exerciseTime : recordTime;
      const int stars = std::clamp(StarsOf(exercise), 0, starsLeft);
      starsLeft -= stars;
      if (!IsInWeek(time)) continue;
      StarsOnDayOf(time) += stars;
      AddExercise(exercise);
    }
    if (IsInWeek(recordTime)) StarsOnDayOf(recordTime) += starsLeft;
  }
};

static SubjectWork WorkIn(const Call& call, const Product& product, const Json& section, int64_t firstDay,
                          bool withTopics) {
  WorkCounter counter{.firstDay = firstDay};
  std::vector<Json> days = section["workDuringWeek"].Items();
  std::ranges::reverse(days);  // they are stored newest first
  for (const Json& record : days) counter.AddRecord(record);

  SubjectWork work = counter.work;
  work.product = &product;
  work.target = std::max(0, section.Get("targetStars", 0));
  work.minutes = (counter.seconds + 59) / 60;
  if (withTopics) work.learned = TopicsOf(call.options, product, counter.learnedTopics);
  return work;
}

static Week WeekFrom(Call& call, const Account& child, int weeksAgo, bool withTopics) {
  Week week{.firstDay = StartOfDay(call.now) - std::chrono::days(6 + 7 * weeksAgo)};
  const Json document = DocumentOf(call.store, child);
  for (const Product& product : products) {
    week.subjects.push_back(WorkIn(call, product, document[product.section], ToUnixSeconds(week.firstDay), withTopics));
  }
  // Use the parent's new targets, because the app only gets them when it next opens the learning zone.
  for (SubjectWork& subject : week.subjects) {
    const auto wanted =
        call.store.FirstRow<StarTarget>("WHERE child_id = ? AND product_id = ?", child.id, subject.product->id);
    if (wanted) subject.target = wanted->stars;
  }
  return week;
}

Week StarsOfWeek(Call& call, const Account& child, int weeksAgo) {
  return WeekFrom(call, child, weeksAgo, /*withTopics=*/false);
}

// --- What was difficult

// Returns true for the placement test, which also asks questions above the child's level, and for further runs, which
// ask the same questions again.
static bool IsIgnoredAttempt(const Json& attempt) {
  const bool isPlacement = attempt.Get("exercise_type_id", 0) == ExerciseNames::assessment.Id();
  const bool isFurtherRun = attempt.Get("exercise_attempt", 1) > 1;
  return isPlacement || isFurtherRun;
}

// Returns true if the first try was wrong.
static bool IsMissed(const Json& question) {
  const Json tries = question["attempts"];
  return tries.Size() > 0 && !tries[size_t(0)].Get("correct", true);
}

static std::vector<int64_t> MissedQuestionIds(Database& store, const Account& child, const Product& product,
                                              DateTime from) {
  const auto rows = store.Rows<StoredAttempt>(
      "WHERE child_id = ? AND product_id = ? AND attempt_date >= ? AND attempt_date < ? ORDER BY attempt_date",
      child.id, product.id, TimeText(from), TimeText(from + std::chrono::days(7)));
  std::vector<int64_t> missed;
  for (const StoredAttempt& row : rows) {
    const Json attempt = Json::Parse(row.json);
    if (IsIgnoredAttempt(attempt)) continue;
    for (const Json& question : attempt["question_attempts"].Items()) {
      if (IsMissed(question)) missed.push_back(question.Get<int64_t>("question_id", 0));
    }
  }
  return missed;
}

// Returns all questions of the topics to which these questions belong.
static std::vector<PackagedQuestion> QuestionsOfSameTopics(const Options& options, const Product& product,
                                                           const std::vector<int64_t>& ids) {
  return Packaged<PackagedQuestion>(options, product,
                                    "SELECT * FROM Question WHERE concept_id IN "
                                    "(SELECT concept_id FROM Question WHERE id IN (SELECT value FROM json_each(?)))",
                                    ToJson(ids).Write());
}

// Returns the mistakes by topic ID, but doesn't fill in the topics.
static std::map<int, Difficulty> MistakesByTopic(const Options& options, const Product& product,
                                                 const std::vector<int64_t>& missed) {
  const std::vector<PackagedQuestion> questions = QuestionsOfSameTopics(options, product, missed);
  // Don't quote a question that is asked several times, such as "What is its first letter?" for many pictures: the
  // topic says enough. But times tables and words to spell are clear, however often they are asked.
  const bool isSumOrWord = product.section == timesTables || product.section == spelling;
  std::map<std::pair<int, std::string>, int> timesAsked;
  for (const PackagedQuestion& question : questions) ++timesAsked[{question.concept_id, QuotableText(question)}];

  std::map<int, Difficulty> byTopic;
  for (const PackagedQuestion& question : questions) {
    const bool isMissed = std::ranges::count(missed, question.id) > 0;
    if (!isMissed) continue;
    Difficulty& difficulty = byTopic[question.concept_id];
    ++difficulty.mistakes;

    const std::string text = QuotableText(question);
    const bool isClear = !text.empty() && (isSumOrWord || timesAsked[{question.concept_id, text}] == 1);
    const bool isQuoted = std::ranges::count(difficulty.questions, text) > 0;
    if (isClear && !isQuoted) difficulty.questions.push_back(text);
  }
  return byTopic;
}

static std::vector<Difficulty> Difficulties(const Call& call, const Product& product,
                                            const std::vector<int64_t>& missed) {
  if (missed.empty()) return {};
  std::map<int, Difficulty> byTopic = MistakesByTopic(call.options, product, missed);
  std::vector<int> topicIds;
  for (const auto& [id, difficulty] : byTopic) topicIds.push_back(id);

  std::vector<Difficulty> difficulties;
  for (const Topic& topic : TopicsOf(call.options, product, topicIds)) {
    Difficulty& difficulty = byTopic[topic.id];
    difficulty.topic = topic;
    difficulties.push_back(std::move(difficulty));
  }
  auto mostMistakesFirst = [](const Difficulty& difficulty) {
    return std::pair(-difficulty.mistakes, difficulty.topic.id);
  };
  std::ranges::sort(difficulties, {}, mostMistakesFirst);
  return difficulties;
}

Week WeekOf(Call& call, const Account& child, int weeksAgo) {
  Week week = WeekFrom(call, child, weeksAgo, /*withTopics=*/true);
  for (SubjectWork& work : week.subjects) {
    const std::vector<int64_t> missed = MissedQuestionIds(call.store, child, *work.product, week.firstDay);
    work.difficult = Difficulties(call, *work.product, missed);
  }
  return week;
}

}  // namespace Services
