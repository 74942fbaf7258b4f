// Uses a product's build settings for the duration of a test. They are release settings by default, because development
// settings switch most rules off.
//
//   ProductSettings spelling("spell");
#pragma once

#include "core/BuildSettings.h"

class ProductSettings {
 public:
  enum Form { Release, Development };

  explicit ProductSettings(const std::string& product = "maths", Form form = Release) {
    std::string name = "kelvra" + product + (form == Release ? "-release" : "-development");
    *BuildSettings::Instance = BuildSettings::Read("content/settings/" + name + ".json");
  }
  ~ProductSettings() { *BuildSettings::Instance = before; }
  ProductSettings(const ProductSettings&) = delete;

 private:
  BuildSettings before = *BuildSettings::Instance;
};
