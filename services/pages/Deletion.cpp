// Pages that delete an account, with everything that belongs to it.
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>

#include "services/pages/PageList.h"
#include "services/pages/WorkParts.h"

namespace Services {

// --- What is deleted

static void DeleteChild(Database& store, int childId) {
  // Delete the likes before the events, because this also finds other children's likes of the child's events.
  store.Execute("DELETE FROM EventLike WHERE child_id = ? OR event_id IN (SELECT id FROM Event WHERE user_id = ?)",
                childId, childId);
  for (const char* table : {"Document", "Standing", "Attempt", "Reassessment", "StarTarget", "Reward", "Report"}) {
    store.Execute("DELETE FROM " + std::string(table) + " WHERE child_id = ?", childId);
  }
  for (const char* table : {"Assignment", "Event"}) {
    store.Execute("DELETE FROM " + std::string(table) + " WHERE user_id = ?", childId);
  }
  store.Delete<WrongPasswords>(childId);
  store.Delete<Account>(childId);
}

static Html DeletionSummary(const Visit& visit, const Account& child) {
  const auto exercises =
      visit.call.store.QueryFirst<int32_t>("SELECT COUNT(*) FROM Attempt WHERE child_id = ?", child.id);
  const Json document = DocumentOf(visit.call.store, child);
  int64_t stars = 0;
  for (const Product& product : products) stars += document[product.section].Get("totalStarsEarned", 0);
  const int shownStars = int(std::clamp<int64_t>(stars, 0, INT32_MAX));
  return Fill("<li><b>{}</b>: {}, {}, badges, rewards, and the account itself</li>", child.first_name,
              Count(exercises.value_or(0), "exercise", "exercises"), Count(shownStars, "star", "stars"));
}

// --- The app

// Sends the app a link that tells it about the deletion, so that it goes back to its first page. An open app reads
// links from a pipe in its folder, which a second start of the app uses, too.
static void NotifyAppOfDeletion(const Options& options, const std::string& app) {
  constexpr std::string_view link = "kelvra://accountdeletion?account_deleted=1\n";
  const bool isKnownApp = std::ranges::any_of(products, [&](const Product& product) { return app == product.section; });
  if (!isKnownApp || options.folder.empty()) return;
  const auto pipe = options.folder.parent_path() / ("kelvra" + app) / "links";
  const int file = open(pipe.c_str(), O_WRONLY | O_NONBLOCK | O_CLOEXEC);
  if (file < 0) return;  // the app isn't open
  const ssize_t written = write(file, link.data(), link.size());
  if (written < 0) options.log("a page: the app didn't accept the link");
  close(file);
}

// Waits until the deletion is stored, because the app signs out as soon as it's notified.
static void NotifyAppOnceStored(Visit& visit) {
  visit.onStored = [&options = visit.call.options, app = visit.Typed("app")] { NotifyAppOfDeletion(options, app); };
}

// --- The pages

static Html PasswordForm(const Visit& visit, const char* caption) {
  const Html password = Field(visit, {.name = "password",
                                      .label = "Your password",
                                      .type = "password",
                                      .more = R"(autocomplete="current-password" required)"});
  const Html button = Fill(R"(<input type="hidden" name="app" value="{}"><button class="danger">{}</button>)",
                           visit.Typed("app"), caption);
  return Form(visit, password + button);
}

Html ShowChildDeletion(Visit& visit) {
  return Fill(R"(<div class="card narrow"><p>This will be deleted for good:</p><ul class="goes">{}</ul>{}
<p><a class="button" href="{}">Keep it</a></p></div>)",
              DeletionSummary(visit, visit.child), PasswordForm(visit, "Delete for good"), visit.ChildPagePath());
}

std::string HandleChildDeletionForm(Visit& visit) {
  const bool isAllowed = CheckPassword(visit, visit.parent, visit.Secret("password"));
  if (!isAllowed) return showSamePage;
  DeleteChild(visit.call.store, visit.child.id);
  NotifyAppOnceStored(visit);
  return "/parents?done=child-deleted";
}

Html ShowAccountDeletion(Visit& visit) {
  // The app says which account it means, because another one may be signed in here.
  const std::string accountOfApp = visit.Typed("account");
  const bool isOtherAccount = !accountOfApp.empty() && accountOfApp != std::to_string(visit.parent.id);
  if (isOtherAccount) {
    return Fill(R"(<div class="card narrow"><p>You are signed in as {}. The app is using a different account.</p>
<p>Sign out above, then sign in with the address shown in the app.</p></div>)",
                visit.parent.username);
  }
  Html summaries = Fill("<li>Your own account, {}</li>", visit.parent.username);
  for (const Account& child : ChildrenOf(visit.call.store, visit.parent)) summaries += DeletionSummary(visit, child);
  return Fill(R"(<div class="card narrow"><p>This will be deleted for good:</p><ul class="goes">{}</ul>{}
<p><a class="button" href="/parents">Keep it</a></p></div>)",
              summaries, PasswordForm(visit, "Delete for good"));
}

std::string HandleAccountDeletionForm(Visit& visit) {
  const bool isAllowed = CheckPassword(visit, visit.parent, visit.Secret("password"));
  if (!isAllowed) return showSamePage;
  Database& store = visit.call.store;
  for (const Account& child : ChildrenOf(store, visit.parent)) DeleteChild(store, child.id);
  store.Execute("DELETE FROM PageSession WHERE parent_id = ?", visit.parent.id);
  store.Delete<WrongPasswords>(visit.parent.id);
  store.Delete<Account>(visit.parent.id);
  NotifyAppOnceStored(visit);
  return "/parents/sign-in?done=deleted";
}

}  // namespace Services
