#include <functional>
#include <set>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"

using Util::QuestionTexts;

// Each question style has its own format, and so its own rule for finding the pictures. "|" separates the parts of a
// field, "," separates items within a part, and "#" marks a picture.

static std::vector<std::string> SplitAtBars(const std::string& field) { return Chars::Split(field, "|"); }
static std::vector<std::string> SplitAtCommas(const std::string& field) { return Chars::Split(field, ","); }
static std::string AfterLastBar(const std::string& field) {
  static const Pattern before(R"(.*\|)");
  return before.Replace(field, "");
}
static std::string BeforeFirstBar(const std::string& field) {
  static const Pattern after(R"(\|.*)");
  return after.Replace(field, "");
}

struct QuestionPictureNames {
  std::vector<std::string> names;

  void Add(const std::string& piece) {
    if (auto name = Util::GetImageNameFromString(piece)) names.push_back(*name);
  }
  void AddAll(const std::vector<std::string>& pieces) {
    for (const std::string& piece : pieces) Add(piece);
  }
  void AddItemsOfParts(const std::string& field) {
    for (const std::string& part : SplitAtBars(field)) AddAll(SplitAtCommas(part));
  }
};

// --- The rules

static void FindDraggedPicture(const QuestionTexts& question, QuestionPictureNames& found) {
  std::vector<std::string> parts = SplitAtBars(question.b);
  if (parts.size() > 1) found.Add(parts[1]);
  else found.names.push_back("DDAPPLE");
}

static void FindDraggedAndTargetPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  FindDraggedPicture(question, found);
  found.AddAll(SplitAtBars(question.c));
}

static void FindLinkedPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  for (const std::string& field : {question.a, question.b, question.c, question.d}) {
    found.Add(AfterLastBar(field));
    found.Add(BeforeFirstBar(field));
  }
}

static void FindMatchPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  for (const std::string& field : {question.a, question.b, question.c, question.d}) {
    found.Add(BeforeFirstBar(Chars::Trim(field)));
  }
}

static void Angles(const QuestionTexts& question, QuestionPictureNames& found) {
  for (const std::string& part : SplitAtBars(question.c)) found.Add(Chars::Trim(part) + "°");
}

static void FindScalesPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  for (const std::string& field : {question.a, question.b}) {
    std::vector<std::string> parts = SplitAtBars(field);
    if (parts.size() > 2) found.Add(parts[2].empty() ? "#DDAPPLE" : parts[2]);
  }
  found.AddAll(SplitAtBars(question.c));
}

static void FindMultipleScalesPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  for (const std::string& field : {question.a, question.b}) found.AddAll(SplitAtCommas(BeforeFirstBar(field)));
  found.AddAll(SplitAtBars(question.c));
}

static void FindSliderPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  std::string handle = "#ARROW";
  for (const std::string& part : SplitAtBars(question.a)) {
    if (part.contains('#')) handle = part;
  }
  found.AddAll({handle, question.c, question.d});
}

static void FindCounterPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  found.AddAll({BeforeFirstBar(question.c), AfterLastBar(question.c)});
}

static void FindSortingPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  for (const std::string& field : {question.a, question.b}) found.AddAll(SplitAtCommas(AfterLastBar(field)));
  FindCounterPictures(question, found);
}

static void FindTracingPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::string& word = BuildSettings::IsCurrentProduct(Constants::SPELL) ? question.question : question.a;
  if (word.contains('#')) return found.names.push_back(word);
  for (char32_t code : Chars::ToCodePoints(Chars::Part(word, 0, 6))) {
    std::string letter = Chars::FromCodePoint(code);
    found.names.insert(found.names.end(), {letter + "Form", letter + "Guide"});
    for (int stroke = 1; stroke <= 4 && Assets::Has(letter + "Complete" + std::to_string(stroke)); ++stroke) {
      found.names.push_back(letter + "Complete" + std::to_string(stroke));
    }
  }
}

static void FindPicturesInAllFields(const QuestionTexts& question, QuestionPictureNames& found) {
  found.AddAll({question.a, question.b, question.c, question.d});
}

using QuestionPictureRule = std::function<void(const QuestionTexts&, QuestionPictureNames&)>;

