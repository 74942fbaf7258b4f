#include "badges/parts/EvenColumns.h"

#include "engine/ui/Groups.h"
#include "engine/ui/ScrollView.h"

COMPONENT(EvenColumns)

void EvenColumns::ResizeCells() {
  const float width = object->GetInParents<ScrollView>()->object->Width() - beside;
  const float cellWidth = (width + spacing) / float(constraintCount) - spacing;  // the last column has no gap after it
  const Ref<Grid> grid = object->Get<Grid>();
  grid->SetColumns(constraintCount);
  grid->SetGap({spacing, spacing});
  grid->SetCellSize({cellWidth, cellHeight});
}
