// Defines how the path looks. Each product has a packaged document with these values.
#pragma once

#include <string>

#include "engine/values/Color.h"
#include "engine/values/Members.h"

struct LearningZoneTheme {
  Color lineColor, dashedLineColor;
  float lineThickness = 28, dashedLineThickness = 12;
  std::string lineSprite;                           // a picture that repeats along the line; plain if empty
  float lineUVScaleY = 1, dashedLineUVScaleY = 34;  // the distance from one picture, or one dot, to the next
  bool enableLineGradient = false, enableLineShine = false;
  Color lineGradientColor1, lineGradientColor2;
  bool enableBackgroundGradient = false, enableBackgroundImage = false, showAnimatedBackground = false;
  Color backgroundGradientColor1, backgroundGradientColor2;
  std::string backgroundSprite;

  RECORD(lineColor, dashedLineColor, lineThickness, dashedLineThickness, lineSprite, lineUVScaleY, dashedLineUVScaleY,
         enableLineGradient, enableLineShine, lineGradientColor1, lineGradientColor2, enableBackgroundGradient,
         enableBackgroundImage, showAnimatedBackground, backgroundGradientColor1, backgroundGradientColor2,
         backgroundSprite)
};

struct LearningZoneThemeManager {
  LearningZoneTheme currentTheme;

  void SetProductTheme();
  void SetCustomTheme(const LearningZoneTheme& theme) { currentTheme = theme; }
};
