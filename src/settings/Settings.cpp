#include "settings/Settings.h"

#include "flow/AppDelegate.h"
#include "state/SceneParameters.h"

COMPONENT(Settings)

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
