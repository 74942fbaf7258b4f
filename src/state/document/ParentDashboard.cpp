#include <map>

#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "engine/storage/StoredSettings.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"

// A development build uses the environment that the developer has chosen.
static Deployment::Backend Deployment::* ParentDashboardBackend() {
  static const std::map<std::string, Deployment::Backend Deployment::*> environments = {
      {"LOCAL", &Deployment::local},
      {"UK-DEV", &Deployment::dev},
      {"UK-QA", &Deployment::qa},
      {"UK-STAGING", &Deployment::staging},
      {"UK-LIVE", &Deployment::production},
      {"US-DEV", &Deployment::usDev},
      {"US-QA", &Deployment::usQa},
      {"US-STAGING", &Deployment::usStaging},
      {"US-LIVE", &Deployment::usProduction}};
  if (BuildSettings::Instance->isDevelopmentEnabled) {
    auto chosen = environments.find(StoredSettings::GetText("server"));
    return chosen == environments.end() ? &Deployment::production : chosen->second;
  }
  bool american = CurrentStateManager::UserRegion() == Constants::Region::US;
  return american ? &Deployment::usProduction : &Deployment::production;
}

std::string Util::GetParentDashboardUrl() {
  const Deployment& deployment = Deployment::Get();
  const Deployment::Backend& backend = deployment.*ParentDashboardBackend();
  return Deployment::Address(backend.parents, "");
}
