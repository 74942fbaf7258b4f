#include "engine/drawing/pictures/Pixels.h"

#include <SDL_image.h>
#include <pugixml.hpp>

#include <atomic>
#include <cstring>

#include "engine/objects/Stage.h"

namespace {

std::atomic<uint64_t> lastPixelsId = 0;
constexpr float largestSide = 8192;

struct PixelsSurface {
  SDL_Surface* surface;
  // Takes over `source` and turns it into 32-bit colours.
  explicit PixelsSurface(SDL_Surface* source)
      : surface(source ? SDL_ConvertSurfaceFormat(source, SDL_PIXELFORMAT_RGBA32, 0) : nullptr) {
    SDL_FreeSurface(source);
  }
  ~PixelsSurface() { SDL_FreeSurface(surface); }
  PixelsSurface(const PixelsSurface&) = delete;

  // Cut or filled up with clear pixels to exactly this size.
  std::vector<Color32> Rows(int width, int height) const {
    std::vector<Color32> rows(size_t(width) * height, Color32(0, 0, 0, 0));
    if (!surface) return rows;
    for (int y = 0; y < std::min(height, surface->h); y++) {
      auto* line = static_cast<const char*>(surface->pixels) + size_t(y) * surface->pitch;
      std::memcpy(&rows[size_t(y) * width], line, size_t(std::min(width, surface->w)) * 4);
    }
    return rows;
  }
};

SDL_RWops* PixelsStream(const std::string& bytes) { return SDL_RWFromConstMem(bytes.data(), int(bytes.size())); }

// The size that an SVG file states, or that of its view box.
Vec2 SvgSize(const std::string& svg) {
  pugi::xml_document document;
  if (!document.load_buffer(svg.data(), svg.size())) return {};
  auto root = document.document_element();
  Vec2 size(root.attribute("width").as_float(), root.attribute("height").as_float());
  bool relative = std::strchr(root.attribute("width").value(), '%');
  if (size.x > 0 && size.y > 0 && !relative) return size;
  float x, y, width, height;
  if (std::sscanf(root.attribute("viewBox").value(), "%f%*[ ,]%f%*[ ,]%f%*[ ,]%f", &x, &y, &width, &height) != 4)
    return {};
  return {width, height};
}

std::vector<Color32> DrawSvg(const std::string& svg, int width, int height) {
  PixelsSurface drawn(IMG_LoadSizedSVG_RW(PixelsStream(svg), width, height));
  return drawn.Rows(width, height);
}

void MultiplyByOpacity(std::vector<Color32>& rows) {
  for (auto& color : rows) color = Premultiplied(color);
}

// How much each source pixel gives to each target pixel along one axis.
struct PixelShare {
  int first;
  std::vector<float> weights;
};

std::vector<PixelShare> PixelShares(int from, int to) {
  std::vector<PixelShare> shares(to);
  double step = double(from) / to;
  for (int i = 0; i < to; i++) {
    double start = i * step, end = std::min((i + 1) * step, double(from));
    shares[i].first = int(start);
    for (int s = int(start); s < from && s < end; s++)
      shares[i].weights.push_back(float((std::min(end, s + 1.0) - std::max(start, double(s))) / (end - start)));
  }
  return shares;
}

// Every target pixel is the average of what it covers.
std::vector<Color32> Filtered(const std::vector<Color32>& source, int fromWidth, int fromHeight, int width,
                              int height) {
  struct Sum {
    float r = 0, g = 0, b = 0, a = 0;
  };
  auto columns = PixelShares(fromWidth, width), lines = PixelShares(fromHeight, height);
  std::vector<Sum> narrow(size_t(width) * fromHeight);
  for (int y = 0; y < fromHeight; y++) {
    for (int x = 0; x < width; x++) {
      Sum& sum = narrow[size_t(y) * width + x];
      const Color32* from = &source[size_t(y) * fromWidth + columns[x].first];
      for (float weight : columns[x].weights) {
        sum.r += from->r * weight, sum.g += from->g * weight, sum.b += from->b * weight, sum.a += from->a * weight;
        from++;
      }
    }
  }
  std::vector<Color32> result(size_t(width) * height);
  for (int y = 0; y < height; y++) {
    for (int x = 0; x < width; x++) {
      Sum sum;
      for (size_t i = 0; i < lines[y].weights.size(); i++) {
        const Sum& from = narrow[size_t(lines[y].first + i) * width + x];
        float weight = lines[y].weights[i];
        sum.r += from.r * weight, sum.g += from.g * weight, sum.b += from.b * weight, sum.a += from.a * weight;
      }
      auto part = [](float v) { return uint8_t(std::min(v + 0.5f, 255.f)); };
      result[size_t(y) * width + x] = {part(sum.r), part(sum.g), part(sum.b), part(sum.a)};
    }
  }
  return result;
}

}  // namespace

