#include "Tasks.h"

#include <set>

#include "Cells.h"
#include "engine/values/Chars.h"
#include "tools/content/lessons/LessonMarks.h"

namespace lessons::paged {

void AddQuestion(const WordLine& line, PagedPage& page) {
  AddSentence(page, line.fields[0], line.Spoken(line.fields[0]));
}

Texts AnswersOf(const WordLine& line) { return {line.fields.begin() + 1, line.fields.end()}; }

void NeedDifferent(const Texts& texts) {
  if (std::set(texts.begin(), texts.end()).size() < texts.size()) throw std::runtime_error("two of these are the same");
}

std::string PlainLabel(const std::string& written) {
  if (!SplitPicture(written).picture.empty()) throw std::runtime_error("pictures can't be used here, but emoji can");
  return Shown(WithoutBold(written));
}

static std::string SpokenBelow(const WordLine& line, std::string_view word) {
  return SpokenLessonText(Chars::Join(line.Below(word), " "));
}

std::string AddMistake(const WordLine& line, PagedPage& page, const std::string& number) {
  const std::string tag = "incorrect" + number;
  page.AddEvent({.markIncorrect = true, .eventTag = tag, .spokenText = SpokenBelow(line, "hint")});
  return tag;
}

std::string AddStar(const WordLine& line, PagedPage& page, const std::string& number, const std::string& shownTag) {
  const std::string tag = "star" + number;
  const std::string sounds = SoundsOf(line);
  if (!sounds.empty()) page.AddEvent({.eventTag = tag, .spokenText = sounds});
  const auto event = page.AddEvent(
      {.earnStar = true, .eventTag = tag, .showElementTag = shownTag, .spokenText = SpokenBelow(line, "yes")});
  const bool isFirstOfLine = !page.targets.event;
  if (isFirstOfLine) page.targets.event = event;  // "set event" lines change this one
  return tag;
}

}  // namespace lessons::paged
