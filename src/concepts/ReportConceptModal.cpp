#include "concepts/ReportConceptModal.h"

COMPONENT(ReportConceptModal)

// Not built yet: it stays hidden.
void ReportConceptModal::ShowPopup() {}
