// The fonts of the app, by role: "title", "body", "body bold". Fonts.cpp lists the file for each role.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/values/Geometry.h"

struct hb_font_t;
struct hb_blob_t;
struct FT_FaceRec_;

// A font file. All measurements are fractions of the text size.
class Font {
 public:
  Font(int id, const std::string& path, bool slanted);

  const int id;        // small, and never reused
  const bool slanted;  // drawn slanted, because the font has no italics of its own
  bool isBold = false;

  float capitalHeight = 0.7f;
  float descent = 0.25f;  // how far "p" reaches below the baseline, as a positive number
  float space = 0.25f;
  float underline = 0.15f;  // distance from the baseline down to the middle of the line
  float lineThickness = 0.06f;
  float minusThickness = 0.07f;  // for the lines in formulas

  Rect GlyphBounds(uint32_t glyph) const;  // relative to the pen

  hb_font_t* Shaper() const { return shaper.get(); }
  FT_FaceRec_* Face() const { return face.get(); }

 private:
  void Measure();

  std::shared_ptr<hb_blob_t> file;
  std::shared_ptr<FT_FaceRec_> face;
  std::shared_ptr<hb_font_t> shaper;
};

namespace Fonts {

// Returns the font for a role. For bold text, that's "title bold" if it exists, and otherwise "title". Italics work the
// same way, but a font without them is slanted. For an unknown role, logs a warning and returns "body".
const Font& Get(const std::string& role, bool bold = false, bool italic = false);

// Return fonts for characters that the usual fonts lack, or null if the font file isn't installed.
const Font* Chinese(bool bold);  // in the style of schoolbooks
const Font* EastAsian();         // all other East Asian characters
const Font* Arabic();            // Hebrew and Greek, too
const Font* Emoji();

}  // namespace Fonts
