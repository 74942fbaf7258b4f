// Creates the document's layouts, frames and elements. To keep the app responsive, fills only one Frame object each
// time the app draws the screen.
#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/content/AssetManager.h"
#include "engine/ui/Layout.h"
#include "engine/values/Log.h"

static std::vector<std::string> PicturesOfLesson(const ConceptData& lesson) {
  std::vector<std::string> names;
  for (const CDLayout& layout : lesson.layouts) {
    for (const auto* frames : {&layout.frames, &layout.tableCellFrames}) {
      for (const CDFrame& frame : *frames) {
        for (const CDElement& element : frame.elements) {
          // Clocks and diagrams store the name of their design in `imageName`.
          if (element.type == ConceptConstants::elementImage) names.push_back(element.imageName);
          names.insert(names.end(), {element.tileCounterImageName, element.unsortedCounterImageName,
                                     element.startingCounterImageName, element.surplusCounterImageName});
        }
      }
    }
  }
  return names;
}

static bool IsAllowedInTableCell(const std::string& type) {
  using namespace ConceptConstants;
  static const Names kinds = {elementHighlight, elementEquationInline, elementFractionInput,   elementDropdown,
                              elementImage,     elementText,           elementTextInputInline, elementTextInput};
  return kinds.Contains(type);
}

Routine ScrollingConceptManager::ProcessConceptData() {
  co_await AssetManager::SetConceptSprites(PicturesOfLesson(conceptData));
  for (const CDLayout& record : conceptData.layouts) {
    Ref<Layout> layout = InsertLayout(record);
    if (!layout) continue;
    for (size_t i = 0; i < std::min(record.frames.size(), layout->frames.size()); i++) {
      FillFrame(*layout, *layout->frames[i]);
      co_await NextFrame();
    }
    // A table only creates its cells when its frame is filled.
    LayoutNow(*layout->object);
    for (const CDFrame& cellRecord : record.tableCellFrames) {
      if (cellRecord.columnIndex < 0 || cellRecord.rowIndex < 0) continue;
      Ref<Frame> cell = layout->CellAt(cellRecord.columnIndex, cellRecord.rowIndex);
      if (!cell) continue;
      cell->record = cellRecord;
      layout->tableCellFrames.push_back(cell);
      FillFrame(*layout, *cell);
      co_await NextFrame();
    }
    layout->SetUpProperties();
  }
  ShowBuiltPage();
}

Ref<Layout> ScrollingConceptManager::InsertLayout(const CDLayout& record) {
  Template kind = ConceptTemplates::Of(record);
  if (!kind) {
    Log::Warning("Lesson {} has a layout of the unknown kind \"{}\"", conceptData.id, record.type);
    return {};
  }
  Ref<Layout> layout = Instantiate<Layout>(kind, page.Get());
  footer->SetAsLastSibling();
  layout->record = record;
  layout->SetUpFrames();
  LayoutNow(*layout->object);  // frames must have their size before elements are placed in them
  for (size_t i = 0; i < std::min(record.frames.size(), layout->frames.size()); i++)
    layout->frames[i]->record = record.frames[i];
  return layout;
}

void ScrollingConceptManager::FillFrame(Layout& layout, Frame& frame) {
  for (const CDElement& record : frame.record.elements) {
    bool fits = frame.role != Frame::Role::TableCell || IsAllowedInTableCell(record.type);
    Ref<Element> element = fits ? layout.CreateElement(record, frame) : Ref<Element>();
    if (element) element->Load(record, frame);
    else Log::Warning("Lesson {} has an element of the unknown kind \"{}\"", conceptData.id, record.type);
  }
}
