#include "login/signin/RegionToggle.h"

#include "engine/storage/StoredSettings.h"
#include "login/signup/SignUpManager.h"

COMPONENT(RegionToggle)

void RegionToggle::Start() {
  regionToggleButton->onClick.Add(this, [this] { RegionToggleButtonOnPress(); });
  SetActiveRegionFlag();
}

void RegionToggle::SetActiveRegionFlag() {
  const std::string region = StoredSettings::GetText("region", "uk");
  if (region == "us") activeFlag->SetPicture(flagUS);
  else if (region == "eu") activeFlag->SetPicture(flagEurope);
  else if (region == "row") activeFlag->SetPicture(flagRestOfWorld);
  else activeFlag->SetPicture(flagUK);
}

// Shows the region page on top of the current form, which is visible again afterwards.
void RegionToggle::RegionToggleButtonOnPress() { SignUpManager::Instance->AskForRegion(); }

void RegionToggle::ShowErrorState() {
  border->SetColor(Color::Hex(0x9A2727));
  errorIcon->SetActive(true);
}

void RegionToggle::ShowNormalState() {
  border->SetColor(Color::Hex(0xEEEEEE));
  errorIcon->SetActive(false);
  SetActiveRegionFlag();
}
