#include "data/AddedContent.h"

#include "core/Constants.h"
#include "data/Attempt.h"
#include "data/DamagedDatabase.h"
#include "engine/storage/Files.h"

namespace {

// Finds the words through the index. If that's damaged, reads the whole table instead.
std::vector<Question> ReadWords(Database& old, int32_t listId) {
  try {
    return old.Rows<Question>("WHERE concept_id = ?", listId);
  } catch (const DatabaseError&) {
    return old.Rows<Question>("WHERE +concept_id = ?", listId);  // because of the plus, SQLite doesn't use the index
  }
}

// Skips each list whose words can't be read.
std::vector<Concept> ReadWordLists(Database& old) {
  std::vector<Concept> lists;
  for (Concept& list : DamagedDatabase::ReadableRows<Concept>(old, "concept_number")) {
    if (list.type_id != Constants::Custom) continue;
    Attempt("Reading an old word list", false, [&] {
      list.questions = ReadWords(old, list.id);
      lists.push_back(std::move(list));
      return true;
    });
  }
  return lists;
}

}  // namespace

AddedContent ReadAddedContent(const std::filesystem::path& oldFile) {
  if (!Files::Exists(oldFile)) return {};
  try {
    // Not ReadOnly, because if the app was killed while writing, SQLite first has to undo the unfinished change.
    Database old(oldFile, Database::Mode::ReadWrite);
    return {.assignments = DamagedDatabase::ReadableRows<AddedExtra>(old, "user_id"), .wordLists = ReadWordLists(old)};
  } catch (const DatabaseError& error) {
    // The file may only be unreadable today, for example because it's on a network drive or belongs to another user.
    const bool canBeRead = Files::Read(oldFile).has_value();
    if (error.isTemporary || !canBeRead) throw;
    Log::Info("Opening the old content: {}", error.what());
    return {};
  }
}

void StoreAddedContent(const AddedContent& added, Database& newContent) {
  Transaction transaction(newContent);
  newContent.CreateTable<AddedExtra>();
  newContent.CreateTable<Concept>();
  newContent.CreateTable<Question>();
  for (const AddedExtra& assignment : added.assignments) newContent.InsertOrReplace(assignment);
  for (const Concept& list : added.wordLists) {
    newContent.InsertOrReplace(list);
    for (const Question& word : list.questions) newContent.InsertOrReplace(word);
  }
  transaction.Commit();
}
