// Asks for the user's region, which determines the servers that the app uses.
#pragma once

#include <string>

#include "login/signup/SignUpListView.h"

class RegionSelectionView : public SignUpListView {
 public:
  static constexpr char ukLabel[] = "United Kingdom", usLabel[] = "United States", euLabel[] = "Europe",
                        rowLabel[] = "Rest of World";

  std::string selectedRegion;  // "uk", "us", "eu" or "row"
  Event<> onRegionChange;

  std::string ViewName() const override { return "Choose Region"; }

  void Initialise() override;
  void Show() override;
  void NextButtonOnClick() override;
  void BackButtonOnClick() override;

  void ToggleRegion(const std::string& region);  // switches to the servers for this region
  static bool IsRegionMissing();                 // only the maths app needs a region before anything else

  FIELDS(onRegionChange)
};
