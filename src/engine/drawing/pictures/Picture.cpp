#include "engine/drawing/pictures/Picture.h"

#include <utility>

#include "engine/drawing/pictures/Pixels.h"

Vec2 Picture::Size() const { return pixels ? pixels->size : Vec2(); }
int Picture::Width() const { return pixels ? pixels->Width() : 0; }
int Picture::Height() const { return pixels ? pixels->Height() : 0; }

Color32 Picture::Pixel(int x, int yFromBottom) const {
  if (!pixels || x < 0 || yFromBottom < 0 || x >= Width() || yFromBottom >= Height()) return {0, 0, 0, 0};
  return pixels->Rows()[size_t(Height() - 1 - yFromBottom) * Width() + x];
}

void Picture::SetPixel(int x, int yFromBottom, Color32 color) {
  if (!pixels || x < 0 || yFromBottom < 0 || x >= Width() || yFromBottom >= Height()) return;
  pixels->Change()[size_t(Height() - 1 - yFromBottom) * Width() + x] = color;
}

Picture Picture::FromBytes(std::string name, const std::string& fileBytes) {
  return {std::move(name), Pixels::Read(fileBytes)};
}

Picture Picture::Blank(std::string name, int width, int height, Color32 color) {
  width = std::max(width, 1);
  height = std::max(height, 1);
  return {std::move(name), std::make_shared<Pixels>(width, height, std::vector(size_t(width) * height, color))};
}

static std::function<Picture(const std::string&)>& PictureSource() {
  static std::function<Picture(const std::string&)> find;
  return find;
}

PictureFinder SetPictureLookup(PictureFinder find) { return std::exchange(PictureSource(), std::move(find)); }

void ParseFieldValue(std::string_view text, Picture& picture) {
  picture = PictureSource() && !text.empty() ? PictureSource()(std::string(text)) : Picture();
}
