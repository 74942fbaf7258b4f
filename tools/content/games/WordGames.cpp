// Packs the built-in tables of the word games.
#include "engine/values/Json.h"
#include "tools/content/ContentKind.h"
#include "tools/content/LineReader.h"

// Packs lines such as "BAD: Opposite to 'good'."
static void PackCrosswordClues(PackagePart& part) {
  Json table = Json::Object();
  ReadLines(LinesOf({"content/wordgames/crossword.txt"}), [&](const SourceLine& line) {
    const size_t colon = line.text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ ");
    const bool hasAnswer = colon != std::string::npos && colon >= 2 && line.text[colon] == ':';
    if (!hasAnswer || colon + 1 == line.text.size()) line.Refuse(R"(expected "ANSWER: clue")");
    const std::string clue = Trimmed(line.text.substr(colon + 1));
    if (table.Has(clue)) line.Refuse("this clue appears twice");
    table.Set(clue, line.text.substr(0, colon));
  });
  part.Add("text", "BuiltInCrosswordWords", ".json", table.Write());
}
CONTENT_KIND(PackCrosswordClues, "crossword", "content/wordgames/crossword.txt")

// Packs lines such as "glass EMPTYCUP".
static void PackPictureWords(PackagePart& part) {
  Json table = Json::Object();
  ReadLines(LinesOf({"content/wordgames/pictures.txt"}), [&](const SourceLine& line) {
    const size_t blank = line.text.find_first_not_of("abcdefghijklmnopqrstuvwxyz");
    const bool hasWord = blank != std::string::npos && blank >= 2 && line.text[blank] == ' ';
    if (!hasWord) line.Refuse(R"(expected "word PICTURE")");
    const std::string word = line.text.substr(0, blank);
    const std::string picture = Trimmed(line.text.substr(blank));
    if (table.Has(word)) line.Refuse("this word appears twice");
    table.Set(word, picture);
    part.UsePicture("WS/" + picture, line.Place());
  });
  part.Add("text", "BuiltInWordSearchWords", ".json", table.Write());
}
CONTENT_KIND(PackPictureWords, "picturewords", "content/wordgames/pictures.txt")
