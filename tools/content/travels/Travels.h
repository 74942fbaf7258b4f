// The countries, souvenirs and songs of content/travels, as the document "MyTravels" and the countries' pictures.
#pragma once

#include "tools/content/LineReader.h"
#include "tools/content/Package.h"

// `animationLayouts`: the text of the layout files in which the souvenirs' animations stand.
void AddTravels(PackagePart& part, const SourceLines& lines, const std::string& animationLayouts);
