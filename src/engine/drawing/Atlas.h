// Large textures that glyphs and small pictures share, so that a whole screen needs one texture.
// Each page has a white patch for plain shapes. Spots that were not drawn lately make room for new ones.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/drawing/Painter.h"

struct SDL_Renderer;
struct SDL_Texture;

class Atlas {
 public:
  // Text and each picture number their spots themselves.
  struct Key {
    uint64_t owner, number;
    bool operator==(const Key&) const = default;
  };
  struct KeyHash {
    size_t operator()(const Key& key) const {
      return (key.owner * 0x9E3779B97F4A7C15u) ^ key.number * 0xC2B2AE3D27D4EB4Fu;
    }
  };
  enum class Border { Clear, Repeated };  // what lies around a spot: edges of pictures must not fade

  explicit Atlas(SDL_Renderer* driver) : driver(driver) {}
  ~Atlas();
  Atlas(const Atlas&) = delete;

  AtlasSpot Find(const Key& key);
  AtlasSpot Store(const Key& key, int width, int height, const Color32* pixels, Border border);
  void NextFrame() { frame++; }

  // The first page always exists. Places in it are measured from the bottom left, from 0 to 1.
  SDL_Texture* Page(int page);
  static Vec2 WhitePoint();

 private:
  struct Shelf {
    int y, height, used = 0;
    uint64_t lastFrame = 0;
    std::vector<Key> keys;
  };
  struct PageData {
    SDL_Texture* texture;
    std::vector<Shelf> shelves;  // from top to bottom without gaps
  };
  struct Entry {
    AtlasSpot spot;
    int shelfY;
  };
  struct Place {
    int page = -1;
    size_t shelf = 0;
  };

  bool AddPage();
  Place PlaceFor(int width, int height);
  Place PlaceAfterEviction(int height, uint64_t idleFrames);
  Shelf* ShelfOf(const Entry& entry);

  SDL_Renderer* driver;
  std::vector<PageData> pages;
  std::unordered_map<Key, Entry, KeyHash> entries;
  uint64_t frame = 100;
};
