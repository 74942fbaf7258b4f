// The category buttons of the older badge pages.
#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "ui/Callback.h"

class BadgesSubheadings : public Component {
 public:
  Ref<SceneObject> subHeadingTemplate;  // the first child of the row
  Ref<SceneObject> headingRow;
  bool isSecretFiles = false;

  void GenerateSubHeadings(const std::vector<std::string>& subHeadings, Callback<std::string> subHeadingOnClick);
  void SetActiveSubHeading(const std::string& subHeading);

  FIELDS(subHeadingTemplate, headingRow, isSecretFiles)

 private:
  void LogPress(const std::string& category) const;
};
