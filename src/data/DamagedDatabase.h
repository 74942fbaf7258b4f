// Reads whatever can still be read from a damaged database.
//
//   for (const Student& student : DamagedDatabase::ReadableRows<Student>(damaged, "family_id")) …
#pragma once

#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "data/Attempt.h"
#include "engine/storage/Rows.h"

namespace DamagedDatabase {

// Returns the IDs of all rows that can still be found. Reads them from the index first, which is small and so may have
// escaped the damage. Then also steps through the table row by row, to get as far as the first damaged place.
template <class Row>
std::set<int64_t> FindIds(Database& damaged, const std::string& indexedColumn) {
  const std::string select = "SELECT id FROM " + std::string(Row::tableName);
  std::set<int64_t> ids;
  Attempt("Reading a damaged index", false, [&] {
    // SQLite answers this from the column's index, without reading the table.
    const auto indexedIds = damaged.Query<int64_t>(select + " ORDER BY " + indexedColumn);
    ids.insert(indexedIds.begin(), indexedIds.end());
    return true;
  });
  Attempt("Reading a damaged table", false, [&] {
    int64_t lastId = -1;
    while (true) {
      const auto id = damaged.QueryFirst<int64_t>(select + " WHERE id > ? ORDER BY id LIMIT 1", lastId);
      if (!id) return true;
      if (*id <= lastId) return false;  // the order of the rows is damaged, too
      ids.insert(*id);
      lastId = *id;
    }
  });
  return ids;
}

// Reads each row on its own, because a query for all of them would fail at the first damaged place. Skips rows that
// can't be read.
template <class Row>
std::vector<Row> ReadableRows(Database& damaged, const std::string& indexedColumn) {
  std::vector<Row> rows;
  for (int64_t id : FindIds<Row>(damaged, indexedColumn)) {
    auto row = Attempt("Reading a damaged row", std::optional<Row>(), [&] { return damaged.Find<Row>(id); });
    const bool isReadable = row && row->id == id;
    if (isReadable) rows.push_back(std::move(*row));
  }
  return rows;
}

}  // namespace DamagedDatabase
