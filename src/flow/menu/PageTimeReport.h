// Reports how long the view on the same object was open, each time the user leaves it.
//
//   <view component="PageTimeReport" pageName="friends"> … </view>
#pragma once

#include <optional>
#include <string>

#include "engine/objects/Component.h"

class PageTimeReport : public Component {
 public:
  std::string pageName;
  std::optional<int64_t> unixTimeOnPageOpen;  // not set until the view is fully visible

  void HandleVisibilityChanged(float visibility);

  void Awake() override;

  FIELDS(pageName)
};
