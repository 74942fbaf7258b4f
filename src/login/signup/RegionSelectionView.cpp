#include "login/signup/RegionSelectionView.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/objects/Stage.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/culture/Culture.h"
#include "login/signin/RegionToggle.h"
#include "login/signup/SignUpManager.h"
#include "network/AnalyticsManager.h"

COMPONENT(RegionSelectionView)

struct ListedRegion {
  std::string label, code;
};
// In the order of the dropdown's options, which are in the layout file.
static const std::vector<ListedRegion> listedRegions = {{RegionSelectionView::ukLabel, "uk"},
                                                        {RegionSelectionView::usLabel, "us"},
                                                        {RegionSelectionView::euLabel, "eu"},
                                                        {RegionSelectionView::rowLabel, "row"}};

static std::string StoredRegion() { return Culture::Invariant().Lower(StoredSettings::GetText("region")); }
static bool IsKnown(const std::string& region) { return std::ranges::count(Constants::validRegionStrings, region) > 0; }

bool RegionSelectionView::IsRegionMissing() {
  if (!BuildSettings::IsCurrentProduct(Constants::MATHS)) return false;
  return !IsKnown(StoredRegion());
}

void RegionSelectionView::Initialise() {
  SignUpListView::Initialise();
  selectedRegion = IsKnown(StoredRegion()) ? StoredRegion() : "uk";
  dropdown->onChange.Add(this, [this](int chosen) { selectedRegion = listedRegions[chosen].code; });
}

void RegionSelectionView::Show() {
  SignUpView::Show();
  const auto found = std::ranges::find(listedRegions, selectedRegion, &ListedRegion::code);
  const int index = found == listedRegions.end() ? 0 : int(found - listedRegions.begin());
  dropdown->SetChosen(index);
  AnalyticsManager::LogEvent("choose_region_view_show");
}

void RegionSelectionView::ToggleRegion(const std::string& region) {
  const bool isUS = Culture::Invariant().Lower(region) == "us";
  Util::SetProductionUrls(isUS ? "us" : "uk");  // the other regions use the British servers
  onRegionChange.Call();
}

void RegionSelectionView::NextButtonOnClick() {
  SignUpView::NextButtonOnClick();
  StoredSettings::SetText("region", selectedRegion);
  ToggleRegion(selectedRegion);
  for (const auto& toggle : Stage::Scene().GetAllInSubtree<RegionToggle>(true)) toggle->SetActiveRegionFlag();

  if (Callback<> onNext = SignUpManager::Instance->onNextButtonClicked) onNext.Call();
  else ShowNextViewIfRequired();
}

void RegionSelectionView::BackButtonOnClick() {
  SignUpView::BackButtonOnClick();
  AnalyticsManager::LogEvent("choose_region_back_button_press");
}
