// Puts several pictures into one file.
#pragma once

#include <string>
#include <vector>

#include "engine/drawing/pictures/Picture.h"

// Writes the pictures on a grey sheet, in rows of up to `columns`. Throws if the file can't be written.
void SavePictureSheet(const std::string& file, const std::vector<Picture>& pictures, size_t columns);
