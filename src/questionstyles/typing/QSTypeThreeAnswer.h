// One of the three boxes of QSTypeThree. It only shows the progress; QSTypeThree handles the typing.
#pragma once

#include "engine/drawing/graphics/Effects.h"
#include "engine/text/Text.h"

class QSTypeThreeAnswer : public Component {
 public:
  Ref<Graphic> image, backImage;  // behind the number, and behind the word
  Ref<Outline> outline;
  Ref<Text> numberText, labelText;
  Ref<Graphic> cross;

  // If `active`, the child is typing into this box, and `colorTheme` shows whether the word is right so far.
  void UpdateColours(const Color& colorTheme, bool active, bool completed);
  // Replaces the number with a cross, for children who can't tell red from green.
  void SetCrossVisible(bool isShown);

  FIELDS(image, backImage, outline, numberText, labelText, cross)

 private:
  struct Colours {
    Color box, back, number, label;
  };
  void Show(const Colours& colours);
};
