#include "engine/objects/Layouts.h"

#include "engine/objects/LayoutNames.h"
#include "engine/objects/ObjectLifecycle.h"
#include "engine/objects/layouts/LayoutBuilder.h"
#include "engine/storage/Files.h"

static std::map<std::string, std::unique_ptr<SceneObject>> prototypes;  // only copied, never run

void Layouts::SetSource(Source source) {
  LayoutFile::SetSource(std::move(source));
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
  LayoutFile::ClearCache();
  prototypes.clear();
}

Ref<SceneObject> Layouts::Build(const std::string& name) { return LayoutBuilder().Build(name).release(); }

Ref<SceneObject> Instantiate(const Template& source, SceneObject* parent) {
  if (parent && ObjectLifecycle::IsDying(*parent)) return {};
  std::unique_ptr<SceneObject>& prototype = prototypes[source.name];
  if (!prototype) prototype = LayoutBuilder().Build(source.name);
  Ref<SceneObject> copy(ObjectLifecycle::CopyTree(*prototype));
  if (parent) copy->SetParent(parent, SceneObject::Keep::LocalTransform);
  return copy;
}
