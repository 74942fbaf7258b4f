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
constexpr int emojiSize = 192;
constexpr int maxWidthBesideText = 540;
constexpr int endless = 10000;  // a width or height that never limits anything

Vec2 SizeOf(const std::string& text, bool isFormula, TextStyle style, float width) {
  const Rect area(0, 0, width, endless);
  if (isFormula) {
    FormulaLayout layout(text, style, area);
    return {layout.Bounds().width, layout.PreferredSize().y};
  }
  TextLayout layout(text, style, area);
  return {layout.Bounds().width, layout.PreferredSize().y};
}

int FontSizeOf(const TextLook& look) {
  const auto fontSize = FontSize(look.textType);
  if (!fontSize) throw std::runtime_error("a textType must be \"S: 36px\", \"M: 40px\", \"L: 48px\" or \"XL: 60px\"");
  return *fontSize;
}

// Gives the element this look and its speech, and the size that `shown` then needs.
CDElement WithLook(CDElement element, const TextLook& look, const std::string& shown) {
  const bool hasSpeaker = !look.spoken.empty();
  const int roomBesideText = hasSpeaker ? speakerWidth + roomForBold : 4;
  const TextStyle style{.size = float(FontSizeOf(look)),
                        .bold = bool(look.fontStyle & CDElement::Bold),
                        .letters = CDElement::LetteringOf(look.fontStyle),
                        .wrap = true,
                        .lineHeight = lineHeight};
  const Vec2 textSize = SizeOf(shown, element.type != "text", style, look.width - roomBesideText);
  element.width = std::ceil(textSize.x) + roomBesideText;
  element.height = std::ceil(textSize.y);
  element.textType = look.textType;
  element.textColor = CDColor::From(Color::Hex(0x202020));
  element.textAlignment = int(CDElement::Middle) + CDElement::Centre;
  element.fontStyle = look.fontStyle;
  element.spokenText = look.spoken;
  element.hideSpeaker = !hasSpeaker;
  return element;
}

// Drawings keep their own shape, because a ruler or a row of things would be tiny in a square.
Vec2 WantedSizeOf(const std::string& picture) {
  static const Pattern viewBox(R"(viewBox="0 0 (\d+) (\d+))");
  constexpr Vec2 shapeFrame(400, 400);
  constexpr float shapeScale = 0.8f;  // shapes have no small text, so they are still easy to see
  constexpr float maxScale = 1.5f;
  constexpr float maxHeight = 440;
  const auto found = viewBox.Find(DrawQuestionPicture(picture).value_or(""));
  const bool isDrawing = found.has_value();
  if (!isDrawing) return {emojiSize, emojiSize};

  const Vec2 drawnSize(std::stof((*found)[1]), std::stof((*found)[2]));
  if (drawnSize == shapeFrame) return drawnSize * shapeScale;
  return drawnSize * std::min(maxScale, maxHeight / drawnSize.y);
}

CDElement PictureElement(const std::string& name, int maxWidth, int maxHeight = endless) {
  const Vec2 wantedSize = WantedSizeOf(name);
  const Vec2 size = wantedSize * std::min({1.f, maxWidth / wantedSize.x, maxHeight / wantedSize.y});
  CDElement picture = NewElement("image", std::lround(size.x), std::lround(size.y));
  picture.imageName = name;
  return picture;
}

// Adds non-breaking spaces, so that no line ends inside a sum or coordinates, or between a number and its unit. Ignores
// sums that are too long for a line.
std::string WithSumsKeptWhole(const std::string& written, const TextLook& look) {
  static const std::string unit = R"( (?:[mck]?m|k?g|m?l)(?!\p{L}))";
  static const std::string sum = R"([^ ]+(?: [-+−×÷=<>] [^ ]+)+(?:)" + unit + ")?";  // 2 + 3 = 5 cm
  static const std::string amount = R"([\dπ])" + unit;                               // 5 kg
  static const std::string coordinates = R"(\(−?\d+, −?\d+\))";                      // (2, −3)
  static const std::string ratio = R"(\d : \d)";                                     // 2 : 3
  static const Pattern unbreakable(Chars::Join({sum, amount, coordinates, ratio}, "|"));
  constexpr int usualBoxWidth = 240;
  const int letterWidth = FontSizeOf(look) / 2;
  const int lineWidth = look.width - speakerWidth - roomForBold;
  return unbreakable.Replace(written, [&](const Pattern::Match& found) {
    const int boxWidth = HasBlank(found.text) ? usualBoxWidth : 0;
    const bool fitsLine = Chars::Length(found.text) * letterWidth + boxWidth < lineWidth;
    return fitsLine ? Chars::ReplaceAll(found.text, " ", "\u00A0") : found.text;
  });
}

