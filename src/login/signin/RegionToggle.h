// The flag in the sign-in forms. Shows the region, opens the region page, and can warn that a sign-in may have failed
// because the region is wrong.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/widgets/Button.h"

class RegionToggle : public Component {
 public:
  Ref<Button> regionToggleButton;
  Ref<SceneObject> errorIcon;
  Ref<Image> activeFlag, border;
  Picture flagEurope, flagRestOfWorld, flagUK, flagUS;

  void SetActiveRegionFlag();
  void RegionToggleButtonOnPress();
  void ShowErrorState();
  void ShowNormalState();

  void Start() override;

  FIELDS(regionToggleButton, errorIcon, activeFlag, border, flagEurope, flagRestOfWorld, flagUK, flagUS)
};
