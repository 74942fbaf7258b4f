// One stroke of a character that is traced. Its picture is kept aside; a clear one is shown, and gets the pixels that
// the finger has passed.
#pragma once

#include "engine/drawing/graphics/Image.h"

class TracedStroke : public Component {
 public:
  Ref<Image> complete;
  Ref<Image> form;                                  // the outline of its character
  std::vector<Vec2> positions;                      // the path, in the space of the word
  std::vector<bool> matches;                        // which of them are traced
  bool startOfLetter = false, endOfStroke = false;  // the first and the last stroke of its character

  // When it stands in its place. Without a start marker it gets no positions.
  void SetLetter(const Picture& picture, const SceneObject& word);

  int FirstUntraced() const;  // -1 when all are traced
  void RevealUpTo(int point, float radius);
  void RevealAll();

  FIELDS(complete)

 private:
  Picture hidden, shown;
  std::vector<Vec2> pixelPath;
  int revealed = 0;  // points

  void Reveal(int left, int bottom, int right, int top, const std::function<bool(Vec2)>& isMeant);
};
