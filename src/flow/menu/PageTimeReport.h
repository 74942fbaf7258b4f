// Reports how long the view on the same object was looked at, each time it is left.
//
//   <view component="PageTimeReport" pageName="friends"> … </view>
#pragma once

#include <optional>
#include <string>

#include "engine/objects/Component.h"

class PageTimeReport : public Component {
 public:
  std::string pageName;
  std::optional<int64_t> unixTimeOnPageOpen;  // none: it has not been fully shown since the last report

  void HandleVisibilityChanged(float visibility);

  void Awake() override;

  FIELDS(pageName)
};
