// The older tour of the learning zone: pages to turn, each of which brings forward the part that it tells about.
#pragma once

#include <vector>

#include "engine/text/Text.h"
#include "engine/ui/PagedScrollView.h"
#include "ui/buttons/CTAButton.h"

class LZWalkthroughManager : public Component {
 public:
  Ref<PagedScrollView> horizontalScrollSnap;
  Ref<CTAButton> nextButton;
  Ref<Text> Page1Text, Page2Text, Page3Text, Page4Text, Page5Text;
  // What it is about; a screen may lack some.
  Optional<SceneObject> mainMenuDrawer, mainMenuDrawerButton, learningZoneHeader, targetTabButton, AddedExtraButton;

  void PageChanged(int pageIndex);
  void closeWalkthrough();

  void Start() override;

  FIELDS(horizontalScrollSnap, nextButton, Page1Text, Page2Text, Page3Text, Page4Text, Page5Text, mainMenuDrawer,
         mainMenuDrawerButton, learningZoneHeader, targetTabButton, AddedExtraButton)
  ACTIONS(PageChanged, closeWalkthrough)

 private:
  void ShowOnly(const Ref<SceneObject>& part);
};
