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

int DigitSize(int fontSize) { return fontSize * 3 / 4; }

Vec2 SizeOfFraction(const WrittenFraction& fraction, int fontSize) {
  const float size = DigitSize(fontSize);
  auto widthOf = [](int number, float size) { return SizeOfText(std::to_string(number), size).x; };
  const float whole = fraction.whole ? widthOf(fraction.whole, ::paged::WholeNumberFontSize(size, 1)) : 0;
  return {whole + std::max(widthOf(fraction.top, size), widthOf(fraction.bottom, size)) + size, size * 2.5f + 4};
}

float WidestWord(const std::string& shown, float fontSize) {
  float widest = 0;
  for (const std::string& word : Chars::Split(shown, " ")) widest = std::max(widest, SizeOfText(word, fontSize).x);
  return widest;
}

// Returns the smallest width that doesn't add a line, so that the last line isn't a single word.
float EvenRoom(const std::string& shown, float fontSize, float room) {
  const Vec2 size = SizeOfText(shown, fontSize, room);
  if (size.x + 2 < room) return room;
  float tooNarrow = room / 2;
  while (room - tooNarrow > 24) {
    const float middle = (room + tooNarrow) / 2;
    (SizeOfText(shown, fontSize, middle).y > size.y ? tooNarrow : room) = middle;
  }
  return room;
}

ACDImage ImageIn(float x, float y, float side, const std::string& picture, const Voice& voice) {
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
    return fmt::format("{}{}/{}", fraction.whole ? fmt::format("{}\u00A0", fraction.whole) : "", fraction.top,
                       fraction.bottom);
  });
}

// The width is even and slightly too large, because records store half of it, as a whole number.
Vec2 SizeOfText(const std::string& shown, float fontSize, float room) {
  if (shown.empty()) return {};
  const float even = 2 * std::floor(room / 2);
  const TextLayout layout(shown, {.size = fontSize, .wrap = true, .lineHeight = ::paged::textLineHeight},
                          {0, 0, even, 10000});
  return {std::min(2 * std::ceil(layout.PreferredSize().x / 2) + 2, even), std::ceil(layout.PreferredSize().y)};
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
  return {.fixedWidth = true,
          .x = slot.x,
          .y = slot.y,
          .fontSize = fontSize,
          .width = int(slot.width / 2),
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

// --- Cells

Vec2 Cell::Size(float room) const {
  if (const auto fraction = FractionAlone(written)) return SizeOfFraction(*fraction, fontSize);
  const auto [picture, text] = SplitPicture(written);
  Vec2 size = SizeOfText(Shown(text), fontSize, room);
  if (size.x + 2 > room) size.x = std::max(size.x, WidestWord(Shown(text), fontSize));
  return picture.empty() ? size : Vec2(std::max(size.x, PictureSide()), size.y + PictureSide());
}

std::string Cell::Spoken() const { return SpokenLessonText(written); }

PagedPage::Settable Cell::AddTo(PagedPage& page, const Slot& slot, const Voice& voice) const {
  const Vec2 size = Size(slot.width);
  const float middle = slot.x + slot.width / 2, top = std::round(slot.y - (slot.height - size.y) / 2);
  if (const auto fraction = FractionAlone(written)) {
    return page.Add(&ACDPage::fractions, {.x = std::round(middle - size.x / 2),
                                          .y = top,
                                          .fontSize = DigitSize(fontSize),
                                          .denominator = std::to_string(fraction->bottom),
                                          .eventTag = voice.tag,
                                          .integer = fraction->whole ? std::to_string(fraction->whole) : "",
                                          .numerator = std::to_string(fraction->top),
                                          .spokenText = Chars::Trim(voice.spoken)});
  }
  const auto [picture, text] = SplitPicture(written);
  const float side = picture.empty() ? 0 : PictureSide();
  PagedPage::Settable added;
  if (!picture.empty())
    added = page.Add(&ACDPage::images, ImageIn(std::round(middle - side / 2), top, side, picture, voice));
  if (!text.empty())
    added = page.Add(&ACDPage::texts, TextIn({slot.x, top - side, slot.width}, Shown(text), fontSize, voice));
  return added;
}

std::vector<Cell> CellsOf(const std::vector<std::string>& written, int fontSize) {
  std::vector<Cell> cells;
  for (const std::string& one : written) cells.emplace_back(one, fontSize);
  return cells;
}

Vec2 BoxSize(PagedPage& page, const std::vector<Cell>& cells, float widest) {
  constexpr Vec2 smallest{220, 120};
  widest = 2 * std::floor(widest / 2);
  Vec2 box = smallest;
  for (const Cell& cell : cells) {
    const Vec2 size = cell.Size(widest - 2 * cellPadding);
    box = {std::max(box.x, 2 * std::ceil(size.x / 2) + 2 * cellPadding),
           std::max(box.y, std::ceil(size.y) + 2 * cellPadding)};
  }
  if (box.x > widest) page.isTooWide = true;
  box.x = std::min(box.x + cellPadding, widest);
  return box;
}

std::vector<Slot> TakeRow(PagedPage& page, size_t count, Vec2 box, float gap, float gapAbove) {
  const Slot row = page.Take({count * (box.x + gap) - gap, box.y}, gapAbove);
  std::vector<Slot> slots;
  for (size_t i = 0; i < count; ++i) slots.push_back({row.x + i * (box.x + gap), row.y, box.x, box.y});
  return slots;
}

std::vector<Slot> TakeBoxes(PagedPage& page, const std::vector<Cell>& cells, float gap) {
  auto widest = [&](size_t columns) { return pageWidth / columns - gap; };
  auto isRoomFor = [&](size_t columns) {
    return std::ranges::all_of(
        cells, [&](const Cell& cell) { return cell.Size().x + 2 * cellPadding + 2 <= widest(columns); });
  };
  const size_t columns = isRoomFor(cells.size()) ? cells.size() : cells.size() % 2 == 0 || isRoomFor(2) ? 2 : 1;
  const Vec2 box = BoxSize(page, cells, widest(columns));
  std::vector<Slot> slots;
  while (slots.size() < cells.size())
    std::ranges::copy(TakeRow(page, std::min(columns, cells.size() - slots.size()), box, gap),
                      std::back_inserter(slots));
  return slots;
}

PagedPage::Settable AddSentence(PagedPage& page, const std::string& written, const std::string& spoken) {
  const auto [picture, text] = SplitPicture(written);
  if (picture.empty()) {
    const Cell cell(text, FractionAlone(text) ? page.fontSize * 3 / 2 : page.fontSize);
    return cell.AddTo(page, page.Take(cell.Size(EvenRoom(Shown(text), page.fontSize, textWidth))), {spoken});
  }
  // Drawn pictures are bigger, because they can contain small text, as charts do.
  const float side = page.fontSize * (DrawQuestionPicture(picture) ? 6 : 3), gap = text.empty() ? 0 : 48;
  const Vec2 words =
      SizeOfText(Shown(text), page.fontSize, EvenRoom(Shown(text), page.fontSize, textWidth - side - gap));
  const Slot slot = page.Take({side + gap + words.x, std::max(side, words.y)});
  const auto image = page.Add(&ACDPage::images,
                              ImageIn(slot.x, slot.y - std::round((slot.height - side) / 2), side, picture, {spoken}));
  if (text.empty()) return image;
  ACDText beside = TextIn({slot.x + side + gap, slot.y - std::round((slot.height - words.y) / 2), words.x}, Shown(text),
                          page.fontSize, {spoken});
  beside.leftAlign = true;
  page.Add(&ACDPage::texts, beside);
  return image;
}

}  // namespace lessons::paged
