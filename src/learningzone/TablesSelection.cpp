#include "learningzone/TablesSelection.h"

COMPONENT(TablesButton)
COMPONENT(TablesSelection)
