// Creates the feed's events. The app doesn't send any, so we compare each save with the one before.
#include <fmt/core.h>

#include <algorithm>

#include "localisation/CountryLocales.h"
#include "services/Operations.h"
#include "state/ExerciseNames.h"

namespace Services {

int RecordValue(const Json& section, std::string_view recordId) {
  for (const Json& record : section["records"].Items()) {
    if (record.Get("recordID", "") == recordId) return record.Get("value", 0);
  }
  return 0;
}

// --- Figures of a section

// Reads one figure from a section. When it has gone up, the feed gets an event.
using Statistic = std::function<int64_t(const Json& section)>;

// A badge that can be earned again has an entry in its history for each time.
static int64_t BadgesEarned(const Json& section) {
  int64_t earned = 0;
  for (const Json& badge : section["badges"].Items()) {
    earned += std::max<int64_t>(badge.Has("achieved"), badge["achievedHistory"].Size());
  }
  return earned;
}

// Returns 0 for a single day, because that isn't a streak yet.
static int64_t StreakOfSeveralDays(const Json& section) {
  const int days = RecordValue(section, "currentStreak");
  return days > 1 ? days : 0;
}

static int64_t TablesMastered(const Json& section) {
  int64_t mastered = 0;
  for (const auto& [name, table] : section["timesTablesData"].Members()) {
    if (table.Get("mastered", false)) ++mastered;
  }
  return mastered;
}

static Statistic Exercises(std::vector<ExerciseKind> kinds) {
  return [=](const Json& section) {
    int64_t done = 0;
    for (ExerciseKind kind : kinds) done += section["exercisesCompletedByTypeId"].Get(std::to_string(kind.Id()), 0);
    return done;
  };
}

// In spelling, an assignment has several parts, and only the test at the end completes it.
static Statistic Assignments(const Product& product) {
  using namespace ExerciseNames;
  if (std::string_view(product.section) == "spell") {
    return Exercises({addedExtraTest, customAddedExtraTest, addedExtraQuestionOnly});
  }
  return Exercises({addedExtra, customAddedExtra, addedExtraTest, customAddedExtraTest, addedExtraQuestionOnly});
}

static Statistic Entries(const char* member) {
  return [=](const Json& section) { return int64_t(section[member].Size()); };
}

// Returns the sum of the records whose name contains one of these words, as "bakeryGameLevel" contains "GameLevel".
static Statistic GameRecords(std::vector<const char*> words) {
  return [=](const Json& section) {
    int64_t sum = 0;
    for (const Json& record : section["records"].Items()) {
      const std::string name = record.Get("recordID", "");
      const bool isCounted = std::ranges::any_of(words, [&](const char* word) { return name.contains(word); });
      if (isCounted) sum += record.Get("value", 0);
    }
    return sum;
  };
}

struct NewsKind {
  const char* tag;
  Statistic figure;
  const char* deed;  // follows the child's name; for their own events, the app writes "You have" or "You are"
  bool onceADay = false;
};

static std::vector<NewsKind> NewsKindsFor(const Product& product) {
  return {
      {"COMPLETEDXADAY", Exercises({ExerciseNames::xADay}), "has finished their daily questions"},
      {"COMPLETEDNTW", Exercises({ExerciseNames::newThisWeek}), "has learned something new"},
      {"COMPLETEDADDEDEXTRA", Assignments(product), "has finished an assignment"},
      {"COMPLETEDREVISEEXERCISE", Exercises({ExerciseNames::revise}), "has revised their words"},
      {"COMPLETEDNEWWORDS", Exercises({ExerciseNames::wordsTest}), "has learned new words"},
      {"MASTEREDTIMESTABLES", TablesMastered, "has mastered a times table"},
      {"BOUGHTACCESSORY", Entries("accessoriesPurchased"), "has bought something new"},
      {"TRAVELLEDTOCOUNTRY", Entries("countriesVisited"), "has travelled to a new country"},
      // Once a day is enough, because games update their record with each star.
      {"NEWHIGHLEVEL", GameRecords({"GameLevel"}), "has reached a new level in a game", true},
      {"NEWHIGHSCORE", GameRecords({"HighestPoints", "MostWordsFound", "MostStarsEarned", "best60Score"}),
       "has set a new high score", true},
      {"NDAYSTREAK", StreakOfSeveralDays, "is on a streak of {} days"},
      {"EARNEDBADGE", BadgesEarned, "has earned a new badge"},
  };
}

static bool HasEventToday(Call& call, const Product& product, const NewsKind& kind) {
  constexpr size_t dateLength = 10;
  const std::string today = TimeText(call.now).substr(0, dateLength);
  const auto event =
      call.store.FirstRow<FeedEvent>("WHERE user_id = ? AND product_id = ? AND tag = ? AND created_at >= ?",
                                     call.caller.id, product.id, std::string(kind.tag), today);
  return event.has_value();
}

void StoreNews(Call& call, const Product& product, const Json& before, const Json& after) {
  for (const NewsKind& kind : NewsKindsFor(product)) {
    const int64_t figure = kind.figure(after);
    const bool hasGrown = figure > kind.figure(before);
    if (!hasGrown) continue;
    const bool isRepeated = kind.onceADay && HasEventToday(call, product, kind);
    if (isRepeated) continue;
    call.store.Insert(FeedEvent{.user_id = call.caller.id,
                                .product_id = product.id,
                                .created_at = TimeText(call.now),
                                .tag = kind.tag,
                                .deed = fmt::format(fmt::runtime(kind.deed), figure)});
  }
}

// --- Other languages, which only times tables has

// Follows the child's name directly, because Chinese has no space there. {} is the number in the English deed.
struct TranslatedDeed {
  const char *tag, *es, *pt, *zh;

