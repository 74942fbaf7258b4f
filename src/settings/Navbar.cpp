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
  ConfirmLeave({this, [tab = selectedTabButton->Get<EventWrapper>()] { tab->Invoke(); }});
}

void Navbar::ConfirmLeave(Callback<> leave) {
  const bool leavesChild = activeTabButton && activeTabButton->object->name.contains("ChildDetails");
  if (!leavesChild || !childDetails->UnsavedChanges()) return leave.Call();
  yesOrNoPopup->ShowPopup(
      {.message = Terms::messageUnsavedChanges(), .title = Terms::labelAreYouSure(), .yesButtonOnClick = {leave}});
}

void Navbar::ActivateTabButton(Ref<SceneObject> tabButtonToActivate) {
  auto isActive = [&](const Ref<SceneObject>& part) { return part->IsInSubtreeOf(*tabButtonToActivate); };
  auto paint = [&](Graphic& part) {
    ChangeColour::Paint(part, isActive(part.object) ? activeLabelColor : inactiveLabelColor);
  };
  for (const Ref<Button>& tab : tabButtons) tab->SetPressable(!isActive(tab->object));
  for (const Ref<SceneObject>& selector : selectors) selector->SetActive(isActive(selector));
  for (const Ref<Image>& icon : icons) paint(*icon);
  for (const Ref<Text>& label : labels) {
    label->SetBold(isActive(label->object));
    paint(*label);
  }
  activeTabButton = tabButtonToActivate->Get<Button>();
}
