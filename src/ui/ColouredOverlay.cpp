#include "ui/ColouredOverlay.h"

#include "core/helpers/StringExtensions.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(ColouredOverlay)

Ref<ColouredOverlay> ColouredOverlay::Instance;

void ColouredOverlay::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
  UpdateColor();
}

// The document stores these numbers as strings, with a decimal point or a comma.
static float ParseTintComponent(const Json& value) { return ParseFloat(value.As<std::string>()); }

void ColouredOverlay::UpdateColor() {
  const Json tint = CurrentStateManager::GetJsonProperty(StateKeys::overlay);
  if (!tint.IsObject()) return ResetColor();
  const Json rgb = tint["colorCode"];
  const Color color(ParseTintComponent(rgb[0]), ParseTintComponent(rgb[1]), ParseTintComponent(rgb[2]),
                    ParseTintComponent(tint["colorAlpha"]));
  // An opaque tint would hide the whole app.
  if (color.a >= 1) return ResetColor();
  image->SetColor(color);
}

void ColouredOverlay::ResetColor() { image->SetColor(Color(0, 0, 0, 0)); }
