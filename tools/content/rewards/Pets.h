// Reads the lines of content/rewards/pets.txt.
#pragma once

#include "rewards/pets/Pet.h"
#include "tools/content/LineReader.h"

// Calls `usePicture` for each picture that a line needs, with the line's place.
PetCatalogue ReadPets(const SourceLines& lines,
                      const std::function<void(const std::string& key, const std::string& place)>& usePicture);
