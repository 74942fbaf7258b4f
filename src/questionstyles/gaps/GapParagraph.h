// On a text: keeps room in it for things that are laid over it.
//
//   std::vector<std::string> rooms = {GapParagraph::RoomFor("were")};
//   paragraph->between = {"We ", " late."};
//   paragraph->ChooseSize(rooms);
//   GapParagraph::Cover(*box, paragraph->Show(rooms)[0]);      // the box is a child of the text
//
// A room consists of fixed spaces: nothing shines through, and no line ends inside it.
#pragma once

#include <string>
#include <vector>

#include "engine/text/Text.h"

class GapParagraph : public Component {
 public:
  std::vector<std::string> between;  // one more than there are gaps

  // Widths are multiples of the letter size.
  static float WidthOf(const std::string& words);
  static std::string Room(float width);
  static std::string RoomFor(const std::string& words) { return Room(WidthOf(words) + margin); }
  static constexpr float margin = 0.6f;  // of both sides together

  // Once, for the fullest form: a text that fits itself anew at each change would jump.
  void ChooseSize(const std::vector<std::string>& fillings);
  float LetterSize() const { return Label()->FontSize(); }
  // With these rooms and blanks in the gaps. Gives where each room lies, or else the blank, in the text's own units.
  std::vector<Rect> Show(const std::vector<std::string>& fillings);
  static void Cover(SceneObject& box, const Rect& room);
  Ref<Text> Label() const { return object->Get<Text>(); }

 private:
  bool isRoomBroken = false;  // one is wider than a line
};
