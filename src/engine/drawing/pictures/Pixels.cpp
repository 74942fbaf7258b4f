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
constexpr int bytesPerPixel = sizeof(Color32);

struct PixelsSurface {
  SDL_Surface* surface;
  // Takes ownership of `source`, and converts it to 32-bit colours.
  explicit PixelsSurface(SDL_Surface* source) : surface(source) {
    if (!source) return;
    const bool isConverted = source->format->format == SDL_PIXELFORMAT_RGBA32 && !SDL_HasColorKey(source);
    if (isConverted) return;
    surface = SDL_ConvertSurfaceFormat(source, SDL_PIXELFORMAT_RGBA32, 0);
    SDL_FreeSurface(source);
  }
  ~PixelsSurface() { SDL_FreeSurface(surface); }
  PixelsSurface(const PixelsSurface&) = delete;

  // Crops the surface to this size in place, after which it can't be used again. Returns nothing if it is too small.
  std::span<Color32> CutTo(int width, int height) {
    if (!surface || surface->w < width || surface->h < height) return {};
    auto* rows = static_cast<Color32*>(surface->pixels);
    for (int y = 1; y < height; y++) {
      const Color32* row = rows + size_t(y) * surface->pitch / bytesPerPixel;
      std::memmove(rows + size_t(y) * width, row, size_t(width) * bytesPerPixel);
    }
    return {rows, size_t(width) * height};
  }

  // Returns the pixels, cropped to exactly this size or padded with transparent ones.
  std::vector<Color32> Rows(int width, int height) const {
    std::vector<Color32> rows(size_t(width) * height, Color32(0, 0, 0, 0));
    if (!surface) return rows;
    const int copiedWidth = std::min(width, surface->w);
    const int copiedHeight = std::min(height, surface->h);
    for (int y = 0; y < copiedHeight; y++) {
      const char* row = static_cast<const char*>(surface->pixels) + size_t(y) * surface->pitch;
      std::memcpy(&rows[size_t(y) * width], row, size_t(copiedWidth) * bytesPerPixel);
    }
    return rows;
  }
};

SDL_RWops* PixelsStream(const std::string& bytes) { return SDL_RWFromConstMem(bytes.data(), int(bytes.size())); }

// Returns the size given in an SVG file, or else that of its view box.
Vec2 SvgSize(const std::string& svg) {
  pugi::xml_document document;
  if (!document.load_buffer(svg.data(), svg.size())) return {};
  const pugi::xml_node root = document.document_element();
  const Vec2 size(root.attribute("width").as_float(), root.attribute("height").as_float());
  const bool isPercentage = std::strchr(root.attribute("width").value(), '%');
  if (size.x > 0 && size.y > 0 && !isPercentage) return size;

  float x, y, width, height;
  const char* viewBox = root.attribute("viewBox").value();
  const int numbersRead = std::sscanf(viewBox, "%f%*[ ,]%f%*[ ,]%f%*[ ,]%f", &x, &y, &width, &height);
  if (numbersRead != 4) return {};
  return {width, height};
}

// Returns an empty size if the file is incomplete.
Vec2 PngSize(const std::string& png) {
  constexpr size_t widthOffset = 16, heightOffset = 20, lastChunkLength = 8, shortestFile = 45;
  const bool isComplete = png.size() >= shortestFile && png.substr(png.size() - lastChunkLength, 4) == "IEND";
  if (!isComplete) return {};
  auto numberAt = [&](size_t offset) {
    uint32_t value = 0;
    for (unsigned char byte : png.substr(offset, 4)) value = value << 8 | byte;
    return float(value);
  };
  return {numberAt(widthOffset), numberAt(heightOffset)};
}

// Damaged files can claim any size, so we only trust sizes up to this limit.
bool IsPlausibleSize(Vec2 size) { return size.x > 0 && size.y > 0 && size.x <= maxSide && size.y <= maxSide; }

PixelsSurface DrawSvg(const std::string& svg, int width, int height) {
  SDL_RWops* stream = PixelsStream(svg);
  SDL_Surface* drawn = IMG_LoadSizedSVG_RW(stream, width, height);
  SDL_RWclose(stream);  // unlike SDL's other readers, this one leaves it open
  return PixelsSurface(drawn);
}

// The size at which to render a drawing, and the size to which to crop it.
struct SvgRenderSize {
  int drawnWidth, drawnHeight;
  int width, height;
};

