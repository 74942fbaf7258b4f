// A picture as a value: a name of its own plus shared pixels. Renaming a copy leaves the original alone.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/values/Color.h"
#include "engine/values/Geometry.h"

class Pixels;  // what several pictures share; see Pixels.h

class Picture {
 public:
  std::string name;

  Picture() = default;
  Picture(std::string name, std::shared_ptr<Pixels> pixels) : name(std::move(name)), pixels(std::move(pixels)) {}

  explicit operator bool() const { return pixels != nullptr; }
  bool operator==(const Picture& other) const { return pixels == other.pixels; }

  // In canvas units: pixels × 100 ÷ pixels per unit. A vector picture has the size that its file states.
  Vec2 Size() const;
  int Width() const;  // in pixels
  int Height() const;

  // Row 0 is the bottom row. Outside the picture: a clear pixel, and writing does nothing.
  Color32 Pixel(int x, int y) const;
  void SetPixel(int x, int y, Color32 color);

  // Bytes of a PNG, JPEG or SVG file; anything else gives an empty picture.
  static Picture FromBytes(std::string name, const std::string& bytes);
  static Picture Blank(std::string name, int width, int height, Color32 color = {0, 0, 0, 0},
                       float pixelsPerUnit = 100);
  // With pixels of its own, as large as this one: writing to a loaded picture would change it for everybody.
  Picture WritableCopy() const;

  const std::shared_ptr<Pixels>& Shared() const { return pixels; }

 private:
  std::shared_ptr<Pixels> pixels;
};

// Layout files name pictures; the catalogue finds them. A missing one is an empty picture.
void ReadFieldValue(std::string_view text, Picture& picture);
using PictureFinder = std::function<Picture(const std::string& key)>;
PictureFinder SetPictureSource(PictureFinder find);  // gives the one before
