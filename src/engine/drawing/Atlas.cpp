#include "engine/drawing/Atlas.h"

#include <SDL.h>

#include <algorithm>

#include "engine/drawing/MakeTexture.h"

namespace {
constexpr int atlasSide = 1024, atlasWhite = 8, atlasPages = 8;
}

Atlas::~Atlas() {
  for (auto& page : pages) SDL_DestroyTexture(page.texture);
}

Vec2 Atlas::WhiteTexel() { return {atlasWhite * 0.5f / atlasSide, 1 - atlasWhite * 0.5f / atlasSide}; }

SDL_Texture* Atlas::Page(int page) {
  if (pages.empty()) AddPage();
  return page >= 0 && page < int(pages.size()) ? pages[page].texture : nullptr;
}

bool Atlas::AddPage() {
  if (pages.size() == atlasPages) return false;
  SDL_Texture* texture = MakeTexture(driver, atlasSide, atlasSide);
  if (!texture) return false;
  std::vector<Color32> white(atlasWhite * atlasWhite);
  SDL_Rect patch = {0, 0, atlasWhite, atlasWhite};
  SDL_UpdateTexture(texture, &patch, white.data(), atlasWhite * 4);
  pages.push_back({texture, {{atlasWhite, atlasSide - atlasWhite}}});
  return true;
}

Atlas::Shelf* Atlas::ShelfOf(const Entry& entry) {
  for (auto& shelf : pages[entry.region.page].shelves)
    if (shelf.y == entry.shelfY) return &shelf;
  return nullptr;
}

AtlasRegion Atlas::Find(const Key& key) {
  auto found = entries.find(key);
  if (found == entries.end()) return {};
  if (Shelf* shelf = ShelfOf(found->second)) shelf->lastFrame = frame;
  return found->second.region;
}

// Finds a shelf with room for a picture. Splits an empty shelf, so that it's only as high as the picture, rounded up.
Atlas::Place Atlas::FindSpace(int width, int height) {
  int rounded = (height + 7) / 8 * 8;
  for (int p = 0; p < int(pages.size()); p++) {
    auto& shelves = pages[p].shelves;
    for (size_t s = 0; s < shelves.size(); s++) {
      if (shelves[s].used > 0) {
        bool fits = shelves[s].height >= height && shelves[s].height <= rounded + 8;
        if (fits && shelves[s].used + width <= atlasSide) return {p, s};
      } else if (shelves[s].height >= height) {
        int rest = shelves[s].height - rounded;
        if (rest >= 8) {
          shelves[s].height = rounded;
          shelves.insert(shelves.begin() + long(s) + 1, Shelf{shelves[s].y + rounded, rest});
        }
        return {p, s};
      }
    }
  }
  return {};
}

// Empties and joins the neighbouring shelves that have been unused for longest, and for more than `minIdleFrames`.
Atlas::Place Atlas::EvictAndFindSpace(int height, uint64_t minIdleFrames) {
  Place best;
  size_t bestCount = 0;
  uint64_t bestFrame = frame - minIdleFrames;
  for (int p = 0; p < int(pages.size()); p++) {
    auto& shelves = pages[p].shelves;
    for (size_t s = 0; s < shelves.size(); s++) {
      int total = 0;
      uint64_t latest = 0;
      for (size_t end = s; end < shelves.size() && total < height; end++) {
        total += shelves[end].height;
        latest = std::max(latest, shelves[end].lastFrame);
        if (total < height || latest >= bestFrame) continue;
        best = {p, s};
        bestCount = end - s + 1;
        bestFrame = latest;
      }
    }
  }
  if (best.page < 0) return {};

  auto& shelves = pages[best.page].shelves;
  int total = 0;
  for (size_t s = best.shelf; s < best.shelf + bestCount; s++) {
    total += shelves[s].height;
    for (auto& key : shelves[s].keys) entries.erase(key);
  }
  shelves[best.shelf] = Shelf{shelves[best.shelf].y, total};
  shelves.erase(shelves.begin() + long(best.shelf) + 1, shelves.begin() + long(best.shelf + bestCount));
  return best;
}

AtlasRegion Atlas::Store(const Key& key, int width, int height, const Color32* pixels, Border border) {
  if (AtlasRegion known = Find(key)) return known;
  int fullWidth = width + 2, fullHeight = height + 2;
  if (width < 1 || height < 1 || fullWidth > atlasSide || fullHeight > atlasSide - atlasWhite) return {};
  Page(0);
  Place place = FindSpace(fullWidth, fullHeight);
  // First evict what the last five frames didn't use, then add a page, and only then evict recent pictures.
  if (place.page < 0 && EvictAndFindSpace(fullHeight, 5).page >= 0) place = FindSpace(fullWidth, fullHeight);
  if (place.page < 0 && AddPage()) place = FindSpace(fullWidth, fullHeight);
  if (place.page < 0 && EvictAndFindSpace(fullHeight, 0).page >= 0) place = FindSpace(fullWidth, fullHeight);
  if (place.page < 0) return {};

  std::vector<Color32> bordered(size_t(fullWidth) * fullHeight, Color32(0, 0, 0, 0));
  for (int y = 0; y < fullHeight; y++) {
    for (int x = 0; x < fullWidth; x++) {
      bool outside = x == 0 || y == 0 || x == fullWidth - 1 || y == fullHeight - 1;
      if (outside && border == Border::Clear) continue;
      int fromX = std::clamp(x - 1, 0, width - 1), fromY = std::clamp(y - 1, 0, height - 1);
      bordered[size_t(y) * fullWidth + x] = pixels[size_t(fromY) * width + fromX];
    }
  }
  Shelf& shelf = pages[place.page].shelves[place.shelf];
  SDL_Rect target = {shelf.used, shelf.y, fullWidth, fullHeight};
  SDL_UpdateTexture(pages[place.page].texture, &target, bordered.data(), fullWidth * 4);

  constexpr float unit = 1.f / atlasSide;
  AtlasRegion region = {{(target.x + 1) * unit, 1 - (target.y + 1 + height) * unit, width * unit, height * unit},
                        place.page};
  shelf.used += fullWidth;
  shelf.lastFrame = frame;
  shelf.keys.push_back(key);
  entries[key] = {region, shelf.y};
  return region;
}
