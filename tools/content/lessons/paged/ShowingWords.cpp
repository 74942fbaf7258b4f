// Words of a paged lesson that show something, but don't earn a star.
#include "Cells.h"
#include "tools/content/lessons/LessonMarks.h"

namespace lessons::paged {

namespace {

void AddText(const WordLine& line, PagedPage& page) {
  line.AllowBelow({"say", "sound"});
  page.targets.main = AddSentence(page, line.text, SpokenLine(line, line.text));
}
LESSON_TEXT(PagedPage, AddText)

void AddTitle(const WordLine& line, PagedPage& page) {
  line.NeedFields(1, 1);
  line.AllowBelow({"say", "sound"});
  const int fontSize = page.fontSize + 16;
  const std::string shown = "<b>" + Shown(WithoutBold(line.text)) + "</b>";
  const Slot slot = page.Take(SizeOfText(shown, fontSize, textWidth));
  ACDText title = TextIn(slot, shown, fontSize, {SpokenLine(line, line.text)});
  title.color = page.DarkColour();
  page.targets.main = page.Add(&ACDPage::texts, title);
}
LESSON_WORD(PagedPage, AddTitle, "title: Magic e")

// Each part of a line has its own speech. With a "say:", the first part says that, and the others are silent.
class Voices {
 public:
  explicit Voices(const WordLine& line) : line(line) { line.AllowBelow({"say", "sound"}); }

  Voice Next(const std::string& written) {
    const bool wasFirst = isFirst;
    isFirst = false;
    if (wasFirst) return {SpokenLine(line, written)};
    const bool hasSay = !line.Below("say").empty();
    return {hasSay ? silent : SpokenLessonText(written)};
  }