  // Returns null for English.
  const char* In(std::string_view locale) const {
    if (locale == "es-ES") return es;
    if (locale == "pt-BR") return pt;
    if (locale == "zh-CN") return zh;
    return nullptr;
  }
};

static constexpr TranslatedDeed translatedDeeds[] = {
    {"COMPLETEDADDEDEXTRA", " ha terminado una tarea", " terminou uma tarefa", "完成了一份作业"},
    {"MASTEREDTIMESTABLES", " ha aprendido una tabla nueva", " aprendeu mais uma tabuada", "学会了新的乘法口诀"},
    {"BOUGHTACCESSORY", " ha comprado algo nuevo", " comprou uma coisa nova", "买了新东西"},
    {"NEWHIGHSCORE", " ha conseguido un nuevo récord", " bateu um recorde", "创了新纪录"},
    {"NDAYSTREAK", " ha practicado {} días seguidos", " treinou {} dias seguidos", "连续练习{}天了"},
    {"EARNEDBADGE", " ha ganado una medalla nueva", " ganhou uma medalha nova", "得到了一枚新奖章"},
};

std::string_view LocaleOfCaller(Call& call) {
  const bool isTimesTables = call.ProductFromId().section == std::string_view("tables");
  if (!isTimesTables) return "en-GB";
  const auto row = call.store.Find<Document>(call.caller.id);
  const Json universal = row ? Json::Parse(row->json)["universal"] : Json::Object();
  return LocaleOfCountry(universal.Get("countryCode", ""));
}

// Returns "5" for "is on a streak of 5 days".
static std::string DigitsIn(const std::string& text) {
  std::string digits;
  std::ranges::copy_if(text, std::back_inserter(digits), [](char letter) { return letter >= '0' && letter <= '9'; });
  return digits;
}

std::string NewsSentence(std::string_view locale, const std::string& name, const FeedEvent& event) {
  const auto deed = std::ranges::find(translatedDeeds, event.tag, &TranslatedDeed::tag);
  const char* translation = deed == std::end(translatedDeeds) ? nullptr : deed->In(locale);
  if (!translation) return name + " " + event.deed;
  const std::string number = DigitsIn(event.deed);               // only the English deed is stored
  return name + fmt::format(fmt::runtime(translation), number);  // a translation brings its own space, if it needs one
}

}  // namespace Services
