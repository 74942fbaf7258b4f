#include <algorithm>
#include <map>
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

  // These functions skip texts without a "#".
  void AddIfPicture(const std::string& text) {
    if (auto name = Util::GetImageNameFromString(text)) names.push_back(*name);
  }
  void AddPicturesAmong(const std::vector<std::string>& texts) {
    for (const std::string& text : texts) AddIfPicture(text);
  }
  void AddPicturesInParts(const std::string& field) {
    for (const std::string& part : SplitAtBars(field)) AddPicturesAmong(SplitAtCommas(part));
  }
};

// --- The rules

static const std::string usualFruit = "#DDAPPLE";

static void FindFruitPicture(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::vector<std::string> countAndPicture = SplitAtBars(question.b);  // "5|#DDORANGE", or just "5" for apples
  const bool hasPicture = countAndPicture.size() > 1;
  found.AddIfPicture(hasPicture ? countAndPicture[1] : usualFruit);
}

static void FindFruitAndAnswerPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::string& answers = question.c;
  FindFruitPicture(question, found);
  found.AddPicturesAmong(SplitAtBars(answers));
}

static void FindLinkedPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  for (const std::string& pair : {question.a, question.b, question.c, question.d}) {  // "fox|#fox"
    found.AddIfPicture(AfterLastBar(pair));
    found.AddIfPicture(BeforeFirstBar(pair));
  }
}

static void FindMatchPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  for (const std::string& value : {question.a, question.b, question.c, question.d}) {
    found.AddIfPicture(BeforeFirstBar(Chars::Trim(value)));
  }
}

// Adds a degree sign to each answer, as the question style does.
static void FindAnglePictures(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::string& answers = question.c;
  for (const std::string& answer : SplitAtBars(answers)) found.AddIfPicture(Chars::Trim(answer) + "°");
}

static void FindScalesPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::string& answers = question.c;
  for (const std::string& side : {question.a, question.b}) {
    const std::vector<std::string> parts = SplitAtBars(side);  // weight, number and picture: "2|1|#apple"
    if (parts.size() < 3) continue;
    const std::string& picture = parts[2];
    found.AddIfPicture(picture.empty() ? usualFruit : picture);
  }
  found.AddPicturesAmong(SplitAtBars(answers));
}

static void FindMultipleScalesPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::string& answers = question.c;
  for (const std::string& side : {question.a, question.b}) {  // pictures and their weights: "#cat,#dog|2,3"
    found.AddPicturesAmong(SplitAtCommas(BeforeFirstBar(side)));
  }
  found.AddPicturesAmong(SplitAtBars(answers));
}

static void FindSliderPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::string& startAndHandle = question.a;  // "0|#car", or just "0" for the usual handle
  const std::string& leftEnd = question.c;
  const std::string& rightEnd = question.d;
  std::string handle = "#ARROW";
  for (const std::string& part : SplitAtBars(startAndHandle)) {
    if (part.contains('#')) handle = part;
  }
  found.AddPicturesAmong({handle, leftEnd, rightEnd});
}

static void FindBoxLabelPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::string& labels = question.c;  // "#cat|#dog"
  found.AddPicturesAmong({BeforeFirstBar(labels), AfterLastBar(labels)});
}

static void FindSortingPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  for (const std::string& box : {question.a, question.b}) {  // a label and its values: "Food|#apple,#cake"
    found.AddPicturesAmong(SplitAtCommas(AfterLastBar(box)));
  }
  FindBoxLabelPictures(question, found);
}

static void FindTracingPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  constexpr int maxLetters = 6, maxStrokes = 4;
  const std::string& word = BuildSettings::IsCurrentProduct(Constants::SPELL) ? question.question : question.a;
  const bool isPicture = word.contains('#');
  if (isPicture) return found.names.push_back(word);  // the style refuses to show this, so the "#" can stay

  for (char32_t code : Chars::ToCodePoints(Chars::Part(word, 0, maxLetters))) {
    const std::string letter = Chars::FromCodePoint(code);
    found.names.push_back(letter + "Form");
    found.names.push_back(letter + "Guide");
    for (int stroke = 1; stroke <= maxStrokes; ++stroke) {
      const std::string strokePicture = letter + "Complete" + std::to_string(stroke);
      if (!Assets::Has(strokePicture)) break;
      found.names.push_back(strokePicture);
    }
  }
}

static void FindPicturesInAllFields(const QuestionTexts& question, QuestionPictureNames& found) {
  found.AddPicturesAmong({question.a, question.b, question.c, question.d});
}

static void FindMazePictures(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::string& valuesOnPath = question.b;
  const std::string& otherValues = question.c;
  found.AddPicturesAmong(SplitAtBars(valuesOnPath));
  found.AddPicturesAmong(SplitAtBars(otherValues));
}

static void FindPopPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::string& rightTiles = question.a;  // "#cat,#dog|#hen", with two pictures on the first tile
  const std::string& wrongTiles = question.b;
  found.AddPicturesInParts(rightTiles);
  found.AddPicturesInParts(wrongTiles);
}

