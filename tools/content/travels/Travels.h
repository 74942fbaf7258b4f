// Packs the countries, souvenirs and songs in content/travels as the document "MyTravels", and the countries' pictures.
#pragma once

#include "tools/content/LineReader.h"
#include "tools/content/Package.h"

// `animationLayouts` is the text of the layout files that contain the souvenirs' animations.
void AddTravels(PackagePart& part, const SourceLines& lines, const std::string& animationLayouts);
