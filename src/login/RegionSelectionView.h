// Asks for the part of the world whose servers the app talks to.
#pragma once

#include <string>

#include "engine/widgets/DropDown.h"
#include "login/SignUpView.h"

class RegionSelectionView : public SignUpView {
 public:
  static constexpr char ukLabel[] = "United Kingdom", usLabel[] = "United States", euLabel[] = "Europe",
                        rowLabel[] = "Rest of World";

  Ref<DropDown> dropdown;
  Ref<SceneObject> arrow;
  std::string selectedRegion;  // "uk", "us", "eu" or "row"
  Event<> onRegionChange;

  std::string BackButtonText() const override;
  bool LoadMainMenuOnClose() const override { return false; }
  std::string ViewName() const override { return "Choose Region"; }

  void Initialise() override;
  void Show() override;
  void NextButtonOnClick() override;
  void BackButtonOnClick() override;

  void ToggleRegion(const std::string& region);
  static bool IsRegionMissing();  // maths asks for it before anything else

  FIELDS(dropdown, arrow, onRegionChange)
};
