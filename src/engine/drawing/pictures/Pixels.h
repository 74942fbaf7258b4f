// What several pictures share: rows of pixels, or a vector drawing that is turned into pixels at the
// size in which it is shown.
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
  const uint64_t id;     // never used twice
  uint32_t version = 0;  // grows with each change
  float pixelsPerUnit = 100;
  Vec2 size;                                              // in pixels, as the file states it
  bool keepsSize = false;                                 // never drawn from a smaller copy
  std::optional<std::vector<std::vector<Vec2>>> outline;  // once it was traced: see PictureOutline

  Pixels(int width, int height, std::vector<Color32> rows);
  Pixels(std::string svg, Vec2 size);

  // PNG, JPEG or SVG; none for anything else.
  static std::shared_ptr<Pixels> Read(const std::string& bytes);

  bool IsVector() const { return !svg.empty(); }
  int Width() const { return std::max(1, int(std::ceil(size.x - 0.01f))); }
  int Height() const { return std::max(1, int(std::ceil(size.y - 0.01f))); }

  // Top row first, colours not multiplied by their opacity.
  const std::vector<Color32>& Rows();
  // For writing. A vector drawing becomes an ordinary picture.
  std::vector<Color32>& Change();

  // The whole picture filtered to another size, colours multiplied by their opacity.
  std::vector<Color32> Copy(int width, int height);
  // The same for a short look, which saves a large one its memory and time.
  void ShowCopy(int width, int height, const std::function<void(std::span<Color32>)>& look);
  // A vector drawing that another thread can make copies of while this one changes or goes.
  std::shared_ptr<Pixels> SameDrawing() const;
  // The same picture for drawing in grey; kept with this one.
  const std::shared_ptr<Pixels>& InGrey();

 private:
  std::vector<Color32> rows;
  std::string svg;
  std::string png;  // until its rows are needed: most pictures of a scene lie on pages that are never opened
  std::shared_ptr<Pixels> inGrey;
  bool isGrey = false;
};

// Colours multiplied by their opacity, as everything is drawn.
Color32 Premultiplied(Color32 color);
Color32 Greyed(Color32 color);  // as bright as it looks

// Writes a PNG file. The rows lie top first. False if the file cannot be written.
bool SavePng(const std::string& path, int width, int height, const std::vector<Color32>& rows);
// The same as a JPEG file, with a quality from 1 to 100. Empty if it cannot be made.
std::string JpegBytes(int width, int height, const std::vector<Color32>& rows, int quality);
