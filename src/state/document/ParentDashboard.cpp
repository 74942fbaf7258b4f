#include <map>

#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "engine/storage/StoredSettings.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"

// A development build uses the environment that the developer has chosen.
static const Deployment::Backend& ParentDashboardBackend() {
  const Deployment& deployment = Deployment::Get();
  if (BuildSettings::Instance->isDevelopmentEnabled) {
    const std::map<std::string, const Deployment::Backend&> environments = {
        {"LOCAL", deployment.local},        {"UK-DEV", deployment.dev},           {"UK-QA", deployment.qa},
        {"UK-STAGING", deployment.staging}, {"UK-LIVE", deployment.production},   {"US-DEV", deployment.usDev},
        {"US-QA", deployment.usQa},         {"US-STAGING", deployment.usStaging}, {"US-LIVE", deployment.usProduction}};
    const auto chosen = environments.find(StoredSettings::GetText("server"));
    return chosen == environments.end() ? deployment.production : chosen->second;
  }
  const bool isInUS = CurrentStateManager::UserRegion() == Constants::Region::US;
  return isInUS ? deployment.usProduction : deployment.production;
}

std::string Util::GetParentDashboardUrl() { return Deployment::Address(ParentDashboardBackend().parents, ""); }
