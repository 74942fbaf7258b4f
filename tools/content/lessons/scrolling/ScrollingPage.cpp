#include "ScrollingPage.h"

#include <fmt/format.h>

#include <algorithm>

#include "Hints.h"
#include "concepts/SpeechKeys.h"
#include "concepts/scrolling/HintSteps.h"
#include "tools/content/SoundMarks.h"
#include "tools/content/lessons/RecordKeys.h"

namespace lessons::scrolling {

namespace {

using namespace PageMetrics;

constexpr int padding = 16;  // above and below the elements of a layout

const Words<ScrollingPage>& AllWords() { return Words<ScrollingPage>::All(); }

std::string WithoutPrefix(const std::string& text, std::string_view prefix) {
  return text.starts_with(prefix) ? text.substr(prefix.size()) : text;
}

// Returns true if the line begins with a known word, such as "choice:" or "show clock:".
bool BeginsWithWord(const std::string& line) {
  const size_t colon = line.find(':');
  if (colon == line.npos) return false;
  const std::string word = SmallLetters(Chars::Trim(line.substr(0, colon)));
  return AllWords().examples.byWord.contains(WithoutPrefix(word, "show "));
}

// With a capital, the prefix must be before a known word: "Show your work." is a sentence.
bool HasPrefix(const LessonLine& line, const std::string& prefix, bool alsoBeforeText) {
  if (!SmallLetters(line.whole).starts_with(prefix + " ")) return false;
  const bool isBeforeText = alsoBeforeText && line.whole.starts_with(prefix);
  return isBeforeText || BeginsWithWord(line.whole.substr(prefix.size() + 1));
}

bool IsBeside(const LessonLine& line) { return HasPrefix(line, "beside", /*alsoBeforeText=*/true); }
bool IsShowLine(const LessonLine& line) { return HasPrefix(line, "show", /*alsoBeforeText=*/false); }
void RemoveFirstWord(LessonLine& line) { line.whole.erase(0, line.whole.find(' ') + 1); }

CDLayout Section(const std::string& section) { return {.type = "section", .section = section}; }

int HeightOf(const CDLayout& layout) { return layout.type == "section" ? sectionHeight : layout.height; }

// Each page of a hint shows two steps, with one speaker button for both.
void NoteHint(LessonAssets& assets, const std::vector<HintStep>& steps, const Place& place, CurriculumProduct product) {
  for (size_t first = 0; first < steps.size(); first += 2) {
    std::vector<std::string> spoken;
    for (size_t i = first; i < std::min(first + 2, steps.size()); i++) {
      if (steps[i].kind == "text") spoken.push_back(steps[i].speech);
      if (steps[i].kind == "image") AddPicture(assets, steps[i].content, place);
    }
    AddSpeech(assets, Chars::Join(spoken, ", "), product);
  }
}

void SetOnFrame(CDLayout& layout, const Setting& setting) {
  auto& frames = layout.tableCellFrames.empty() ? layout.frames : layout.tableCellFrames;
  if (setting.number < 1 || setting.number > int(frames.size()))
    setting.place.Fail(fmt::format("this line only has frames 1 to {}", frames.size()),
                       "  set frame 1 lockInPosition: yes");
  CDFrame& frame = frames[setting.number - 1];
  if (frame.elements.empty()) return Set(frame, setting);
  const bool isKeyOfFrame = TrySet(frame, setting);
  if (!isKeyOfFrame) Set(frame.elements.back(), setting);
}

MadeLesson MakeScrollingLesson(const Lesson& lesson) { return ScrollingPage(lesson).Make(); }
LESSON_FORM("scrolling", MakeScrollingLesson)

}  // namespace

MadeLesson ScrollingPage::Make() {
  data = {.title = lesson.title, .spokenTitle = SpokenLessonText(lesson.title), .id = std::to_string(lesson.id)};
  if (!lesson.yearTag.empty()) data.tags = {lesson.yearTag};
  data.layouts = {Section("letsLearn")};

  Problems problems;
  const auto& lines = lesson.lines;
  for (size_t i = 0; i < lines.size(); i++) {
    const bool nextIsBeside = i + 1 < lines.size() && IsBeside(lines[i + 1]);
    problems.Try(lines[i].place.Name(), [&] { AddLine(lines[i], nextIsBeside); });
  }
  problems.ThrowIfAny();
  NeedAllLit();

  // A section only ends where the next one begins, so add an empty one at the end. Without it, the last tasks wouldn't
  // count, and the page wouldn't stop at them.
  data.layouts.push_back(Section("break"));
  const bool hasWrittenHighlights = data.highlights.has_value();  // in a "set lesson highlights" line
  if (!litLines.empty() && !hasWrittenHighlights) data.highlights = Highlights();
  const std::string& spokenTitle = Chars::IsBlank(data.spokenTitle) ? data.title : data.spokenTitle;
  AddSpeech(made, spokenTitle, lesson.product);
  made.document = WithoutDefaults(data);
  return std::move(made);
}

void ScrollingPage::AddLine(LessonLine written, bool nextIsBeside) {
  // Here, the members still describe the previous line.
  const bool isPreviousOnLeft = inColumn && !isBeside && data.layouts.back().type == "twoColumn";

  isBeside = IsBeside(written);
  if (isBeside) RemoveFirstWord(written);
  isShown = IsShowLine(written);
  if (isShown) RemoveFirstWord(written);
  inColumn = isBeside || nextIsBeside;
  question = {};
  if (isBeside && !isPreviousOnLeft)
    written.place.Fail("the line before \"beside\" must fit in a column", "beside 3 rows of 4 make 12.");

  const size_t firstLayout = isBeside ? data.layouts.size() - 1 : data.layouts.size();
  AllWords().Add(AllWords().examples.Cut(written), *this);
  NoteAssets(written.place, firstLayout);
}

TextLook ScrollingPage::Look(const WordLine& line, const std::string& text, const char* textType) const {
  TextLook look{Width(), textType, 0, line.Spoken(text)};
  // SetOnElement sets these keys later, but the text's size already depends on them.
  for (const Setting& setting : line.settings) {
    if (!setting.IsForMainRecord()) continue;
    if (setting.key == "textType" && FontSize(setting.value)) look.textType = setting.value;
    if (setting.key == "fontStyle") look.fontStyle = keys::ReadNumber(setting.value, setting, true);
  }
  return look;
}

std::vector<std::string> ScrollingPage::Ask(const WordLine& line, size_t least, size_t most) {
  if (isShown) {
    const bool needsNothing = most == 0 && line.text.empty();
    if (needsNothing) return {};
    line.NeedFields(least, most);
    return line.fields;
  }

  line.NeedFields(least + 1, most + 1);
  const std::string& written = line.fields[0];
  const std::string text = ReplaceSoundMarks(written, "\"$1\"");  // in quotes, because the whole text is bold
  const bool isLarge = !inColumn && IsBareSum(text);
  const char* const textType = isLarge ? "XL: 60px" : "M: 40px";
  const int fontStyle = isLarge ? 0 : CDElement::Bold;
  question = TextBlock(text, {Width(), textType, fontStyle, line.Spoken(written)});
  return {line.fields.begin() + 1, line.fields.end()};
}

void ScrollingPage::AddText(const WordLine& line, Block block, const std::string& layoutType) {
  Need(!isShown, "only a model can be shown");
  line.AllowBelow({"say"});
  SetOnElement(line, block.Main(), nullptr);
  Place(line, std::move(block), {.type = layoutType});
}

void ScrollingPage::AddInput(const WordLine& line, Block block, Check check) {
  Need(!isShown, "only a model can be shown");
  line.AllowBelow({"say", "hint"});
  AddHints(line, block.Main());
  SetOnElement(line, block.Main(), check);
  AddAnswer(block.Main(), {{block.elements}});
  Place(line, std::move(block), {.type = "custom"});
}

void ScrollingPage::AddModel(const WordLine& line, CDElement model, Check check, CDLayout own) {
  if (own.tableCellFrames.empty()) line.AllowBelow({"say", "hint"});
  if (isShown) model.isStatic = true;
  model.ungraded = model.isStatic;
  AddHints(line, model);
  SetOnElement(line, model, check);
  AddAnswer(model, own.tableCellFrames);
  Place(line, {{model}}, std::move(own));
}

void ScrollingPage::AddLayout(const WordLine& line, CDLayout layout) {
  Need(!isShown, "only a model can be shown");
  Need(!inColumn, "this needs the whole width, so it can't be beside another line");
  Need(line.Below("hint").empty(), "this task has no hint button, so put the help in a sentence above it");
  line.AllowBelow({"say"});
  PlaceQuestion();
  data.layouts.push_back(std::move(layout));
  SetOnPage(line, true);
  if (data.layouts.back().type != "section") return LightLastLine();
  NeedAllLit();
  pointInSection.reset();
}

void ScrollingPage::PlaceQuestion() {
  if (question.elements.empty()) return;
  data.layouts.push_back({.type = "title", .frames = {{question.elements}}, .height = question.Height() + 2 * padding});
}

// Returns the line's own layout, or the row with two columns that it shares with its neighbour.
CDLayout& ScrollingPage::LayoutFor(CDLayout own) {
  if (isBeside) return data.layouts.back();
  data.layouts.push_back(inColumn ? CDLayout{.type = "twoColumn"} : std::move(own));
  return data.layouts.back();
}

void ScrollingPage::Place(const WordLine& line, Block block, CDLayout layout) {
  const bool fitsColumn = (layout.type == "custom" || layout.type == "title") && block.Width() <= columnWidth + 1;
  Need(!inColumn || fitsColumn, "this needs the whole width, so it can't be beside another line");
  Need(block.Width() <= pageWidth + 1, "this is wider than the page");
  if (inColumn) block = Stacked(question, block, gutter);
  else PlaceQuestion();

  CDLayout& placed = LayoutFor(std::move(layout));
  const int paddingOfLayout = placed.type == "wordProblem" ? 3 * padding : padding;
  placed.frames.push_back({block.elements});
  placed.height = std::max(placed.height, block.Height() + 2 * paddingOfLayout);

  // In documents, a row with two diagrams has a type of its own, although the page shows it in the same way.
  const auto isDiagram = [](const CDFrame& frame) { return frame.elements.back().type == "fractionDiagram"; };
  if (isBeside && std::ranges::all_of(placed.frames, isDiagram)) placed.type = "fractionDiagram";
  SetOnPage(line, false);
  LightLastLine();
}

void ScrollingPage::SetOnElement(const WordLine& line, CDElement& element, Check check) {
  for (const Setting& setting : line.settings) {
    if (setting.IsForMainRecord()) Set(element, setting);
  }
  if (check) check(element);
}

void ScrollingPage::SetOnPage(const WordLine& line, bool layoutIsMain) {
  for (const Setting& setting : line.settings) {
    const bool isForMainRecord = setting.IsForMainRecord();
    if (setting.target == "layout" || (isForMainRecord && layoutIsMain)) Set(data.layouts.back(), setting);
    else if (setting.target == "frame") SetOnFrame(data.layouts.back(), setting);
    else if (setting.target == "lesson") Set(data, setting);
    else if (!isForMainRecord)
      setting.place.Fail("\"set\" must be followed by a key, layout, frame or lesson", "  set layout height: 300");
  }
}

// A phrase highlights all rectangles of its colour in its section, so there can only be one "point" per section.
void ScrollingPage::LightNextLines(const WordLine& line, std::vector<std::string> colours) {
  Need(!pointInSection, "a section can only have one \"point\": put this one after \"your turn\" or \"challenge\"");
  pointInSection = line.place;
  coloursToLight = std::move(colours);
}

void ScrollingPage::LightLastLine() {
  const CDLayout& layout = data.layouts.back();
  if (coloursToLight.empty() || layout.frames.empty()) return;
  litLines.push_back(
      {.layoutIndex = data.layouts.size() - 1, .isInRightColumn = isBeside, .colour = coloursToLight.front()});
  coloursToLight.erase(coloursToLight.begin());
}

void ScrollingPage::NeedAllLit() const {
  if (coloursToLight.empty()) return;
  pointInSection->Fail("each phrase needs a line below it to light up", "point: 43 has 4 tens. | tens");
}

// Returns a rectangle for each line that lights up. x and y are the position of its centre, from the middle of the
// page's top edge.
std::vector<CDHighlight> ScrollingPage::Highlights() const {
  constexpr int columnOffset = (columnWidth + gutter) / 2;
  std::vector<CDHighlight> highlights;
  for (const LitLine& line : litLines) {
    int top = spacing;
    for (size_t i = 0; i < line.layoutIndex; i++) top += HeightOf(data.layouts[i]) + spacing;

    const CDLayout& layout = data.layouts[line.layoutIndex];
    const bool hasColumns = layout.type == "twoColumn" || layout.type == "fractionDiagram";
    const int xInColumns = line.isInRightColumn ? columnOffset : -columnOffset;
    highlights.push_back({.height = layout.height,
                          .width = hasColumns ? columnWidth : pageWidth,
                          .x = hasColumns ? xInColumns : 0,
                          .y = -top - layout.height / 2,
                          .color = line.colour});
  }
  return highlights;
}

void ScrollingPage::NoteAssets(const CDElement& element, const lessons::Place& place) {
  if (!element.hideSpeaker) AddSpeech(made, element.spokenText, lesson.product);
  if (element.type == "image") AddPicture(made, element.imageName, place);
  for (const std::string& counter : {element.tileCounterImageName, element.unsortedCounterImageName,
                                     element.startingCounterImageName, element.surplusCounterImageName})
    AddPicture(made, counter, place);
  // With the answer, the last page of the hint says more, so it needs another clip.
  for (const bool withAnswer : {false, true}) NoteHint(made, HintStepsOf(element, withAnswer), place, lesson.product);
}

void ScrollingPage::NoteAssets(const lessons::Place& place, size_t firstLayout) {
  for (size_t i = firstLayout; i < data.layouts.size(); i++) {
    for (const std::vector<CDFrame>* frames : {&data.layouts[i].frames, &data.layouts[i].tableCellFrames}) {
      for (const CDFrame& frame : *frames)
        for (const CDElement& element : frame.elements) NoteAssets(element, place);
    }
  }
}

void Need(bool holds, std::string_view problem) {
  if (!holds) throw std::runtime_error(std::string(problem));
}

void NeedBetween(std::string_view what, int value, int least, int most) {
  if (value < least || value > most)
    throw std::runtime_error(fmt::format("{}: expected {} to {}, not {}", what, least, most, value));
}

void AddSpeech(LessonAssets& assets, const std::string& spoken, CurriculumProduct product) {
  if (auto key = ConceptAudio::AudioKeyForProduct(spoken, "eng", int(product)))
    assets.clips["CEA/KelvraCreator/" + *key] = spoken;
}

void AddPicture(LessonAssets& assets, const std::string& name, const lessons::Place& place) {
  if (name.empty() || name == redCounter || name == yellowCounter) return;
  assets.pictures["Scrolling/" + name] = name;
  assets.picturePlaces.emplace(name, place);
}

}  // namespace lessons::scrolling