// Returns a size that covers the target, at the drawing's own aspect ratio.
SvgRenderSize RenderSizeFor(Vec2 drawing, int targetWidth, int targetHeight) {
  const Vec2 exactSize = drawing * std::max(targetWidth / drawing.x, targetHeight / drawing.y);
  // If a large drawing is less than two pixels longer than the target, crop it, instead of squashing it later. That is
  // faster, and keeps it sharp up to the edge.
  const bool isLarge = std::min(targetWidth, targetHeight) >= 256;
  const bool isCropped = isLarge && exactSize.x < targetWidth + 2 && exactSize.y < targetHeight + 2;
  if (isCropped) {
    auto roundedUp = [](float side) { return int(std::ceil(side - 0.01f)); };
    return {roundedUp(exactSize.x), roundedUp(exactSize.y), targetWidth, targetHeight};
  }
  const int width = int(std::round(exactSize.x));
  const int height = int(std::round(exactSize.y));
  return {width, height, width, height};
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

std::vector<PixelShare> PixelShares(int sourceCount, int targetCount) {
  std::vector<PixelShare> shares(targetCount);
  const double step = double(sourceCount) / targetCount;
  for (int i = 0; i < targetCount; i++) {
    const double start = i * step;
    const double end = std::min((i + 1) * step, double(sourceCount));
    shares[i].first = int(start);
    for (int source = int(start); source < sourceCount && source < end; source++) {
      const double covered = std::min(end, source + 1.0) - std::max(start, double(source));
      shares[i].weights.push_back(float(covered / (end - start)));
    }
  }
  return shares;
}

using ColorSum = std::array<float, 4>;  // red, green, blue and opacity

Color32 RoundedColor(const ColorSum& sum) {
  auto rounded = [](float value) { return uint8_t(std::min(value + 0.5f, 255.f)); };
  return {rounded(sum[0]), rounded(sum[1]), rounded(sum[2]), rounded(sum[3])};
}

// Every target pixel is the average of the source pixels it covers. `target` may be `source` if neither side grows.
void ScaleByAveraging(const Color32* source, int sourceWidth, int sourceHeight, Color32* target, int width,
                      int height) {
  const std::vector<PixelShare> columns = PixelShares(sourceWidth, width);
  const std::vector<PixelShare> rows = PixelShares(sourceHeight, height);
  std::vector<ColorSum> averageRow(sourceWidth);
  for (const PixelShare& row : rows) {
    // First average the source rows, at their full width.
    std::ranges::fill(averageRow, ColorSum());
    const Color32* pixel = source + size_t(row.first) * sourceWidth;
    for (float weight : row.weights) {
      for (ColorSum& sum : averageRow) {
        sum[0] += pixel->r * weight;
        sum[1] += pixel->g * weight;
        sum[2] += pixel->b * weight;
        sum[3] += pixel->a * weight;
        pixel++;
      }
    }

    for (const PixelShare& column : columns) {
      ColorSum sum = {};
      const ColorSum* covered = &averageRow[column.first];
      for (float weight : column.weights) {
        for (size_t i = 0; i < sum.size(); i++) sum[i] += (*covered)[i] * weight;
        covered++;
      }
      *target++ = RoundedColor(sum);
    }
  }
}

}  // namespace

Color32 Premultiplied(Color32 color) {
  auto multiplied = [&](int value) { return uint8_t((value * color.a + 127) / 255); };  // rounded
  return {multiplied(color.r), multiplied(color.g), multiplied(color.b), color.a};
}

Color32 ToGreyscale(Color32 color) {
  auto grey = uint8_t((color.r * 299 + color.g * 587 + color.b * 114 + 500) / 1000);
  return {grey, grey, grey, color.a};
}

Pixels::Pixels(int width, int height, std::vector<Color32> rows)
    : id(++lastPixelsId), size(float(width), float(height)), rows(std::move(rows)) {}
Pixels::Pixels(std::string svg, Vec2 size) : id(++lastPixelsId), size(size), svg(std::move(svg)) {}

std::shared_ptr<Pixels> Pixels::Read(const std::string& bytes) {
  const std::unique_ptr<SDL_RWops, int (*)(SDL_RWops*)> stream(PixelsStream(bytes), SDL_RWclose);
  if (!stream) return nullptr;

  const bool isPng = IMG_isPNG(stream.get());
  const Vec2 pngSize = isPng ? PngSize(bytes) : Vec2();
  const bool canDecodeLater = IsPlausibleSize(pngSize);
  if (canDecodeLater) {  // decode it when it's first shown
    auto pixels = std::make_shared<Pixels>(int(pngSize.x), int(pngSize.y), std::vector<Color32>());
    pixels->png = bytes;
    return pixels;
  }

  // Decode a JPEG now to find out its size, and any other PNG to find out if it can be read at all.
  const bool isBitmap = isPng || IMG_isJPG(stream.get());
  if (isBitmap) {
    const PixelsSurface decoded(IMG_Load_RW(stream.get(), /*freesrc=*/0));
    if (!decoded.surface) return nullptr;
    const int width = decoded.surface->w;
    const int height = decoded.surface->h;
    return std::make_shared<Pixels>(width, height, decoded.Rows(width, height));
  }

  const bool isSvg = IMG_isSVG(stream.get());
  const Vec2 svgSize = isSvg ? SvgSize(bytes) : Vec2();
  return IsPlausibleSize(svgSize) ? std::make_shared<Pixels>(bytes, svgSize) : nullptr;
}

