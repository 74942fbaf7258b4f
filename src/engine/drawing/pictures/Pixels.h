// The pixels that pictures share: either rows of pixels, or a vector drawing, which is rendered at its size on the
// screen.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/values/Color.h"
#include "engine/values/Geometry.h"

class Pixels {
 public:
  const uint64_t id;                                      // never reused
  uint32_t version = 0;                                   // increases with each change
  Vec2 size;                                              // in pixels, as given in the file
  bool neverDownscaled = false;                           // never drawn from a smaller copy
  std::optional<std::vector<std::vector<Vec2>>> outline;  // cached by NormalisedOutlinePieces

  Pixels(int width, int height, std::vector<Color32> rows);
  Pixels(std::string svg, Vec2 size);

  // Reads a PNG, JPEG or SVG file. Returns null for anything else.
  static std::shared_ptr<Pixels> Read(const std::string& bytes);

  bool IsVector() const { return !svg.empty(); }
  int Width() const { return std::max(1, int(std::ceil(size.x - 0.01f))); }
  int Height() const { return std::max(1, int(std::ceil(size.y - 0.01f))); }

  // Returns the pixels, top row first. The colours aren't premultiplied.
  const std::vector<Color32>& Rows();
  // Returns the pixels for writing. Turns a vector drawing into an ordinary picture.
  std::vector<Color32>& Change();

  // Returns the whole picture scaled to another size, in premultiplied colours.
  std::vector<Color32> Copy(int width, int height);
  // Like `Copy`, but only lends the pixels to `use`, which saves time and memory for large pictures.
  void LendScaledPixels(int width, int height, const std::function<void(std::span<Color32>)>& use);
  // Returns a copy of a vector drawing, which another thread can render even if this one changes or is deleted.
  std::shared_ptr<Pixels> CloneDrawing() const;
  // Returns a grey copy of the picture, which is only made again after a change.
  const std::shared_ptr<Pixels>& CachedGreyscaleCopy();

 private:
  // Pixels before they are scaled.
  struct Block {
    std::span<Color32> pixels;
    int width, height;
  };
  void LendScaledDrawing(int width, int height, const std::function<void(std::span<Color32>)>& use) const;
  void ScaleAndLend(const Block& full, int width, int height, const std::function<void(std::span<Color32>)>& use) const;

  std::vector<Color32> rows;
  std::string svg;
  std::string png;  // decoded only when needed, because most of a scene's pictures are on pages that are never opened
  std::shared_ptr<Pixels> greyscaleCopy;
  bool isGrey = false;
};

// Multiplies a colour by its opacity, because everything is drawn in premultiplied colours.
Color32 Premultiplied(Color32 color);
Color32 ToGreyscale(Color32 color);  // a grey that looks equally bright

// Writes a PNG file, top row first. Returns false if the file can't be written.
bool SavePng(const std::string& path, int width, int height, const std::vector<Color32>& rows);
// Returns the bytes of a JPEG file. `quality` is from 1 to 100. Returns an empty string if encoding fails.
std::string EncodeJpeg(int width, int height, const std::vector<Color32>& rows, int quality);
