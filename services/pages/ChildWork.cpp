// The page about a child's last weeks: stars for each day and towards the target, new topics, and difficult ones.
#include <algorithm>

#include "engine/values/culture/Culture.h"
#include "services/pages/PageList.h"
#include "services/pages/WorkParts.h"

namespace Services {

Html ChildNavigation(const Visit& visit) {
  static constexpr std::pair<const char*, const char*> pages[] = {
      {"", "Work"}, {"goals", "Goals"}, {"assignments", "Assignments"}, {"rewards", "Rewards"}, {"details", "Details"}};
  Html links;
  for (const auto& [page, caption] : pages) {
    const std::string address = visit.ChildPagePath(page);
    const bool isCurrent = address == visit.request.path;
    const Html mark = isCurrent ? Html(R"( aria-current="page")") : Html();
    links += Fill(R"(<a href="{}"{}>{}</a>)", address, mark, caption);
  }
  return Fill(R"(<nav class="tabs" aria-label="{}">{}</nav>)", visit.child.first_name, links);
}

std::string Count(int count, const char* one, const char* more) {
  return std::to_string(count) + " " + (count == 1 ? one : more);
}

std::string EarnedStars(const Week& week, const std::string& days) {
  const std::string stars = Count(week.Stars(), "star", "stars");
  return week.Stars() == 0 ? stars : stars + ", earned on " + days;
}

static std::string DateText(DateTime date, const char* format) { return Culture::Invariant().FormatDate(date, format); }

// --- Parts

// Returns the bars of one day, one on top of the other.
static Html BarsOf(const Week& week, int day, int starsAtTop) {
  Html bars;
  int height = 0;  // in percent of the chart
  for (const SubjectWork& subject : week.subjects) {
    const int barHeight = subject.starsByDay[day] * 100 / starsAtTop;
    height += barHeight;
    bars +=
        Fill(R"(<rect class="{}" y="{}" width="10" height="{}"/>)", subject.product->section, 100 - height, barHeight);
  }
  return bars;
}

Html WeekChart(const Week& week) {
  constexpr int minStarsAtTop = 10;
  int starsAtTop = minStarsAtTop;
  for (int day = 0; day < 7; ++day) starsAtTop = std::max(starsAtTop, week.StarsOn(day));
  Html days;
  for (int day = 0; day < 7; ++day) {
    const std::string weekday = DateText(week.firstDay + std::chrono::days(day), "ddd");
    days += Fill(R"(<li><svg viewBox="0 0 10 100" preserveAspectRatio="none" aria-hidden="true">{}</svg>
<b>{}<span class="unseen"> stars</span></b> <span>{}</span></li>)",
                 BarsOf(week, day, starsAtTop), week.StarsOn(day), weekday);
  }
  return Fill(R"(<ol class="week">{}</ol>)", days);
}

Html TargetLine(const SubjectWork& work, const char* name) {
  const bool hasTarget = work.target != 0;
  if (!hasTarget)
    return Fill(R"(<p class="target"><span>{}</span> <span>{}</span></p>)", name, Count(work.stars, "star", "stars"));
  const char* tick = work.stars >= work.target ? " ✓" : "";
  return Fill(R"(<p class="target"><span>{}</span> <span>{} of {} stars{}</span>
<progress class="{}" max="{}" value="{}" aria-label="{}: stars towards the target"></progress></p>)",
              name, work.stars, work.target, tick, work.product->section, work.target,
              std::min(work.stars, work.target), NameOf(*work.product));
}

// --- The page

static Html LearnedTopicsPart(const SubjectWork& work) {
  if (work.learned.empty()) return {};
  Html topics;
  if (work.product->section == timesTables) {  // practised often, and their names need no description
    for (const Topic& topic : work.learned) topics += Fill("<b>{}</b>", topic.title);
    return Fill(R"(<h3>Practised</h3><ul class="topics"><li>{}</li></ul>)", topics);
  }
  for (const Topic& topic : work.learned) topics += Fill("<li><b>{}</b> {}</li>", topic.title, topic.description);
  return Fill(R"(<h3>New</h3><ul class="topics">{}</ul>)", topics);
}

static Html MistakesIn(const Difficulty& difficulty) {
  constexpr size_t maxQuestions = 3;
  if (difficulty.questions.empty()) return Fill("{}", Count(difficulty.mistakes, "mistake", "mistakes"));
  Html questions;
  for (size_t i = 0; i < std::min(maxQuestions, difficulty.questions.size()); ++i) {
    questions += Fill("<li>{}</li>", difficulty.questions[i]);
  }
  return Fill("{}<ul class=\"questions\">{}</ul>", Count(difficulty.mistakes, "mistake, in:", "mistakes, such as:"),
              questions);
}

static Html DifficultTopicsPart(const SubjectWork& work) {
  constexpr size_t maxTopics = 3;
  if (work.difficult.empty()) return {};
  Html topics;
  for (size_t i = 0; i < std::min(maxTopics, work.difficult.size()); ++i) {
    const Difficulty& difficulty = work.difficult[i];
    topics += Fill("<li><b>{}</b> {}</li>", difficulty.topic.title, MistakesIn(difficulty));
  }
  return Fill(R"(<h3>Mistakes</h3><ul class="topics">{}</ul>)", topics);
}

static Html SubjectCard(const SubjectWork& work) {
  return Fill(R"(<section class="card subject {}"><h2><img src="/parents/{}.svg" alt="" width="56" height="56">{}</h2>
<p>{} in {}</p>{}{}{}</section>)",
              work.product->section, work.product->section, NameOf(*work.product),
              Count(work.exercises, "exercise", "exercises"), Count(work.minutes, "minute", "minutes"),
              TargetLine(work, "Stars"), LearnedTopicsPart(work), DifficultTopicsPart(work));
}

static std::string NameOfWeek(const Week& week, int weeksAgo) {
  if (weeksAgo == 0) return "The last seven days";
  return DateText(week.firstDay, "d MMMM") + " to " + DateText(week.firstDay + std::chrono::days(6), "d MMMM");
}

static Html OtherWeeks(const Visit& visit, int weeksAgo) {
  Html links;
  if (weeksAgo + 1 < weeksKept) links += Fill(R"(<a rel="prev" href="?week={}">← The week before</a>)", weeksAgo + 1);
  if (weeksAgo > 0) links += Fill(R"(<a rel="next" href="?week={}">The week after →</a>)", weeksAgo - 1);
  return Fill(R"(<nav class="weeks" aria-label="Other weeks">{}</nav>)", links);
}

Html ShowWork(Visit& visit) {
  const int weeksAgo = std::clamp(NumberOrZero(visit.Typed("week")), 0, weeksKept - 1);
  const Week week = WeekOf(visit.call, visit.child, weeksAgo);
  Html subjects;
  for (const SubjectWork& work : week.subjects) {
    if (work.exercises > 0 || work.stars > 0) subjects += SubjectCard(work);
  }
  if (week.IsEmpty()) {
    subjects =
        Fill(R"(<p class="empty">{} didn't do any exercises over these seven days.</p>)", visit.child.first_name);
  }
  return ChildNavigation(visit) +
         Fill(R"(<section class="card"><h2>{}</h2><p>{}</p>{}{}</section><div class="subjects">{}</div>)",
              NameOfWeek(week, weeksAgo), EarnedStars(week, Count(week.Days(), "day", "days")), WeekChart(week),
              OtherWeeks(visit, weeksAgo), subjects);
}

}  // namespace Services