const std::vector<Color32>& Pixels::Rows() {
  if (!rows.empty()) return rows;
  if (IsVector()) {
    rows = DrawSvg(svg, Width(), Height()).Rows(Width(), Height());
    return rows;
  }
  const std::string file = std::move(png);  // frees the file's memory at the end
  const PixelsSurface decoded(IMG_Load_RW(PixelsStream(file), /*freesrc=*/1));
  if (!decoded.surface) Log::Warning("A picture is damaged: {}", IMG_GetError());
  rows = decoded.Rows(Width(), Height());
  return rows;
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
  auto clone = std::make_shared<Pixels>(svg, size);
  clone->isGrey = isGrey;
  return clone;
}

const std::shared_ptr<Pixels>& Pixels::CachedGreyscaleCopy() {
  if (greyscaleCopy) return greyscaleCopy;
  if (IsVector()) greyscaleCopy = std::make_shared<Pixels>(svg, size);
  else greyscaleCopy = std::make_shared<Pixels>(Width(), Height(), Rows());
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
  if (IsVector()) return LendScaledDrawing(width, height, use);
  std::vector<Color32> copy = Rows();
  ScaleAndLend({copy, Width(), Height()}, width, height, use);
}

void Pixels::LendScaledDrawing(int width, int height, const std::function<void(std::span<Color32>)>& use) const {
  const SvgRenderSize rendered = RenderSizeFor(size, width, height);
  PixelsSurface drawing = DrawSvg(svg, rendered.drawnWidth, rendered.drawnHeight);
  std::span<Color32> pixels = drawing.CutTo(rendered.width, rendered.height);
  std::vector<Color32> padded;
  const bool isTooSmall = pixels.empty();  // for example, because the drawing is damaged
  if (isTooSmall) {
    padded = drawing.Rows(rendered.width, rendered.height);
    pixels = padded;
  }
  ScaleAndLend({pixels, rendered.width, rendered.height}, width, height, use);
}

// Changes the pixels of `full`. The scaled pixels take their place, unless they need more room.
void Pixels::ScaleAndLend(const Block& full, int width, int height,
                          const std::function<void(std::span<Color32>)>& use) const {
  PremultiplyAlpha(full.pixels);
  const size_t pixelCount = size_t(width) * height;
  const bool grows = width > full.width || height > full.height;
  std::vector<Color32> enlarged;
  if (grows) enlarged.resize(pixelCount);
  const std::span<Color32> scaled = grows ? std::span(enlarged) : full.pixels.first(pixelCount);

  const bool isSameSize = width == full.width && height == full.height;
  if (!isSameSize) ScaleByAveraging(full.pixels.data(), full.width, full.height, scaled.data(), width, height);
  if (isGrey) std::ranges::transform(scaled, scaled.begin(), ToGreyscale);
  use(scaled);
}

bool SavePng(const std::string& path, int width, int height, const std::vector<Color32>& rows) {
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Color32*>(rows.data()), width, height, 32,
                                                            width * bytesPerPixel, SDL_PIXELFORMAT_RGBA32);
  const bool isSaved = surface && IMG_SavePNG(surface, path.c_str()) == 0;
  SDL_FreeSurface(surface);
  return isSaved;
}

std::string EncodeJpeg(int width, int height, const std::vector<Color32>& rows, int quality) {
  const PixelsSurface picture(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Color32*>(rows.data()), width, height, 32,
                                                                 width * bytesPerPixel, SDL_PIXELFORMAT_RGBA32));
  std::string bytes(rows.size() * bytesPerPixel + 4096, 0);  // larger than any JPEG of these pixels
  SDL_RWops* stream = SDL_RWFromMem(bytes.data(), int(bytes.size()));
  if (!stream) return {};

  const bool isWritten =
      picture.surface && IMG_SaveJPG_RW(picture.surface, stream, /*freedst=*/0, std::clamp(quality, 1, 100)) == 0;
  const size_t length = isWritten ? size_t(SDL_RWtell(stream)) : 0;
  SDL_RWclose(stream);
  return bytes.substr(0, length);
}
