#include "core/colours/Palette.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/objects/fields/FieldValues.h"

namespace Palette {

static constexpr Product MakeProductColors(uint32_t full, uint32_t onFull, uint32_t ink, uint32_t top, uint32_t bottom,
                                           uint32_t farHill, uint32_t nearHill, uint32_t soft, uint32_t medium,
                                           uint32_t speaker) {
  return {Color::Hex(full),    Color::Hex(onFull),   Color::Hex(ink),  Color::Hex(top),    Color::Hex(bottom),
          Color::Hex(farHill), Color::Hex(nearHill), Color::Hex(soft), Color::Hex(medium), Color::Hex(speaker)};
}

static constexpr Product maths = MakeProductColors(0x00CCFF, 0x003D4C, 0x003D4C, 0xE5FAFF, 0xCCF5FF, 0xBDF2FF, 0x99EBFF,
                                                   0xCCF5FF, 0x9AEBFF, 0x66E0FF);
static constexpr Product english = MakeProductColors(0x773DBD, 0xFFFFFF, 0x30184C, 0xF1E9F8, 0xE4D8F2, 0xDCCDEE,
                                                     0xC9B1E5, 0xF1ECF8, 0xD6C5EB, 0xDCBFFF);
static constexpr Product tables = MakeProductColors(0x05D359, 0x023F1B, 0x023F1B, 0xE6FBEE, 0xCDF6DE, 0xBEF4D4,
                                                    0x9BEDBD, 0xE6FBEE, 0xB4F3CD, 0x69E59B);
static constexpr Product spelling = MakeProductColors(0xFF7A00, 0x4C2500, 0x4C2500, 0xFFF8E7, 0xFFE4CC, 0xFFDCBD,
                                                      0xFFCA99, 0xFFF2E6, 0xFFD7B3, 0xFFAF66);

const Product& Of(int productId) {
  switch (productId) {
    case Constants::ENGLISH: return english;
    case Constants::TABLES: return tables;
    case Constants::SPELL: return spelling;
    default: return maths;
  }
}

const Product& Current() { return Of(BuildSettings::Instance->productId); }

std::optional<Color> Find(std::string_view name) {
#define PALETTE_ENTRY(entry) \
  if (name == #entry) return entry;
  EACH(PALETTE_ENTRY, surface, text, second, question, error, success, primary, primaryEdge, surfaceEdge, play,
       playEdge, star, starEdge, caption, off, offRing, offCaption)
#undef PALETTE_ENTRY
  const Product& product = Current();
#define PALETTE_ENTRY(entry) \
  if (name == #entry) return product.entry;
  EACH(PALETTE_ENTRY, full, onFull, ink, backgroundTop, backgroundBottom, farHill, nearHill, soft, medium, speaker)
#undef PALETTE_ENTRY
  return std::nullopt;
}

static std::optional<ShadowStyle> FindNamedShadow(std::string_view name) {
  if (name == "card") return ShadowStyle{{0, -16}, 48, Current().ink.WithAlpha(0.18f)};
  if (name == "tile") return ShadowStyle{{0, -10}, 24, Current().ink.WithAlpha(0.22f)};
  return std::nullopt;
}

// Makes the names known to layout files at startup.
[[maybe_unused]] static const bool paletteIsNamed = [] {
  SetNamedColorLookup(Find);
  SetNamedShadowLookup(FindNamedShadow);
  return true;
}();

}  // namespace Palette
