#include "exercise/ExampleAreaResizer.h"
#include "exercise/ReportQuestion.h"
#include "exercise/Toolbar.h"

COMPONENT(ExampleAreaResizer)
COMPONENT(ReportQuestion)
COMPONENT(Toolbar)
