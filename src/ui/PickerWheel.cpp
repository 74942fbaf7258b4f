#include "ui/PickerWheel.h"

#include <algorithm>
#include <utility>

#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Layout.h"

COMPONENT(PickerWheel)

static Ref<Text> PickerLabel(const Ref<SceneObject>& item) { return item->GetInSubtree<Text>(true); }

Ref<Image> PickerWheel::Background() const {
  if (pickerWheelBackground) return pickerWheelBackground;
  return pickerWheelBackgroundRR;
}

// --- Options

void PickerWheel::InitialisePickerWheel(const std::vector<std::string>& pickerWheelOptions, int fontSize,
                                        const std::string& initialOption) {
  RemoveAllOptions();
  CaptureColours();
  Ref<Text> defaultLabel = PickerLabel(defaultPickerWheelItem);
  if (useDefaultItem) {
    defaultLabel->SetText(defaultItemText);
    pickerWheelItems.push_back(defaultPickerWheelItem);
  }
  defaultPickerWheelItem->SetActive(useDefaultItem);
  if (fontSize != -1) defaultLabel->SetFontSize(float(fontSize));

  currentlySelectedItem = {};
  for (const std::string& option : pickerWheelOptions) {
    Ref<SceneObject> item = AddItem(option);
    size_t number = pickerWheelItems.size() - (useDefaultItem ? 1 : 0);
    item->name = "pickerWheelOption" + std::to_string(number);
    if (number % 2 == 0) item->SetAsFirstSibling();  // puts half of the options above the default item
    if (option == initialOption) currentlySelectedItem = item;
  }
  if (pickerWheelItems.empty()) return;
  if (!currentlySelectedItem) currentlySelectedItem = pickerWheelItems[0];
  currentlySelectedItemText = PickerLabel(currentlySelectedItem);
  pickerWheelEmptyTop->SetAsFirstSibling();
  pickerWheelEmptyBottom->SetAsLastSibling();
  LayoutNow(*pickerWheelContent);
  SnapToItem(currentlySelectedItem);
}

// Only reads the colours once, because the template may change colour when it's selected.
void PickerWheel::CaptureColours() {
  Ref<Text> label = PickerLabel(defaultPickerWheelItem);
  if (!coloursAreKnown) {
    textColor = label->GetColor();
    if (Background()) backgroundColor = Background()->GetColor();
    coloursAreKnown = true;
  }
  label->SetColor(textColor);
}

Ref<SceneObject> PickerWheel::AddItem(const std::string& text) {
  Ref<SceneObject> item = Duplicate(*defaultPickerWheelItem, pickerWheelContent.Get());
  item->SetAsLastSibling();
  PickerLabel(item)->SetText(text);
  pickerWheelItems.push_back(item);
  return item;
}

void PickerWheel::AddOption(const std::string& optionToAdd) {
  PickerLabel(AddItem(optionToAdd))->SetColor(textColor);
  pickerWheelEmptyBottom->SetAsLastSibling();
}

void PickerWheel::RemoveOption(const std::string& optionToRemove) {
  auto removable = [&](const Ref<SceneObject>& item) {
    return item != currentlySelectedItem && item != defaultPickerWheelItem &&
           PickerLabel(item)->GetText() == optionToRemove;
  };
  auto item = std::find_if(pickerWheelItems.begin(), pickerWheelItems.end(), removable);
  if (item == pickerWheelItems.end()) return;
  Destroy(*item);
  pickerWheelItems.erase(item);
}

void PickerWheel::RemoveAllOptions() {
  for (const Ref<SceneObject>& item : pickerWheelItems)
    if (item != defaultPickerWheelItem) Destroy(item);
  pickerWheelItems.clear();
}

// --- The selection

// Moves the item to the middle of the band, which is where the content is anchored.
void PickerWheel::SnapToItem(const Ref<SceneObject>& item) {
  if (!item) return;  // a wheel without options
  previouslySelectedItem = currentlySelectedItem;
  previouslySelectedItemText = currentlySelectedItemText;
  currentlySelectedItem = item;
  currentlySelectedItemText = PickerLabel(item);

  const SceneObject& view = *pickerWheelScrollView->object;
  Vec2 way = view.CanvasToLocal(pickerWheelContent->Position()) - view.CanvasToLocal(item->Position());
  pickerWheelScrollView->Stop();
  Tweens::StopTweensOf(*pickerWheelContent);
  Tweens::MoveAnchoredTo(*pickerWheelContent, way, snapTime);
  if (changeTextColorOnSelection) currentlySelectedItemText->SetColor(selectedItemTextColor);
}

