#include "core/colours/Themes.h"

#include "core/BuildSettings.h"
#include "engine/assets/Catalogue.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/objects/fields/FieldValues.h"
#include "engine/values/Json.h"
#include "engine/values/Log.h"
#include "engine/widgets/Button.h"

COMPONENT(KelvraUIButton)
COMPONENT(KelvraUIImage)
COMPONENT(KelvraUIOutline)
COMPONENT(KelvraUIShape)

Color KelvraUIData::GetColorFromTag(std::string_view tagName) const {
  const Color* found = nullptr;
  VisitMembers<KelvraUIData>([&](std::string_view name, auto member) {
    if (name == tagName) found = &(this->*member);
  });
  if (found) return *found;
  Log::Error("No color with the tag name '{}' in KelvraUIData! Defaulting to brand color.", tagName);
  return defaultColor;
}

std::optional<KelvraUIData> KelvraUIData::Load(const std::string& key) {
  if (!Assets::Has(Assets::Kind::Text, key)) return std::nullopt;
  Json document = Json::Parse(Assets::LoadText(key).text);
  KelvraUIData theme;
  VisitMembers<KelvraUIData>([&](const char* name, auto member) {
    if (document.Has(name)) ParseFieldValue(document.Get(name, ""), theme.*member);
  });
  return theme;
}

static void LoadThemes(KelvraUIThemeManager& manager) {
  static constexpr const char* themeNames[] = {"", "kelvramathsTheme", "kelvraenglishTheme", "kelvratablesTheme",
                                               "kelvraspellTheme"};  // by product ID
  bool areAllFound = true;
  for (size_t product = 1; product < std::size(themeNames); ++product) {
    const std::optional<KelvraUIData> theme = KelvraUIData::Load(themeNames[product]);
    if (!theme) areAllFound = false;
    manager.themeList.themes[product] = theme.value_or(KelvraUIData());
  }
  manager.loaded = areAllFound;  // if the app's content isn't open yet, the next use tries again
}

KelvraUIThemeManager* KelvraUIThemeManager::Shared::operator->() const {
  static KelvraUIThemeManager manager;
  if (!manager.loaded) LoadThemes(manager);
  return &manager;
}

void KelvraUI::OnSkinUI() {
  skinData = KelvraUIThemeManager::Instance->themeList.themes.at(BuildSettings::Instance->productId);
}

template <class Tag>
static Color ThemeColor(const KelvraUIData& theme, Tag tag) {
  return theme.GetColorFromTag(enumNames<Tag>[size_t(tag)]);
}

void KelvraUIButton::OnSkinUI() {
  KelvraUI::OnSkinUI();
  if (Ref<Button> button = object->Get<Button>()) button->SetNormalColor(ThemeColor(skinData, buttonType));
}

void KelvraUIImage::OnSkinUI() {
  KelvraUI::OnSkinUI();
  if (Ref<Image> image = object->Get<Image>()) image->SetColor(ThemeColor(skinData, imageType));
}

void KelvraUIOutline::OnSkinUI() {
  KelvraUI::OnSkinUI();
  if (Ref<Outline> outline = object->Get<Outline>()) outline->SetColor(ThemeColor(skinData, outlineType));
}

void KelvraUIShape::OnSkinUI() {
  KelvraUI::OnSkinUI();
  if (Ref<Graphic> graphic = object->Get<Graphic>()) graphic->SetColor(skinData.GetColorFromTag("defaultColor"));
}
