// The colours of the interface by their role, for layout files and code alike:
//
//   <shape color="ink 60%" shadow="card"/>         Palette::Find("soft")         Palette::primary
//
// Those of the product follow `BuildSettings`. The fixed brand colours are in BrandColor.h.
#pragma once

#include <optional>
#include <string_view>

#include "engine/values/Color.h"

namespace Palette {

struct Product {
  Color full, onFull;  // the product's colour, and text on it
  Color ink;           // titles, icons; lines at 10 %, outlines at 22 %
  Color backgroundTop, backgroundBottom, farHill, nearHill;
  Color soft;    // a chosen row, a panel
  Color medium;  // tabs, empty stars
  Color speaker;
};
const Product& Of(int productId);
const Product& Current();

// The same in every product.
inline constexpr Color surface = Color::Hex(0xFFFFFF);
inline constexpr Color text = Color::Hex(0x202020);
inline constexpr Color second = Color::Hex(0x555555);
inline constexpr Color question = Color::Hex(0x696969);
inline constexpr Color error = Color::Hex(0xDC3737);  // on white only
inline constexpr Color success = Color::Hex(0x037F35);

// Faces of buttons, their darker edges, and the caption of the white and the green one.
inline constexpr Color primary = Color::Hex(0x0072E4), primaryEdge = Color::Hex(0x005198);
inline constexpr Color surfaceEdge = Color::Hex(0xEEEEEE);
inline constexpr Color play = Color::Hex(0x37DC7A), playEdge = success;
inline constexpr Color star = Color::Hex(0xFDB912), starEdge = Color::Hex(0xB1810D);
inline constexpr Color caption = Color::Hex(0x3B3B3B);

// What is switched off: a switch, a ring, a caption.
inline constexpr Color off = Color::Hex(0x8A8A8A), offRing = Color::Hex(0xE1E1E1), offCaption = Color::Hex(0xA5A5A5);

// By the names above; none for another one.
std::optional<Color> Find(std::string_view name);

}  // namespace Palette