// If two items overlap the band equally, returns the later one.
Ref<SceneObject> PickerWheel::GetMostOverlappingItem() const {
  Ref<SceneObject> deepest;
  float least = 0;
  for (const Ref<SceneObject>& item : pickerWheelItems) {
    auto area = item->Get<Area>();
    if (!Overlap(*selectedArea, *area)) continue;
    float distance = Distance(*selectedArea, *area);
    if (deepest && least < distance) continue;
    deepest = item;
    least = distance;
  }
  return deepest;
}

// --- Scrolling

void PickerWheel::SetItemTextColour(const Color& colour) {
  for (const Ref<SceneObject>& item : pickerWheelItems) PickerLabel(item)->SetColor(colour);
}

void PickerWheel::OnScrollStart() {
  Tweens::StopTweensOf(*pickerWheelContent);
  if (selectedAreaOverlay) {
    selectedAreaOverlay->SetColor(Color(1, 1, 1, 1));
    if (changeTextColorOnSelection) currentlySelectedItemText->SetColor(textColor);
  }
  if (!invertColorsDuringSelection) return;
  Background()->SetColor(textColor);
  SetItemTextColour(backgroundColor);
}

// Returns the item in the band. If the wheel was pulled beyond its end, returns the item at that end.
Ref<SceneObject> PickerWheel::ItemToSnapTo() const {
  Vec2 place = pickerWheelContent->AnchoredPosition();
  pickerWheelScrollView->SetPosition(pickerWheelScrollView->Position());
  Ref<SceneObject> item = GetMostOverlappingItem();
  pickerWheelContent->SetAnchoredPosition(place);
  return item;
}

void PickerWheel::OnScrollEnd() {
  if (const auto tapped = std::exchange(touchedItem, {}); tapped && pickerWheelScrollView->LastDragMayBeTap())
    pickerWheelContent->SetAnchoredPosition(-tapped->LocalPosition());
  Ref<SceneObject> item = ItemToSnapTo();
  if (invertColorsDuringSelection) {
    Background()->SetColor(backgroundColor);
    SetItemTextColour(textColor);
  }
  if (!item || (item == defaultPickerWheelItem && !defaultItemSelectable)) item = currentlySelectedItem;
  SnapToItem(item);
  if (selectedAreaOverlay && currentlySelectedItem != defaultPickerWheelItem)
    selectedAreaOverlay->SetColor(BrandColor::SetSaturation(BrandColor::Yellow, 0.6f));
  if (currentlySelectedItem != previouslySelectedItem) onSelectionCallback.Call(this);
}

void PickerWheel::ScrollToItem(const Ref<SceneObject>& item) {
  OnScrollStart();
  pickerWheelContent->SetAnchoredPosition(-item->LocalPosition());
  OnScrollEnd();
}

void PickerWheel::OnPointerDown(const PointerEvent& event) {
  touchedItem = {};
  for (const Ref<SceneObject>& item : pickerWheelItems) {
    if (item == defaultPickerWheelItem && !defaultItemSelectable) continue;
    if (item->LocalRect().Contains(item->CanvasToLocal(event.position))) touchedItem = item;
  }
}

void PickerWheel::OnPointerClick(const PointerEvent&) {
  if (const auto tapped = std::exchange(touchedItem, {})) ScrollToItem(tapped);
}

void PickerWheel::FinishScrolling() {
  if (pickerWheelScrollView->Velocity() != Vec2()) OnScrollEnd();
}

// Detects the end of a turn by the mouse wheel, because no finger lifts then.
void PickerWheel::Update() {
  bool glides = !pickerWheelScrollView->IsDragged() && pickerWheelScrollView->Velocity() != Vec2();
  if (glides && !isGliding && !Tweens::IsTweening(*pickerWheelContent))
    OnScrollStart();  // the mouse wheel doesn't start a drag
  if (isGliding && !glides && !Tweens::IsTweening(*pickerWheelContent)) OnScrollEnd();
  isGliding = glides;
}

Routine PickerWheel::Wait() {
  co_await EndOfFrame();
  SnapToItem(currentlySelectedItem);
}
