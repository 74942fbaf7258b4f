#include "services/Store.h"

#include <fmt/core.h>

#include "engine/values/Chars.h"
#include "engine/values/culture/Culture.h"
#include "services/Secrets.h"

namespace Services {

template <class... Rows>
static void CreateTables(Database& store) {
  Transaction transaction(store);
  (store.CreateTable<Rows>(), ...);
  transaction.Commit();
}

std::filesystem::path StoreFile(const std::filesystem::path& folder) { return folder / "services.db"; }

static std::unique_ptr<Database> OpenStoreFile(const std::filesystem::path& folder) {
  namespace fs = std::filesystem;
  fs::create_directories(folder);
  fs::permissions(folder, fs::perms::owner_all);
  auto store = std::make_unique<Database>(StoreFile(folder));
  const bool isIntact = store->QueryFirst<std::string>("PRAGMA quick_check(1)") == "ok";
  if (!isIntact) throw DatabaseError(StoreFile(folder).string() + " is damaged", /*fileIsDamaged=*/true);
  fs::permissions(StoreFile(folder), fs::perms::owner_read | fs::perms::owner_write);
  return store;
}

std::unique_ptr<Database> OpenStore(const std::filesystem::path& folder) {
  const bool isInMemory = folder.empty();
  auto store = isInMemory ? std::make_unique<Database>(":memory:") : OpenStoreFile(folder);
  CreateTables<Account, School, SchoolClass, Document, Standing, StoredAttempt, Reassessment, Assignment, StarTarget,
               PromisedReward, FeedEvent, Like, Report, PageSession, WrongPasswords, TakenForm>(*store);
  return store;
}

std::string NameKey(std::string_view name) { return Culture::Invariant().Lower(Chars::Trim(name)); }

std::optional<Account> FindByName(Database& store, std::string_view name) {
  return store.FirstRow<Account>("WHERE name_key = ?", NameKey(name));
}

std::optional<Account> ParentOf(Database& store, const Account& child) {
  if (!child.family_id) return std::nullopt;
  return store.FirstRow<Account>("WHERE family_id = ? AND type = ?", *child.family_id, UserType::Parent);
}

int32_t RandomId() { return 1000 + int32_t(std::stoul(RandomHex(4), nullptr, 16) % 2'000'000'000); }

void AddAccount(Database& store, Account& account, DateTime now) {
  if (account.id == 0) account.id = FreeId<Account>(store);
  if (account.token.empty()) account.token = RandomHex(24);
  if (account.type == UserType::Parent && !account.family_id) account.family_id = account.id;
  account.name_key = NameKey(account.username);
  account.created_at = TimeText(now);
  store.Insert(account);
}

std::string TimeText(DateTime time) {
  return fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", YearOf(time), MonthOf(time), DayOf(time), HourOf(time),
                     MinuteOf(time), SecondOf(time));
}

}  // namespace Services
