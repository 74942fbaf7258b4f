#include "tools/content/travels/Travels.h"

#include <fmt/format.h>

#include <cctype>
#include <set>

#include "engine/values/Json.h"
#include "engine/values/Pattern.h"
#include "tools/content/ContentKind.h"
#include "tools/content/pictures/Pictures.h"
#include "travels/StartCountries.h"

namespace {

class TravelsPacker {
 public:
  TravelsPacker(PackagePart& part, const std::string& animationLayouts)
      : part(part), animationLayouts(animationLayouts) {}

  void Read(const SourceLine& line) {
    if (line.text.starts_with("country ")) ReadCountry(line);
    else if (line.text.starts_with("souvenir ")) ReadSouvenir(line);
    else ReadSong(line);
  }

  // Throws if a country where children start is missing, because the scene couldn't open without it.
  void CheckStartCountries(const SourceLine& firstLine) const {
    for (const auto& [code, key] : Travels::countryCodeToStartingCountry)
      if (!allYear.contains(key))
        firstLine.Refuse("children start in " + key + ", so it must be here, without a season");
  }

  void AddDocument() {
    part.Add("text", "MyTravels", ".json",
             Json::Object({{"countries", countries}, {"souvenirs", souvenirs}, {"songs", songs}}).Write());
  }

 private:
  void Claim(const SourceLine& line, const std::string& name) {
    const bool isNew = taken.insert(name).second;
    if (!isNew) line.Refuse("the " + name + " appears twice");
  }

  void ReadCountry(const SourceLine& line) {
    static const Pattern form(R"(^country (\w+) (-?\d{1,4}) (-?\d{1,4}) ([^ ,]+)(?:, flag ([^ ,]+))?)"
                              R"((?:, season (Christmas|Easter|GuyFawkes|Halloween|Summer))?$)");
    const auto found = form.Find(line.text);
    if (!found)
      line.Refuse(
          R"(expected "country KEY X Y EMOJI, flag EMOJI, season SEASON"; the flag and the season are optional)");
    country = (*found)[1];
    const int x = std::stoi((*found)[2]);
    const int y = std::stoi((*found)[3]);
    const std::string emblem = (*found)[4];
    const std::string flag = (*found)[5];
    season = (*found)[6];
    if (std::abs(x) > 1000 || std::abs(y) > 545) line.Refuse("this position is outside the map");
    Claim(line, "country " + country);
    if (season.empty()) allYear.insert(country);

    AddEmojiPicture(part, "travels/emblem_" + country, emblem);
    hasFlag = !flag.empty();
    if (hasFlag) AddEmojiPicture(part, "travels/flag_" + country, flag);
    const std::string term = fmt::format("labelCountry{}{}", char(std::toupper(country[0])), country.substr(1));
    countries.Add(Json::Object({{"key", country},
                                {"displayNameKey", term},
                                {"season", season.empty() ? "None" : season},
                                {"x", x},
                                {"y", y}}));
  }

  void ReadSouvenir(const SourceLine& line) {
    static const Pattern form(R"(^souvenir (\w+) (\d{1,4}), (\w+): (.+)$)");
    const auto found = form.Find(line.text);
    if (!found) line.Refuse(R"(expected "souvenir KEY PRICE, ANIMATION: Its name")");
    if (country.empty()) line.Refuse(R"(a "country" line must come first)");
    const std::string key = (*found)[1];
    const int price = std::stoi((*found)[2]);
    const std::string animation = (*found)[3];
    const std::string displayName = (*found)[4];
    const std::string layout = animation + "SA";
    if (!animationLayouts.contains("name=\"" + layout + "\"")) line.Refuse("there is no animation " + animation);
    Claim(line, "souvenir " + key);
    if (season.empty()) Claim(line, "animation " + animation);  // each animation is for one souvenir
    part.UsePicture("souvenirs/" + key, line.Place());
    souvenirs.Add(Json::Object({{"key", key},
                                {"displayName", displayName},
                                {"countryKey", country},
                                {"price", price},
                                {"season", season},
                                {"animation", layout}}));
  }

  void ReadSong(const SourceLine& line) {
    static const Pattern form(R"(^(winter )?song (\w+) (\d{1,4})$)");
    const auto found = form.Find(line.text);
    if (!found) line.Refuse(R"(expected a country, a souvenir or "song KEY PRICE")");
    const bool isForWinter = !(*found)[1].empty();
    const std::string key = (*found)[2];
    const int price = std::stoi((*found)[3]);
    if (!isForWinter && !hasFlag) line.Refuse("a song needs a country with a flag above it");
    Claim(line, "song " + key);
    songs.Add(Json::Object({{"key", key},
                            {"countryKey", isForWinter ? "winterCalendar" : country},
                            {"price", price},
                            {"winterSong", isForWinter}}));
  }

  PackagePart& part;
  const std::string& animationLayouts;
  Json countries = Json::List(), souvenirs = Json::List(), songs = Json::List();
  std::set<std::string> taken, allYear;
  std::string country, season;  // of the last "country" line
  bool hasFlag = false;
};

}  // namespace

void AddTravels(PackagePart& part, const SourceLines& lines, const std::string& animationLayouts) {
  TravelsPacker packer(part, animationLayouts);
  ReadLines(lines, [&](const SourceLine& line) { packer.Read(line); });
  if (!lines.empty()) packer.CheckStartCountries(lines.front());
  packer.AddDocument();
}

static void PackTravels(PackagePart& part) {
  std::string layouts;
  for (const auto& file : FilesBelow("src/travels/animations", ".xml")) layouts += ReadSource(file);
  AddTravels(part, LinesOf(FilesBelow("content/travels", ".txt")), layouts);
}
CONTENT_KIND(PackTravels, "travels", "content/travels", "src/travels/animations", "src/travels/StartCountries.h")
