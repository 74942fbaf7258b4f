#include "settings/accessibility/OverlaySelection.h"

#include "core/helpers/StringExtensions.h"
#include "engine/values/Numbers.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "ui/ColouredOverlay.h"

COMPONENT(OverlayInfo)
COMPONENT(OverlaySelection)

static std::string TintCaption(const std::string& name) {
  if (name.empty() || name.contains("White") || name.contains("None")) return Terms::labelNone();
  return ILocalizationManager::GetTranslation("color" + name);
}

void OverlayInfo::OnEnable() {
  swatch->SetColor({codeRed, codeGreen, codeBlue, 1});
  label->SetText(TintCaption(colorName));
}

void OverlaySelection::InitSelectionButton() {
  colour = {1, 1, 1, 0};
  colourName = "colorNone";
  const Json stored = CurrentStateManager::GetJsonProperty(StateKeys::overlay);
  if (stored.IsObject()) {
    auto parse = [](const Json& value) { return ParseFloat(value.As<std::string>()); };
    const Json code = stored["colorCode"];
    colour = {parse(code[0]), parse(code[1]), parse(code[2]), parse(stored["colorAlpha"])};
    colourName = stored.Get("colorName", "");
  }
  UpdateSelectionButton();
}

void OverlaySelection::UpdateSelectionButton() {
  selectionButton->SetColor(colour.WithAlpha(1));
  selectionButtonLabel->SetText(TintCaption(colourName));
}

void OverlaySelection::ColorButtonOnClick(Ref<SceneObject> overlayInfo) {
  const OverlayInfo& info = *overlayInfo->Get<OverlayInfo>();
  colour = {info.codeRed, info.codeGreen, info.codeBlue, info.alpha};
  colourName = info.colorName;
  UpdateSelectionButton();
  SaveOverlayColor();
  popup->SetActive(false);
}

// Stores the numbers as strings, with a decimal point in every language.
void OverlaySelection::SaveOverlayColor() {
  const Json code = Json::List({ToShortestString(colour.r), ToShortestString(colour.g), ToShortestString(colour.b)});
  const Json tint =
      Json::Object({{"colorCode", code}, {"colorAlpha", ToShortestString(colour.a)}, {"colorName", colourName}});
  CurrentStateManager::SetJsonProperty(StateKeys::overlay, tint);
  UserManager::SaveStudentSoon();
  if (ColouredOverlay::Instance) ColouredOverlay::Instance->UpdateColor();
}