 private:
  const WordLine& line;
  bool isFirst = true;
};

void AddFlatBox(PagedPage& page, const Slot& slot, const Cell& cell, const Voice& voice) {
  page.targets.boxes.push_back(page.Add(&ACDPage::boxes, BoxIn(slot, page.PaleColour())));
  cell.AddTo(page, slot.Inset(cellPadding), voice);
}

void AddBoxes(const WordLine& line, PagedPage& page) {
  line.NeedFields(1, 4);
  Voices voices(line);
  const auto cells = CellsOf(line.fields, page.fontSize);
  const auto slots = TakeBoxes(page, cells, 32);
  for (size_t i = 0; i < cells.size(); ++i) AddFlatBox(page, slots[i], cells[i], voices.Next(line.fields[i]));
  page.targets.main = page.targets.boxes[0];
}
LESSON_WORD(PagedPage, AddBoxes, "boxes: kite | home | cube")

void AddArrow(const WordLine& line, PagedPage& page) {
  constexpr float minGap = 240;      // between the boxes
  constexpr float arrowMargin = 24;  // between the arrow and each box
  constexpr float headLength = 12;   // the arrowhead sticks out at the end of the line
  constexpr float labelMargin = 24;  // on both sides of the label, which is as wide as the arrow
  constexpr float aboveLabel = 8;    // up to the top of the boxes, at least
  constexpr float belowLabel = 12;   // down to the arrow
  line.NeedFields(3, 3);
  Voices voices(line);
  const std::string& label = line.fields[1];
  const int labelFontSize = page.fontSize * 3 / 4;
  const Vec2 labelSize = SizeOfText(Shown(label), labelFontSize);
  const float gap = std::max(labelSize.x + 2 * (labelMargin + arrowMargin), minGap);
  const auto cells = CellsOf({line.fields[0], line.fields[2]}, page.fontSize);
  const Vec2 box = FitBoxes(page, cells, (pageWidth - gap) / 2);
  const auto slots = TakeRow(page, 2, box, gap);

  const float arrowStart = slots[0].x + box.x + arrowMargin;
  const float arrowLength = gap - 2 * arrowMargin;
  const float middleOfBoxes = std::round(box.y / 2);
  const float roomForLabel = aboveLabel + labelSize.y + belowLabel;
  const float arrowY = slots[0].y - std::max(middleOfBoxes, roomForLabel);
  const Slot labelSlot{arrowStart, arrowY + belowLabel + labelSize.y, arrowLength};

  AddFlatBox(page, slots[0], cells[0], voices.Next(line.fields[0]));
  page.Add(&ACDPage::texts, TextIn(labelSlot, Shown(label), labelFontSize, voices.Next(label)));
  page.targets.main = page.Add(&ACDPage::lines, {.endArrow = true,
                                                 .curveIncline = 50,
                                                 .x2 = arrowStart + arrowLength - headLength,
                                                 .x = arrowStart,
                                                 .y2 = arrowY,
                                                 .y = arrowY,
                                                 .thickness = 8,
                                                 .color = page.Colour()});
  AddFlatBox(page, slots[1], cells[1], voices.Next(line.fields[2]));
}
LESSON_WORD(PagedPage, AddArrow, "arrow: cap | + e | cape")

void AddBracket(const WordLine& line, PagedPage& page) {
  line.NeedFields(3, 5);
  Voices voices(line);
  const Cell whole(line.fields[0], page.fontSize);
  whole.AddTo(page, page.Take(whole.Size(textWidth)), voices.Next(line.fields[0]));

  constexpr float gap = 24;
  const auto cells = CellsOf({line.fields.begin() + 1, line.fields.end()}, page.fontSize);
  const Vec2 box = FitBoxes(page, cells, pageWidth / cells.size() - gap);
  const Slot span = page.Take({cells.size() * (box.x + gap) - gap, 56}, 8);
  page.targets.main = page.Add(&ACDPage::brackets, {.x = span.x,
                                                    .y = span.y,
                                                    .height = int(span.height),
                                                    .thickness = 8,
                                                    .width = int(span.width),
                                                    .color = page.Colour()});
  const auto slots = TakeRow(page, cells.size(), box, gap, 16);
  for (size_t i = 0; i < cells.size(); ++i) AddFlatBox(page, slots[i], cells[i], voices.Next(line.fields[i + 1]));
}
LESSON_WORD(PagedPage, AddBracket, "bracket: 12 | 4 | 4 | 4")

// The answer is hidden and silent until a tap. Then the event shows it and says it. The box, the cover and the answer
// all have the tag, because the tap can land on any of them.
void AddTap(const WordLine& line, PagedPage& page) {
  line.NeedFields(2, 2);
  line.AllowBelow({"say", "sound"});
  AddSentence(page, line.fields[0], line.Spoken(line.fields[0]));

  const std::string number = page.NextNumber();
  const std::string tag = "tap" + number;
  const std::string coverTag = "cover" + number;
  const std::string answerTag = "proof" + number;
  const Cell answer(line.fields[1], page.fontSize);
  const Cell cover("?", page.fontSize);
  const Slot slot = page.Take(FitBoxes(page, {answer}, textWidth));
  page.targets.main = page.Add(&ACDPage::boxes, WhiteBoxIn(slot, page.Colour(), tag));
  page.targets.boxes = {page.targets.main};
  cover.AddTo(page, slot.Inset(cellPadding), {silent, tag + "|" + coverTag});
  answer.AddTo(page, slot.Inset(cellPadding), {silent, tag + "|" + answerTag});

  const std::string sounds = SoundsOf(line);
  if (!sounds.empty()) page.AddEvent({.eventTag = tag, .spokenText = sounds});
  page.targets.event = page.AddEvent(
      {.eventTag = tag, .hideElementTag = coverTag, .showElementTag = answerTag, .spokenText = answer.Spoken()});
}
LESSON_WORD(PagedPage, AddTap, "tap: What does hop become? | hope")

// Adds a paragraph of a story, which has the last page to itself. Questions about the story show this page next to
// them.
void AddStory(const WordLine& line, PagedPage& page) {
  constexpr float width = 640;
  line.NeedFields(1, 1);
  line.AllowBelow({"say", "sound"});
  const std::string shown = Shown(line.text);
  const float height = SizeOfText(shown, page.fontSize, width).y;
  const Slot slot = page.Take({width, height}, /*gapAbove=*/24);
  // The app shrinks the page to fit next to a question, but text doesn't count towards the page's width. So add a
  // transparent box that is as wide as the text.
  page.Add(&ACDPage::boxes, BoxIn(slot, "clear"));
  ACDText paragraph = TextIn(slot, shown, page.fontSize, {SpokenLine(line, line.text)});
  paragraph.leftAlign = true;
  page.targets.main = page.Add(&ACDPage::texts, paragraph);
}
LESSON_WORD(PagedPage, AddStory, "story: Tom lost his hat. The wind took it.")

// Does nothing, because the lesson is split into pages before any of them are laid out.
void BeginPage(const WordLine&, PagedPage&) {}
LESSON_WORD(PagedPage, BeginPage, "---")
LESSON_WORD(PagedPage, BeginPage, "your turn")
LESSON_WORD(PagedPage, BeginPage, "challenge")

}  // namespace

}  // namespace lessons::paged
