// Large textures that glyphs and small pictures share, so that most of a screen needs only one texture. Each page has a
// white patch for plain shapes. If there is no room, spots that haven't been drawn lately are evicted.
#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/drawing/Painter.h"

struct SDL_Renderer;
struct SDL_Texture;

class Atlas {
 public:
  // Each owner numbers its own spots. Text is owner 0, and the owner of a picture's spots is its `Pixels::id`.
  struct Key {
    uint64_t owner, number;
    bool operator==(const Key&) const = default;
  };
  struct KeyHash {
    size_t operator()(const Key& key) const {
      return (key.owner * 0x9E3779B97F4A7C15u) ^ key.number * 0xC2B2AE3D27D4EB4Fu;
    }
  };
  enum class Border { Clear, Repeated };  // the frame around a spot; pictures repeat their edge, so it doesn't fade

  explicit Atlas(SDL_Renderer* driver) : driver(driver) {}
  ~Atlas();
  Atlas(const Atlas&) = delete;

  AtlasRegion Find(const Key& key);
  AtlasRegion Store(const Key& key, int width, int height, const Color32* pixels, Border border);
  void NextFrame() { frame++; }

  // `Page` returns null if there is no such page, but page 0 always exists. `WhiteTexel` returns the position of the
  // white patch, which is the same on every page. It is from 0 to 1, with (0, 0) at the bottom left.
  SDL_Texture* Page(int page);
  bool IsPage(const SDL_Texture* texture) const;
  static Vec2 WhiteTexel();

 private:
  struct Shelf {
    int y, height, used = 0;
    uint64_t lastFrame = 0;
    std::vector<Key> keys;
  };
  struct PageData {
    SDL_Texture* texture;
    std::vector<Shelf> shelves;  // rows of spots, from top to bottom without gaps
  };
  struct Entry {
    AtlasRegion region;
    int shelfY;
  };
  struct ShelfPosition {
    int page;
    size_t shelf;
  };
  // Neighbouring shelves on one page.
  struct ShelfRange {
    int page;
    size_t first, count;
    uint64_t lastFrame;  // in which any of them was used
  };

  bool AddPage();
  std::optional<ShelfPosition> MakeSpace(int width, int height);
  static void SplitShelf(std::vector<Shelf>& shelves, size_t index, int height);
  std::optional<ShelfPosition> FindSpace(int width, int height) const;
  std::optional<ShelfRange> ShelvesFrom(int page, size_t first, int height) const;
  std::optional<ShelfRange> FindOldestShelves(int height, uint64_t minIdleFrames) const;
  void EvictOldestShelves(int height, uint64_t minIdleFrames);
  Shelf* ShelfOf(const Entry& entry);

  SDL_Renderer* driver;
  std::vector<PageData> pages;
  std::unordered_map<Key, Entry, KeyHash> entries;
  uint64_t frame = 100;  // starts high enough to subtract `minIdleFrames` from it
};