// Returns the last sentence, if the blank is in it. Ignores it if it has a fraction, because SentenceWithBox replaces
// its spaces, and "[1 3/4]" would then no longer be read as a fraction.
std::string LastSentenceWithBlank(const std::string& text) {
  static const Pattern lastSentence(R"((?<=[.?:] )(?:[^.?:\[]|\.\d)*__[^.?:\[]*\.?$)");
  const auto found = lastSentence.Find(text);
  return found ? found->text : "";
}

bool EndsInLoneWord(const std::string& written, const TextLook& look) {
  const std::string text = WithoutBold(written);
  const size_t lastBlank = text.rfind(' ');
  if (lastBlank == text.npos) return false;
  return TextElement(text.substr(0, lastBlank), look).height < TextElement(text, look).height;
}

// Returns true if there's a space at this index, and a new sentence begins after it.
bool IsBetweenSentences(const std::string& text, size_t index) {
  const bool isAfterQuote = index > 1 && text[index - 1] == '"';
  const char stop = text[isAfterQuote ? index - 2 : index - 1];
  const char next = text[index + 1];
  const bool isSmallLetter = next >= 'a' && next <= 'z';
  return text[index] == ' ' && std::string_view(".?!").contains(stop) && !isSmallLetter;
}

// Returns the narrowest way to break the text between two sentences. Returns null if all of them need an extra line, or
// leave a single word on a line.
std::optional<CDElement> BrokenBetweenSentences(const std::string& text, const TextLook& look, int maxHeight) {
  std::optional<CDElement> narrowest;
  for (size_t i = 1; i + 1 < text.size(); i++) {
    if (!IsBetweenSentences(text, i)) continue;
    if (EndsInLoneWord(text.substr(0, i), look) || EndsInLoneWord(text.substr(i + 1), look)) continue;
    const CDElement broken = TextElement(std::string(text).replace(i, 1, "\n"), look);
    if (broken.height > maxHeight) continue;
    if (!narrowest || broken.width < narrowest->width) narrowest = broken;
  }
  return narrowest;
}

// Breaks text into lines of about the same length, so that the last one isn't a single word. If it doesn't need an
// extra line, breaks the text after a sentence instead.
CDElement ParagraphElement(const std::string& written, TextLook look) {
  constexpr int twoLines = 100;
  const std::string text = WithSumsKeptWhole(written, look);
  CDElement best = TextElement(text, look);
  if (best.height < twoLines) return best;

  if (best.type == "text") {
    const auto broken = BrokenBetweenSentences(text, look, /*maxHeight=*/best.height);
    if (broken) return *broken;
  }

  constexpr int step = 48;
  for (look.width = best.width - step; look.width > columnWidth / 2; look.width -= step) {
    const CDElement narrower = TextElement(text, look);
    if (narrower.height > best.height) break;
    best = narrower;
  }
  return best;
}

bool KeepsWordsWhole(const std::string& written, const TextLook& look) {
  TextLook onOneLine = look;
  onOneLine.width = endless;
  const auto fits = [&](const std::string& text) { return TextElement(text, onOneLine).width <= look.width; };
  if (IsBareSum(written)) return fits(written);
  return std::ranges::all_of(Chars::Split(WithoutBold(written), " "), fits);
}

