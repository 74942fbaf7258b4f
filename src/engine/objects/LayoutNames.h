// What a layout file is called: its top folder and its file name. The room between them is no part of the name, so
// "ui/OkPopup" stands in ui/dialogs/OkPopup.xml and may move to another room.
//
// It also answers to its file name alone, since documents and code put such names together: a scene always, a
// template while no other file has that name.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

// The layout files below `folder` by each of their names. Throws LayoutError when two files have the same name.
std::map<std::string, std::filesystem::path> NameLayoutFiles(const std::filesystem::path& folder);

inline bool IsSceneLayout(std::string_view text) { return text.contains("<scene"); }
