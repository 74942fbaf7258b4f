#include "engine/objects/Layouts.h"

#include <algorithm>

#include "engine/objects/LayoutBuilder.h"
#include "engine/objects/LayoutNames.h"
#include "engine/objects/ObjectLifecycle.h"
#include "engine/storage/Files.h"

namespace {
Layouts::Source layoutSource;
std::map<std::string, std::shared_ptr<LayoutFile>> layoutFiles;
std::map<std::string, std::unique_ptr<SceneObject>> prototypes;  // only copied, never run

// Throws if the file has an unknown entity, because pugixml would just leave it in the text.
void RefuseUnknownEntities(const LayoutFile& file) {
  for (size_t at = file.text.find('&'); at != file.text.npos; at = file.text.find('&', at + 1)) {
    std::string_view name = std::string_view(file.text).substr(at + 1, file.text.find(';', at) - at - 1);
    static const std::string_view known[] = {"amp", "lt", "gt", "quot", "apos"};
    if (name.starts_with('#') || std::find(std::begin(known), std::end(known), name) != std::end(known)) continue;
    size_t line = 1 + std::count(file.text.begin(), file.text.begin() + at, '\n');
    throw LayoutError(file.name + ".xml:" + std::to_string(line) + ": & must be written &amp;");
  }
}
}  // namespace

void Layouts::SetSource(Source source) {
  layoutSource = std::move(source);
  ClearCache();
}

Layouts::Source Layouts::SourceFromFolders(const std::vector<std::string>& folders) {
  std::map<std::string, std::filesystem::path> files;
  for (const std::string& folder : folders) files.merge(LayoutFilesByName(folder));
  return [files = std::move(files)](const std::string& name) -> std::optional<std::string> {
    auto file = files.find(name);
    if (file == files.end()) return std::nullopt;
    auto text = Files::Read(file->second);
    return text ? std::optional(std::move(*text)) : std::nullopt;
  };
}

void Layouts::SetSourceFolder(const std::string& folder) { SetSource(SourceFromFolders({folder})); }

void Layouts::ClearCache() {
  layoutFiles.clear();
  prototypes.clear();
}

bool LayoutFile::Exists(const std::string& name) {
  return layoutFiles.contains(name) || (layoutSource && layoutSource(name));
}

std::shared_ptr<LayoutFile> LayoutFile::Read(const std::string& name) {
  std::shared_ptr<LayoutFile>& known = layoutFiles[name];
  if (known) return known;
  std::optional<std::string> text = layoutSource ? layoutSource(name) : std::nullopt;
  if (!text) throw LayoutError(name + ".xml: there is no such layout file");
  auto file = std::make_shared<LayoutFile>();
  file->name = name;
  file->text = std::move(*text);
  RefuseUnknownEntities(*file);
  auto result = file->document.load_buffer(file->text.data(), file->text.size());
  if (!result) {
    size_t line = 1 + std::count(file->text.begin(), file->text.begin() + result.offset, '\n');
    throw LayoutError(name + ".xml:" + std::to_string(line) + ": " + result.description());
  }
  return known = file;
}

void LayoutFile::Fail(const pugi::xml_node& node, const std::string& what) const {
  size_t offset = std::clamp<ptrdiff_t>(node.offset_debug(), 0, text.size());
  size_t line = 1 + std::count(text.begin(), text.begin() + offset, '\n');
  throw LayoutError(name + ".xml:" + std::to_string(line) + ": " + what);
}

Ref<SceneObject> Layouts::Build(const std::string& name) { return LayoutBuilder().Build(name); }

Ref<SceneObject> Instantiate(const Template& source, SceneObject* parent) {
  if (parent && ObjectLifecycle::IsDying(*parent)) return {};
  std::unique_ptr<SceneObject>& prototype = prototypes[source.name];
  if (!prototype) prototype.reset(LayoutBuilder().Build(source.name));
  Ref<SceneObject> copy(ObjectLifecycle::CopyTree(*prototype));
  if (parent) copy->SetParent(parent, SceneObject::Keep::LocalTransform);
  return copy;
}

bool ApplyObjectAttribute(SceneObject& object, std::string_view name, const std::string& value) {
  auto read = [&]<class T>(T result) {
    ParseFieldValue(value, result);
    return result;
  };
  if (name == "size") object.SetSizeDelta(read(Vec2()));
  else if (name == "at") object.SetAnchoredPosition(read(Vec2()));
  else if (name == "pivot") object.SetPivot(read(Vec2()));
  else if (name == "angle") object.SetRotation(read(0.f));
  else if (name == "scale") object.SetScale(read(Vec2()));
  else if (name == "active") object.SetActive(read(true));
  else if (name == "stretch") {
    object.SetAnchors({0, 0}, {1, 1});
    object.SetOffsetsFromAnchors(read(Edges()));
  } else if (name == "anchor") {
    Vec2 low(0.5f, 0.5f), high(0.5f, 0.5f);
    for (std::string_view word : SplitAtWhitespace(value)) {
      if (word == "left") low.x = high.x = 0;
      else if (word == "right") low.x = high.x = 1;
      else if (word == "bottom") low.y = high.y = 0;
      else if (word == "top") low.y = high.y = 1;
      else if (word == "wide") low.x = 0, high.x = 1;
      else if (word == "high") low.y = 0, high.y = 1;
      else if (word != "centre")
        throw ValueError("'" + std::string(word) + "' is not an anchor, such as left, top or wide");
    }
    object.SetAnchors(low, high);
    object.SetPivot((low + high) / 2);
    if (object.explicitSize == Vec2(-1, -1)) {  // without a size, "wide" means as wide as the parent
      object.SetSizeDelta(Vec2(low.x == high.x ? 100 : 0, low.y == high.y ? 100 : 0));
      object.explicitSize = Vec2(-1, -1);
    }
  } else {
    return false;
  }
  return true;
}
