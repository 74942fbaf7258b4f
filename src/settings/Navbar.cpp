#include "settings/Navbar.h"

#include "localisation/Terms.h"
#include "settings/ChangeColour.h"
#include "settings/GrownUpPassword.h"
#include "state/UserManager.h"
#include "ui/buttons/Toggler.h"

COMPONENT(Navbar)

void Navbar::Awake() {
  labels = object->GetAllInSubtree<Text>(true);
  icons.clear();
  selectors.clear();
  for (const Ref<Image>& image : object->GetAllInSubtree<Image>(true)) {
    if (image->object->name.contains("Selector")) selectors.push_back(image->object);
    else if (image->object->name.contains("Icon")) icons.push_back(image);
  }
}

void Navbar::UpdateAccountTabs() {
  for (const char* tab : {"ChildDetailsButton", "parentDetailsButton"})
    object->Find(tab)->SetActive(UserManager::HasAccount());
}

void Navbar::SetGrownUpAuthenticated(bool authenticated) {
  for (const Ref<Button>& tab : tabButtons)
    if (auto lock = tab->object->Get<GrownUpPassword>()) lock->SetGrownUpAuthenticated(authenticated);
}

void Navbar::DisplayAlerts(Ref<SceneObject> selectedTabButton) {
  const Ref<EventWrapper> tab = selectedTabButton->Get<EventWrapper>();
  ConfirmLeave({this, [tab] { tab->Invoke(); }});
}

void Navbar::ConfirmLeave(Callback<> leave) {
  const bool leavesChildDetails = activeTabButton && activeTabButton->object->name.contains("ChildDetails");
  if (!leavesChildDetails || !childDetails->UnsavedChanges()) return leave.Call();
  yesOrNoPopup->ShowPopup(
      {.message = Terms::messageUnsavedChanges(), .title = Terms::labelAreYouSure(), .yesButtonOnClick = {leave}});
}

void Navbar::ActivateTabButton(Ref<SceneObject> tabButtonToActivate) {
  auto isActive = [&](const Ref<SceneObject>& child) { return child->IsInSubtreeOf(*tabButtonToActivate); };
  auto updateColour = [&](Graphic& graphic) {
    ChangeColour::Paint(graphic, isActive(graphic.object) ? activeLabelColor : inactiveLabelColor);
  };

  for (const Ref<Button>& tab : tabButtons) tab->SetPressable(!isActive(tab->object));
  for (const Ref<SceneObject>& selector : selectors) selector->SetActive(isActive(selector));
  for (const Ref<Image>& icon : icons) updateColour(*icon);
  for (const Ref<Text>& label : labels) {
    label->SetBold(isActive(label->object));
    updateColour(*label);
  }
  activeTabButton = tabButtonToActivate->Get<Button>();
}
