#include "engine/drawing/pictures/Pixels.h"

#include <SDL_image.h>
#include <pugixml.hpp>

#include <array>
#include <atomic>
#include <cstring>

#include "engine/objects/Stage.h"
#include "engine/values/Log.h"

namespace {

std::atomic<uint64_t> lastPixelsId = 0;
constexpr float maxSide = 8192;

struct PixelsSurface {
  SDL_Surface* surface;
  // Takes ownership of `source`, and converts it to 32-bit colours.
  explicit PixelsSurface(SDL_Surface* source) : surface(source) {
    if (!source || (source->format->format == SDL_PIXELFORMAT_RGBA32 && !SDL_HasColorKey(source))) return;
    surface = SDL_ConvertSurfaceFormat(source, SDL_PIXELFORMAT_RGBA32, 0);
    SDL_FreeSurface(source);
  }
  ~PixelsSurface() { SDL_FreeSurface(surface); }
  PixelsSurface(const PixelsSurface&) = delete;

  // Crops the surface to this size in place, after which it can't be used again. Returns nothing if it is too small.
  std::span<Color32> CutTo(int width, int height) const {
    if (!surface || surface->w < width || surface->h < height) return {};
    auto* rows = static_cast<Color32*>(surface->pixels);
    for (int y = 1; y < height; y++)
      std::memmove(rows + size_t(y) * width, rows + size_t(y) * surface->pitch / 4, size_t(width) * 4);
    return {rows, size_t(width) * height};
  }

