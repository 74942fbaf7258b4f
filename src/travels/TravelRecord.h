// Reads the child's travels from their document. Invalid members are ignored, but stay in the document.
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

// Returns the object in the document, or a new, empty one.
Json CountriesVisited();
Json SouvenirsPurchased();

// Returns the date of the first arrival, in UTC.
std::optional<DateTime> DateOfVisit(const Json& visit);

void LogUnknownEntries(const World& world);

}  // namespace Travels
