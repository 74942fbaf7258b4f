// Gives the learning zone the product's look.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "learningzone/LearningZoneTheme.h"

class ILearningZone;

class ZoneTheme : public Component {
 public:
  Ref<ILearningZone> zone;
  Ref<Image> backgroundLayer, loadingPicture;
  Ref<Text> subjectText;

  void SetLearningZoneTheme();

  void Awake() override;

  FIELDS(zone, backgroundLayer, loadingPicture, subjectText)

 private:
  LearningZoneThemeManager learningZoneThemeManager;
  Ref<SceneObject> backgroundAnimation;
  float pastPositionForBackgroundAnimation = 0;

  void ApplyThemeToLines(const LearningZoneTheme& theme);
  void ApplyThemeToBackground(const LearningZoneTheme& theme);
  void CreateBackgroundAnimation();
  void MoveBackground(float scrollPosition);
};
