// The card that shows the child's progress in a seasonal challenge: days in a row, and stars.
#pragma once

#include <string>

#include "engine/drawing/graphics/Image.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Json.h"
#include "ui/ProgressBar.h"

class ChallengeProgress : public Component {
 public:
  Ref<Image> headerBackground, cardBackground;
  Ref<Text> header;
  Ref<ProgressBar> daysActiveProgressBar, starsEarnedProgressBar;

  static Color HeaderBackgroundColor();
  static Color CardBackgroundColor();
  static Color CardDropShadowColor();

  // `challenge` is "SPRINGCHALLENGE" or "SUMMERCHALLENGE". If `firstShow` is true, the card's shadow pulses.
  void UpdateAndShow(const std::string& challenge, const Json& challengeData, bool firstShow);

  FIELDS(headerBackground, cardBackground, header, daysActiveProgressBar, starsEarnedProgressBar)

 private:
  std::string shownChallenge;
  Tween pulse;

  void SetTheme();
};
