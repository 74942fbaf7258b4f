// The colours of the user interface, named after their role, for both layout files and code:
//
//   <shape color="ink 60%" shadow="card"/>         Palette::Find("soft")         Palette::primary
//
// The product's colours depend on `BuildSettings`. For the fixed brand colours, see BrandColor.h.
#pragma once

#include <optional>
#include <string_view>

#include "engine/values/Color.h"

namespace Palette {

struct Product {
  Color full, onFull;  // the product's colour, and the colour of text on it
  Color ink;           // titles and icons; lines at 10% opacity, outlines at 22%
  Color backgroundTop, backgroundBottom, farHill, nearHill;
  Color soft;    // selected rows, panels
  Color medium;  // tabs, empty stars
  Color speaker;
};
const Product& Of(int productId);
const Product& Current();

// These are the same in all products.
inline constexpr Color surface = Color::Hex(0xFFFFFF);
inline constexpr Color text = Color::Hex(0x202020);
inline constexpr Color second = Color::Hex(0x555555);
inline constexpr Color question = Color::Hex(0x696969);
inline constexpr Color error = Color::Hex(0xDC3737);  // only use it on white
inline constexpr Color success = Color::Hex(0x037F35);

// The faces of buttons and their darker edges. `caption` is for text on white and green buttons.
inline constexpr Color primary = Color::Hex(0x0072E4), primaryEdge = Color::Hex(0x005198);
inline constexpr Color surfaceEdge = Color::Hex(0xEEEEEE);
inline constexpr Color play = Color::Hex(0x37DC7A), playEdge = success;
inline constexpr Color star = Color::Hex(0xFDB912), starEdge = Color::Hex(0xB1810D);
inline constexpr Color caption = Color::Hex(0x3B3B3B);

// For anything that is off or disabled: a switch, a ring, a caption.
inline constexpr Color off = Color::Hex(0x8A8A8A), offRing = Color::Hex(0xE1E1E1), offCaption = Color::Hex(0xA5A5A5);

// Finds a colour by one of the names above. Returns nullopt for any other name.
std::optional<Color> Find(std::string_view name);

}  // namespace Palette
