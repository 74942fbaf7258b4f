// What the child's document says about its travels. Members that make no sense are passed over and stay as they are.
#pragma once

#include <optional>
#include <string>

#include "engine/values/DateTime.h"
#include "engine/values/Json.h"
#include "state/document/StateKeys.h"
#include "travels/World.h"

namespace StateKeys {
inline constexpr StateKey<std::string> currentCountry{"currentCountry", "english"};
inline constexpr StateKey<Json> countriesVisited{"countriesVisited", "english"};
}  // namespace StateKeys

namespace Travels {

inline constexpr StateSection section = "english";
inline constexpr char analyticsPage[] = "my_travels";

int Stars();

// The document's own objects, or empty ones.
Json CountriesVisited();
Json SouvenirsPurchased();

// Of the first arrival, in UTC.
std::optional<DateTime> DateOfVisit(const Json& visit);

void LogWhatIsUnknown(const World& world);

// Today, or the developers' test date.
struct DayOfYear {
  int month, day;
};
DayOfYear Today();

}  // namespace Travels
