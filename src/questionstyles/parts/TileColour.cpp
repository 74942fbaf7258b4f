#include "questionstyles/parts/TileColour.h"

#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"

Color ChooseTileColour(const std::string& contents) {
  const bool hasPictures = contents.contains('#');
  if (hasPictures) return BrandColor::SetSaturation(BrandColor::Grey, 0.2f);
  return GetRandomIndex(BrandColor::tileColors);
}
