#include "engine/browser/Page.h"
#include "engine/drawing/Window.h"

bool Window::UsesSoftwareRendering() { return PreservesDrawingBuffer(); }
