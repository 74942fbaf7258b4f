#include "exercise/help/ExampleAreaResizer.h"
#include "exercise/help/ReportQuestion.h"
#include "exercise/tools/Toolbar.h"

COMPONENT(ExampleAreaResizer)
COMPONENT(ReportQuestion)
COMPONENT(Toolbar)
