#include "engine/objects/layouts/LayoutFile.h"

#include <algorithm>

namespace {
Layouts::Source layoutSource;
std::map<std::string, std::shared_ptr<LayoutFile>> layoutFiles;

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

std::shared_ptr<LayoutFile> LayoutFile::Find(const std::string& name) {
  const auto cached = layoutFiles.find(name);
  if (cached != layoutFiles.end()) return cached->second;

  std::optional<std::string> text = layoutSource ? layoutSource(name) : std::nullopt;
  if (!text) return nullptr;

  auto file = std::make_shared<LayoutFile>();
  file->name = name;
  file->text = std::move(*text);
  RefuseUnknownEntities(*file);
  const auto result = file->document.load_buffer(file->text.data(), file->text.size());
  if (!result) FailAtOffset(*file, result.offset, result.description());
  layoutFiles[name] = file;
  return file;
}

std::shared_ptr<LayoutFile> LayoutFile::Read(const std::string& name) {
  std::shared_ptr<LayoutFile> file = Find(name);
  if (!file) throw LayoutError(name + ".xml: there is no such layout file");
  return file;
}

void LayoutFile::SetSource(Layouts::Source source) { layoutSource = std::move(source); }
void LayoutFile::ClearCache() { layoutFiles.clear(); }

std::string LayoutElement::Read(const pugi::xml_attribute& attribute) const {
  std::string text = attribute.value();
  for (const auto& [name, value] : scope->variables) {
    const std::string placeholder = "{" + name + "}";
    for (size_t start = text.find(placeholder); start != text.npos; start = text.find(placeholder, start))
      text.replace(start, placeholder.size(), value);
  }
  return text;
}

void LayoutElement::Fail(const std::string& what) const {
  const LayoutFile& file = *scope->file;
  // The offset is -1 if the node is missing.
  FailAtOffset(file, std::clamp<ptrdiff_t>(node.offset_debug(), 0, file.text.size()), what);
}
