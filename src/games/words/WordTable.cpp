#include "games/words/WordTable.h"

#include "engine/assets/Catalogue.h"
#include "engine/values/Json.h"
#include "engine/values/Log.h"

namespace wordgames {

static WordTable ReadWordTable(const std::string& key) {
  WordTable table;
  if (!Assets::Has(Assets::Kind::Text, key)) return table;
  try {
    const Json document = Json::Parse(Assets::LoadText(key).text);
    for (const auto& [name, value] : document.Members()) {
      const bool isValid = !name.empty() && value.IsString();
      if (isValid) table.emplace_back(name, value.As<std::string>());
    }
  } catch (const JsonError& error) {
    Log::Warning("The word table {} can't be read: {}", key, error.what());
  }
  return table;
}

WordTable LoadWordTable(const std::string& name) {
  constexpr size_t minWords = 6;
  WordTable replacement = ReadWordTable(name);
  const bool hasEnoughWords = replacement.size() >= minWords;
  return hasEnoughWords ? replacement : ReadWordTable("BuiltIn" + name);
}

}  // namespace wordgames
