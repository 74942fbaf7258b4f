#include "engine/drawing/Atlas.h"

#include <SDL.h>

#include <algorithm>

#include "engine/drawing/MakeTexture.h"

namespace {

constexpr int atlasSide = 1024, atlasWhite = 8;  // sides of a page and of its white patch, in pixels
constexpr size_t maxAtlasPages = 8;
constexpr int shelfStep = 8;   // all shelf heights are multiples of this
constexpr int spotBorder = 1;  // width of the frame around a spot

// Returns the pixels with a frame around them. Without it, smoothing would mix in pixels of the neighbouring spots.
std::vector<Color32> WithBorder(int width, int height, const Color32* pixels, Atlas::Border border) {
  const int fullWidth = width + 2 * spotBorder;
  const int fullHeight = height + 2 * spotBorder;
  std::vector<Color32> bordered(size_t(fullWidth) * fullHeight, Color32(0, 0, 0, 0));
  for (int y = 0; y < fullHeight; y++) {
    for (int x = 0; x < fullWidth; x++) {
      const int sourceX = std::clamp(x - spotBorder, 0, width - 1);
      const int sourceY = std::clamp(y - spotBorder, 0, height - 1);
      const bool isBorder = sourceX != x - spotBorder || sourceY != y - spotBorder;
      if (isBorder && border == Atlas::Border::Clear) continue;
      bordered[size_t(y) * fullWidth + x] = pixels[size_t(sourceY) * width + sourceX];
    }
  }
  return bordered;
}

int ShelfHeightFor(int spotHeight) { return (spotHeight + shelfStep - 1) / shelfStep * shelfStep; }

// Returns the texture coordinates of a spot without its frame.
Rect UvInside(const SDL_Rect& spot) {
  constexpr float pixel = 1.f / atlasSide;
  const int left = spot.x + spotBorder;
  const int bottom = spot.y + spot.h - spotBorder;  // counted from the top
  return {left * pixel, 1 - bottom * pixel, (spot.w - 2 * spotBorder) * pixel, (spot.h - 2 * spotBorder) * pixel};
}

}  // namespace

Atlas::~Atlas() {
  for (auto& page : pages) SDL_DestroyTexture(page.texture);
}

Vec2 Atlas::WhiteTexel() { return {atlasWhite * 0.5f / atlasSide, 1 - atlasWhite * 0.5f / atlasSide}; }

SDL_Texture* Atlas::Page(int page) {
  if (pages.empty()) AddPage();
  return page >= 0 && page < int(pages.size()) ? pages[page].texture : nullptr;
}

bool Atlas::IsPage(const SDL_Texture* texture) const {
  return std::ranges::any_of(pages, [=](const PageData& page) { return page.texture == texture; });
}

// Returns false if there are enough pages, or if the driver has no memory left.
bool Atlas::AddPage() {
  if (pages.size() == maxAtlasPages) return false;
  SDL_Texture* texture = MakeTexture(driver, atlasSide, atlasSide);
  if (!texture) return false;

  const std::vector<Color32> white(atlasWhite * atlasWhite);
  const SDL_Rect patch = {0, 0, atlasWhite, atlasWhite};
  SDL_UpdateTexture(texture, &patch, white.data(), atlasWhite * int(sizeof(Color32)));
  const Shelf belowPatch = {atlasWhite, atlasSide - atlasWhite};
  pages.push_back({texture, {belowPatch}});
  return true;
}

Atlas::Shelf* Atlas::ShelfOf(const Entry& entry) {
  for (Shelf& shelf : pages[entry.region.page].shelves) {
    if (shelf.y == entry.shelfY) return &shelf;
  }
  return nullptr;
}

// Also marks the shelf as used in this frame, so that it isn't evicted.
AtlasRegion Atlas::Find(const Key& key) {
  const auto found = entries.find(key);
  if (found == entries.end()) return {};
  const Entry& entry = found->second;
  if (Shelf* shelf = ShelfOf(entry)) shelf->lastFrame = frame;
  return entry.region;
}

// Makes an empty shelf only this high, and adds the rest of it as another shelf.
void Atlas::SplitShelf(std::vector<Shelf>& shelves, size_t index, int height) {
  Shelf& shelf = shelves[index];
  const int restHeight = shelf.height - height;
  if (restHeight < shelfStep) return;
  shelf.height = height;
  const Shelf rest = {shelf.y + height, restHeight};
  shelves.insert(shelves.begin() + long(index) + 1, rest);
}

