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
  const float seen = rows->object->Height(),
              rowHeight = dropdown.object->GetInSubtree<DropDownRow>(true)->object->Height();
  const float hidden = rowHeight * float(dropdown.Options().size()) - seen;
  const float above = rowHeight * float(dropdown.Chosen() + 1) - seen;
  if (above > 0) rows->SetVerticalPosition(1 - above / hidden);
}

void SignUpListView::OnVisibilityChanged(float visibility) {
  if (Panel().IsHiding()) return dropdown->Close();
  if (visibility < 1) return;
  dropdown->Open();
  ScrollToChosenEntry(*dropdown);
  // Lets the user press Next without closing the list first.
  dropdown->Blocker()->SetActive(false);
}