  // Returns the pixels, cropped to exactly this size or padded with transparent ones.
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

// Returns the size given in an SVG file, or else that of its view box.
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

// Returns an empty size if the file is incomplete.
Vec2 PngSize(const std::string& png) {
  constexpr size_t widthAt = 16, heightAt = 20, lastChunk = 8;
  if (png.size() < 45 || png.substr(png.size() - lastChunk, 4) != "IEND") return {};
  auto number = [&](size_t at) {
    uint32_t value = 0;
    for (unsigned char byte : png.substr(at, 4)) value = value << 8 | byte;
    return float(value);
  };
  return {number(widthAt), number(heightAt)};
}

bool IsSupportedSize(Vec2 size) { return size.x > 0 && size.y > 0 && size.x <= maxSide && size.y <= maxSide; }

PixelsSurface DrawSvg(const std::string& svg, int width, int height) {
  SDL_RWops* stream = PixelsStream(svg);
  SDL_Surface* drawn = IMG_LoadSizedSVG_RW(stream, width, height);
  SDL_RWclose(stream);  // unlike SDL's other readers, this one leaves it open
  return PixelsSurface(drawn);
}

void PremultiplyAlpha(std::span<Color32> rows) {
  for (auto& color : rows)
    if (color.a < 255) color = Premultiplied(color);
}

// The source pixels that one target pixel covers along one axis, and how much each of them contributes.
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

// Every target pixel is the average of the source pixels it covers. `target` may be `source` if neither side grows.
void Filter(const Color32* source, int fromWidth, int fromHeight, Color32* target, int width, int height) {
  using Sum = std::array<float, 4>;
  const auto columns = PixelShares(fromWidth, width), lines = PixelShares(fromHeight, height);
  std::vector<Sum> line(fromWidth);
  for (const PixelShare& rows : lines) {
    std::ranges::fill(line, Sum());
    const Color32* from = source + size_t(rows.first) * fromWidth;
    for (float weight : rows.weights) {
      for (Sum& sum : line) {
        sum[0] += from->r * weight, sum[1] += from->g * weight, sum[2] += from->b * weight, sum[3] += from->a * weight;
        from++;
      }
    }
    for (const PixelShare& column : columns) {
      Sum sum = {};
      const Sum* part = &line[column.first];
      for (float weight : column.weights) {
        for (size_t i = 0; i < 4; i++) sum[i] += (*part)[i] * weight;
        part++;
      }
      auto rounded = [](float v) { return uint8_t(std::min(v + 0.5f, 255.f)); };
      *target++ = {rounded(sum[0]), rounded(sum[1]), rounded(sum[2]), rounded(sum[3])};
    }
  }
}

}  // namespace

Color32 Premultiplied(Color32 color) {
  auto part = [&](int v) { return uint8_t((v * color.a + 127) / 255); };
  return {part(color.r), part(color.g), part(color.b), color.a};
}

Color32 ToGreyscale(Color32 color) {
  auto grey = uint8_t((color.r * 299 + color.g * 587 + color.b * 114 + 500) / 1000);
  return {grey, grey, grey, color.a};
}

Pixels::Pixels(int width, int height, std::vector<Color32> rows)
    : id(++lastPixelsId), size(float(width), float(height)), rows(std::move(rows)) {}
Pixels::Pixels(std::string svg, Vec2 size) : id(++lastPixelsId), size(size), svg(std::move(svg)) {}

std::shared_ptr<Pixels> Pixels::Read(const std::string& bytes) {
  SDL_RWops* stream = PixelsStream(bytes);
  if (!stream) return nullptr;
  if (const Vec2 size = IMG_isPNG(stream) ? PngSize(bytes) : Vec2(); IsSupportedSize(size)) {
    SDL_RWclose(stream);
    auto pixels = std::make_shared<Pixels>(int(size.x), int(size.y), std::vector<Color32>());
    pixels->png = bytes;
    return pixels;
  }
  bool isPicture = IMG_isPNG(stream) || IMG_isJPG(stream), isSvg = !isPicture && IMG_isSVG(stream);
  if (isPicture) {
    PixelsSurface read(IMG_Load_RW(stream, 1));
    if (!read.surface) return nullptr;
    int width = read.surface->w, height = read.surface->h;
    return std::make_shared<Pixels>(width, height, read.Rows(width, height));
  }
  SDL_RWclose(stream);
  Vec2 size = isSvg ? SvgSize(bytes) : Vec2();
  return IsSupportedSize(size) ? std::make_shared<Pixels>(bytes, size) : nullptr;
}

const std::vector<Color32>& Pixels::Rows() {
  if (!rows.empty()) return rows;
  if (IsVector()) return rows = DrawSvg(svg, Width(), Height()).Rows(Width(), Height());
  const std::string file = std::move(png);
  const PixelsSurface read(IMG_Load_RW(PixelsStream(file), 1));
  if (!read.surface) Log::Warning("A picture is damaged: {}", IMG_GetError());
  return rows = read.Rows(Width(), Height());
}

std::vector<Color32>& Pixels::Change() {
  Rows();
  svg.clear();
  version++;
  outline.reset();
  greyscaleCopy.reset();
  Stage::RequestRedraw();
  return rows;
}

std::shared_ptr<Pixels> Pixels::CloneDrawing() const {
  auto same = std::make_shared<Pixels>(svg, size);
  same->isGrey = isGrey;
  return same;
}

const std::shared_ptr<Pixels>& Pixels::GreyscaleCopy() {
  if (greyscaleCopy) return greyscaleCopy;
  greyscaleCopy =
      IsVector() ? std::make_shared<Pixels>(svg, size) : std::make_shared<Pixels>(Width(), Height(), Rows());
  greyscaleCopy->neverDownscaled = neverDownscaled;
  greyscaleCopy->isGrey = true;
  return greyscaleCopy;
}

std::vector<Color32> Pixels::Copy(int width, int height) {
  std::vector<Color32> copy;
  LendScaledPixels(width, height, [&](std::span<Color32> shown) { copy.assign(shown.begin(), shown.end()); });
  return copy;
}

void Pixels::LendScaledPixels(int width, int height, const std::function<void(std::span<Color32>)>& use) {
  // Render a drawing at its own aspect ratio, large enough to cover the target, then squash it if necessary.
  const float scale = IsVector() ? std::max(width / size.x, height / size.y) : 1;
  const Vec2 exact = size * scale;
  // If a large drawing is only a pixel too long, crop it instead. That is faster, and keeps it sharp up to the edge.
  const bool isCut = IsVector() && std::min(width, height) >= 256 && exact.x < width + 2 && exact.y < height + 2;
  auto whole = [&](float side) { return int(isCut ? std::ceil(side - 0.01f) : std::round(side)); };
  const PixelsSurface drawn = IsVector() ? DrawSvg(svg, whole(exact.x), whole(exact.y)) : PixelsSurface(nullptr);
  const int fullWidth = isCut ? width : whole(exact.x), fullHeight = isCut ? height : whole(exact.y);
  std::vector<Color32> own, larger;
  std::span<Color32> full = drawn.CutTo(fullWidth, fullHeight);
  if (full.empty()) full = own = IsVector() ? drawn.Rows(fullWidth, fullHeight) : Rows();
  PremultiplyAlpha(full);

  if (width > fullWidth || height > fullHeight) larger.resize(size_t(width) * height);
  const std::span<Color32> copy = larger.empty() ? full.first(size_t(width) * height) : larger;
  if (width != fullWidth || height != fullHeight)
    Filter(full.data(), fullWidth, fullHeight, copy.data(), width, height);
  if (isGrey) std::ranges::transform(copy, copy.begin(), ToGreyscale);
  use(copy);
}

bool SavePng(const std::string& path, int width, int height, const std::vector<Color32>& rows) {
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Color32*>(rows.data()), width, height, 32,
                                                            width * 4, SDL_PIXELFORMAT_RGBA32);
  bool saved = surface && IMG_SavePNG(surface, path.c_str()) == 0;
  SDL_FreeSurface(surface);
  return saved;
}

std::string EncodeJpeg(int width, int height, const std::vector<Color32>& rows, int quality) {
  PixelsSurface picture(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Color32*>(rows.data()), width, height, 32,
                                                           width * 4, SDL_PIXELFORMAT_RGBA32));
  std::string bytes(rows.size() * 4 + 4096, 0);  // larger than any JPEG of these pixels
  SDL_RWops* stream = SDL_RWFromMem(bytes.data(), int(bytes.size()));
  if (!stream) return {};
  bool written = picture.surface && IMG_SaveJPG_RW(picture.surface, stream, 0, std::clamp(quality, 1, 100)) == 0;
  size_t length = written ? size_t(SDL_RWtell(stream)) : 0;
  SDL_RWclose(stream);
  return bytes.substr(0, length);
}
