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
    bool isLast = line + 1 == int(layout.Lines().size());
    while (end > first + 1 && (isLast ? letters[end - 1] == '\n' : Chars::IsBlank(letters[end - 1]))) --end;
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

  float XBetweenLetters(int index, float anchorX) const {
    int from = index, to = index;
    while (IsSpace(from - 1)) --from;
    while (IsSpace(to + 1)) ++to;
    float left = layout.Characters()[from].box.x, right = layout.Characters()[to].box.Right();
    return left + (right - left) * (float(index - from + 1) + anchorX) / float(to - from + 3);
  }
};

float WidthOfSpace(Text& text) {
  TextLayout space(" ", {.font = text.FontRole(), .size = text.EffectiveFontSize()}, {});
  return space.Characters()[0].box.width;
}

// Returns the boxes around a range of characters, one for each line.
std::vector<Rect> BoxesAround(const TextLayout& layout, int first, int end) {
  std::vector<Rect> boxes;
  int lastLine = -1;
  for (int i = first; i < std::min(end, int(layout.Characters().size())); ++i) {
    const TextCharacter& character = layout.Characters()[i];
    if (character.line != lastLine) boxes.push_back(character.box);
    boxes.back().width = character.box.Right() - boxes.back().x;
    lastLine = character.line;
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
  Vec2 position = text.object->LocalPosition();
  const TextLayout& layout = text.Layout();
  if (layout.Characters().empty()) return position;

  int lastLine = int(layout.Lines().size()) - 1;
  int line = layout.Characters()[std::clamp(index, 0, int(layout.Characters().size()) - 1)].line;
  std::u32string letters = Chars::ToCodePoints(text.GetText());
  MeasuredLine measured(layout, letters, line);
  if (useSpaceWidth) measured.DropLastSpace();
  float x = measured.XOf(index, index < 0 ? 0 : anchorX, useSpaceCharacter);
  if (useSpaceWidth && line == lastLine) x -= WidthOfSpace(text) / 2;
  float linesUp = (1 - anchorY) * float(lastLine) - float(line);
  return position + Vec2(x, linesUp * layout.Lines()[0].height);
}

int GetNearestCharacterIndex(Text& text, Vec2 touchPoint) {
  int index = text.Layout().NearestCaretIndex(text.object->CanvasToLocal(touchPoint)) - 1;
  while (Chars::At(text.GetText(), index) == U'\n') --index;  // the caret must follow a letter, not a line break
  return index;
}

std::string CreateInlineLinks(Text& text, EngineObject* owner, const std::vector<InlineLink>& links, Vec2 buttonPadding,
                              const Color& buttonColor, bool underline) {
  for (const InlineLink& link : links) {
    auto match = Pattern(link.term).Find(text.GetText());
    if (!match) continue;
    for (const Rect& box : BoxesAround(text.Layout(), match->place, match->place + match->length)) {
      Vec2 corner = box.Position() - buttonPadding / 2, size = box.Size() + buttonPadding;
      AddInlineButton(*text.object, {corner.x, corner.y, size.x, size.y}, owner, link.action);
    }
  }
  Color32 color = buttonColor == Color(0, 0, 0, 0) ? BrandColor::CTABlue : Color32(buttonColor);
  std::string start = fmt::format("<color=#{:02X}{:02X}{:02X}>", color.r, color.g, color.b), end = "</color>";
  if (underline) start += "<u>", end = "</u></color>";
  std::string result = text.GetText();
  for (const InlineLink& link : links) result = Chars::ReplaceAll(result, link.term, start + link.term + end);
  return result;
}

}  // namespace StringExtensions
