// The part of a content database that isn't in any package. It has to be carried over when the packaged content
// replaces the old file.
//
//   const AddedContent added = ReadAddedContent(oldFile);
//   StoreAddedContent(added, newContent);
#pragma once

#include <filesystem>
#include <vector>

#include "data/records/AddedExtra.h"
#include "data/records/Concept.h"
#include "engine/storage/Rows.h"

struct AddedContent {
  // The app may be offline at the next launch, and couldn't load the assignments again. If a child has finished an
  // assignment offline, the backend doesn't know yet, and would set it again. In spelling, the finished parts of an
  // assignment would also be lost.
  std::vector<AddedExtra> assignments;
  std::vector<Concept> wordLists;  // written by adults; their words are in `questions`
};

// Returns whatever can be read, which is nothing if the file is missing or too damaged to open. But throws if opening
// it may succeed later, for example because the disk is full now, so that the new content doesn't replace it yet.
AddedContent ReadAddedContent(const std::filesystem::path& oldFile);

void StoreAddedContent(const AddedContent& added, Database& newContent);
