#include "settings/Settings.h"

#include "engine/ui/View.h"
#include "flow/AppDelegate.h"
#include "network/AnalyticsManager.h"
#include "state/SceneParameters.h"
#include "state/progress/Days.h"

COMPONENT(Settings)

void Settings::Awake() {
  if (auto view = object->Get<View>())
    view->onVisibility.Add(this, [this](float visibility) { OnVisibilityChanged(visibility); });
}

void Settings::OnVisibilityChanged(float visibility) {
  const int64_t now = Days::Now();
  const bool isFullyShown = visibility == 1;
  const bool isHidden = visibility == 0;
  if (isFullyShown) shownSince = now;
  if (!isHidden || shownSince == 0) return;
  AnalyticsManager::LogTimeSpentOnPage("settings", now - shownSince);
  shownSince = 0;
}

void Settings::OnShow() {
  navbar->UpdateAccountTabs();
  navbar->SetGrownUpAuthenticated(false);
  // Forget which tab was open last time. If it was the child's details with unsaved changes, DisplayAlerts would ask
  // whether to leave them, and "No" would keep that tab open without an adult check.
  navbar->activeTabButton = {};
  deleteAccountContainerStudent->SetActive(true);
  deleteAccountContainerParent->SetActive(true);

  const Ref<SceneObject> tab = startingTabOverride ? startingTabOverride->object : accessibilityButton->object;
  navbar->DisplayAlerts(tab);  // opens it
  startingTabOverride = {};
}

void Settings::OnHide() { AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer(); }

void Settings::NavigateToNetworkDiagnostics() { SceneParameters::LoadScene("NetworkDiagnostics"); }
