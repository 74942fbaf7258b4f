// A picture is a value: a name and shared pixels. Renaming a copy doesn't affect the original.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/values/Color.h"
#include "engine/values/Geometry.h"

class Pixels;  // shared between pictures; see Pixels.h

class Picture {
 public:
  std::string name;

  Picture() = default;
  Picture(std::string name, std::shared_ptr<Pixels> pixels) : name(std::move(name)), pixels(std::move(pixels)) {}

  explicit operator bool() const { return pixels != nullptr; }
  bool operator==(const Picture& other) const { return pixels == other.pixels; }

  // Returns the size on the canvas: one unit for each pixel, or the size given in an SVG file.
  Vec2 Size() const;
  int Width() const;  // in pixels
  int Height() const;

  // Row 0 is at the bottom. Outside the picture, `Pixel` returns a transparent pixel, and `SetPixel` does nothing.
  // Never write to a loaded picture, because everybody shares its pixels.
  Color32 Pixel(int x, int yFromBottom) const;
  void SetPixel(int x, int yFromBottom, Color32 color);

  // Reads a PNG, JPEG or SVG file. Returns an empty picture for anything else.
  static Picture FromBytes(std::string name, const std::string& fileBytes);
  static Picture Blank(std::string name, int width, int height, Color32 color = {0, 0, 0, 0});

  const std::shared_ptr<Pixels>& Shared() const { return pixels; }

 private:
  std::shared_ptr<Pixels> pixels;
};

// Asks the app's catalogue for the picture that a layout file names. If it's missing, `picture` becomes empty.
void ParseFieldValue(std::string_view text, Picture& picture);
using PictureFinder = std::function<Picture(const std::string& key)>;
PictureFinder SetPictureLookup(PictureFinder find);  // returns the previous one
