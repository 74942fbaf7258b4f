// Makes the document "PetSongs" from lines such as "song groove 10".
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <regex>

#include "tools/content/ContentKind.h"
#include "tools/content/LineReader.h"

static void PackPetSongs(PackagePart& part) {
  const std::regex form(R"(song (\w+) (gift|[1-9]\d{0,3}))");
  std::vector<std::string> songs;
  ReadLines(LinesOf({"content/rewards/songs.txt"}), [&](const SourceLine& line) {
    std::smatch song;
    if (!std::regex_match(line.text, song, form)) line.Refuse(R"(expected "song KEY PRICE" or "song KEY gift")");
    const bool isGift = song[2] == "gift";
    songs.push_back(fmt::format(R"({{"key":"{}","price":{},"nonPurchasable":{}}})", song.str(1),
                                isGift ? "0" : song.str(2), isGift));
  });
  part.Add("text", "PetSongs", ".json", fmt::format("[\n{}\n]\n", fmt::join(songs, ",\n")));
}
CONTENT_KIND(PackPetSongs, "songs", "content/rewards/songs.txt")
