// An RGBA colour with components from 0 to 1.
#pragma once

#include <algorithm>
#include <cstdint>

struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  constexpr bool operator==(const Color&) const = default;
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }

  // Takes 0xRRGGBB.
  static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
    return {((rgb >> 16) & 255) / 255.f, ((rgb >> 8) & 255) / 255.f, (rgb & 255) / 255.f, alpha};
  }
};

constexpr Color Lerp(const Color& a, const Color& b, float t) {
  return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

// A colour as stored in vertices and pixels, with 8 bits per component.
struct Color32 {
  uint8_t r = 255, g = 255, b = 255, a = 255;

  constexpr Color32() = default;
  constexpr Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
  constexpr Color32(const Color& c) : r(ToByte(c.r)), g(ToByte(c.g)), b(ToByte(c.b)), a(ToByte(c.a)) {}
  constexpr operator Color() const { return {r / 255.f, g / 255.f, b / 255.f, a / 255.f}; }
  constexpr bool operator==(const Color32&) const = default;

 private:
  static constexpr uint8_t ToByte(float value) { return uint8_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); }
};
