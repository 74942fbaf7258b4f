// Offers to make a parent's account for the child, or to link one.
// Not built yet
#pragma once

#include "engine/objects/Component.h"

class LinkParentAccountModal : public Component {
 public:
  void ShowCreateOrLinkView(bool unlockParent) {}
};
