// Layout files and their elements. Only for use within engine/objects.
#pragma once

#include <pugixml.hpp>

#include <map>
#include <memory>
#include <string>

#include "engine/objects/Layouts.h"

struct LayoutFile {
  std::string name, text;
  pugi::xml_document document;

  // Both read a file only once. If there is no such file, Find returns null, and Read throws a LayoutError.
  static std::shared_ptr<LayoutFile> Find(const std::string& name);
  static std::shared_ptr<LayoutFile> Read(const std::string& name);
  static void SetSource(Layouts::Source source);
  static void ClearCache();
};

// One use of a layout file. If a template is used twice, each use has its own scope.
struct LayoutScope {
  std::shared_ptr<LayoutFile> file;
  // The component that the <use> names for the root of this file. It replaces its base class there, or else is added.
  // If that root is a <use>, too, it may be passed on to the other template. Null if there is none, or once that's
  // done.
  const ClassInfo* overridingComponent;
  std::map<std::string, std::string> variables;  // of the enclosing repeats, such as {i}
};

struct LayoutElement {
  LayoutScope* scope;
  pugi::xml_node node;

  std::string_view Kind() const { return node.name(); }  // "shape"
  bool IsRoot() const { return node == scope->file->document.document_element(); }

  // Returns an attribute's value, with the variables of repeats replaced. Returns an empty string if it's missing.
  std::string Read(const char* attribute) const { return Read(node.attribute(attribute)); }
  std::string Read(const pugi::xml_attribute& attribute) const;

  [[noreturn]] void Fail(const std::string& what) const;  // throws a LayoutError that says where the element is
};
