// Pages for what a parent wants for a child: stars a week, another level test, and assignments.
#include <algorithm>
#include <cmath>

#include "engine/values/Chars.h"
#include "engine/values/culture/Culture.h"
#include "services/Operations.h"
#include "services/pages/PageList.h"
#include "services/pages/WorkParts.h"

namespace Services {

// --- Goals and level

constexpr int minTarget = 10, maxTarget = 999;

static std::string TargetFieldName(const Product& product) { return "stars-" + std::string(product.section); }

static Html TargetField(const Visit& visit, const Product& product) {
  const auto target =
      visit.call.store.FirstRow<StarTarget>("WHERE child_id = ? AND product_id = ?", visit.child.id, product.id);
  const std::string name = TargetFieldName(product);
  return Field(visit,
               {.name = name.c_str(),
                .label = NameOf(product),
                .type = "number",
                .value = target ? std::to_string(target->stars) : "",
                .more = Fill(R"(min="{}" max="{}" placeholder="Automatic" class="number")", minTarget, maxTarget)});
}

// After such a long break, the app asks for the test by itself, and a parent can't cancel it.
static bool IsBackAfterTwoMonths(const Visit& visit, const Json& section) {
  constexpr int64_t twoMonths = 60 * 86400;
  const int64_t lastWork = section.Get<int64_t>("lastExerciseCompletedTimestamp", 0);
  return lastWork != 0 && visit.call.unixSeconds - twoMonths > lastWork;
}

static Html LevelLine(Visit& visit, const Product& product, const Json& section) {
  const char* subject = NameOf(product);
  if (IsBackAfterTwoMonths(visit, section)) {
    return Fill("<li><b>{}</b> <span>It has been a while, so the level test comes next.</span></li>", subject);
  }

  const auto reassessment =
      visit.call.store.FirstRow<Reassessment>("WHERE child_id = ? AND product_id = ?", visit.child.id, product.id);
  if (reassessment) {
    const Html caption = Fill("Cancel the test<span class=\"unseen\"> in {}</span>", subject);
    return Fill("<li><b>{}</b> <span>The level test comes next.</span> {}</li>", subject,
                Choice("keep-level", product.section, caption, "long"));
  }

  const double age = LearningAge(section);
  if (age == 0) return Fill("<li><b>{}</b> <span>No level yet.</span></li>", subject);
  const Html caption = Fill("Take the level test again<span class=\"unseen\"> in {}</span>", subject);
  return Fill("<li><b>{}</b> <span>Learning age {}</span> {}</li>", subject,
              Culture::Invariant().FormatNumber(age, "0.0"), Choice("find-level", product.section, caption, "long"));
}

Html ShowGoals(Visit& visit) {
  const Json document = DocumentOf(visit.call.store, visit.child);
  Html targets, levels;
  for (const Product& product : products) {
    targets += TargetField(visit, product);
    if (product.section != timesTables) levels += LevelLine(visit, product, document[product.section]);
  }
  const Html targetForm = Form(visit, Fill(R"(<div class="numbers">{}</div>)", targets) + Submit("Save"));
  const Html levelForm = Form(visit, Fill(R"(<ul class="rows">{}</ul>)", levels));
  return ChildNavigation(visit) + Fill(R"(<div class="children"><section class="card"><h2>Stars a week</h2>
<p>How many stars should your child earn each week? If you leave a field empty, Kelvra sets the target: about six
exercises' worth, or four in times tables.</p>
{}<p class="hint">Each exercise earns five to fifteen stars. Games are locked while the week's stars are below half the
target. Once your child has reached the target for the first time, “Friends” and the pages for spending stars, such as
“My robot”, are locked whenever the week's stars are below it. After the day's first exercise, your PIN opens
them.</p></section>
<section class="card"><h2>Level</h2>
<p>The learning age is the age at which most children learn what your child is learning now. It goes up with every new
lesson.</p>{}
<p class="hint">Too easy or too hard? In the level test, {} answers some questions without help. It takes about ten
minutes. Stars and everything else are kept. For times tables, set the level in the app, under “Grown-ups” and “Work
programme”.</p></section></div>)",
                                       targetForm, levelForm, visit.child.first_name);
}

