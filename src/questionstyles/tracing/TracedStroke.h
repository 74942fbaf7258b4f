// One stroke of a character that the child traces. Shows a picture that is transparent at first, and colours the
// stroke's shape in it wherever the finger has passed.
#pragma once

#include "engine/drawing/graphics/Image.h"

class TracedStroke : public Component {
 public:
  Ref<Image> complete;
  Ref<Image> form;                                  // the outline of its character
  std::vector<Vec2> positions;                      // the path, in the local space of the word layer
  std::vector<bool> matches;                        // true for positions that have been traced
  bool startOfLetter = false, endOfStroke = false;  // true for the character's first and last stroke, respectively

  // Call this once the stroke is in place. If the picture has no start marker, `positions` stays empty.
  void SetLetter(const Picture& picture, const SceneObject& word);

  int FirstUntracedPoint() const;  // if all points have been traced, returns their number
  bool IsTraced() const { return FirstUntracedPoint() == std::ssize(matches); }
  void RevealUpTo(int point, float radius);
  void RevealAll();

  FIELDS(complete)

 private:
  Picture hidden, shown;
  std::vector<Vec2> pixelPath;
  int revealed = 0;  // number of points

  void Reveal(int left, int bottom, int right, int top, const std::function<bool(Vec2)>& shouldReveal);
};
