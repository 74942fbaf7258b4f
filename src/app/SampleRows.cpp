#include "app/SampleRows.h"

#include "engine/assets/Catalogue.h"
#include "engine/values/JsonRecords.h"

std::vector<Question> SampleRows::Load(const std::string& product) {
  TextAsset rows = Assets::LoadText("SampleRows/" + (product == "spell" ? "spelling" : product));
  return rows ? FromJson<std::vector<Question>>(Json::Parse(rows.text)) : std::vector<Question>();
}

std::vector<Question> SampleRows::Load(const std::string& product, const std::string& code) {
  std::vector<Question> rows = Load(product);
  std::erase_if(rows, [&](const Question& row) { return row.StyleCode() != code; });
  return rows;
}
