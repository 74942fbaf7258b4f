// Says in which country a child's travels begin, depending on their curriculum. The content builder checks that all
// these countries are on the map.
#pragma once

#include <map>
#include <string>

namespace Travels {

inline const std::string defaultStartCountry = "UK";
inline const std::map<std::string, std::string> countryCodeToStartingCountry = {
    {"eng", "UK"},     {"wal", "UK"},     {"sco", "UK"},        {"sng", "UK"},      {"ni", "UK"},
    {"eur", "UK"},     {"oth", "UK"},     {"nz", "newZealand"}, {"roi", "ireland"}, {"aus", "australia"},
    {"can", "canada"}, {"usa", "USA"},    {"bra", "brazil"},    {"br", "brazil"},   {"prt", "portugal"},
    {"chn", "china"},  {"nig", "nigeria"}};

}  // namespace Travels
