// Layout files: what a screen or a template looks like, as XML beside its code. "ui/CloseButton" stands
// in CloseButton.xml, in any room of src/ui (LayoutNames.h).
//
//   <object name="OkPopup" component="OkPopup" stretch="0">
//     <button name="background" stretch="0" color="ink 60%" click="BackgroundPressed"/>
//     <shape name="card" size="1120 560" radius="48">
//       <use template="ui/CTAButton" name="okButton" anchor="bottom" at="0 64" click="Close(no)"/>
//       <repeat count="5"><image name="star{i}"/></repeat>
//
// Every element makes one object. Its attributes are the rectangle's (below), fields and events of its
// components (`click` is `onClick`), or bring their component along (`shadow`). References are filled
// from the nearest object below with the field's name, not counting the insides of nested templates.
//
//   size="200 80"      at="0 -64" from the anchor     anchor="top left", "bottom", "top wide", "left high"
//                      (wide, high: the size is what it has more than its parent, and 0 unless given)
//   stretch="0" or "left right top bottom" margins    pivot="0.5 0"     angle="90"   scale="0.5"
//   active="no"        component="OkPopup Second"     <component type="Third" speed="3"/>
//   <list field="steps"><item title="One"/></list>    <part path="card/title" size="40 40">…</part> in a <use>
//
// An action is an operation of the nearest component upwards that has it: "Press", "Letter(a); Close(no)",
// "keyboard.Enable", "Select(self)"; Show, Hide, Toggle and Play work on any object: "dialog.Show".
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/SceneObject.h"

// "ui/OkPopup.xml:12: no component upwards has the action Clos"
struct LayoutError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A layout file from which objects are made.
struct Template {
  std::string name;
  explicit operator bool() const { return !name.empty(); }
};
inline void ReadFieldValue(std::string_view text, Template& value) { value.name = text; }

// A new object from a template. A file with a mistake throws LayoutError.
Ref<SceneObject> Instantiate(const Template& source, SceneObject* parent);
template <class T>
Ref<T> Instantiate(const Template& source, SceneObject* parent) {
  return Instantiate(source, parent)->template Get<T>();
}

namespace Layouts {

// Where the files come from: gives the text of "ui/CloseButton", or none.
using Source = std::function<std::optional<std::string>(const std::string& name)>;
void SetSource(Source source);
// Straight from the source files, so that an edited one needs no builder. The first folder that has a name wins.
Source FromFolders(const std::vector<std::string>& folders);
void SetFolder(const std::string& folder);

// Built straight from the file, not from a prototype; it is not alive before it gets a parent that is.
Ref<SceneObject> Build(const std::string& name);
void ForgetAll();  // files and prototypes, so that an edited file is read again

}  // namespace Layouts

// An element name and the components that its objects get: ELEMENT(button, "Button", "UIRoundedRect")
#define ELEMENT(name, ...) \
  [[maybe_unused]] static const bool element_##name = RegisterLayoutElement(#name, {__VA_ARGS__});
// An attribute that brings its component along: ATTRIBUTE(shadow, "Shadow")
#define ATTRIBUTE(name, component) \
  [[maybe_unused]] static const bool attribute_##name = RegisterLayoutAttribute(#name, component);
bool RegisterLayoutElement(std::string_view name, std::vector<std::string_view> components);
bool RegisterLayoutAttribute(std::string_view name, std::string_view component);
