#include "network/ActiveServer.h"

#include <map>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/storage/StoredSettings.h"
#include "network/NetworkConnections.h"

void Util::SetUrlsForActiveServer() {
  static const std::map<std::string, Constants::Addresses (*)()> environments = {
      {"LIVE", Constants::production}, {"LOCAL", Constants::local},          {"UK-DEV", Constants::dev},
      {"UK-QA", Constants::qa},        {"UK-STAGING", Constants::staging},   {"US-DEV", Constants::usDev},
      {"US-QA", Constants::usQa},      {"US-STAGING", Constants::usStaging}, {"US-LIVE", Constants::usProduction}};

  std::string server = StoredSettings::GetText("server");
  if (server.empty()) {
    server = "LIVE";
    StoredSettings::SetText("server", server);
  }
  const auto environment = environments.find(server);
  const bool isKnown = environment != environments.end();
  BuildSettings::Instance->UseBackend(isKnown ? environment->second() : Constants::production());
  if (BuildSettings::Instance->isDevelopmentEnabled) AppHooks::SetOfflineFlagText(server);
}
