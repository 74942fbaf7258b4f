#include "badges/parts/EvenColumns.h"

#include "engine/ui/Groups.h"
#include "engine/ui/ScrollView.h"

COMPONENT(EvenColumns)

void EvenColumns::ResizeCells() {
  const float width = object->GetInParents<ScrollView>()->object->Width() - beside;
  const Ref<Grid> grid = object->Get<Grid>();
  grid->SetColumns(constraintCount);
  grid->SetGap({spacing, spacing});
  grid->SetCellSize({(width + spacing) / float(constraintCount) - spacing, cellHeight});
}
