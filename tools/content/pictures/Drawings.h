// Checks SVG drawings, and makes new ones by putting others together, as content/pictures/README.md explains.
//
//   pets/PetCat1 = pets/PetCat + pets/faces:happy moved 0 -20
//   pets/Arm2 = pets/Arm1 mirrored, #FFFFFF to #DC3737
#pragma once

#include <map>
#include <string>

// Throws if the text isn't SVG, or if it contains elements that the app would leave out without a warning.
void CheckDrawing(const std::string& svg);

// Returns the drawing for the text after the "=". `drawings` are all those that the text can name.
std::string PutTogether(const std::string& recipe, const std::map<std::string, std::string>& drawings);