static const QuestionPictureRule& PictureRuleForStyle(const std::string& code) {
  using Q = const QuestionTexts&;
  using F = QuestionPictureNames&;
  static const std::map<std::string, QuestionPictureRule> rules = {
      {"chop", [](Q q, F found) { found.Add(q.a); }},
      {"jigsaw", [](Q q, F found) { found.Add(q.a); }},
      {"dd", FindDraggedPicture},
      {"dm", FindDraggedAndTargetPictures},
      {"ddmc", FindDraggedAndTargetPictures},
      {"linking", FindLinkedPictures},
      {"joining", FindLinkedPictures},
      {"match", FindMatchPictures},
      {"maze", [](Q q, F found) { found.AddAll(SplitAtBars(q.b)), found.AddAll(SplitAtBars(q.c)); }},
      {"mc", [](Q q, F found) { found.AddAll(SplitAtBars(q.a)); }},
      {"measureangle", Angles},
      {"measureruler", [](Q q, F found) { found.AddAll(SplitAtBars(q.c)); }},
      {"npop", [](Q q, F found) { found.AddItemsOfParts(q.a), found.AddItemsOfParts(q.b); }},
      {"scales", FindScalesPictures},
      {"scalesmultiple", FindMultipleScalesPictures},
      {"sliding", FindSliderPictures},
      {"sorting", FindSortingPictures},
      {"sortingcounter", FindCounterPictures},
      {"timer", [](Q q, F found) { found.AddAll(SplitAtCommas(q.a)), found.AddItemsOfParts(q.b); }},
      {"tracing", FindTracingPictures},
      {"ftrace", FindTracingPictures}};
  static const std::set<std::string> withoutPictures = {
      "add",       "anapw",      "anapwwe",  "anat",          "anatwe",        "clock",        "clockadd",
      "cursor",    "cursortype", "ddpv",     "dictation",     "eqn",           "grid",         "hiddencounter",
      "highlight", "insert",     "insertnl", "insertreplace", "inserttype",    "insertwe",     "joiningsentence",
      "lcwc",      "mazespell",  "mcpw",     "nladd",         "nlconsecutive", "nlsectioning", "nltap",
      "operation", "partwhole",  "prefix",   "pwsent",        "sectioning",    "suffix",       "svac",
      "syl",       "t/f",        "tenframe", "tenframebuild", "text",          "type",         "typete",
      "wpop",      "ws"};
  static const QuestionPictureRule none = [](Q, F) {}, whole = FindPicturesInAllFields;

  if (auto rule = rules.find(code); rule != rules.end()) return rule->second;
  return withoutPictures.contains(code) ? none : whole;
}

// --- The question as a whole

// Finds the last word that starts with "#": "Count the #apples and the #pears here" shows pears.
static void FindPictureInText(const QuestionTexts& question, QuestionPictureNames& found) {
  static const Pattern lastMarkedWord(".*(#.*?) .*");
  const std::string& text = BuildSettings::IsCurrentProduct(Constants::SPELL) ? question.d : question.question;
  if (text.contains('#')) found.Add(lastMarkedWord.Replace(text + " ", "$1"));
}

static void FindHintPicture(const QuestionTexts& question, QuestionPictureNames& found) {
  static const Pattern markedWord("#([a-zA-z0-9_]+)");
  if (auto match = markedWord.Find(question.hint)) found.names.push_back((*match)[1]);
}

std::vector<std::string> Util::GetImagesInQuestion(const QuestionTexts& question) {
  static const Pattern blanksAndDigits("[ 0-9]");
  std::string type = Culture::Invariant().Lower(question.question_type);

  QuestionPictureNames found;
  if (Chars::Trim(type) != "sliding") FindPictureInText(question, found);
  if (Chars::Trim(type) != "ws") FindHintPicture(question, found);
  PictureRuleForStyle(blanksAndDigits.Replace(type, ""))(question, found);
  return found.names;
}

std::optional<std::string> Util::GetImageNameFromString(const std::string& imageName) {
  if (!imageName.contains('#')) return std::nullopt;
  return Chars::Trim(Chars::ReplaceAll(imageName, "#", ""));
}
