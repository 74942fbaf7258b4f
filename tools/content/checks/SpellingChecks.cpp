// Checks spelling words that the child builds, writes, changes or chooses. The word is in the row's `question`, and `d`
// can have a sentence with it. Only styles with changed or wrong spellings use `a`, for these.
#include <algorithm>
#include <regex>

#include "RowCheck.h"

// The words between two bars sound the same.
constexpr char soundAlikes[] =
    "be bee | sun son | no know | red read | blue blew | to too two | for four | here hear | there their they're | "
    "see sea | week weak | meat meet | feet feat | tail tale | wait weight | mail male | sail sale | pain pane | "
    "rain reign rein | right write | night knight | new knew | knot not | nose knows | made maid | hole whole | "
    "bare bear | hair hare | pair pear | stair stare | flour flower | one won | by buy bye | eye I | road rode | "
    "sell cell | scent sent cent | scene seen | piece peace | plain plane | mist missed | past passed | "
    "aloud allowed | guest guessed | weather whether | whose who's | break brake | berry bury | grown groan | "
    "main mane | heard herd | heel heal | him hymn | in inn | but butt | jam jamb | rap wrap | wring ring | "
    "board bored | principal principle | practice practise | stationery stationary | queue cue | threw through | "
    "dough doe | sleigh slay | symbol cymbal | muscle mussel | profit prophet | bough bow | which witch | "
    "wear where ware | hour our | steal steel | tire tyre | time thyme | lone loan";

// A child who only hears such a word couldn't tell which one to write.
static bool SoundsLikeAnother(const std::string& word) {
  static const std::vector<std::string> words = Pieces(soundAlikes, ' ');
  return std::ranges::count(words, word) > 0;
}

static std::string WordProblem(const CheckedRow& row) {
  if (!row.b.empty()) return "leave b empty, because it would replace the prompt";
  return CanBeTyped(row.question) ? "" : "the word can only have letters, apostrophes and hyphens, up to 15 in all";
}

static std::string ShownWordProblem(const CheckedRow& row) {
  if (!row.a.empty()) return "leave a empty";
  if (!row.d.empty()) return "a word that is shown needs no sentence";
  return WordProblem(row);
}
ROW_CHECK("type", "spelling", ShownWordProblem)
ROW_CHECK("lcwc", "spelling", ShownWordProblem)

static std::string BuiltWordProblem(const CheckedRow& row) {
  const std::string& word = row.question;
  const std::string& sentence = row.d;
  if (!row.a.empty()) return "leave a empty";
  if (word.size() == 1) return "a word with one letter can't be built: move it to another position";
  if (!sentence.empty() && !sentence.contains(word)) return "the sentence must contain the word";
  return WordProblem(row);
}
ROW_CHECK("anat", "spelling", BuiltWordProblem)
ROW_CHECK("anatwe", "spelling", BuiltWordProblem)

static std::string HeardWordProblem(const CheckedRow& row) {
  const std::string& word = row.question;
  const std::string& sentence = row.d;
  if (!row.a.empty()) return "leave a empty";
  if (sentence.empty()) {
    if (SoundsLikeAnother(word)) return "it sounds like another word, so it needs a sentence";
    return WordProblem(row);
  }

  const size_t first = sentence.find(word);
  const size_t last = sentence.rfind(word);
  const bool isThereOnce = first != sentence.npos && first == last;
  if (!isThereOnce) return "the sentence must contain the word exactly once";
  return WordProblem(row);
}
ROW_CHECK("typete", "spelling", HeardWordProblem)

static std::string ChangedWordProblem(const CheckedRow& row) {
  static const std::regex change(R"((apos|ed|er|est|ing|pl)\|([A-Za-z']+))");
  if (!row.b.empty()) return "leave b empty, because it would replace the prompt";
  std::smatch found;
  if (!std::regex_match(row.a, found, change))
    return "the change must be apos, ed, er, est, ing or pl, followed by the new word";
  return found[2] == row.question ? "the new word is the same as the old one" : "";
}
ROW_CHECK("add", "spelling", ChangedWordProblem)

static std::string ChosenSpellingProblem(const CheckedRow& row) {
  auto options = Pieces(row.a, '|');
  if (options.size() < 3 || options[0] != "mis") return "give at least two wrong spellings, as in mis|kat|cet";
  if (!AllDiffer(options) || std::ranges::count(options, row.question)) return "two spellings are the same";
  return WordProblem(row);
}
ROW_CHECK("mc", "spelling", ChosenSpellingProblem)
ROW_CHECK("mcpw", "spelling", ChosenSpellingProblem)
