#include <algorithm>

#include "core/Util.h"

namespace Util {

std::string TuningDocumentName(const std::string& fileName, int productId) {
  static constexpr const char* suffixes[] = {"", "Maths", "English", "Tables", "Spell"};
  return fileName + suffixes[std::clamp(productId, 0, 4)];
}

Json LoadJsonAsObjectTree(const std::string& fileName, int productId) {
  std::string key = TuningDocumentName(fileName, productId);
  Json document = Json::Parse(Assets::LoadText(key).text);
  if (!document.IsObject()) throw JsonError(key + " is not a JSON object");
  return document;
}

}  // namespace Util
