// The theme of a product, and components that apply it to a graphic on their object. They do so once, when created:
//
//   <image name="header" component="KelvraUIImage" imageType="headerBackground"/>
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "core/colours/BrandColor.h"
#include "engine/objects/Component.h"
#include "engine/values/Members.h"

struct KelvraUIData {
  Color defaultColor = BrandColor::DarkBlue;
  Color headerBackground = BrandColor::DarkBlue;
  Color drawerIcon = BrandColor::DarkBlue;
  Color saveChangesButton = BrandColor::DarkBlue;
  Color questionNumberLabel = BrandColor::DarkBlue;

  // Returns the colour with this name, such as "drawerIcon", or the default colour if there is none.
  Color GetColorFromTag(std::string_view tagName) const;
  // Loads a packaged theme, such as "kelvramathsTheme".
  static std::optional<KelvraUIData> Load(const std::string& key);

  RECORD(defaultColor, headerBackground, drawerIcon, saveChangesButton, questionNumberLabel)
};

struct KelvraUIThemeList {
  std::array<KelvraUIData, 5> themes;  // by product ID; 0 isn't used
  KelvraUIData currentTheme;           // not used by the components, which read `themes`

  void SetThemeByProductId(int i) { currentTheme = themes.at(i); }
  void SetThemeByThemeName(const KelvraUIData& theme) { currentTheme = theme; }
};

// Created on first use, so that it exists before any scene.
struct KelvraUIThemeManager {
  struct Shared {
    KelvraUIThemeManager* operator->() const;
  };
  static constexpr Shared Instance{};

  KelvraUIThemeList themeList;
  bool loaded = false;  // false until the app's content has been opened
};

class KelvraUI : public Component {
 public:
  KelvraUIData skinData;

  virtual void OnSkinUI();
  void Awake() override { OnSkinUI(); }
};

class KelvraUIButton : public KelvraUI {
 public:
  enum class ButtonType { defaultColor, saveChangesButton } buttonType = ButtonType::defaultColor;
  void OnSkinUI() override;
  FIELDS(buttonType)
};

class KelvraUIImage : public KelvraUI {
 public:
  enum class ImageType { defaultColor, headerBackground, drawerIcon, questionNumberLabel };
  ImageType imageType = ImageType::defaultColor;
  void OnSkinUI() override;
  FIELDS(imageType)
};

class KelvraUIOutline : public KelvraUI {
 public:
  enum class OutlineType { defaultColor, headerBackground, drawerIcon, questionNumberLabel };
  OutlineType outlineType = OutlineType::defaultColor;
  void OnSkinUI() override;
  FIELDS(outlineType)
};

// For any graphic. Always uses the default colour.
class KelvraUIShape : public KelvraUI {
 public:
  void OnSkinUI() override;
};

namespace KelvraCore::UI {
using ::KelvraUI;
using ::KelvraUIData;
using ::KelvraUIThemeList;
using ::KelvraUIThemeManager;
}  // namespace KelvraCore::UI
