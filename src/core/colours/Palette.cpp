#include "core/colours/Palette.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/objects/fields/FieldValues.h"

namespace Palette {

static constexpr Product maths = {.full = Color::Hex(0x00CCFF),
                                  .onFull = Color::Hex(0x003D4C),
                                  .ink = Color::Hex(0x003D4C),
                                  .backgroundTop = Color::Hex(0xE5FAFF),
                                  .backgroundBottom = Color::Hex(0xCCF5FF),
                                  .farHill = Color::Hex(0xBDF2FF),
                                  .nearHill = Color::Hex(0x99EBFF),
                                  .soft = Color::Hex(0xCCF5FF),
                                  .medium = Color::Hex(0x9AEBFF),
                                  .speaker = Color::Hex(0x66E0FF)};
static constexpr Product english = {.full = Color::Hex(0x773DBD),
                                    .onFull = Color::Hex(0xFFFFFF),
                                    .ink = Color::Hex(0x30184C),
                                    .backgroundTop = Color::Hex(0xF1E9F8),
                                    .backgroundBottom = Color::Hex(0xE4D8F2),
                                    .farHill = Color::Hex(0xDCCDEE),
                                    .nearHill = Color::Hex(0xC9B1E5),
                                    .soft = Color::Hex(0xF1ECF8),
                                    .medium = Color::Hex(0xD6C5EB),
                                    .speaker = Color::Hex(0xDCBFFF)};
static constexpr Product tables = {.full = Color::Hex(0x05D359),
                                   .onFull = Color::Hex(0x023F1B),
                                   .ink = Color::Hex(0x023F1B),
                                   .backgroundTop = Color::Hex(0xE6FBEE),
                                   .backgroundBottom = Color::Hex(0xCDF6DE),
                                   .farHill = Color::Hex(0xBEF4D4),
                                   .nearHill = Color::Hex(0x9BEDBD),
                                   .soft = Color::Hex(0xE6FBEE),
                                   .medium = Color::Hex(0xB4F3CD),
                                   .speaker = Color::Hex(0x69E59B)};
static constexpr Product spelling = {.full = Color::Hex(0xFF7A00),
                                     .onFull = Color::Hex(0x4C2500),
                                     .ink = Color::Hex(0x4C2500),
                                     .backgroundTop = Color::Hex(0xFFF8E7),
                                     .backgroundBottom = Color::Hex(0xFFE4CC),
                                     .farHill = Color::Hex(0xFFDCBD),
                                     .nearHill = Color::Hex(0xFFCA99),
                                     .soft = Color::Hex(0xFFF2E6),
                                     .medium = Color::Hex(0xFFD7B3),
                                     .speaker = Color::Hex(0xFFAF66)};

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
