#include "concepts/scrolling/Kinds.h"

#include <map>

namespace ConceptTemplates {

static std::map<std::pair<Family, std::string>, Template>& All() {
  static std::map<std::pair<Family, std::string>, Template> kinds;
  return kinds;
}

// Some types register each variant separately, such as "countingFrame/20".
static Template Find(Family family, const std::string& type, const std::string& variant) {
  auto found = All().find({family, type + "/" + variant});
  if (found == All().end()) found = All().find({family, type});
  return found == All().end() ? Template() : found->second;
}

bool Add(Family family, const char* type, const char* templateName) {
  return All().emplace(std::pair(family, type), Template{templateName}).second;
}

Template Of(const CDElement& record) { return Find(Family::Element, record.type, std::to_string(record.maxValue)); }
Template Of(const CDLayout& record) { return Find(Family::Layout, record.type, record.section); }
Template ToolboxPanelTemplate(const std::string& elementType) { return Find(Family::Panel, elementType, ""); }

}  // namespace ConceptTemplates
