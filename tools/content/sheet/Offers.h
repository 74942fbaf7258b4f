// Ways to put a task on the sheet. The options are shuffled, and the key consists of their letters.
#pragma once

#include <utility>

#include "Sheet.h"

// Adds what the child hears instead of the question, unless it's empty.
void AddSpoken(SheetTask& task, const std::string& spoken);

// The key has the letters of the `right` options, in that order. Equal options are only listed once.
void Offer(SheetTask& task, std::vector<std::string> options, const std::vector<std::string>& right);
void OfferInOrder(SheetTask& task, const std::vector<std::string>& tiles);
// Asks for the second half of each pair.
void OfferPartners(SheetTask& task, const std::vector<std::pair<std::string, std::string>>& pairs);

struct SheetGroup {
  std::string name;
  std::vector<std::string> items;
};
// Asks for the group of each item.
void OfferGroups(SheetTask& task, const std::vector<SheetGroup>& groups);

// Adds a row whose fields have a special meaning in its style. Leaves out or shuffles whatever reveals the answer.
void AskByStyle(SheetTask& task, const CurriculumQuestion& row);
