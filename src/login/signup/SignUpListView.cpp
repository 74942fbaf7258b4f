#include "login/signup/SignUpListView.h"

#include "engine/objects/Stage.h"
#include "engine/ui/ScrollView.h"
#include "flow/menu/MainMenuNavigation.h"
#include "localisation/Terms.h"

COMPONENT(SignUpListView)

std::string SignUpListView::BackButtonText() const {
  return Stage::Scene().GetInSubtree<MainMenuNavigation>(true) ? Terms::labelClose() : Terms::labelBack();
}

void SignUpListView::Initialise() {
  SignUpView::Initialise();
  Panel().onVisibility.Add(this, [this](float visibility) { OnVisibilityChanged(visibility); });
}

// Scrolls to the chosen entry, which may be far down the list.
static void ScrollToChosenEntry(DropDown& dropdown) {
  const Ref<ScrollView> rows = dropdown.object->Find("Dropdown List")->GetInSubtree<ScrollView>(true);
  const float visibleHeight = rows->object->Height();
  const float rowHeight = dropdown.object->GetInSubtree<DropDownRow>(true)->object->Height();
  const float maxOffset = rowHeight * float(dropdown.Options().size()) - visibleHeight;
  const float offset = rowHeight * float(dropdown.Chosen() + 1) - visibleHeight;  // puts the entry at the bottom
  if (offset > 0) rows->SetVerticalPosition(1 - offset / maxOffset);  // 1 is the top of the list, 0 the bottom
}

void SignUpListView::OnVisibilityChanged(float visibility) {
  if (Panel().IsHiding()) return dropdown->Close();
  const bool isFullyVisible = visibility >= 1;
  if (!isFullyVisible) return;
  dropdown->Open();
  ScrollToChosenEntry(*dropdown);
  dropdown->Blocker()->SetActive(false);  // lets the user press Next without closing the list first
}
