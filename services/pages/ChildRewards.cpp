// The page for rewards that a parent promises. The child buys them in the app, with the stars of any one subject.
#include <algorithm>

#include "engine/values/Chars.h"
#include "services/pages/PageList.h"
#include "services/pages/WorkParts.h"

namespace Services {

constexpr int maxRewardLength = 60;
constexpr int minPrice = 1, maxPrice = 9999;

static Html StarsToSpend(const Visit& visit) {
  const Json document = DocumentOf(visit.call.store, visit.child);
  Html stars;
  for (const Product& product : products) {
    const int points = document[product.section].Get("points", 0);
    if (points > 0) stars += Fill("<li><b>{}</b> in {}</li>", points, NameOf(product));
  }
  if (stars.text.empty()) return Fill("<p>{} has no stars to spend yet.</p>", visit.child.first_name);
  return Fill(R"(<p>Stars {} can spend now:</p><ul class="stars">{}</ul>)", visit.child.first_name, stars);
}

static Html RewardRow(const PromisedReward& reward) {
  const std::string id = std::to_string(reward.id);
  const Html unseenName = Fill(R"(<span class="unseen">: {}</span>)", reward.reward);
  std::string state = Count(reward.stars_required, "star", "stars");
  Html button;
  if (reward.reward_status_id == PromisedReward::Promised) {
    button = Choice("remove", id, Fill("Remove{}", unseenName));
  } else if (reward.reward_status_id == PromisedReward::Claimed) {
    state += ", bought!";
    button = Choice("given", id, Fill("Mark as given{}", unseenName), "main");
  } else {
    state += ", given ✓";
  }
  return Fill("<li><b>{}</b> <span>{}</span> {}</li>", reward.reward, state, button);
}

static Html PromisedRewards(const Visit& visit) {
  // Those that the child has bought come first.
  const auto rewards = visit.call.store.Rows<PromisedReward>(
      "WHERE child_id = ? ORDER BY reward_status_id = ? DESC, reward_status_id, stars_required", visit.child.id,
      int(PromisedReward::Claimed));
  if (rewards.empty()) {
    return Fill(R"(<p class="empty">No rewards yet. {} will find them under “My rewards”.</p>)",
                visit.child.first_name);
  }
  Html rows;
  for (const PromisedReward& reward : rewards) rows += RewardRow(reward);
  return Form(visit, Fill(R"(<ul class="rows">{}</ul>)", rows));
}

static Html NewRewardForm(const Visit& visit) {
  const Html reward = Field(visit, {.name = "reward",
                                    .label = "Reward",
                                    .hint = "For example: a trip to the pool",
                                    .more = Fill(R"(maxlength="{}" required)", maxRewardLength)});
  const Html price =
      Field(visit, {.name = "stars",
                    .label = "Price in stars",
                    .type = "number",
                    .hint = "Each exercise earns five to fifteen. The stars must all come from one subject.",
                    .more = Fill(R"(min="{}" max="{}" required class="number")", minPrice, maxPrice)});
  return Form(visit, reward + price + Submit("Promise this reward"));
}

Html ShowRewards(Visit& visit) {
  const Html list = PromisedRewards(visit);
  const Html form = NewRewardForm(visit);
  return ChildNavigation(visit) + Fill(R"(<div class="children"><section class="card"><h2>Promised</h2>{}</section>
<section class="card"><h2>Promise a reward</h2>{}{}</section></div>)",
                                       list, StarsToSpend(visit), form);
}

static PromisedReward RewardOf(const Visit& visit, const char* field) {
  const auto reward = visit.call.store.Find<PromisedReward>(visit.Number(field, "A reward", 1, INT32_MAX));
  if (!reward || reward->child_id != visit.child.id) throw Refusal("This reward is no longer there.");
  return *reward;
}

// If the list is full, deletes the reward that was given first.
static void MakeRoomForReward(Database& store, const Account& child) {
  constexpr size_t maxRewards = 50;
  constexpr char listIsFull[] = "There are already fifty rewards. Remove one first.";
  const auto rewards = store.Rows<PromisedReward>("WHERE child_id = ? ORDER BY updated_at", child.id);
  if (rewards.size() < maxRewards) return;
  const auto firstGiven = std::ranges::find(rewards, PromisedReward::Given, &PromisedReward::reward_status_id);
  if (firstGiven == rewards.end()) throw Refusal(listIsFull);
  store.Delete<PromisedReward>(firstGiven->id);
}

static void RemoveReward(Visit& visit) {
  const PromisedReward reward = RewardOf(visit, "remove");
  // The child may have bought it since the page was opened.
  if (reward.reward_status_id != PromisedReward::Promised)
    throw Refusal("Your child has just bought this reward, so you can't remove it.");
  visit.call.store.Delete<PromisedReward>(reward.id);
}

static void MarkRewardAsGiven(Visit& visit) {
  PromisedReward reward = RewardOf(visit, "given");
  if (reward.reward_status_id == PromisedReward::Claimed) reward.reward_status_id = PromisedReward::Given;
  reward.updated_at = TimeText(visit.call.now);
  visit.call.store.Update(reward);
}

static void PromiseReward(Visit& visit) {
  Database& store = visit.call.store;
  const std::string text = visit.Typed("reward");
  if (text.empty()) throw Refusal("Please type a reward.");
  if (Chars::Length(text) > maxRewardLength) {
    throw Refusal("Use " + std::to_string(maxRewardLength) + " letters or fewer for the reward.");
  }
  const int stars = visit.Number("stars", "The price", minPrice, maxPrice);
  MakeRoomForReward(store, visit.child);
  const std::string now = TimeText(visit.call.now);
  store.Insert(PromisedReward{.id = FreeId<PromisedReward>(store),
                              .child_id = visit.child.id,
                              .reward = text,
                              .stars_required = stars,
                              .created_at = now,
                              .updated_at = now});
}

std::string HandleRewardsForm(Visit& visit) {
  if (visit.fields.contains("remove")) {
    RemoveReward(visit);
    return visit.ChildPagePath("rewards?done=saved");
  }
  if (visit.fields.contains("given")) {
    MarkRewardAsGiven(visit);
    return visit.ChildPagePath("rewards?done=saved");
  }
  PromiseReward(visit);
  return visit.ChildPagePath("rewards?done=reward");
}

}  // namespace Services
