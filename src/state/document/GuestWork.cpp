// Adds a guest's work to the existing document of a child who has already used another app or tablet. KeptMembers.cpp
// decides what to keep, as when merging one child's work from two devices. But the two copies' stars are added
// together, because neither copy has counted the other's.
#include "state/document/CurrentStateChecker.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/KeptAchievements.h"
#include "state/document/KeptMembers.h"
#include "state/progress/StreakManager.h"
#include "state/progress/WorkRecordManager.h"

namespace {

bool HasWork(const Json& product) {
  return product.Get("totalStarsEarned", 0) > 0 || product["workDuringWeek"].Size() > 0;
}

// Prepares a copy of `other` for KeptMembers::Keep, which ignores mastered tables if the two copies were rated at
// different times, and belongings if only `joined` has removed last winter's gifts. That's right for two devices of one
// child, but not for a guest and a child. So the result has the same time and the same flags as `joined`.
Json AsIfFromSameChild(const Json& other, const Json& joined) {
  Json copy = other.Copy();
  const std::string_view rated = StateKeys::tablesRatedTimestamp.property;
  copy.Set(rated, joined[rated]);
  for (const auto& [name, value] : joined.Members()) {
    if (name.starts_with("adventRemoved")) copy.Set(name, value);
  }
  return copy;
}

// Merges two copies of one product. The copy with more stars wins, and also gets the other copy's stars to spend.
Json MergeWork(const Json& document, const Json& guest, const std::string& product) {
  auto stars = [&](const Json& copy) { return copy[product].Get("totalStarsEarned", 0); };
  const bool isGuestAhead = stars(guest) > stars(document);
  const Json ahead = isGuestAhead ? guest : document;
  const Json other = isGuestAhead ? document : guest;

  const Json days = WorkRecordManager::CompareAndMergeWorkRecords(ahead, other, product).first;
  Json joined = ahead[product].Copy();
  if (days.IsList()) joined.Set("workDuringWeek", days);
  joined.Set("totalStarsEarned", stars(ahead) + stars(other));
  // Adds all the stars that the other copy has earned. If it has spent more than this one, KeptMembers::Keep charges
  // the difference.
  joined.Set("points", joined.Get("points", 0) + stars(other));

  Json starsByDevice = joined.GetOrAddObject(StateKeys::starsByDevice.property);
  for (const auto& [device, count] : other[product][StateKeys::starsByDevice.property].Members()) {
    starsByDevice.Set(device, starsByDevice.Get(device, 0) + count.As(0));
  }
  KeptMembers::Keep(joined, AsIfFromSameChild(other[product], joined));
  return joined;
}

void AddToUniversal(Json universal, const Json& guestUniversal, int guestStars) {
  universal.Set("totalStarsEarned", universal.Get("totalStarsEarned", 0) + guestStars);
  for (const auto& [streak, savers, products] : StreakManager::sharedStreaks) {
    const Json combined = StreakManager::CompareAndCombineStreaks(universal[streak], guestUniversal[streak]).first;
    if (combined.IsObject()) universal.Set(streak, combined);
  }
  // The child keeps everything else that they have, such as streak savers. Only what they lack comes from the guest.
  for (const auto& [name, value] : guestUniversal.Members()) {
    if (!universal.Has(name)) universal.Set(name, value);
  }
}

}  // namespace

// Doesn't change the child's other products.
void CurrentStateChecker::AddWorkOfGuest(Json document, const Json& guestDocument) {
  const std::string product = CurrentStateManager::GetProduct();
  const bool hasChildWorked = HasWork(document[product]);
  document.Set(product, hasChildWorked ? MergeWork(document, guestDocument, product) : guestDocument[product]);

  const int guestStars = guestDocument[product].Get("totalStarsEarned", 0);
  AddToUniversal(document.GetOrAddObject("universal"), guestDocument["universal"], guestStars);
}
