// The overlay that covers the screen while something loads.
// Not built yet
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Component.h"

class LoadingIndicator : public Component {
 public:
  static inline Ref<LoadingIndicator> Instance;

  void Show(const std::optional<std::string>& indicatorStyle = {}, bool isModal = false,
            const std::vector<std::string>& messages = {}, const std::optional<std::string>& additionalMessage = {},
            bool showLoadingBar = false) {}
  void Hide() {}
  static std::vector<std::string> GetDefaultQuestionLoadingMessages() { return {}; }
};
