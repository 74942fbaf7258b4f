// The name of a layout consists of its top folder and its file name, without the folders in between. So "ui/OkPopup" is
// ui/dialogs/OkPopup.xml, and can be moved to another subfolder of ui.
//
// Some code only knows the file name. That's enough to find a scene, or a template if no other file has the same name.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

// Maps every name to its layout file below `folder`. Throws LayoutError if two files have the same name.
std::map<std::string, std::filesystem::path> LayoutFilesByName(const std::filesystem::path& folder);

inline bool IsSceneLayout(std::string_view xml) { return xml.contains("<scene"); }
