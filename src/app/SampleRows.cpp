#include "app/SampleRows.h"

#include "engine/assets/Catalogue.h"
#include "engine/values/JsonRecords.h"

std::vector<Question> SampleRows::Load(const std::string& product) {
  const std::string fileName = product == "spell" ? "spelling" : product;
  const TextAsset rows = Assets::LoadText("SampleRows/" + fileName);
  if (!rows) return {};
  return FromJson<std::vector<Question>>(Json::Parse(rows.text));
}

std::vector<Question> SampleRows::Load(const std::string& product, const std::string& code) {
  std::vector<Question> rows = Load(product);
  std::erase_if(rows, [&](const Question& row) { return row.StyleCode() != code; });
  return rows;
}
