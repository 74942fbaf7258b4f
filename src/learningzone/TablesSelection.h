// The twelve times tables to choose from. A button's name is the number of its table.
// Not built yet: locked and mastered tables
#pragma once

#include <string>
#include <vector>

#include "ui/HoverButton.h"

class TablesButton : public HoverButton {
 public:
  const std::string& Table() const { return object->name; }
};

class TablesSelection : public Component {
 public:
  std::vector<Ref<TablesButton>> tablesButtons;
  FIELDS(tablesButtons)
};
