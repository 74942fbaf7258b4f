// Layout files describe in XML what a screen or a template looks like. "ui/CloseButton" is CloseButton.xml, anywhere
// below src/ui (see LayoutNames.h).
//
//   <object name="OkPopup" component="OkPopup" stretch="0">
//     <button name="background" stretch="0" color="ink 60%" click="BackgroundPressed"/>
//     <shape name="card" size="1120 560" radius="48">
//       <use template="ui/CTAButton" name="okButton" anchor="bottom" at="0 64" click="Close(no)"/>
//       <repeat count="5"><image name="star{i}"/></repeat>
//
// Each element makes one object. Its attributes set the rectangle (see below), or fields and events of its components
// (`click` sets `onClick`). Some also add their component, such as `shadow`. A reference without an attribute is filled
// with the nearest descendant that has the field's name, ignoring objects inside nested templates.
//
//   size="200 80"      at="0 -64" from the anchor     anchor="top left", "bottom", "top wide", "left high"
//                      (wide, high: as large as the parent on that axis, plus the size if given)
//   stretch="0" or "left right top bottom" margins    pivot="0.5 0"     angle="90"   scale="0.5"
//   active="no"        component="OkPopup Second"     <component type="Third" speed="3"/>
//   <list field="steps"><item title="One"/></list>    <part path="card/title" size="40 40">…</part> in a <use>
//
// Actions are component functions, looked up on the object and then its ancestors: "Press", "Letter(a); Close(no)",
// "keyboard.Enable", "Select(self)". Show, Hide, Toggle and Play work on any object: "dialog.Show".
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/SceneObject.h"

// The message says where the mistake is: "ui/OkPopup.xml:12: no component here or in a parent has the action Clos".
struct LayoutError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The name of a layout file that objects are made from.
struct Template {
  std::string name;
  explicit operator bool() const { return !name.empty(); }
};
inline void ParseFieldValue(std::string_view text, Template& value) { value.name = text; }

// Creates an object from a template. Throws LayoutError if there is a mistake in the file.
Ref<SceneObject> Instantiate(const Template& source, SceneObject* parent);
template <class T>
Ref<T> Instantiate(const Template& source, SceneObject* parent) {
  return Instantiate(source, parent)->template Get<T>();
}

namespace Layouts {

// Returns the text of a layout file such as "ui/CloseButton", or nothing if there is no such file.
using Source = std::function<std::optional<std::string>(const std::string& name)>;
void SetSource(Source source);
// Returns a source that reads the layout files directly, so that edits show without rebuilding the content. If several
// folders have a file of the same name, the first folder wins.
Source SourceFromFolders(const std::vector<std::string>& folders);
void SetSourceFolder(const std::string& folder);

// Builds the object from its file, whereas Instantiate copies an object that was built earlier. The new object doesn't
// run until it gets a parent on the stage.
Ref<SceneObject> Build(const std::string& name);
void ClearCache();  // clears cached files and prototypes, so that edited files are read again

}  // namespace Layouts

// Registers an element and the components that its objects get: ELEMENT(button, "Button", "UIRoundedRect")
#define ELEMENT(name, ...) \
  [[maybe_unused]] static const bool element_##name = RegisterLayoutElement(#name, {__VA_ARGS__});
// Registers an attribute that adds its component if needed: ATTRIBUTE(shadow, "Shadow")
#define ATTRIBUTE(name, component) \
  [[maybe_unused]] static const bool attribute_##name = RegisterLayoutAttribute(#name, component);
bool RegisterLayoutElement(std::string_view name, std::vector<std::string_view> components);
bool RegisterLayoutAttribute(std::string_view name, std::string_view component);
