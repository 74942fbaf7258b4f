// Creates the document's layouts, frames and elements. To keep the app responsive, fills only one Frame object each
// time the app draws the screen.
#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/content/AssetManager.h"
#include "engine/ui/Layout.h"
#include "engine/values/Log.h"

static void AddPicturesOf(const std::vector<CDFrame>& frames, std::vector<std::string>& names) {
  for (const CDFrame& frame : frames) {
    for (const CDElement& element : frame.elements) {
      // Clocks and diagrams store the name of their design in `imageName`.
      if (element.type == ConceptConstants::elementImage) names.push_back(element.imageName);
      names.insert(names.end(), {element.tileCounterImageName, element.unsortedCounterImageName,
                                 element.startingCounterImageName, element.surplusCounterImageName});
    }
  }
}

static std::vector<std::string> PicturesOfLesson(const ConceptData& lesson) {
  std::vector<std::string> names;
  for (const CDLayout& layout : lesson.layouts) {
    AddPicturesOf(layout.frames, names);
    AddPicturesOf(layout.tableCellFrames, names);
  }
  return names;
}

static bool IsAllowedInTableCell(const std::string& type) {
  using namespace ConceptConstants;
  static const Names kinds = {elementHighlight, elementEquationInline, elementFractionInput,   elementDropdown,
                              elementImage,     elementText,           elementTextInputInline, elementTextInput};
  return kinds.Contains(type);
}

// Returns the cell that the record is for, or null if the layout doesn't have it.
static Ref<Frame> AddCell(Layout& layout, const CDFrame& record) {
  if (record.columnIndex < 0 || record.rowIndex < 0) return {};
  const Ref<Frame> cell = layout.CellAt(record.columnIndex, record.rowIndex);
  if (!cell) return {};
  cell->record = record;
  layout.tableCellFrames.push_back(cell);
  return cell;
}

Routine ScrollingConceptManager::ProcessConceptData() {
  co_await AssetManager::SetConceptSprites(PicturesOfLesson(conceptData));
  for (const CDLayout& record : conceptData.layouts) {
    const Ref<Layout> layout = InsertLayout(record);
    if (!layout) continue;

    for (size_t i = 0; i < std::min(record.frames.size(), layout->frames.size()); i++) {
      FillFrame(*layout, *layout->frames[i]);
      co_await NextFrame();
    }

    // A table only creates its cells when its frame is filled.
    LayoutNow(*layout->object);
    for (const CDFrame& cellRecord : record.tableCellFrames) {
      const Ref<Frame> cell = AddCell(*layout, cellRecord);
      if (!cell) continue;
      FillFrame(*layout, *cell);
      co_await NextFrame();
    }

    layout->SetUpProperties();
  }
  ShowBuiltPage();
}

Ref<Layout> ScrollingConceptManager::InsertLayout(const CDLayout& record) {
  const Template kind = ConceptTemplates::Of(record);
  if (!kind) {
    Log::Warning("Lesson {} has a layout of the unknown kind \"{}\"", conceptData.id, record.type);
    return {};
  }

  const Ref<Layout> layout = Instantiate<Layout>(kind, page.Get());
  footer->SetAsLastSibling();
  layout->record = record;
  layout->SetUpFrames();
  LayoutNow(*layout->object);  // frames must have their size before elements are placed in them

  const size_t recordedCount = std::min(record.frames.size(), layout->frames.size());
  for (size_t i = 0; i < recordedCount; i++) layout->frames[i]->record = record.frames[i];
  return layout;
}

void ScrollingConceptManager::FillFrame(Layout& layout, Frame& frame) {
  for (const CDElement& record : frame.record.elements) {
    const bool isAllowed = frame.role != Frame::Role::TableCell || IsAllowedInTableCell(record.type);
    Ref<Element> element;
    if (isAllowed) element = layout.CreateElement(record, frame);
    if (element) element->Load(record, frame);
    else Log::Warning("Lesson {} has an element of the unknown kind \"{}\"", conceptData.id, record.type);
  }
}
