#include "questionstyles/gaps/GapParagraph.h"

#include <algorithm>
#include <cmath>

#include "core/helpers/StringExtensions.h"
#include "engine/text/TextMarks.h"
#include "engine/values/Chars.h"

COMPONENT(GapParagraph)

static constexpr char fixedSpace[] = "\u012B";  // the app's non-breaking space

float GapParagraph::WidthInEms(const std::string& words) {
  constexpr float size = 100;
  return TextLayout(words, {.size = size}, {}).PreferredSize().x / size;
}

std::string GapParagraph::Room(float width) {
  const float spaces = std::round(width / WidthInEms(fixedSpace));
  return Times(fixedSpace, std::max(1.f, spaces));
}

void GapParagraph::ChooseFontSize(const std::vector<std::string>& fillings) {
  constexpr float smallest = 16;
  const Ref<Text> label = Label();

  // The label shrinks long text to fit. Keep the size that it chooses now.
  Show(fillings);
  label->SetFontSize(label->EffectiveFontSize());
  label->SetShrinkTo(0);

  // A room must fit on one line, because an object that is placed on top can't wrap.
  Rooms rooms = ShowWithRooms(fillings);
  while (!rooms.fitOnLines && FontSize() > smallest) {
    label->SetFontSize(FontSize() - 2);
    rooms = ShowWithRooms(fillings);
  }
}

namespace {
struct CharacterRange {
  int first, last;
};
}  // namespace

// Returns the characters of the filling's room, if the filling begins after `textBefore`.
static CharacterRange FindRoom(const std::string& filling, const std::string& textBefore) {
  const int start = int(ParseMarks(textBefore, /*parseMarks=*/true).characters.size());  // marks aren't shown
  const int firstSpace = Chars::Find(filling, fixedSpace).value_or(0);
  const int lastSpace = Chars::FindLast(filling, fixedSpace).value_or(0);
  return {start + firstSpace, start + lastSpace};
}

std::vector<Rect> GapParagraph::Show(const std::vector<std::string>& fillings) { return ShowWithRooms(fillings).boxes; }

GapParagraph::Rooms GapParagraph::ShowWithRooms(const std::vector<std::string>& fillings) {
  std::string text = between.at(0);
  std::vector<CharacterRange> roomRanges;
  for (size_t gap = 0; gap < fillings.size(); ++gap) {
    roomRanges.push_back(FindRoom(fillings[gap], text));
    text += fillings[gap] + between.at(gap + 1);
  }
  Label()->SetText(text);

  const std::vector<TextCharacter>& characters = Label()->Layout().Characters();
  Rooms rooms;
  for (CharacterRange range : roomRanges) {
    const TextCharacter& first = characters.at(range.first);
    const TextCharacter& last = characters.at(range.last);
    const float width = last.box.Right() - first.box.x;
    const float height = 1.3f * FontSize();
    const bool fitsOnLine = first.line == last.line && width <= object->Width();
    if (!fitsOnLine) rooms.fitOnLines = false;
    rooms.boxes.push_back({first.box.x, first.box.Centre().y - height / 2, width, height});
  }
  return rooms;
}

void GapParagraph::Cover(SceneObject& box, const Rect& room) {
  box.SetSize(room.Size());
  box.SetLocalPosition(room.Centre());
}
