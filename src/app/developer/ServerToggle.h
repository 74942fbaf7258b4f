// Lets developers choose the backend's environment.
#pragma once

#include <string>

#include "engine/widgets/Toggle.h"

class ServerToggle : public Component {
 public:
  Ref<Toggle> localToggle, ukDevToggle, ukLiveToggle, ukQaToggle, ukStagingToggle;
  Ref<Toggle> usDevToggle, usLiveToggle, usQaToggle, usStagingToggle;
  std::string activeServer;  // "UK-QA"

  // Deletes all children and parents on this device, because each environment has its own accounts.
  void ToggleOnClick(const std::string& server);
  void SetServerEndpoints();

  void Start() override;

  FIELDS(localToggle, ukDevToggle, ukLiveToggle, ukQaToggle, ukStagingToggle, usDevToggle, usLiveToggle, usQaToggle,
         usStagingToggle)
  ACTIONS(ToggleOnClick)

 private:
  Ref<Toggle> ToggleOf(const std::string& server) const;
};
