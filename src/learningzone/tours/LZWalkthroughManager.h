// The older tour of the learning zone. Each page highlights the part of the screen that it explains.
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
  // The parts that the tour explains. Some screens don't have all of them.
  OptionalRef<SceneObject> mainMenuDrawer, mainMenuDrawerButton, learningZoneHeader, targetTabButton, AddedExtraButton;

  void PageChanged(int pageIndex);
  void closeWalkthrough();

  void Start() override;

  FIELDS(horizontalScrollSnap, nextButton, Page1Text, Page2Text, Page3Text, Page4Text, Page5Text, mainMenuDrawer,
         mainMenuDrawerButton, learningZoneHeader, targetTabButton, AddedExtraButton)
  ACTIONS(PageChanged, closeWalkthrough)

 private:
  std::vector<Ref<SceneObject>> PartsOfPages() const;
  void HighlightOnly(const Ref<SceneObject>& part);
};
