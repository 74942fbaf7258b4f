#include "login/signup/ChoiceView.h"

#include "engine/objects/Stage.h"
#include "engine/ui/ScrollView.h"
#include "flow/menu/MainMenuNavigation.h"
#include "localisation/Terms.h"

COMPONENT(ChoiceView)

std::string ChoiceView::BackButtonText() const {
  return Stage::Scene().GetBelow<MainMenuNavigation>(true) ? Terms::labelClose() : Terms::labelBack();
}

void ChoiceView::Initialise() {
  SignUpView::Initialise();
  Panel().onVisibility.Add(this, [this](float visibility) { FollowPage(visibility); });
}

// Scrolls to the chosen entry, which may be far down the list.
static void ScrollToChosen(DropDown& dropdown) {
  const Ref<ScrollView> rows = dropdown.object->Find("Dropdown List")->GetBelow<ScrollView>(true);
  const float seen = rows->object->Height(), rowHeight = dropdown.object->GetBelow<DropDownRow>(true)->object->Height();
  const float hidden = rowHeight * float(dropdown.Options().size()) - seen;
  const float above = rowHeight * float(dropdown.Chosen() + 1) - seen;
  if (above > 0) rows->SetVerticalPosition(1 - above / hidden);
}

void ChoiceView::FollowPage(float visibility) {
  if (Panel().IsHiding()) return dropdown->Close();
  if (visibility < 1) return;
  dropdown->Open();
  ScrollToChosen(*dropdown);
  // Lets the user press Next without closing the list first.
  dropdown->Blocker()->SetActive(false);
}
