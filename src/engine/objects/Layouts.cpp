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

[[noreturn]] void FailAtOffset(const LayoutFile& file, ptrdiff_t offset, const std::string& what) {
  const auto line = 1 + std::count(file.text.begin(), file.text.begin() + offset, '\n');
  throw LayoutError(file.name + ".xml:" + std::to_string(line) + ": " + what);
}

// Throws if the file has an unknown entity, because pugixml would just leave it in the text.
void RefuseUnknownEntities(const LayoutFile& file) {
  static const std::string_view knownEntities[] = {"amp", "lt", "gt", "quot", "apos"};
  const std::string_view text = file.text;
  for (size_t start = text.find('&'); start != text.npos; start = text.find('&', start + 1)) {
    const std::string_view rest = text.substr(start + 1);
    const std::string_view entity = rest.substr(0, rest.find(';'));  // all the rest if there's no ";"
    const bool isCharacterCode = entity.starts_with('#');
    const bool isKnown = isCharacterCode || std::ranges::count(knownEntities, entity) > 0;
    if (!isKnown) FailAtOffset(file, start, "& must be written &amp;");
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
  const auto cached = layoutFiles.find(name);
  if (cached != layoutFiles.end()) return cached->second;

  std::optional<std::string> text = layoutSource ? layoutSource(name) : std::nullopt;
  if (!text) throw LayoutError(name + ".xml: there is no such layout file");

  auto file = std::make_shared<LayoutFile>();
  file->name = name;
  file->text = std::move(*text);
  RefuseUnknownEntities(*file);
  const auto result = file->document.load_buffer(file->text.data(), file->text.size());
  if (!result) FailAtOffset(*file, result.offset, result.description());
  layoutFiles[name] = file;
  return file;
}

void LayoutFile::Fail(const pugi::xml_node& node, const std::string& what) const {
  // The offset is -1 if the node is missing.
  FailAtOffset(*this, std::clamp<ptrdiff_t>(node.offset_debug(), 0, text.size()), what);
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

template <class T>
static T ParseAttribute(std::string_view text) {
  T value{};
  ParseFieldValue(text, value);
  return value;
}

static void ApplyStretch(SceneObject& object, std::string_view margins) {
  object.SetAnchors({0, 0}, {1, 1});
  object.SetOffsetsFromAnchors(ParseAttribute<Edges>(margins));
}

// Without a size, "wide" means as wide as the parent.
static void ApplyDefaultSize(SceneObject& object, bool isWide, bool isHigh) {
  constexpr float defaultSize = 100;
  const Vec2 explicitSize = object.explicitSize;
  object.SetSizeDelta({isWide ? 0 : defaultSize, isHigh ? 0 : defaultSize});
  object.explicitSize = explicitSize;  // SetSizeDelta has changed it, but the file still hasn't set a size
}

static void ApplyAnchor(SceneObject& object, std::string_view words) {
  Vec2 min(0.5f, 0.5f);
  Vec2 max(0.5f, 0.5f);
  for (std::string_view word : SplitAtWhitespace(words)) {
    if (word == "left") min.x = max.x = 0;
    else if (word == "right") min.x = max.x = 1;
    else if (word == "bottom") min.y = max.y = 0;
    else if (word == "top") min.y = max.y = 1;
    else if (word == "wide") min.x = 0, max.x = 1;
    else if (word == "high") min.y = 0, max.y = 1;
    else if (word != "centre")
      throw ValueError("'" + std::string(word) + "' is not an anchor, such as left, top or wide");
  }
  object.SetAnchors(min, max);
  object.SetPivot((min + max) / 2);

  constexpr Vec2 notSet(-1, -1);
  if (object.explicitSize == notSet) ApplyDefaultSize(object, /*isWide=*/min.x != max.x, /*isHigh=*/min.y != max.y);
}

bool ApplyObjectAttribute(SceneObject& object, std::string_view name, const std::string& value) {
  if (name == "size") object.SetSizeDelta(ParseAttribute<Vec2>(value));
  else if (name == "at") object.SetAnchoredPosition(ParseAttribute<Vec2>(value));
  else if (name == "pivot") object.SetPivot(ParseAttribute<Vec2>(value));
  else if (name == "angle") object.SetRotation(ParseAttribute<float>(value));
  else if (name == "scale") object.SetScale(ParseAttribute<Vec2>(value));
  else if (name == "active") object.SetActive(ParseAttribute<bool>(value));
  else if (name == "stretch") ApplyStretch(object, value);
  else if (name == "anchor") ApplyAnchor(object, value);
  else return false;
  return true;
}
