#include "concepts/ConceptAudio.h"

#include "core/BuildSettings.h"
#include "core/Util.h"

std::optional<std::string> ConceptAudio::GetKey(const std::string& value, const std::string& country) {
  return AudioKeyForProduct(value, country, BuildSettings::Instance->productId);
}

std::string ConceptAudio::GetCountry(int conceptId) {
  const std::string id = std::to_string(conceptId);
  const std::string curriculum = Util::GetCurriculumForConceptId(id);
  // The IDs of US lessons start with "88" or "89", and the British voice reads the first of these groups.
  const bool hasBritishVoice = id.starts_with("88");
  if (curriculum == "usa") return hasBritishVoice ? "eng" : "usa";
  if (curriculum == "esp" || curriculum == "col" || curriculum == "dom") return "esp";
  if (curriculum == "br" || curriculum == "prt") return "br";
  return "eng";
}
