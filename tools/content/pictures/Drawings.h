// SVG drawings, and those that are put together from others: see content/pictures/README.md.
//
//   pets/PetCat1 = pets/PetCat + pets/faces:happy moved 0 -20
//   pets/Arm2 = pets/Arm1 mirrored, #FFFFFF to #DC3737
#pragma once

#include <map>
#include <string>

// Throws when it is no SVG, or holds what the app would leave out without a word.
void CheckDrawing(const std::string& svg);

// The drawing for what stands right of the "=". `drawings` are those that it may name.
std::string PutTogether(const std::string& recipe, const std::map<std::string, std::string>& drawings);
