// Added to a text element. Makes room in the text's gaps for objects that are placed on top.
//
//   std::vector<std::string> rooms = {GapParagraph::PlaceholderFor("were")};
//   paragraph->between = {"We ", " late."};
//   paragraph->ChooseFontSize(rooms);
//   GapParagraph::Cover(*box, paragraph->Show(rooms)[0]);      // the box is a child of the text
//
// A room is a row of non-breaking spaces, so nothing shows behind the object, and lines don't break inside the room.
#pragma once

#include <string>
#include <vector>

#include "engine/text/Text.h"

class GapParagraph : public Component {
 public:
  std::vector<std::string> between;  // the text before, between and after the gaps, even where it's empty

  // Widths are in multiples of the font size.
  static float WidthInEms(const std::string& words);
  static std::string Room(float width);
  static std::string PlaceholderFor(const std::string& words) { return Room(WidthInEms(words) + margin); }
  static constexpr float margin = 0.6f;  // the left and right margins together

  // Call this once, with the widest fillings. The font size stays the same from then on; otherwise, the text would jump
  // with every change.
  void ChooseFontSize(const std::vector<std::string>& fillings);
  float FontSize() const { return Label()->FontSize(); }
  // Shows these fillings in the gaps. Returns the position of each gap's room in the text's local units. If a filling
  // contains no room, returns the position of its first character.
  std::vector<Rect> Show(const std::vector<std::string>& fillings);
  static void Cover(SceneObject& box, const Rect& room);
  Ref<Text> Label() const { return object->Get<Text>(); }

 private:
  struct Rooms {
    std::vector<Rect> boxes;
    bool fitOnLines = true;  // false if a room doesn't fit on one line
  };
  Rooms ShowWithRooms(const std::vector<std::string>& fillings);
};
