#include "questionstyles/StyleTable.h"

#include <map>
#include <stdexcept>

namespace {
constexpr char styleOfUnknownCodes[] = "QSMultipleChoice";

// Created on first use, because the styles register themselves during static initialisation.
std::map<std::string, StyleRow>& StyleRows() {
  static std::map<std::string, StyleRow> rows;
  return rows;
}

}  // namespace

StyleRow StyleRow::ForThisProduct() const {
  StyleRow row = *this;
  const char* otherLayout = layoutFor ? layoutFor(BuildSettings::Instance->productId) : nullptr;
  if (otherLayout) row.layout.name = std::string("questionstyles/") + otherLayout;
  return row;
}

StyleTable::Registration::Registration(const std::string& style, std::vector<StyleRow> rows) {
  for (StyleRow& row : rows) {
    row.layout.name = "questionstyles/" + style;
    const bool isNew = StyleRows().emplace(row.code, row).second;
    if (!isNew) throw std::logic_error("two styles have the code " + row.code);
  }
}

bool StyleTable::Has(const std::string& code) { return StyleRows().contains(code); }

StyleRow StyleTable::Find(const std::string& code) {
  const auto found = StyleRows().find(code);
  if (found != StyleRows().end()) return found->second.ForThisProduct();
  return {.code = code, .layout = {std::string("questionstyles/") + styleOfUnknownCodes}};
}

std::vector<StyleRow> StyleTable::All() {
  std::vector<StyleRow> all;
  for (const auto& [code, row] : StyleRows()) all.push_back(row.ForThisProduct());
  return all;
}