// Returns a shelf with room for a spot of this size: an empty one, or one that isn't much higher than the spot.
std::optional<Atlas::ShelfPosition> Atlas::FindSpace(int width, int height) const {
  for (int page = 0; page < int(pages.size()); page++) {
    const std::vector<Shelf>& shelves = pages[page].shelves;
    for (size_t i = 0; i < shelves.size(); i++) {
      const Shelf& shelf = shelves[i];
      const bool isHighEnough = shelf.height >= height;
      if (!isHighEnough) continue;

      const bool isEmpty = shelf.used == 0;
      const bool wastesLittle = shelf.height <= ShelfHeightFor(height) + shelfStep;
      if (isEmpty || (wastesLittle && shelf.used + width <= atlasSide)) return ShelfPosition{page, i};
    }
  }
  return {};
}

// Returns as many shelves as it takes to reach this height, from `first` down. Returns nothing if the page ends before.
std::optional<Atlas::ShelfRange> Atlas::ShelvesFrom(int page, size_t first, int height) const {
  const std::vector<Shelf>& shelves = pages[page].shelves;
  int totalHeight = 0;
  uint64_t lastFrame = 0;
  size_t end = first;
  for (; end < shelves.size() && totalHeight < height; end++) {
    totalHeight += shelves[end].height;
    lastFrame = std::max(lastFrame, shelves[end].lastFrame);
  }
  if (totalHeight < height) return {};
  return ShelfRange{page, first, end - first, lastFrame};
}

// Returns the neighbouring shelves that have been unused for longest, and for more than `minIdleFrames`. Together, they
// are at least this high.
std::optional<Atlas::ShelfRange> Atlas::FindOldestShelves(int height, uint64_t minIdleFrames) const {
  const uint64_t firstRecentFrame = frame - minIdleFrames;
  std::optional<ShelfRange> oldest;
  for (int page = 0; page < int(pages.size()); page++) {
    for (size_t first = 0; first < pages[page].shelves.size(); first++) {
      const std::optional<ShelfRange> candidate = ShelvesFrom(page, first, height);
      if (!candidate || candidate->lastFrame >= firstRecentFrame) continue;
      if (!oldest || candidate->lastFrame < oldest->lastFrame) oldest = candidate;
    }
  }
  return oldest;
}

// Empties and joins the shelves that FindOldestShelves returns, if there are any.
void Atlas::EvictOldestShelves(int height, uint64_t minIdleFrames) {
  const std::optional<ShelfRange> oldest = FindOldestShelves(height, minIdleFrames);
  if (!oldest) return;

  std::vector<Shelf>& shelves = pages[oldest->page].shelves;
  const auto first = shelves.begin() + long(oldest->first);
  const auto end = first + long(oldest->count);
  int totalHeight = 0;
  for (auto shelf = first; shelf != end; ++shelf) {
    totalHeight += shelf->height;
    for (const Key& key : shelf->keys) entries.erase(key);
  }
  *first = Shelf{first->y, totalHeight};
  shelves.erase(first + 1, end);
}

// A new page takes 4 MB, so first evicts what the last five frames didn't use. Only evicts recent pictures if there is
// still no room on a new page.
std::optional<Atlas::ShelfPosition> Atlas::MakeSpace(int width, int height) {
  constexpr uint64_t recentFrames = 5;
  if (const auto position = FindSpace(width, height)) return position;

  EvictOldestShelves(height, recentFrames);
  if (const auto position = FindSpace(width, height)) return position;

  AddPage();
  if (const auto position = FindSpace(width, height)) return position;

  EvictOldestShelves(height, /*minIdleFrames=*/0);
  return FindSpace(width, height);
}

AtlasRegion Atlas::Store(const Key& key, int width, int height, const Color32* pixels, Border border) {
  const AtlasRegion known = Find(key);
  if (known) return known;

  const int fullWidth = width + 2 * spotBorder;
  const int fullHeight = height + 2 * spotBorder;
  const bool canFit = width >= 1 && height >= 1 && fullWidth <= atlasSide && fullHeight <= atlasSide - atlasWhite;
  if (!canFit) return {};
  const std::optional<ShelfPosition> position = MakeSpace(fullWidth, fullHeight);
  if (!position) return {};

  PageData& page = pages[position->page];
  const bool isShelfEmpty = page.shelves[position->shelf].used == 0;
  if (isShelfEmpty) SplitShelf(page.shelves, position->shelf, ShelfHeightFor(fullHeight));
  Shelf& shelf = page.shelves[position->shelf];
  const SDL_Rect spot = {shelf.used, shelf.y, fullWidth, fullHeight};
  const std::vector<Color32> bordered = WithBorder(width, height, pixels, border);
  SDL_UpdateTexture(page.texture, &spot, bordered.data(), fullWidth * int(sizeof(Color32)));

  const AtlasRegion region = {UvInside(spot), position->page};
  shelf.used += fullWidth;
  shelf.lastFrame = frame;
  shelf.keys.push_back(key);
  entries[key] = {region, shelf.y};
  return region;
}
