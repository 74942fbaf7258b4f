// A column of counters with the same value. Tapping the column removes the last counter, and so does dragging it out.
#pragma once

#include "concepts/scrolling/around/TBButton.h"
#include "engine/objects/Layouts.h"
#include "engine/text/Text.h"
#include "engine/ui/Groups.h"

class TCETable;

class TableColumn : public Component, public HandlesPointerClick {
 public:
  Template item;
  Picture itemPicture;
  Color itemColor;
  Ref<Text> label, title;
  Ref<SceneObject> grid;
  Ref<Grid> itemContainer;
  bool arrangeDiagonally = false;
  int scaleFactor = 1, capacity = 9, columnIndex = 0, itemValue = 1;

  int Count() const { return count; }  // doesn't include a counter in flight
  int CurrentValue() const { return count * itemValue; }
  int MaxValue() const { return capacity * itemValue; }
  bool IsActive() const { return object->ActiveSelf(); }
  bool IsForOnes() const { return itemValue == scaleFactor; }
  bool IsFull() const { return count == capacity || !IsActive(); }
  bool Contains(Vec2 canvasPosition) const;    // false where the toolbox covers the column
  std::string ValueText(int itemCount) const;  // returns their value, such as "30" or "0.03"
  Ref<TBButton> ToolboxButton() const;         // null unless the toolbox serves this table

  void SetUp();
  void SetItemCount(int items);
  void InsertItem(Vec2 canvasStart);  // the counter counts once it has landed
  void CompleteCounterFlight();       // lands that counter immediately
  void Refresh();

  void OnPointerClick(const PointerEvent& event) override;
  void OnDisable() override { isDragging = false; }

  FIELDS(item, itemPicture, itemColor, label, title, grid, itemContainer, arrangeDiagonally, scaleFactor, capacity,
         columnIndex, itemValue)

 private:
  int count = 0;
  bool isArriving = false, isDragging = false;

  TCETable& Table() const;
  int ShownCount() const { return isArriving ? count + 1 : count; }
  void ArrangeItemsDiagonally();
  void RemoveItem(Vec2 canvasStart);  // shows how a counter that has been removed goes back
  void OnBeginDrag(const PointerEvent& event);
  void OnDrag(const PointerEvent& event);
  void OnEndDrag(const PointerEvent& event);
};
