#include "Block.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/text/formulas/FormulaLayout.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "tools/content/lessons/LessonMarks.h"

namespace lessons::scrolling {

namespace {

using namespace PageMeasures;

// Words of the glossary turn bold on the page, and need a little more room then.
constexpr int roomForBold = 32;
constexpr int emojiSize = 192, drawingSize = 320;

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
  if (!size) throw std::runtime_error("a textType is \"S: 36px\", \"M: 40px\", \"L: 48px\" or \"XL: 60px\"");
  int beside = look.spoken.empty() ? 4 : speakerWidth + roomForBold;
  TextStyle style{.size = float(*size), .bold = look.bold, .wrap = true, .lineHeight = lineHeight};
  Vec2 needed = SizeOf(shown, element.type != "text", style, look.width - beside);
  element.width = std::ceil(needed.x) + beside;
  element.height = std::ceil(needed.y);
  element.textType = look.textType;
  element.textColor = CDColor::From(Color::Hex(0x202020));
  element.textAlignment = int(CDElement::Middle) + CDElement::Centre;
  element.fontStyle = look.bold ? CDElement::Bold : 0;
  element.spokenText = look.spoken;
  element.hideSpeaker = look.spoken.empty();
  return element;
}

CDElement PictureElement(const std::string& name, int largest) {
  int size = std::min(largest, name.contains('_') ? drawingSize : emojiSize);
  CDElement picture = NewElement("image", size, size);
  picture.imageName = name;
  return picture;
}

bool KeepsWordsWhole(const std::string& written, TextLook look) {
  int width = std::exchange(look.width, 10000);
  return std::ranges::all_of(Chars::Split(WithoutBold(written), " "),
                             [&](const std::string& word) { return TextElement(word, look).width <= width; });
}

std::optional<Block> TileOfSize(const std::string& written, TextLook look, int height, bool withSpeaker) {
  static const Pattern word(R"(\p{L}\p{L})");
  constexpr int smallestPicture = 56;
  auto [picture, text] = SplitPicture(written);
  if (text.empty()) return Block{{PictureElement(picture, std::min(look.width, height))}};
  if (withSpeaker && picture.empty() && word.Matches(text)) look.spoken = SpokenLessonText(text);

  CDElement words = TextElement(text, look);
  int left = height - words.height;
  if (left < (picture.empty() ? 0 : smallestPicture) || !KeepsWordsWhole(text, look)) return {};
  if (picture.empty()) return Block{{words}};
  return Stacked({{PictureElement(picture, std::min(look.width, left))}}, {{words}}, 0);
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

CDElement TextElement(const std::string& written, const TextLook& look) {
  bool isFormula = HasFraction(written);
  CDElement element = NewElement(isFormula ? "equationInline" : "text", 0, 0);
  element.text = isFormula ? AsFormula(written) : WithBoldMarks(written);
  return Measure(element, look, element.text);
}

CDElement SentenceWithBox(const std::string& type, const std::string& written, int boxWidth, const TextLook& look) {
  CDElement element = NewElement(type, 0, 0);
  element.text = ReplaceBlanks(AsFormula(written), "__");
  if (Chars::Split(element.text, "__").size() != 2)
    throw std::runtime_error("the sentence needs exactly one blank, __");
  return Measure(element, look, ReplaceBlanks(element.text, fmt::format("\\gap{{{} {}}}", boxWidth, answerBoxHeight)));
}

Block TextBlock(const std::string& written, TextLook look) {
  auto [picture, text] = SplitPicture(written);
  if (picture.empty()) return {{TextElement(text, look)}};
  Block shown{{PictureElement(picture, look.width)}};
  if (text.empty()) return shown;
  if (look.width <= columnWidth) return Stacked(shown, {{TextElement(text, look)}}, gutter);
  look.width -= shown.Width() + 2 * gutter;
  return SideBySide(shown, {{TextElement(text, look)}}, 2 * gutter);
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
