// One of the three boxes into which a word is typed again and again. It only shows how that goes.
#pragma once

#include "engine/drawing/graphics/Effects.h"
#include "engine/text/Text.h"

class QSTypeThreeAnswer : public Component {
 public:
  Ref<Graphic> image, backImage;  // behind the number, behind the word
  Ref<Outline> outline;
  Ref<Text> numberText, labelText;
  Ref<Graphic> cross;

  // Active: it is typed into, and shows in colorTheme whether the word is right so far.
  void UpdateColours(const Color& colorTheme, bool active, bool completed);
  // A cross in place of the number, for who can't tell red from green.
  void ShowCross(bool isShown);

  FIELDS(image, backImage, outline, numberText, labelText, cross)

 private:
  struct Colours {
    Color box, back, number, label;
  };
  void Show(const Colours& colours);
};
