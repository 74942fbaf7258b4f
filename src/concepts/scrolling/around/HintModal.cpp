#include "concepts/scrolling/around/HintModal.h"

COMPONENT(HintModal)

// Not built yet
void HintModal::LoadContent(std::vector<HintStep> content) {}
void HintModal::ChangePage(int offset) {}
