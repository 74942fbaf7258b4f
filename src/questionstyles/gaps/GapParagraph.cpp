#include "questionstyles/gaps/GapParagraph.h"

#include <algorithm>
#include <cmath>

#include "core/helpers/StringExtensions.h"
#include "engine/text/TextMarks.h"
#include "engine/values/Chars.h"

COMPONENT(GapParagraph)

static constexpr char fixedSpace[] = "\u012B";

float GapParagraph::WidthInEms(const std::string& words) {
  constexpr float size = 100;
  return TextLayout(words, {.size = size}, {}).PreferredSize().x / size;
}

std::string GapParagraph::Room(float width) {
  return Times(fixedSpace, std::max(1.f, std::round(width / WidthInEms(fixedSpace))));
}

void GapParagraph::ChooseFontSize(const std::vector<std::string>& fillings) {
  constexpr float smallest = 16;
  const Ref<Text> label = Label();
  Show(fillings);
  label->SetFontSize(label->EffectiveFontSize());
  label->SetShrinkTo(0);
  for (Show(fillings); isRoomWrapped && FontSize() > smallest; Show(fillings)) label->SetFontSize(FontSize() - 2);
}

std::vector<Rect> GapParagraph::Show(const std::vector<std::string>& fillings) {
  std::string text = between.at(0);
  std::vector<std::pair<int, int>> places;  // the first and the last character of each room
  for (size_t i = 0; i < fillings.size(); ++i) {
    const int start = int(ParseMarks(text, true).characters.size());
    places.emplace_back(start + Chars::Find(fillings[i], fixedSpace).value_or(0),
                        start + Chars::FindLast(fillings[i], fixedSpace).value_or(0));
    text += fillings[i] + between.at(i + 1);
  }
  Label()->SetText(text);

  const std::vector<TextCharacter>& characters = Label()->Layout().Characters();
  std::vector<Rect> rooms;
  isRoomWrapped = false;
  for (auto [from, to] : places) {
    const TextCharacter &first = characters.at(from), &last = characters.at(to);
    const float width = last.box.Right() - first.box.x, height = 1.3f * FontSize();
    isRoomWrapped |= first.line != last.line || width > object->Width();
    rooms.push_back({first.box.x, first.box.Centre().y - height / 2, width, height});
  }
  return rooms;
}

void GapParagraph::Cover(SceneObject& box, const Rect& room) {
  box.SetSize(room.Size());
  box.SetLocalPosition(room.Centre());
}
