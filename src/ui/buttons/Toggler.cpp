#include "ui/buttons/Toggler.h"

#include "engine/input/Pointer.h"

COMPONENT(Toggler)
COMPONENT(EventWrapper)

void Toggler::OnEnable() { Input::IgnoreSecondTap(); }
void Toggler::OnDisable() { Input::IgnoreSecondTap(); }