// Returns the first product if the name is empty, because nothing has been chosen yet, or unknown, because somebody has
// changed the address or the form.
static const Product& ProductOfSection(const std::string& section) {
  const auto product = std::ranges::find_if(products, [&](const Product& each) { return section == each.section; });
  return product == products.end() ? products[0] : *product;
}

// Asks for another level test, or cancels it. The app's operation calls this test a reassessment.
static void SetLevelTestRequested(Visit& visit, const std::string& section, bool on) {
  const Json uuid = on ? Json(RandomHex(16)) : Json();
  const Json members = Json::Object(
      {{"product_id", ProductOfSection(section).id}, {"enter_reassessment", on}, {"assessment_uuid", uuid}});
  visit.Do(SetReassessment, visit.child, members);
}

static void SetTarget(Visit& visit, const Product& product) {
  constexpr int automatic = 0;
  const std::string field = TargetFieldName(product);
  const int stars = visit.Typed(field).empty() ? automatic : visit.Number(field, "A target", minTarget, maxTarget);
  visit.call.store.Execute("DELETE FROM StarTarget WHERE child_id = ? AND product_id = ?", visit.child.id, product.id);
  if (stars == automatic) return;
  visit.call.store.Insert(StarTarget{visit.child.id, product.id, stars, TimeText(visit.call.now)});
}

std::string HandleGoalsForm(Visit& visit) {
  if (visit.fields.contains("find-level")) {
    SetLevelTestRequested(visit, visit.Typed("find-level"), /*on=*/true);
    return visit.ChildPagePath("goals?done=level");
  }
  if (visit.fields.contains("keep-level")) {
    SetLevelTestRequested(visit, visit.Typed("keep-level"), /*on=*/false);
    return visit.ChildPagePath("goals?done=saved");
  }
  for (const Product& product : products) SetTarget(visit, product);
  return visit.ChildPagePath("goals?done=saved");
}

// --- Assignments

static Html AssignmentRows(const Visit& visit, const Product& product) {
  Html rows;
  const auto assignments = visit.call.store.Rows<Assignment>(
      "WHERE user_id = ? AND product_id = ? ORDER BY date_to_show, updated_at", visit.child.id, product.id);
  std::vector<int> topicIds;
  for (const Assignment& assignment : assignments) topicIds.push_back(assignment.concept_id);
  const std::vector<Topic> topics = TopicsOf(visit.call.options, product, topicIds);

  for (const Assignment& assignment : assignments) {
    const auto topic = std::ranges::find(topics, assignment.concept_id, &Topic::id);
    const bool isPackaged = topic != topics.end();
    if (!isPackaged) continue;
    const Html caption = Fill("Remove<span class=\"unseen\"> {}</span>", topic->title);
    // Otherwise, parents would wonder why the assignment is still here after its first part.
    const char* parts = product.section == spelling ? ": three practices, then a test" : "";
    rows += Fill("<li><b>{}</b> <span>{}{}</span> {}</li>", topic->title, NameOf(product), parts,
                 Choice("remove", std::to_string(assignment.id), caption));
  }
  return rows;
}

static Html WaitingAssignments(const Visit& visit) {
  Html rows;
  for (const Product& product : products) rows += AssignmentRows(visit, product);
  if (rows.text.empty())
    return Fill(R"(<p class="empty">{} has no assignments at the moment.</p>)", visit.child.first_name);

  const Html hint = Fill(R"(<p class="hint">Each day, an app's games stay locked until {} has done one of its
assignments, or the next part of one. If one is too hard, help with it or remove it.</p>)",
                         visit.child.first_name);
  return Form(visit, Fill(R"(<ul class="rows">{}</ul>)", rows)) + hint;
}

// Returns the topics that have all these words in their title or description.
static std::vector<Topic> TopicsWithWords(const Visit& visit, const Product& product, const std::string& words) {
  const Culture& neutral = Culture::Invariant();
  std::vector<Topic> topics = StandardTopics(visit.call.options, product);
  for (const std::string& word : Chars::Split(neutral.Lower(words), " ")) {
    std::erase_if(topics, [&](const Topic& topic) {
      const bool hasWord = neutral.Lower(topic.title + " " + topic.description).contains(word);
      return !hasWord;
    });
  }
  return topics;
}