static void FindTimerPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::string& thingsToRemember = question.a;  // "#cat,#dog"
  const std::string& options = question.b;           // "#cat,#dog|#cat,#pig"
  found.AddPicturesAmong(SplitAtCommas(thingsToRemember));
  found.AddPicturesInParts(options);
}

static void FindPictureInFirstField(const QuestionTexts& question, QuestionPictureNames& found) {
  found.AddIfPicture(question.a);
}

static void FindChoicePictures(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::string& answers = question.a;
  found.AddPicturesAmong(SplitAtBars(answers));
}

static void FindRulerPictures(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::string& answers = question.c;
  found.AddPicturesAmong(SplitAtBars(answers));
}

using QuestionPictureRule = void (*)(const QuestionTexts&, QuestionPictureNames&);
static const std::map<std::string, QuestionPictureRule> pictureRulesByStyle = {
    {"chop", FindPictureInFirstField},
    {"jigsaw", FindPictureInFirstField},
    {"dd", FindFruitPicture},
    {"dm", FindFruitAndAnswerPictures},
    {"ddmc", FindFruitAndAnswerPictures},
    {"linking", FindLinkedPictures},
    {"joining", FindLinkedPictures},
    {"match", FindMatchPictures},
    {"maze", FindMazePictures},
    {"mc", FindChoicePictures},
    {"measureangle", FindAnglePictures},
    {"measureruler", FindRulerPictures},
    {"npop", FindPopPictures},
    {"scales", FindScalesPictures},
    {"scalesmultiple", FindMultipleScalesPictures},
    {"sliding", FindSliderPictures},
    {"sorting", FindSortingPictures},
    {"sortingcounter", FindBoxLabelPictures},
    {"timer", FindTimerPictures},
    {"tracing", FindTracingPictures},
    {"ftrace", FindTracingPictures}};

static const std::set<std::string> stylesWithoutPictures = {
    "add",       "anapw",      "anapwwe",  "anat",          "anatwe",        "clock",        "clockadd",
    "cursor",    "cursortype", "ddpv",     "dictation",     "eqn",           "grid",         "hiddencounter",
    "highlight", "insert",     "insertnl", "insertreplace", "inserttype",    "insertwe",     "joiningsentence",
    "lcwc",      "mazespell",  "mcpw",     "nladd",         "nlconsecutive", "nlsectioning", "nltap",
    "operation", "partwhole",  "prefix",   "pwsent",        "sectioning",    "suffix",       "svac",
    "syl",       "t/f",        "tenframe", "tenframebuild", "text",          "type",         "typete",
    "wpop",      "ws"};

// In styles that aren't listed above, a picture can be in any field.
static void FindPicturesOfStyle(const std::string& styleCode, const QuestionTexts& question,
                                QuestionPictureNames& found) {
  const auto rule = pictureRulesByStyle.find(styleCode);
  if (rule != pictureRulesByStyle.end()) rule->second(question, found);
  else if (!stylesWithoutPictures.contains(styleCode)) FindPicturesInAllFields(question, found);
}

// --- The question as a whole

// Finds the last word that starts with "#": "Count the #apples and the #pears here" shows pears.
static void FindPictureInText(const QuestionTexts& question, QuestionPictureNames& found) {
  const std::string& text = BuildSettings::IsCurrentProduct(Constants::SPELL) ? question.d : question.question;
  const size_t start = text.rfind('#');
  if (start == text.npos) return;
  const size_t end = std::min(text.find(' ', start), text.size());
  found.AddIfPicture(text.substr(start, end - start));
}

static void FindHintPicture(const QuestionTexts& question, QuestionPictureNames& found) {
  static const Pattern markedWord(R"(#([a-zA-Z0-9_^`\[\]\\]+))");
  const auto match = markedWord.Find(question.hint);
  if (match) found.names.push_back((*match)[1]);
}

std::string Util::StyleCodeOf(const std::string& questionType) {
  std::string code = Culture::Invariant().Lower(questionType);
  std::erase_if(code, [](char letter) { return letter == ' ' || (letter >= '0' && letter <= '9'); });
  return code;
}

std::vector<std::string> Util::GetImagesInQuestion(const QuestionTexts& question) {
  const std::string styleCode = StyleCodeOf(question.question_type);
  const bool namesScaleInText = styleCode == "sliding";  // such as "#QUARTERS", which isn't a picture
  const bool showsHintInGrid = styleCode == "ws";        // instead of the question's hint
  QuestionPictureNames found;
  if (!namesScaleInText) FindPictureInText(question, found);
  if (!showsHintInGrid) FindHintPicture(question, found);
  FindPicturesOfStyle(styleCode, question, found);
  return found.names;
}

std::optional<std::string> Util::GetImageNameFromString(const std::string& imageName) {
  if (!imageName.contains('#')) return std::nullopt;
  return Chars::Trim(Chars::ReplaceAll(imageName, "#", ""));
}