Color32 Premultiplied(Color32 color) {
  auto part = [&](int v) { return uint8_t((v * color.a + 127) / 255); };
  return {part(color.r), part(color.g), part(color.b), color.a};
}

Color32 Greyed(Color32 color) {
  auto grey = uint8_t((color.r * 299 + color.g * 587 + color.b * 114 + 500) / 1000);
  return {grey, grey, grey, color.a};
}

Pixels::Pixels(int width, int height, std::vector<Color32> rows)
    : id(++lastPixelsId), size(float(width), float(height)), rows(std::move(rows)) {}
Pixels::Pixels(std::string svg, Vec2 size) : id(++lastPixelsId), size(size), svg(std::move(svg)) {}

std::shared_ptr<Pixels> Pixels::Read(const std::string& bytes) {
  SDL_RWops* stream = PixelsStream(bytes);
  if (!stream) return nullptr;
  bool isPicture = IMG_isPNG(stream) || IMG_isJPG(stream), isSvg = !isPicture && IMG_isSVG(stream);
  if (isPicture) {
    PixelsSurface read(IMG_Load_RW(stream, 1));
    if (!read.surface) return nullptr;
    int width = read.surface->w, height = read.surface->h;
    return std::make_shared<Pixels>(width, height, read.Rows(width, height));
  }
  SDL_RWclose(stream);
  Vec2 size = isSvg ? SvgSize(bytes) : Vec2();
  if (!(size.x > 0 && size.y > 0 && size.x <= largestSide && size.y <= largestSide)) return nullptr;
  return std::make_shared<Pixels>(bytes, size);
}

const std::vector<Color32>& Pixels::Rows() {
  if (rows.empty()) rows = DrawSvg(svg, Width(), Height());
  return rows;
}

std::vector<Color32>& Pixels::Change() {
  Rows();
  svg.clear();
  version++;
  outline.reset();
  inGrey.reset();
  Stage::MarkChanged();
  return rows;
}

const std::shared_ptr<Pixels>& Pixels::InGrey() {
  if (inGrey) return inGrey;
  inGrey = IsVector() ? std::make_shared<Pixels>(svg, size) : std::make_shared<Pixels>(Width(), Height(), rows);
  inGrey->keepsSize = keepsSize;
  inGrey->isGrey = true;
  return inGrey;
}

std::vector<Color32> Pixels::Copy(int width, int height) {
  std::vector<Color32> copy = CopyInColour(width, height);
  if (isGrey) std::ranges::transform(copy, copy.begin(), Greyed);
  return copy;
}

std::vector<Color32> Pixels::CopyInColour(int width, int height) {
  std::vector<Color32> copy;
  if (IsVector()) {
    // Drawn in its own proportions and large enough for both sides, then squeezed if need be.
    float scale = std::max(width / size.x, height / size.y);
    int fullWidth = int(std::lround(size.x * scale)), fullHeight = int(std::lround(size.y * scale));
    copy = DrawSvg(svg, fullWidth, fullHeight);
    MultiplyByOpacity(copy);
    return fullWidth == width && fullHeight == height ? copy : Filtered(copy, fullWidth, fullHeight, width, height);
  }
  copy = rows;
  MultiplyByOpacity(copy);
  return width == Width() && height == Height() ? copy : Filtered(copy, Width(), Height(), width, height);
}

bool SavePng(const std::string& path, int width, int height, const std::vector<Color32>& rows) {
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Color32*>(rows.data()), width, height, 32,
                                                            width * 4, SDL_PIXELFORMAT_RGBA32);
  bool saved = surface && IMG_SavePNG(surface, path.c_str()) == 0;
  SDL_FreeSurface(surface);
  return saved;
}

std::string JpegBytes(int width, int height, const std::vector<Color32>& rows, int quality) {
  PixelsSurface picture(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Color32*>(rows.data()), width, height, 32,
                                                           width * 4, SDL_PIXELFORMAT_RGBA32));
  std::string bytes(rows.size() * 4 + 4096, 0);  // more than any JPEG of them takes
  SDL_RWops* stream = SDL_RWFromMem(bytes.data(), int(bytes.size()));
  if (!stream) return {};
  bool written = picture.surface && IMG_SaveJPG_RW(picture.surface, stream, 0, std::clamp(quality, 1, 100)) == 0;
  size_t length = written ? size_t(SDL_RWtell(stream)) : 0;
  SDL_RWclose(stream);
  return bytes.substr(0, length);
}
