#include "concepts/scrolling/around/TBButton.h"

COMPONENT(TBButton)

// Not built yet: it shows nothing, has no item, and takes no finger.
void TBButton::SetInteractable(bool on) { interactable = on; }
void TBButton::SetPlainText(const std::string& value) { plainText = value; }
void TBButton::SetButtonText(const std::string& value) { plainText = value; }
