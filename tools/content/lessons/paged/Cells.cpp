#include "Cells.h"

#include <fmt/format.h>

#include "concepts/paged/elements/ElementSizes.h"
#include "engine/text/TextLayout.h"
#include "engine/values/Chars.h"
#include "tools/content/drawings/QuestionPictures.h"
#include "tools/content/lessons/LessonMarks.h"

namespace lessons::paged {

namespace {

std::optional<WrittenFraction> FractionAlone(const std::string& written) {
  return written.starts_with('[') ? ReadFraction(written) : std::nullopt;
}

// The width of a text must be even, because its record stores half of it, as a whole number.
float RoundedUpToEven(float width) { return 2 * std::ceil(width / 2); }
float RoundedDownToEven(float width) { return 2 * std::floor(width / 2); }

int DigitSize(int fontSize) { return fontSize * 3 / 4; }

// Returns the size that ConceptElement::SizeFractionParts gives to the fraction.
Vec2 SizeOfFraction(const WrittenFraction& fraction, int fontSize) {
  constexpr float gapsAroundBar = 4;
  const float digitSize = DigitSize(fontSize);
  const float wholeNumberSize = ::paged::WholeNumberFontSize(digitSize, /*lineSpacing=*/1);
  const auto widthOf = [](int number, float size) { return SizeOfText(std::to_string(number), size).x; };
  const float wholeWidth = fraction.whole ? widthOf(fraction.whole, wholeNumberSize) : 0;
  const float digitsWidth = std::max(widthOf(fraction.top, digitSize), widthOf(fraction.bottom, digitSize));
  const float barWidth = digitsWidth + digitSize;
  const float digitsAndBarHeight = digitSize * 2.5f;
  return {wholeWidth + barWidth, digitsAndBarHeight + gapsAroundBar};
}

float WidestWord(const std::string& shown, float fontSize) {
  float widest = 0;
  for (const std::string& word : Chars::Split(shown, " ")) widest = std::max(widest, SizeOfText(word, fontSize).x);
  return widest;
}

// Returns the smallest width that doesn't add a line, so that the last line isn't a single word.
float WidthForEvenLines(const std::string& shown, float fontSize, float room) {
  const Vec2 size = SizeOfText(shown, fontSize, room);
  const float widthIfWrapped = RoundedDownToEven(room);  // as in SizeOfText
  const bool wraps = size.x >= widthIfWrapped;
  if (!wraps) return room;

  constexpr float precision = 24;
  float tooNarrow = room / 2;
  while (room - tooNarrow > precision) {
    const float middle = (room + tooNarrow) / 2;
    const bool addsLine = SizeOfText(shown, fontSize, middle).y > size.y;
    if (addsLine) tooNarrow = middle;
    else room = middle;
  }
  return room;
}

ACDFraction FractionAt(float x, float y, const WrittenFraction& fraction, int digitSize, const Voice& voice) {
  return {.x = x,
          .y = y,
          .fontSize = digitSize,
          .denominator = std::to_string(fraction.bottom),
          .eventTag = voice.tag,
          .integer = fraction.whole ? std::to_string(fraction.whole) : "",
          .numerator = std::to_string(fraction.top),
          .spokenText = Chars::Trim(voice.spoken)};
}

ACDImage ImageAt(float x, float y, float side, const std::string& picture, const Voice& voice) {
  return {.x = x,
          .y = y,
          .width = int(side),
          .eventTag = voice.tag,
          .spokenText = Chars::Trim(voice.spoken),
          .sprite = picture};
}

}  // namespace

std::string Shown(const std::string& written) {
  return ReplaceFractions(WithBoldMarks(written), [](const WrittenFraction& fraction) {
    const std::string whole = fraction.whole ? fmt::format("{}\u00A0", fraction.whole) : "";
    return fmt::format("{}{}/{}", whole, fraction.top, fraction.bottom);
  });
}

Vec2 SizeOfText(const std::string& shown, float fontSize, float room) {
  if (shown.empty()) return {};
  const float evenRoom = RoundedDownToEven(room);
  const TextLayout layout(shown, {.size = fontSize, .wrap = true, .lineHeight = ::paged::textLineHeight},
                          {0, 0, evenRoom, 10000});
  const float widthOnOneLine = RoundedUpToEven(layout.PreferredSize().x) + spareTextWidth;
  return {std::min(widthOnOneLine, evenRoom), std::ceil(layout.PreferredSize().y)};
}

std::string SoundsOf(const WordLine& line) {
  std::string sounds;
  for (const std::string& name : line.Below("sound")) sounds += fmt::format("<audio src=\"Audio/{}\" />", name);
  return sounds;
}

std::string SpokenLine(const WordLine& line, const std::string& text) {
  const std::string spoken = line.Spoken(text) + SoundsOf(line);
  return spoken.empty() ? silent : spoken;
}

ACDText TextIn(const Slot& slot, const std::string& shown, int fontSize, const Voice& voice) {
  const int halfWidth = slot.width / 2;  // for texts, the record's width is half of the real one
  return {.fixedWidth = true,
          .x = slot.x,
          .y = slot.y,
          .fontSize = fontSize,
          .width = halfWidth,
          .eventTag = voice.tag,
          .spokenText = voice.spoken.empty() ? silent : voice.spoken,
          .text = shown};
}

ACDBox BoxIn(const Slot& slot, const std::string& color, const std::string& tag) {
  return {.x = slot.x,
          .y = slot.y,
          .height = int(slot.height),
          .width = int(slot.width),
          .borderColor = color,
          .color = color,
          .eventTag = tag};
}

ACDBox WhiteBoxIn(const Slot& slot, const std::string& borderColor, const std::string& tag) {
  ACDBox box = BoxIn(slot, "white", tag);
  box.borderThickness = 8;
  box.borderColor = borderColor;
  return box;
}

// --- Cells

Vec2 Cell::Size(float room) const {
  if (const auto fraction = FractionAlone(written)) return SizeOfFraction(*fraction, fontSize);
  const auto [picture, text] = SplitPicture(written);
  const std::string shown = Shown(text);
  Vec2 size = SizeOfText(shown, fontSize, room);
  size.x = std::max(size.x, WidestWord(shown, fontSize));  // a long word doesn't wrap, even if it's wider than the room
  if (picture.empty()) return size;
  return {std::max(size.x, PictureSide()), size.y + PictureSide()};
}

std::string Cell::Spoken() const { return SpokenLessonText(written); }

PagedPage::Settable Cell::AddTo(PagedPage& page, const Slot& slot, const Voice& voice) const {
  const Vec2 size = Size(slot.width);
  const float middle = slot.x + slot.width / 2;
  const float top = std::round(slot.y - (slot.height - size.y) / 2);
  if (const auto fraction = FractionAlone(written)) {
    const float left = std::round(middle - size.x / 2);
    return page.Add(&ACDPage::fractions, FractionAt(left, top, *fraction, DigitSize(fontSize), voice));
  }

  const auto [picture, text] = SplitPicture(written);
  const float side = picture.empty() ? 0 : PictureSide();
  PagedPage::Settable addedPicture, addedText;
  if (!picture.empty()) {
    const float left = std::round(middle - side / 2);
    addedPicture = page.Add(&ACDPage::images, ImageAt(left, top, side, picture, voice));
  }
  if (!text.empty()) {
    const Slot belowPicture{slot.x, top - side, slot.width};
    addedText = page.Add(&ACDPage::texts, TextIn(belowPicture, Shown(text), fontSize, voice));
  }
  return addedPicture ? addedPicture : addedText;
}

std::vector<Cell> CellsOf(const std::vector<std::string>& written, int fontSize) {
  std::vector<Cell> cells;
  for (const std::string& content : written) cells.emplace_back(content, fontSize);
  return cells;
}

Vec2 FitBoxes(PagedPage& page, const std::vector<Cell>& cells, float widest) {
  constexpr Vec2 smallest{220, 120};
  const float evenWidest = RoundedDownToEven(widest);  // because texts can only have even widths
  Vec2 box = smallest;
  for (const Cell& cell : cells) {
    const Vec2 size = cell.Size(evenWidest - 2 * cellPadding);
    box.x = std::max(box.x, RoundedUpToEven(size.x) + 2 * cellPadding);
    box.y = std::max(box.y, std::ceil(size.y) + 2 * cellPadding);
  }
  if (box.x > evenWidest) page.isTooWide = true;  // so that the lesson tries a smaller font size

  const float roomierWidth = box.x + cellPadding;
  box.x = std::min(roomierWidth, evenWidest);
  return box;
}

std::vector<Slot> TakeRow(PagedPage& page, size_t count, Vec2 box, float gap, float gapAbove) {
  const Slot row = page.Take({count * (box.x + gap) - gap, box.y}, gapAbove);
  std::vector<Slot> slots;
  for (size_t i = 0; i < count; ++i) slots.push_back({row.x + i * (box.x + gap), row.y, box.x, box.y});
  return slots;
}

static float WidestBox(size_t columns, float gap) { return pageWidth / columns - gap; }

// Prefers a single row, if the text then fits without wrapping. If not, an even number of boxes fills two columns, even
// if the text has to wrap there. An odd number only gets two columns if the text fits.
static size_t ColumnsFor(const std::vector<Cell>& cells, float gap) {
  const auto fitWithoutWrapping = [&](size_t columns) {
    const float room = WidestBox(columns, gap) - 2 * cellPadding;
    return std::ranges::all_of(cells, [&](const Cell& cell) { return cell.Size().x < room; });
  };
  if (fitWithoutWrapping(cells.size())) return cells.size();
  const bool fillsTwoColumns = cells.size() % 2 == 0;
  return fillsTwoColumns || fitWithoutWrapping(2) ? 2 : 1;
}

std::vector<Slot> TakeBoxes(PagedPage& page, const std::vector<Cell>& cells, float gap) {
  const size_t columns = ColumnsFor(cells, gap);
  const Vec2 box = FitBoxes(page, cells, WidestBox(columns, gap));
  std::vector<Slot> slots;
  while (slots.size() < cells.size()) {
    const size_t rest = cells.size() - slots.size();
    std::ranges::copy(TakeRow(page, std::min(columns, rest), box, gap), std::back_inserter(slots));
  }
  return slots;
}

static PagedPage::Settable AddSentenceAlone(PagedPage& page, const std::string& text, const std::string& spoken) {
  const int fontSize = FractionAlone(text) ? page.fontSize * 3 / 2 : page.fontSize;
  const Cell cell(text, fontSize);
  const float room = WidthForEvenLines(Shown(text), page.fontSize, textWidth);
  const Slot slot = page.Take(cell.Size(room));
  return cell.AddTo(page, slot, {spoken});
}

PagedPage::Settable AddSentence(PagedPage& page, const std::string& written, const std::string& spoken) {
  const auto [picture, text] = SplitPicture(written);
  if (picture.empty()) return AddSentenceAlone(page, text, spoken);

  // Drawn pictures are bigger, because they can contain small text, as charts do.
  const bool isDrawn = DrawQuestionPicture(picture).has_value();
  const float side = page.fontSize * (isDrawn ? 6 : 3);
  const float gap = text.empty() ? 0 : 48;
  const std::string shown = Shown(text);
  const float room = WidthForEvenLines(shown, page.fontSize, textWidth - side - gap);
  const Vec2 textSize = SizeOfText(shown, page.fontSize, room);
  const Slot slot = page.Take({side + gap + textSize.x, std::max(side, textSize.y)});

  const float pictureTop = slot.y - std::round((slot.height - side) / 2);
  const auto image = page.Add(&ACDPage::images, ImageAt(slot.x, pictureTop, side, picture, {spoken}));
  if (text.empty()) return image;
  const float textTop = slot.y - std::round((slot.height - textSize.y) / 2);
  ACDText nextToPicture = TextIn({slot.x + side + gap, textTop, textSize.x}, shown, page.fontSize, {spoken});
  nextToPicture.leftAlign = true;
  page.Add(&ACDPage::texts, nextToPicture);
  return image;
}

}  // namespace lessons::paged
