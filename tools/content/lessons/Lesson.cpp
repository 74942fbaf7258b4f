#include "Lesson.h"

#include <fmt/format.h>

#include <algorithm>

#include "LessonMarks.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"

namespace lessons {

namespace {

const char* const headExample = "lesson 1070";

std::string YearTag(int schoolYear) {
  if (schoolYear <= 0) return "EYFS";
  if (schoolYear <= 6) return fmt::format("Y{}", schoolYear);
  return "KS3";
}

CurriculumProduct SampleProduct(const Place& place, const std::string& name) {
  if (name == "maths") return CurriculumProduct::Maths;
  if (name == "english") return CurriculumProduct::English;
  if (name == "spelling") return CurriculumProduct::Spelling;
  place.Fail("a sample must be for maths, english or spelling", "sample arrays, maths: Rows of dots");
}

void AddIndented(const Place& place, const std::string& text, LessonLine& line) {
  static const Pattern setting(R"(^set (?:([a-z]+) )?(?:(\d{1,3}) )?(\w+) ?: ?(.*)$)", Pattern::IgnoreCase);
  static const Pattern named(R"(^([a-z]+) ?: ?(.*)$)", Pattern::IgnoreCase);
  if (auto found = setting.Find(text)) {
    const std::string target = SmallLetters((*found)[1]);
    const std::string numberText = (*found)[2];
    const int number = numberText.empty() ? 0 : std::stoi(numberText);
    line.settings.push_back({place, target, number, /*key=*/(*found)[3], /*value=*/(*found)[4]});
  } else if (auto found = named.Find(text)) {
    line.indented.push_back({place, SmallLetters((*found)[1]), (*found)[2], text});
  } else {
    line.indented.push_back({place, "", text, text});
  }
}

}  // namespace

void Place::Fail(std::string_view problem, std::string_view example) const {
  throw ContentError(fmt::format("{}: {}. Example of a correct line: {}", Name(), problem, example));
}

std::vector<std::string> LessonLine::Below(std::string_view word) const {
  std::vector<std::string> texts;
  for (const IndentedLine& line : indented) {
    if (line.word == word) texts.push_back(line.text);
  }
  return texts;
}

std::string LessonLine::Spoken(const std::string& text) const {
  const auto said = Below("say");
  return SpokenLessonText(said.empty() ? text : Chars::Join(said, " "));
}

void LessonLine::AllowBelow(std::initializer_list<std::string_view> words) const {
  for (const IndentedLine& line : indented) {
    if (std::ranges::find(words, line.word) != words.end()) continue;
    line.place.Fail(fmt::format("\"{}\" cannot be indented below this line", line.whole), "  say: Three times four.");
  }
}

void LessonReader::Read(const SourceLines& lines) {
  hasHead = false;
  ReadLines(lines, [&](const SourceLine& line) { ReadLine(line); });
}

void LessonReader::ReadLine(const SourceLine& line) {
  static const Pattern blanks(R"([ \t]{2,}|\t)");
  const Place place{line.file, line.number};
  const std::string text = blanks.Replace(line.text, " ");
  if (!line.indented) {
    const bool wasHead = TryReadHead(place, text);
    if (wasHead) return;
  }
  if (!hasHead) place.Fail("a lesson must begin with its heading", headExample);

  auto& lines = lessons.back().lines;
  if (!line.indented) lines.push_back({place, text});
  else if (!lines.empty()) AddIndented(place, text, lines.back());
  else
    place.Fail("an indented line must come below a line of the lesson, not below its heading",
               "An *array* is a set of equal rows.");
}

bool LessonReader::TryReadHead(const Place& place, const std::string& line) {
  static const Pattern ofConcept(R"(^lesson (\d{1,8})( ?, ?paged)?$)", Pattern::IgnoreCase);
  static const Pattern sample(R"(^sample ([a-z][\w-]*) ?, ?([a-z]+)( ?, ?paged)? ?: ?(.+)$)", Pattern::IgnoreCase);
  // Any other line that begins like a heading has a mistake. "Lesson 5 was fun." is a sentence, because of its capital
  // and its full stop.
  static const Pattern mistyped(R"(^lesson\b|^Lesson \d+\b[^.!?]*$|^sample \S+,)");
  if (const auto found = ofConcept.Find(line)) {
    const int id = std::stoi((*found)[1]);
    const bool isPaged = !(*found)[2].empty();
    Begin(LessonOfConcept(place, id), isPaged);
    return true;
  }
  if (const auto found = sample.Find(line)) {
    Lesson lesson{.place = place, .id = nextSampleId++, .name = (*found)[1], .title = (*found)[4]};
    lesson.product = SampleProduct(place, SmallLetters((*found)[2]));
    const bool isPaged = !(*found)[3].empty();
    Begin(std::move(lesson), isPaged);
    return true;
  }
  if (mistyped.IsFoundIn(line))
    place.Fail("cannot read this heading", "\"lesson 1070\" or \"sample arrays, maths: Rows of dots\"");
  return false;
}

Lesson LessonReader::LessonOfConcept(const Place& place, int id) const {
  const auto found = concepts.find(id);
  if (found == concepts.end()) place.Fail(fmt::format("there is no concept {} with questions", id), headExample);
  const LessonConcept& taught = found->second;
  if (taught.product == CurriculumProduct::Tables) place.Fail("times tables have no lessons", headExample);
  return {place, id, std::to_string(id), taught.title, taught.product, YearTag(taught.schoolYear)};
}

void LessonReader::Begin(Lesson lesson, bool paged) {
  auto same = std::ranges::find(lessons, lesson.name, &Lesson::name);
  if (same != lessons.end()) {
    lesson.place.Fail(fmt::format("lesson {} is already in {}", lesson.name, same->place.Name()), headExample);
  }
  lesson.form = paged || lesson.product == CurriculumProduct::Spelling ? "paged" : "scrolling";
  lessons.push_back(std::move(lesson));
  hasHead = true;
}

std::vector<std::string> SplitAt(std::string_view text, std::string_view separator) {
  std::vector<std::string> fields = Chars::Split(text, separator);
  for (std::string& field : fields) field = Chars::Trim(field);
  return fields;
}

std::string SmallLetters(std::string text) {
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
  return text;
}

}  // namespace lessons