// Returns the topics with these words that are nearest to the child's level, sorted by age.
static std::vector<Topic> SearchTopics(const Visit& visit, const Product& product, const std::string& words) {
  constexpr size_t maxTopics = 12;
  std::vector<Topic> topics = TopicsWithWords(visit, product, words);

  const double learningAge = LearningAge(DocumentOf(visit.call.store, visit.child)[product.section]);
  const double level = learningAge > 0 ? learningAge : AgeOn(visit.call.now, visit.child.date_of_birth);
  auto distanceFromLevel = [&](const Topic& topic) { return std::pair(std::abs(topic.kelvra_age - level), topic.id); };
  std::ranges::sort(topics, {}, distanceFromLevel);
  if (topics.size() > maxTopics) topics.resize(maxTopics);
  std::ranges::sort(topics, {}, [](const Topic& topic) { return std::pair(topic.kelvra_age, topic.id); });
  return topics;
}

static Html SubjectChoice(const Product& chosen) {
  Html options;
  for (const Product& product : products) {
    if (product.section == timesTables) continue;
    const Html selected = product.id == chosen.id ? Html(" selected") : Html();
    options += Fill(R"(<option value="{}"{}>{}</option>)", product.section, selected, NameOf(product));
  }
  return Fill(R"(<div class="field"><label for="subject">Subject</label>
<select id="subject" name="subject">{}</select></div>)",
              options);
}

// Returns the topics to choose from. The form repeats the search, so that the page shows it again afterwards.
static Html TopicChoice(const Visit& visit, const Product& product, const std::string& words) {
  Html rows;
  for (const Topic& topic : SearchTopics(visit, product, words)) {
    const Html caption = Fill("Set<span class=\"unseen\"> {}</span>", topic.title);
    rows += Fill("<li><b>{}</b> <span>{}</span> {}</li>", topic.title, topic.description,
                 Choice("set", std::to_string(topic.id), caption));
  }
  if (rows.text.empty()) return Fill(R"(<p class="empty">No topics match “{}”.</p>)", words);
  return Form(visit, Fill(R"(<input type="hidden" name="subject" value="{}">
<input type="hidden" name="words" value="{}"><ul class="rows">{}</ul>)",
                          product.section, words, rows));
}

Html ShowAssignments(Visit& visit) {
  const std::string words = visit.Typed("words");
  const Product& product = ProductOfSection(visit.Typed("subject"));
  const Html topics = TopicChoice(visit, product, words);
  return ChildNavigation(visit) + Fill(R"(<section class="card"><h2>To do</h2>{}</section>
<section class="card"><h2>Set an assignment</h2>
<form method="get" class="search" action="{}">{}
<div class="field"><label for="words">Search for</label><input id="words" name="words" type="search" value="{}"></div>
<button class="main">Search</button></form>{}</section>)",
                                       WaitingAssignments(visit), visit.request.path, SubjectChoice(product), words,
                                       topics);
}

static void RemoveWaitingAssignment(Visit& visit) {
  const int assignmentId = visit.Number("remove", "An assignment", 1, INT32_MAX);
  visit.Do(RemoveAddedExtra, visit.child, Json::Object({{"added_extra_id", assignmentId}}));
}

static void SetAssignment(Visit& visit) {
  const int topicId = visit.Number("set", "A topic", 1, INT32_MAX);
  const auto waiting =
      visit.call.store.FirstRow<Assignment>("WHERE user_id = ? AND concept_id = ?", visit.child.id, topicId);
  if (waiting) throw Refusal("This topic has already been set.");
  const Json assignment = Json::Object(
      {{"topic_id", topicId}, {"assigned_by_user_type_id", UserType::Parent}, {"date_to_show", TodayInUtc()}});
  visit.Do(AssignAddedExtra, visit.child, assignment);
}

std::string HandleAssignmentsForm(Visit& visit) {
  if (visit.fields.contains("remove")) {
    RemoveWaitingAssignment(visit);
    return visit.ChildPagePath("assignments?done=saved");
  }
  SetAssignment(visit);
  return visit.ChildPagePath("assignments?done=assignment&subject=" + UrlEncode(visit.Typed("subject")) +
                             "&words=" + UrlEncode(visit.Typed("words")));
}

}  // namespace Services
