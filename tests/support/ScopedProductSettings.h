// Uses a product's build settings for the duration of a test. They are release settings by default, because development
// settings switch most rules off.
//
//   ScopedProductSettings spelling("spell");
#pragma once

#include "core/BuildSettings.h"

class ScopedProductSettings {
 public:
  enum Form { Release, Development };

  explicit ScopedProductSettings(const std::string& product = "maths", Form form = Release) {
    std::string name = "kelvra" + product + (form == Release ? "-release" : "-development");
    *BuildSettings::Instance = BuildSettings::Read("content/settings/" + name + ".json");
  }
  ~ScopedProductSettings() { *BuildSettings::Instance = before; }
  ScopedProductSettings(const ScopedProductSettings&) = delete;

 private:
  BuildSettings before = *BuildSettings::Instance;
};
