// The fonts of the app, asked for by role: "title", "body", "body bold". The app decides which file
// stands behind a role.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/values/Geometry.h"

struct hb_font_t;
struct hb_blob_t;
struct FT_FaceRec_;

// One font file. All measures are parts of the text size.
class Font {
 public:
  Font(int id, const std::string& path, bool slanted);

  const int id;        // small and never used twice
  const bool slanted;  // drawn leaning, for a font that has no italics of its own
  bool isBold = false;

  float capitalHeight = 0.7f;
  float descent = 0.25f;  // how far "p" reaches below the baseline, as a positive number
  float space = 0.25f;
  float underline = 0.15f;  // middle of the line, below the baseline
  float lineThickness = 0.06f;
  float minusThickness = 0.07f;  // for the lines in formulas

  Rect InkOf(uint32_t glyph) const;  // from where the pen stands

  hb_font_t* Shaper() const { return shaper.get(); }
  FT_FaceRec_* Face() const { return face.get(); }

 private:
  void Measure();

  std::shared_ptr<hb_blob_t> file;
  std::shared_ptr<FT_FaceRec_> face;
  std::shared_ptr<hb_font_t> shaper;
};

namespace Fonts {

// Bold looks for the role "title bold" and stays with "title" when there is none; italic likewise.
// An unknown role is a warning and gives "body".
const Font& Get(const std::string& role, bool bold = false, bool italic = false);

// For characters that the font lacks. Null when its file is not installed.
const Font* Chinese(bool bold);  // as schoolbooks write it
const Font* Asian();             // all other characters of East Asia
const Font* Arabic();            // Hebrew and Greek, too
const Font* Emoji();

}  // namespace Fonts
