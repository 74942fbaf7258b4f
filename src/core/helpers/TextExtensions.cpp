#include "core/helpers/TextExtensions.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "engine/widgets/Button.h"

namespace {

// One line of text, without the spaces at its line break.
class MeasuredLine {
 public:
  MeasuredLine(const TextLayout& layout, std::u32string_view letters, int line) : layout(layout), letters(letters) {
    first = layout.Lines()[line].first;
    end = layout.Lines()[line].end;
    const bool isLastLine = line + 1 == int(layout.Lines().size());  // it has no line break, so its spaces count
    auto isDropped = [&](char32_t letter) { return isLastLine ? letter == '\n' : Chars::IsBlank(letter); };
    while (end > first + 1 && isDropped(letters[end - 1])) --end;
  }

  void DropLastSpace() {
    if (end > first + 1 && IsSpace(end - 1)) --end;
  }

  float XOf(int index, float anchorX, bool useSpaceCharacter) const {
    index = std::clamp(index, first, end - 1);
    if (!useSpaceCharacter && IsSpace(index)) return XBetweenLetters(index, anchorX);
    const Rect& box = layout.Characters()[index].box;
    return box.x + box.width * anchorX;
  }

 private:
  const TextLayout& layout;
  std::u32string_view letters;
  int first, end;

  bool IsSpace(int index) const { return index >= first && index < end && letters[index] == ' '; }

  // Divides the gap as if it had one more space on each side, so that the position is further from the letters.
  float XBetweenLetters(int index, float anchorX) const {
    int firstSpace = index, lastSpace = index;
    while (IsSpace(firstSpace - 1)) --firstSpace;
    while (IsSpace(lastSpace + 1)) ++lastSpace;
    const int spaces = lastSpace - firstSpace + 1;
    const float left = layout.Characters()[firstSpace].box.x;
    const float right = layout.Characters()[lastSpace].box.Right();
    const float parts = float(spaces + 2);
    const float partsBefore = float(index - firstSpace + 1) + anchorX;
    return left + (right - left) * partsBefore / parts;
  }
};

float WidthOfSpace(Text& text) {
  TextLayout space(" ", {.font = text.FontRole(), .size = text.EffectiveFontSize()}, {});
  return space.Characters()[0].box.width;
}

// Returns the boxes around a range of characters, one for each line.
std::vector<Rect> BoxesAround(const TextLayout& layout, int first, int end) {
  std::vector<Rect> boxes;
  int previousLine = -1;
  const int lastEnd = std::min(end, int(layout.Characters().size()));
  for (int i = first; i < lastEnd; ++i) {
    const TextCharacter& character = layout.Characters()[i];
    const bool beginsLine = character.line != previousLine;
    if (beginsLine) boxes.push_back(character.box);
    boxes.back().width = character.box.Right() - boxes.back().x;
    previousLine = character.line;
  }
  return boxes;
}

void AddInlineButton(SceneObject& parent, const Rect& box, EngineObject* owner, const std::function<void()>& action) {
  auto object = SceneObject::Create("InlineButton", &parent);
  object->SetSize(box.Size());
  object->SetLocalPosition(box.Centre());
  object->Add<Image>()->SetColor({0, 0, 0, 0});
  object->Add<Button>()->onClick.Add(owner, action);
}

}  // namespace

inline namespace StringExtensions {

Vec2 GetCharacterPosition(Text& text, int index, float anchorX, float anchorY, bool useSpaceCharacter,
                          bool useSpaceWidth) {
  const Vec2 textPosition = text.object->LocalPosition();
  const TextLayout& layout = text.Layout();
  if (layout.Characters().empty()) return textPosition;

  const int lastCharacter = int(layout.Characters().size()) - 1;
  const int lastLine = int(layout.Lines().size()) - 1;
  const int line = layout.Characters()[std::clamp(index, 0, lastCharacter)].line;
  const std::u32string letters = Chars::ToCodePoints(text.GetText());
  MeasuredLine measured(layout, letters, line);
  if (useSpaceWidth) measured.DropLastSpace();

  const bool isLeftEdge = index < 0;
  float x = measured.XOf(index, isLeftEdge ? 0 : anchorX, useSpaceCharacter);
  if (useSpaceWidth && line == lastLine) x -= WidthOfSpace(text) / 2;
  const float linesUp = (1 - anchorY) * float(lastLine) - float(line);  // from the line of the text's own position
  return textPosition + Vec2(x, linesUp * layout.Lines()[0].height);
}

int GetNearestCharacterIndex(Text& text, Vec2 touchPoint) {
  int index = text.Layout().NearestCaretIndex(text.object->CanvasToLocal(touchPoint)) - 1;
  while (Chars::At(text.GetText(), index) == U'\n') --index;  // the caret must follow a letter, not a line break
  return index;
}

static void AddInlineButtons(Text& text, EngineObject* owner, const InlineLink& link, Vec2 padding) {
  const auto match = Pattern(link.term).Find(text.GetText());
  if (!match) return;
  for (const Rect& box : BoxesAround(text.Layout(), match->place, match->place + match->length)) {
    const Vec2 corner = box.Position() - padding / 2;
    const Vec2 size = box.Size() + padding;
    AddInlineButton(*text.object, {corner.x, corner.y, size.x, size.y}, owner, link.action);
  }
}

static std::string ColourLinks(const std::string& text, const std::vector<InlineLink>& links, Color32 color,
                               bool underline) {
  std::string startTag = fmt::format("<color=#{:02X}{:02X}{:02X}>", color.r, color.g, color.b);
  std::string endTag = "</color>";
  if (underline) {
    startTag += "<u>";
    endTag = "</u></color>";
  }
  std::string result = text;
  for (const InlineLink& link : links) result = Chars::ReplaceAll(result, link.term, startTag + link.term + endTag);
  return result;
}

std::string CreateInlineLinks(Text& text, EngineObject* owner, const std::vector<InlineLink>& links, Vec2 buttonPadding,
                              const Color& linkColor, bool underline) {
  for (const InlineLink& link : links) AddInlineButtons(text, owner, link, buttonPadding);
  const bool hasOwnColor = linkColor != Color(0, 0, 0, 0);
  return ColourLinks(text.GetText(), links, hasOwnColor ? Color32(linkColor) : BrandColor::CTABlue, underline);
}

}  // namespace StringExtensions
