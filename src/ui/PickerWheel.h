// A wheel of options. The option that stops in the band across the middle is selected. Tapping another option turns the
// wheel to it.
//
//   wheel->onSelectionCallback.Add(this, [this](const Ref<PickerWheel>& wheel) { … });
//   wheel->InitialisePickerWheel({"their", "there", "they're"});
//
// The layout has one item. It is the template for all options, and also the default item, which stands for "nothing
// chosen yet".
#pragma once

#include <string>
#include <vector>

#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/input/Pointer.h"
#include "engine/overlap/Area.h"
#include "engine/text/Text.h"
#include "engine/ui/ScrollView.h"

class PickerWheel : public Component, public HandlesPointerDown, public HandlesPointerClick {
 public:
  using PickerWheelEvent = Event<Ref<PickerWheel>>;

  Color backgroundColor, textColor;  // from the layout
  OptionalRef<SceneObject> currentlySelectedItem, previouslySelectedItem;
  OptionalRef<Text> currentlySelectedItemText, previouslySelectedItemText;
  Ref<Area> selectedArea;  // the band that marks the selection
  Color selectedItemTextColor = BrandColor::EmergencyBlack;
  Ref<SceneObject> defaultPickerWheelItem, pickerWheelContent;
  OptionalRef<Image> pickerWheelBackground, selectedAreaOverlay;
  PickerWheelEvent onSelectionCallback;
  Ref<ScrollView> pickerWheelScrollView;
  Ref<SceneObject> pickerWheelEmptyBottom, pickerWheelEmptyTop;
  OptionalRef<UIRoundedRect> pickerWheelBackgroundRR;
  bool changeTextColorOnSelection = false;
  bool defaultItemSelectable = false;
  bool invertColorsDuringSelection = false;  // while it scrolls
  bool useDefaultItem = true;
  std::string defaultItemText;

  static constexpr float snapTime = 0.2f;

  // By default, keeps the template's font size.
  void InitialisePickerWheel(const std::vector<std::string>& pickerWheelOptions, int fontSize = -1,
                             const std::string& initialOption = "");
  void AddOption(const std::string& optionToAdd);
  void RemoveOption(const std::string& optionToRemove);  // unless it's selected or the default item
  void RemoveAllOptions();
  void SnapToItem(const Ref<SceneObject>& item);
  void ScrollToItem(const Ref<SceneObject>& item);  // as if the child had turned the wheel
  Ref<SceneObject> GetMostOverlappingItem() const;
  void OnScrollStart();
  void OnScrollEnd();
  // Call this before checking the answer, because the mouse wheel may have left this wheel gliding.
  void FinishScrolling();
  Routine Wait();  // snaps again at the end of the frame

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void Update() override;

  FIELDS(selectedArea, selectedItemTextColor, defaultPickerWheelItem, pickerWheelContent, pickerWheelBackground,
         selectedAreaOverlay, onSelectionCallback, pickerWheelScrollView, pickerWheelEmptyBottom, pickerWheelEmptyTop,
         pickerWheelBackgroundRR, changeTextColorOnSelection, defaultItemSelectable, invertColorsDuringSelection,
         useDefaultItem, defaultItemText)
  ACTIONS(OnScrollStart, OnScrollEnd)

 private:
  std::vector<Ref<SceneObject>> pickerWheelItems;
  Ref<SceneObject> touchedItem;  // the item where the finger went down
  bool coloursAreKnown = false;
  bool isGliding = false;  // after a turn of the mouse wheel

  void SetUpDefaultItem(int fontSize);
  void CaptureColours();
  Ref<Image> Background() const;
  Ref<SceneObject> ItemToSnapTo() const;
  Ref<SceneObject> AddItem(const std::string& text);
  void AddOptionsAroundDefault(const std::vector<std::string>& options, const std::string& initialOption);
  bool IsSelectable(const Ref<SceneObject>& item) const;
  void MoveToBand(const SceneObject& item);
  void SetColours(const Color& background, const Color& text);
};
