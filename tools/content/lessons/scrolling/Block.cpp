#include "Block.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/text/formulas/FormulaLayout.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "tools/content/drawings/QuestionPictures.h"
#include "tools/content/lessons/LessonMarks.h"

namespace lessons::scrolling {

namespace {

using namespace PageMetrics;

// Glossary words become bold on the page, so they need a little more room.
constexpr int roomForBold = 32;
constexpr int emojiSize = 192, maxWidthBesideText = 540;

Vec2 SizeOf(const std::string& text, bool isFormula, TextStyle style, float width) {
  Rect area(0, 0, width, 10000);
  if (isFormula) {
    FormulaLayout layout(text, style, area);
    return {layout.Bounds().width, layout.PreferredSize().y};
  }
  TextLayout layout(text, style, area);
  return {layout.Bounds().width, layout.PreferredSize().y};
}

CDElement Measure(CDElement element, const TextLook& look, const std::string& shown) {
  auto size = FontSize(look.textType);
  if (!size) throw std::runtime_error("a textType must be \"S: 36px\", \"M: 40px\", \"L: 48px\" or \"XL: 60px\"");
  int beside = look.spoken.empty() ? 4 : speakerWidth + roomForBold;
  TextStyle style{.size = float(*size),
                  .bold = bool(look.fontStyle & CDElement::Bold),
                  .letters = CDElement::LetteringOf(look.fontStyle),
                  .wrap = true,
                  .lineHeight = lineHeight};
  Vec2 needed = SizeOf(shown, element.type != "text", style, look.width - beside);
  element.width = std::ceil(needed.x) + beside;
  element.height = std::ceil(needed.y);
  element.textType = look.textType;
  element.textColor = CDColor::From(Color::Hex(0x202020));
  element.textAlignment = int(CDElement::Middle) + CDElement::Centre;
  element.fontStyle = look.fontStyle;
  element.spokenText = look.spoken;
  element.hideSpeaker = look.spoken.empty();
  return element;
}

// Drawings keep their own shape, because a ruler or a row of things would be tiny in a square.
Vec2 WantedSizeOf(const std::string& picture) {
  static const Pattern viewBox(R"(viewBox="0 0 (\d+) (\d+))");
  constexpr Vec2 shapeFrame(400, 400);  // drawings of this size have no small text
  constexpr float enlarged = 1.5f, highest = 440;
  auto found = viewBox.Find(DrawQuestionPicture(picture).value_or(""));
  if (!found) return {emojiSize, emojiSize};
  const Vec2 drawn(std::stof((*found)[1]), std::stof((*found)[2]));
  return drawn * (drawn == shapeFrame ? 0.8f : std::min(enlarged, highest / drawn.y));
}

CDElement PictureElement(const std::string& name, int widest, int highest = 10000) {
  Vec2 size = WantedSizeOf(name);
  size = size * std::min({1.f, widest / size.x, highest / size.y});
  CDElement picture = NewElement("image", std::lround(size.x), std::lround(size.y));
  picture.imageName = name;
  return picture;
}

// Adds non-breaking spaces, so that no line ends inside a sum or coordinates, or between a number and its unit. Ignores
// sums that are too long for a line.
std::string WithSumsKeptWhole(const std::string& written, const TextLook& look) {
  static const Pattern sum(R"([^ ]+(?: [-+−×÷=<>] [^ ]+)+(?: [mck]?m(?!\p{L}))?|[\dπ] (?:[mck]?m|k?g|m?l)(?!\p{L})|)"
                           R"(\(−?\d+, −?\d+\)|\d : \d)");
  return sum.Replace(written, [&](const Pattern::Match& found) {
    const int letterWidth = FontSize(look.textType).value_or(0) / 2, blank = HasBlank(found[0]) ? 240 : 0;
    const bool fits = Chars::Length(found[0]) * letterWidth + blank < look.width - speakerWidth - roomForBold;
    return fits ? Chars::ReplaceAll(found[0], " ", "\u00A0") : found[0];
  });
}

bool EndsInLoneWord(const std::string& written, const TextLook& look) {
  const std::string text = WithoutBold(written);
  return text.contains(' ') &&
         TextElement(text.substr(0, text.rfind(' ')), look).height < TextElement(text, look).height;
}

// Breaks text into lines of about the same length, so that the last one isn't a single word. If it doesn't need an
// extra line, breaks the text after a sentence instead.
CDElement ParagraphElement(const std::string& text, TextLook look) {
  constexpr int narrower = 48, twoLines = 100;
  const std::string written = WithSumsKeptWhole(text, look);
  CDElement best = TextElement(written, look);
  if (best.height < twoLines) return best;

  std::optional<CDElement> bySentence;
  for (size_t at = 1; at + 1 < written.size() && best.type == "text"; at++) {
    const char stop = written[written[at - 1] == '"' && at > 1 ? at - 2 : at - 1], next = written[at + 1];
    if (written[at] != ' ' || !std::string_view(".?!").contains(stop) || (next >= 'a' && next <= 'z')) continue;
    if (EndsInLoneWord(written.substr(0, at), look) || EndsInLoneWord(written.substr(at + 1), look)) continue;
    CDElement broken = TextElement(std::string(written).replace(at, 1, "\n"), look);
    if (broken.height <= best.height && (!bySentence || broken.width < bySentence->width)) bySentence = broken;
  }
  if (bySentence) return *bySentence;

  for (look.width = best.width - narrower; look.width > columnWidth / 2; look.width -= narrower) {
    CDElement narrow = TextElement(written, look);
    if (narrow.height > best.height) break;
    best = narrow;
  }
  return best;
}

bool KeepsWordsWhole(const std::string& written, TextLook look) {
  int width = std::exchange(look.width, 10000);
  if (IsBareSum(written)) return TextElement(written, look).width <= width;
  return std::ranges::all_of(Chars::Split(WithoutBold(written), " "),
                             [&](const std::string& word) { return TextElement(word, look).width <= width; });
}

std::optional<Block> TileOfSize(const std::string& written, TextLook look, int height, bool withSpeaker) {
  static const Pattern word(R"(\p{L}\p{L}|\d \p{L}$)");
  constexpr int minPictureHeight = 56;
  auto [picture, text] = SplitPicture(written);
  if (text.empty()) return Block{{PictureElement(picture, look.width, height)}};
  if (withSpeaker && picture.empty() && word.IsFoundIn(text)) look.spoken = SpokenLessonText(text);

  CDElement words = TextElement(text, look);
  int left = height - words.height;
  if (left < (picture.empty() ? 0 : minPictureHeight) || !KeepsWordsWhole(text, look)) return {};
  if (picture.empty()) return Block{{words}};
  return Stacked({{PictureElement(picture, look.width, left)}}, {{words}}, 0);
}

}  // namespace

int Block::Width() const {
  float half = 0;
  for (const CDElement& element : elements)
    half = std::max(half, std::abs(element.x) + element.width * element.scaleX / 2);
  return std::floor(2 * half);
}

int Block::Height() const {
  float half = 0;
  for (const CDElement& element : elements)
    half = std::max(half, std::abs(element.y) + element.height * element.scaleY / 2);
  return std::floor(2 * half);
}

CDElement NewElement(const std::string& type, int width, int height) {
  return {.type = type, .width = width, .height = height, .scaleX = 1, .scaleY = 1, .fillColor = {1, 1, 1, 1}};
}

Block Stacked(Block upper, Block lower, int gap) {
  if (upper.elements.empty()) return lower;
  int up = (lower.Height() + gap) / 2, down = (upper.Height() + gap) / 2;
  for (CDElement& element : upper.elements) element.y -= up;
  for (CDElement& element : lower.elements) element.y += down;
  upper.elements.insert(upper.elements.end(), lower.elements.begin(), lower.elements.end());
  return upper;
}

Block SideBySide(Block left, Block right, int gap) {
  int toLeft = (right.Width() + gap) / 2, toRight = (left.Width() + gap) / 2;
  for (CDElement& element : left.elements) element.x -= toLeft;
  for (CDElement& element : right.elements) element.x += toRight;
  left.elements.insert(left.elements.end(), right.elements.begin(), right.elements.end());
  return left;
}

bool IsBareSum(const std::string& written) {
  static const Pattern sum(R"(^\P{L}* [+−×÷=](?: \P{L}*)?$)");
  return sum.IsFoundIn(written);
}

CDElement TextElement(const std::string& written, const TextLook& look) {
  bool isFormula = HasFraction(written);
  CDElement element = NewElement(isFormula ? "equationInline" : "text", 0, 0);
  element.text = isFormula ? AsFormula(written) : WithBoldMarks(written);
  return Measure(element, look, element.text);
}

CDElement SentenceWithBox(const std::string& type, const std::string& written, int boxWidth, const TextLook& look) {
  static const Pattern lastSentence(R"((?<=[.?:] )(?:[^.?:\[]|\.\d)*__[^.?:\[]*\.?$)");
  auto measured = [&](const std::string& text, const TextLook& within) {
    CDElement element = NewElement(type, 0, 0);
    element.text = ReplaceBlanks(AsFormula(text), "__");
    const std::string gap = fmt::format("\\gap{{{} {}}}", boxWidth, answerBoxHeight);
    return Measure(element, within, ReplaceBlanks(element.text, gap));
  };
  const std::string text = WithSumsKeptWhole(written, look);
  const CDElement plain = measured(text, look);
  if (Chars::Split(plain.text, "__").size() != 2) throw std::runtime_error("the sentence needs exactly one blank, __");

  // If there are two lines, put the sentence with the box on the second one if it fits. Otherwise, the unit after the
  // box could end up there on its own.
  TextLook endless = look;
  endless.width = 10000;
  const auto last = lastSentence.Find(text);
  if (!last || measured(text, endless).width <= look.width || measured(last->text, endless).width > look.width)
    return plain;
  const std::string before = text.substr(0, text.size() - last->text.size());
  const CDElement broken = measured(before + Chars::ReplaceAll(last->text, " ", "\u00A0"), look);
  return broken.height <= plain.height ? broken : plain;
}

Block TextBlock(const std::string& written, TextLook look) {
  auto [picture, text] = SplitPicture(written);
  if (picture.empty()) return {{ParagraphElement(text, look)}};
  Block shown{{PictureElement(picture, look.width)}};
  if (text.empty()) return shown;
  const bool isStrip = shown.Width() > maxWidthBesideText && shown.Width() > 2 * shown.Height();
  if (look.width <= columnWidth || isStrip) return Stacked(shown, {{ParagraphElement(text, look)}}, gutter);
  shown = {{PictureElement(picture, maxWidthBesideText)}};
  look.width -= shown.Width() + 2 * gutter;
  return SideBySide(shown, {{ParagraphElement(text, look)}}, 2 * gutter);
}

std::vector<Block> TileBlocks(const std::vector<std::string>& written, int width, int height, bool withSpeaker) {
  auto isLong = [](const std::string& tile) { return Chars::Length(SplitPicture(tile).text) > 12; };
  std::vector<Block> tiles;
  for (std::string textType : {"XL: 60px", "L: 48px", "M: 40px", "S: 36px"}) {
    if (textType == "XL: 60px" && std::ranges::any_of(written, isLong)) continue;
    tiles.clear();
    for (const std::string& tile : written) {
      auto block = TileOfSize(tile, {.width = width, .textType = textType}, height, withSpeaker);
      if (!block) break;
      tiles.push_back(*block);
    }
    if (tiles.size() == written.size()) return tiles;
  }
  if (withSpeaker) return TileBlocks(written, width, height);
  throw std::runtime_error(fmt::format("\"{}\" is too long for its tile", written[tiles.size()]));
}

}  // namespace lessons::scrolling
