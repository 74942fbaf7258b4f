// Spreads the lines of a paged lesson over pages, and finds the clips and pictures that its document needs.
#include <span>

#include "PagedPage.h"
#include "Stories.h"
#include "concepts/SpeechKeys.h"
#include "tools/content/lessons/LessonForms.h"

namespace lessons::paged {

namespace {

using PageLines = std::span<const WordLine>;

constexpr int maxFontSize = 64;
constexpr int minFontSize = 44;

bool IsAmong(const WordLine& line, std::initializer_list<std::string_view> words) {
  return std::ranges::count(words, line.word);
}
bool IsTask(const WordLine& line) { return IsAmong(line, {"choice", "gap", "order", "join", "numbers"}); }
bool IsStory(const WordLine& line) { return line.word == "story"; }

// "your turn" and "challenge" are headings in scrolling lessons. Here, they only begin a page, because the pages of a
// paged lesson have no sections.
bool IsPageBreak(const WordLine& line) { return IsAmong(line, {"---", "your turn", "challenge"}); }

// Returns groups of lines that the writer wants on the same page.
std::vector<std::vector<WordLine>> WishedPages(const Lesson& lesson) {
  std::vector<std::vector<WordLine>> pages(1);
  bool hasStory = false;
  for (const LessonLine& written : lesson.lines) {
    const WordLine line = Words<PagedPage>::All().examples.Cut(written);
    if (hasStory && !IsStory(line))
      line.place.Fail("nothing can follow the story, because it is the last page", "story: The end.");

    const bool isBreak = IsPageBreak(line);
    const bool isSecondTask = IsTask(line) && std::ranges::any_of(pages.back(), IsTask);
    const bool beginsStory = IsStory(line) && !hasStory;
    if (isBreak || isSecondTask || beginsStory) pages.emplace_back();

    const bool hasIndented = !line.indented.empty() || !line.settings.empty();
    if (isBreak && hasIndented) line.place.Fail("nothing can be indented below this line", "---");
    if (!isBreak) pages.back().push_back(line);
    hasStory = IsStory(line);
  }
  std::erase_if(pages, [](const auto& page) { return page.empty(); });
  if (pages.empty()) lesson.place.Fail("this lesson is empty", "A *magic e* at the end is silent.");
  return pages;
}

// Makes a page of all the lines, in the largest font size that fits. Returns null if no size does.
std::optional<PagedPage> LayOut(PageLines lines, CurriculumProduct product, int tagsBefore) {
  for (int size = maxFontSize; size >= minFontSize; size -= 4) {
    PagedPage page(product, size, tagsBefore);
    for (const WordLine& line : lines) page.AddLine(line);
    if (page.Fits()) return page;
  }
  return {};
}

// Makes a page of as many lines as fit, and removes them from `lines`.
PagedPage FillPage(PageLines& lines, CurriculumProduct product, int tagsBefore) {
  for (size_t count = lines.size(); count > 0; --count) {
    if (std::optional<PagedPage> page = LayOut(lines.first(count), product, tagsBefore)) {
      lines = lines.subspan(count);
      return std::move(*page);
    }
    if (IsStory(lines[0])) lines.back().place.Fail("the story is too long for one page", "story: Tom lost his hat.");
  }
  lines[0].place.Fail("this is too much for one page", "choice: Which is right? | made | mayd");
}

void WishSpeech(const std::string& spokenText, CurriculumProduct product, LessonAssets& assets) {
  constexpr std::string_view soundPrefix = "@Audio/";
  for (const std::string& part : ConceptAudio::ProcessValue(spokenText)) {
    if (part.starts_with(soundPrefix)) {
      const std::string sound = part.substr(soundPrefix.size());
      assets.sounds["Audio/" + sound] = sound;              // where events look
      assets.sounds["CEA/" + SmallLetters(sound)] = sound;  // where texts look, as for their clips
    } else if (const auto key = ConceptAudio::AudioKeyForProduct(part, "eng", int(product))) {
      assets.clips["CEA/" + *key] = part;
    }
  }
}

// Reads the finished document, so that changes made by "set" lines count, too.
void WishAssets(const Explanation& document, CurriculumProduct product, LessonAssets& assets) {
  for (const CEEvent& event : document.events) WishSpeech(event.spokenText, product, assets);
  for (const ACDPage& page : document.pages) {
    for (const ACDText& text : page.texts)
      WishSpeech(text.spokenText.empty() ? text.text : text.spokenText, product, assets);
    for (const ACDFraction& fraction : page.fractions) WishSpeech(fraction.spokenText, product, assets);
    for (const ACDImage& image : page.images) {
      WishSpeech(image.spokenText, product, assets);
      assets.pictures["CE/" + SmallLetters(image.sprite)] = image.sprite;
    }
  }
}

MadeLesson MakePagedLesson(const Lesson& lesson) {
  Explanation document;
  int tags = 0;
  for (const std::vector<WordLine>& wished : WishedPages(lesson)) {
    PageLines lines = wished;
    while (!lines.empty()) {
      PagedPage page = FillPage(lines, lesson.product, tags);
      page.Finish();
      tags = page.tags;
      document.pages.push_back(std::move(page.record));
      std::ranges::move(page.events, std::back_inserter(document.events));
    }
  }

  MadeLesson made;
  WishAssets(document, lesson.product, made);
  made.document = WithoutDefaults(document);
  return made;
}
LESSON_FORM("paged", MakePagedLesson)

}  // namespace

void CheckStories(const LessonConcepts& concepts, const std::vector<Lesson>& lessons) {
  auto endsWithStory = [](const Lesson& lesson) {
    return lesson.form == "paged" && !lesson.lines.empty() &&
           IsStory(Words<PagedPage>::All().examples.Cut(lesson.lines.back()));
  };
  Problems problems;
  for (const auto& [id, taught] : concepts) {
    if (taught.storyQuestion.empty()) continue;
    const auto lesson = std::ranges::find(lessons, id, &Lesson::id);
    if (lesson == lessons.end() || !endsWithStory(*lesson))
      problems.Add(taught.storyQuestion,
                   "the concept's lesson must be paged, and end with a line such as: story: Tom lost his hat.");
  }
  problems.ThrowIfAny();
}

}  // namespace lessons::paged