std::optional<Block> TileOfSize(const std::string& written, TextLook look, int height, bool withSpeaker) {
  static const Pattern word(R"(\p{L}\p{L}|\d \p{L}$)");
  constexpr int minPictureHeight = 56;
  const auto [picture, text] = SplitPicture(written);
  if (text.empty()) return Block{{PictureElement(picture, look.width, height)}};
  const bool isSpoken = withSpeaker && picture.empty() && word.IsFoundIn(text);
  if (isSpoken) look.spoken = SpokenLessonText(text);

  const CDElement textElement = TextElement(text, look);
  const int heightLeft = height - textElement.height;
  const int neededHeight = picture.empty() ? 0 : minPictureHeight;
  if (heightLeft < neededHeight || !KeepsWordsWhole(text, look)) return {};
  if (picture.empty()) return Block{{textElement}};
  return Stacked({{PictureElement(picture, look.width, heightLeft)}}, {{textElement}}, 0);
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
  const int up = (lower.Height() + gap) / 2;
  const int down = (upper.Height() + gap) / 2;
  for (CDElement& element : upper.elements) element.y -= up;
  for (CDElement& element : lower.elements) element.y += down;
  upper.elements.insert(upper.elements.end(), lower.elements.begin(), lower.elements.end());
  return upper;
}

Block SideBySide(Block left, Block right, int gap) {
  const int toLeft = (right.Width() + gap) / 2;
  const int toRight = (left.Width() + gap) / 2;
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
  return WithLook(element, look, element.text);
}

CDElement SentenceWithBox(const std::string& type, const std::string& written, int boxWidth, const TextLook& look) {
  const auto elementFor = [&](const std::string& text, const TextLook& textLook) {
    CDElement element = NewElement(type, 0, 0);
    element.text = ReplaceBlanks(AsFormula(text), "__");
    const std::string gap = fmt::format("\\gap{{{} {}}}", boxWidth, answerBoxHeight);
    return WithLook(element, textLook, ReplaceBlanks(element.text, gap));
  };
  const std::string text = WithSumsKeptWhole(written, look);
  const CDElement plain = elementFor(text, look);
  if (Chars::Split(plain.text, "__").size() != 2) throw std::runtime_error("the sentence needs exactly one blank, __");

  // If there are two lines, put the sentence with the box on the second one if it fits. Otherwise, the unit after the
  // box could end up there on its own.
  const auto fitsOneLine = [&](const std::string& part) {
    TextLook onOneLine = look;
    onOneLine.width = endless;
    return elementFor(part, onOneLine).width <= look.width;
  };
  const std::string last = LastSentenceWithBlank(text);
  if (last.empty() || fitsOneLine(text) || !fitsOneLine(last)) return plain;
  const std::string before = text.substr(0, text.size() - last.size());
  const std::string lastKeptWhole = Chars::ReplaceAll(last, " ", "\u00A0");
  const CDElement broken = elementFor(before + lastKeptWhole, look);
  return broken.height <= plain.height ? broken : plain;
}

Block TextBlock(const std::string& written, TextLook look) {
  const auto [picture, text] = SplitPicture(written);
  if (picture.empty()) return {{ParagraphElement(text, look)}};
  const Block wholeWidth{{PictureElement(picture, look.width)}};
  if (text.empty()) return wholeWidth;

  const bool isStrip = wholeWidth.Width() > maxWidthBesideText && wholeWidth.Width() > 2 * wholeWidth.Height();
  const bool isInColumn = look.width <= columnWidth;
  if (isInColumn || isStrip) return Stacked(wholeWidth, {{ParagraphElement(text, look)}}, gutter);

  const Block nextToText{{PictureElement(picture, maxWidthBesideText)}};
  look.width -= nextToText.Width() + 2 * gutter;
  return SideBySide(nextToText, {{ParagraphElement(text, look)}}, 2 * gutter);
}

std::vector<Block> TileBlocks(const std::vector<std::string>& written, int width, int height, bool withSpeaker) {
  const auto isLong = [](const std::string& tile) { return Chars::Length(SplitPicture(tile).text) > 12; };
  const bool hasLongTile = std::ranges::any_of(written, isLong);
  std::vector<Block> tiles;
  for (std::string textType : {"XL: 60px", "L: 48px", "M: 40px", "S: 36px"}) {
    if (textType == "XL: 60px" && hasLongTile) continue;
    tiles.clear();
    for (const std::string& tile : written) {
      auto block = TileOfSize(tile, {.width = width, .textType = textType}, height, withSpeaker);
      if (!block) break;
      tiles.push_back(*block);
    }
    if (tiles.size() == written.size()) return tiles;
  }
  if (withSpeaker) return TileBlocks(written, width, height, /*withSpeaker=*/false);
  throw std::runtime_error(fmt::format("\"{}\" is too long for its tile", written[tiles.size()]));
}

}  // namespace lessons::scrolling
