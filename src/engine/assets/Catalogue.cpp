#include "engine/assets/Catalogue.h"

#include <map>
#include <optional>

#include "engine/assets/CatalogueIndex.h"
#include "engine/storage/Files.h"
#include "engine/values/Log.h"

namespace {

constexpr std::string_view assetKinds[] = {"picture", "sound", "text", "template", "scene", "data"};

struct OpenCatalogue {
  std::filesystem::path folder;
  CatalogueIndex index;
  std::map<std::string, Picture> pictures;
  std::map<std::string, Clip> sounds;
};
OpenCatalogue catalogue;

const CatalogueEntry* FindAsset(Assets::Kind kind, std::string_view key) {
  return catalogue.index.Find(assetKinds[size_t(kind)], key);
}

struct AssetFile {
  std::string name, content;
};

std::optional<AssetFile> ReadAsset(Assets::Kind kind, std::string_view key) {
  const CatalogueEntry* entry = FindAsset(kind, key);
  if (!entry) {
    Log::Warning("The catalogue has no {} {}", assetKinds[size_t(kind)], key);
    return std::nullopt;
  }
  auto content = Files::Read(catalogue.folder / entry->file);
  if (!content) {
    Log::Warning("{}", content.error());
    return std::nullopt;
  }
  return AssetFile{std::string(entry->name), std::move(*content)};
}

// Loads a picture or sound once, and then shares it until FreeUnused finds that nobody uses it any more.
template <class T>
T LoadShared(Assets::Kind kind, std::map<std::string, T>& loaded, const std::string& key) {
  if (const auto cached = loaded.find(key); cached != loaded.end()) return cached->second;

  std::optional<AssetFile> file = ReadAsset(kind, key);
  if (!file) return {};
  const T asset = T::FromBytes(file->name, std::move(file->content));
  if (!asset) {
    Log::Warning("The {} {} cannot be read", assetKinds[size_t(kind)], key);
    return {};
  }
  loaded[key] = asset;
  return asset;
}

std::optional<std::string> ReadLayout(const std::string& name) {
  for (Assets::Kind kind : {Assets::Kind::Template, Assets::Kind::Scene}) {
    if (!FindAsset(kind, name)) continue;
    std::optional<AssetFile> file = ReadAsset(kind, name);
    return file ? std::optional(std::move(file->content)) : std::nullopt;
  }
  return std::nullopt;
}

}  // namespace

bool Assets::Open(const std::filesystem::path& folder) {
  auto index = Files::Read(folder / CatalogueIndex::fileName);
  if (!index) Log::Error("The app's content is missing: {}", index.error());
  catalogue = {folder, CatalogueIndex(index.value_or(""))};
  Layouts::SetSource(ReadLayout);
  SetPictureLookup(LoadPicture);
  SetClipSource(LoadSound);
  return index.has_value();
}

bool Assets::Has(Kind kind, std::string_view key) { return FindAsset(kind, key); }

bool Assets::Has(std::string_view key) {
  for (size_t kind = 0; kind < std::size(assetKinds); kind++)
    if (Has(Kind(kind), key)) return true;
  return false;
}

std::vector<std::string> Assets::Keys(Kind kind, std::string_view folder) {
  std::vector<std::string> keys;
  for (const CatalogueEntry* entry : catalogue.index.Below(assetKinds[size_t(kind)], folder))
    keys.emplace_back(entry->key);
  return keys;
}

std::filesystem::path Assets::FilePath(Kind kind, std::string_view key) {
  const CatalogueEntry* entry = FindAsset(kind, key);
  return entry ? catalogue.folder / entry->file : std::filesystem::path();
}

// If a picture is missing, the result still has its name, so that tools can report it.
Picture Assets::LoadPicture(const std::string& key) {
  Picture picture = LoadShared(Kind::Picture, catalogue.pictures, key);
  return picture ? picture : Picture(key, nullptr);
}
Clip Assets::LoadSound(const std::string& key) { return LoadShared(Kind::Sound, catalogue.sounds, key); }

TextAsset Assets::LoadText(const std::string& key) {
  auto file = ReadAsset(Kind::Text, key);
  return file ? TextAsset{file->name, std::move(file->content)} : TextAsset();
}

Template Assets::LoadTemplate(const std::string& key) {
  if (Has(Kind::Template, key)) return {key};
  Log::Warning("The catalogue has no template {}", key);
  return {};
}

std::vector<Picture> Assets::LoadExistingPictures(const std::vector<std::string>& keys) {
  std::vector<Picture> found;
  for (const std::string& key : keys)
    if (Picture picture = LoadPicture(key)) found.push_back(std::move(picture));
  return found;
}

void Assets::FreeUnused() {
  auto isUnused = [](const auto& entry) { return entry.second.Shared().use_count() == 1; };  // only by the cache
  std::erase_if(catalogue.pictures, isUnused);
  std::erase_if(catalogue.sounds, isUnused);
}
