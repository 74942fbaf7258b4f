// Ways to put a task on the sheet: the options stand mixed, and the key goes by their letters.
#pragma once

#include <utility>

#include "Sheet.h"

// What the child hears in place of the question; empty: the question.
void AddSpoken(SheetTask& task, const std::string& spoken);

// The key is the letters of `right`, in their order. Equal options stand there once.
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

// A row whose fields only its style understands. Whatever shows the key is left out or mixed.
void AskStyle(SheetTask& task, const CurriculumQuestion& row);
