#include "app/developer/ServerToggle.h"

#include <map>

#include "data/StudentDAO.h"
#include "engine/storage/StoredSettings.h"
#include "flow/overlays/LoadingIndicator.h"
#include "network/ActiveServer.h"

COMPONENT(ServerToggle)

Ref<Toggle> ServerToggle::ToggleOf(const std::string& server) const {
  const std::map<std::string, Ref<Toggle>> toggles = {
      {"LOCAL", localToggle},          {"UK-DEV", ukDevToggle},         {"UK-QA", ukQaToggle},
      {"UK-STAGING", ukStagingToggle}, {"LIVE", ukLiveToggle},          {"US-DEV", usDevToggle},
      {"US-QA", usQaToggle},           {"US-STAGING", usStagingToggle}, {"US-LIVE", usLiveToggle}};
  auto toggle = toggles.find(server);
  return toggle == toggles.end() ? ukLiveToggle : toggle->second;
}

void ServerToggle::Start() {
  activeServer = StoredSettings::GetText("server", "LIVE");
  ToggleOf(activeServer)->SetOn(true);  // doesn't call ToggleOnClick, which would delete the children
}

void ServerToggle::ToggleOnClick(const std::string& server) {
  if (!ToggleOf(server)->IsOn()) return;  // this toggle was switched off by choosing another one
  ScopedLoadingOverlay cover;             // stays until its message has been shown to the end
  if (StudentDAO::Instance) StudentDAO::Instance->TruncateStudentsAndParents(/*removeCountries=*/false);
  activeServer = server;
  SetServerEndpoints();
}

void ServerToggle::SetServerEndpoints() {
  StoredSettings::SetText("server", activeServer);
  Util::SetUrlsForActiveServer();
}
