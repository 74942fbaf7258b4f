#include "login/signup/ChoiceView.h"

#include "engine/objects/Stage.h"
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

void ChoiceView::FollowPage(float visibility) {
  if (Panel().IsHiding()) return dropdown->Close();
  if (visibility < 1) return;
  dropdown->Open();
  // The button to the next page can be pressed without closing the list first.
  dropdown->Blocker()->SetActive(false);
}
