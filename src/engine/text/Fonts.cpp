#include "engine/text/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ot.h>

#include <filesystem>
#include <map>
#include <stdexcept>

#include "engine/storage/Files.h"
#include "engine/values/Log.h"

namespace {

constexpr char fontFolder[] = "/usr/share/fonts";

// Returns an empty string if there is no such role.
std::string FileOfRole(const std::string& role) {
  static const std::map<std::string, std::string> files = {
      {"title", "Quicksand-Bold.ttf"},
      {"body", "Andika-Regular.ttf"},
      {"body bold", "Andika-Bold.ttf"},
      {"body italic", "Andika-Italic.ttf"},
      {"body bold italic", "Andika-BoldItalic.ttf"},
  };
  auto found = files.find(role);
  return found == files.end() ? "" : found->second;
}

struct FontCache {
  std::map<std::string, std::string> paths;  // by file name; filled when the first font is needed
  // Fonts are never unloaded, because text layouts point at them.
  std::map<std::pair<std::string, bool>, std::unique_ptr<Font>> loaded;
  std::map<std::string, const Font*> byRole;  // the role is followed by "+" for bold and "/" for italic
};

FontCache& Cache() {
  static FontCache cache;
  return cache;
}

void FindFontFiles(FontCache& cache) {
  namespace fs = std::filesystem;
  // Prefer the fonts that come with an installed app.
  for (const fs::path& folder : {Files::ContentFolder() / "fonts", fs::path(fontFolder)}) {
    std::error_code ignored;
    for (fs::recursive_directory_iterator file(folder, ignored), end; file != end; file.increment(ignored)) {
      cache.paths.emplace(file->path().filename().string(), file->path().string());
    }
  }
}

// Returns null if the file isn't installed.
const Font* LoadFont(const std::string& fileName, bool slanted) {
  FontCache& cache = Cache();
  if (cache.paths.empty()) FindFontFiles(cache);
  const auto found = cache.paths.find(fileName);
  if (found == cache.paths.end()) {
    Log::Warning("The font file {} is not installed", fileName);
    return nullptr;
  }

  const std::string& path = found->second;
  std::unique_ptr<Font>& font = cache.loaded[{path, slanted}];
  if (!font) font = std::make_unique<Font>(int(cache.loaded.size()), path, slanted);
  return font.get();
}

const Font* FontOfRole(const std::string& role, bool bold, bool italic) {
  std::string name = role;
  const bool hasBold = bold && !FileOfRole(name + " bold").empty();
  if (hasBold) name += " bold";
  const bool hasItalic = italic && !FileOfRole(name + " italic").empty();
  if (hasItalic) name += " italic";

  const std::string file = FileOfRole(name);
  if (file.empty()) {
    Log::Warning("There is no font for the role \"{}\"", role);
    return nullptr;
  }
  return LoadFont(file, /*slanted=*/italic && !hasItalic);
}

const Font* FallbackFont(const char* fileName) {
  static std::map<std::string, const Font*> fonts;  // null if a file isn't installed, so that it warns only once
  const auto known = fonts.find(fileName);
  if (known != fonts.end()) return known->second;
  const Font* font = LoadFont(fileName, /*slanted=*/false);
  fonts[fileName] = font;
  return font;
}

FT_Library FontLibrary() {
  static FT_Library library = [] {
    FT_Library opened = nullptr;
    const FT_Error error = FT_Init_FreeType(&opened);
    if (error) throw std::runtime_error("The font library can't be started");
    return opened;
  }();
  return library;
}

}  // namespace

Font::Font(int id, const std::string& path, bool slanted) : id(id), slanted(slanted) {
  file = {hb_blob_create_from_file(path.c_str()), hb_blob_destroy};
  unsigned int length = 0;
  const auto* bytes = reinterpret_cast<const FT_Byte*>(hb_blob_get_data(file.get(), &length));

  FT_Face opened = nullptr;
  const FT_Error error = FT_New_Memory_Face(FontLibrary(), bytes, length, 0, &opened);
  if (error) throw std::runtime_error("Not a font file: " + path);
  face = {opened, FT_Done_Face};
  isBold = opened->style_flags & FT_STYLE_FLAG_BOLD;

  hb_face_t* shaperFace = hb_face_create(file.get(), 0);
  shaper = {hb_font_create(shaperFace), hb_font_destroy};
  hb_face_destroy(shaperFace);
  Measure();
}

Rect Font::GlyphBounds(uint32_t glyph) const {
  const float unit = hb_face_get_upem(hb_font_get_face(shaper.get()));
  hb_glyph_extents_t box = {};
  hb_font_get_glyph_extents(shaper.get(), glyph, &box);
  return {box.x_bearing / unit, (box.y_bearing + box.height) / unit, box.width / unit, -box.height / unit};
}

void Font::Measure() {
  const float unit = hb_face_get_upem(hb_font_get_face(shaper.get()));
  auto inkOfLetter = [&](hb_codepoint_t letter) {
    hb_codepoint_t glyph = 0;
    const bool hasLetter = hb_font_get_nominal_glyph(shaper.get(), letter, &glyph);
    return hasLetter ? GlyphBounds(glyph) : Rect();
  };
  const Rect capital = inkOfLetter('H');
  const Rect descending = inkOfLetter('p');
  const Rect minus = inkOfLetter(0x2212);
  if (capital.Top() > 0) capitalHeight = capital.Top();
  if (descending.height > 0) descent = -descending.Bottom();
  if (minus.height > 0) minusThickness = minus.height;

  hb_codepoint_t spaceGlyph = 0;
  const bool hasSpace = hb_font_get_nominal_glyph(shaper.get(), ' ', &spaceGlyph);
  if (hasSpace) space = hb_font_get_glyph_h_advance(shaper.get(), spaceGlyph) / unit;
  if (face->underline_thickness > 0) {
    underline = -face->underline_position / unit;
    lineThickness = face->underline_thickness / unit;
  }
}

const Font& Fonts::Get(const std::string& role, bool bold, bool italic) {
  static std::string key;  // reused to save allocations
  key.assign(role).append(bold ? "+" : "").append(italic ? "/" : "");
  const Font*& font = Cache().byRole[key];
  if (!font) font = FontOfRole(role, bold, italic);
  if (!font && role != "body") font = &Get("body", bold, italic);
  if (!font) throw std::runtime_error("The body font is missing. Install the packages that the project lists");
  return *font;
}

const Font* Fonts::Chinese(bool bold) { return FallbackFont(bold ? "LXGWWenKai-Bold.ttf" : "LXGWWenKai-Regular.ttf"); }
const Font* Fonts::EastAsian() { return FallbackFont("NotoSansCJK-Regular.ttc"); }
const Font* Fonts::Arabic() { return FallbackFont("DejaVuSans.ttf"); }
const Font* Fonts::Emoji() { return FallbackFont("NotoColorEmoji.ttf"); }
