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

void PickerWheel::SetUpDefaultItem(int fontSize) {
  const Ref<Text> label = PickerLabel(defaultPickerWheelItem);
  if (useDefaultItem) {
    label->SetText(defaultItemText);
    pickerWheelItems.push_back(defaultPickerWheelItem);
  }
  defaultPickerWheelItem->SetActive(useDefaultItem);
  const bool keepsFontSize = fontSize == -1;
  if (!keepsFontSize) label->SetFontSize(float(fontSize));
}

void PickerWheel::InitialisePickerWheel(const std::vector<std::string>& pickerWheelOptions, int fontSize,
                                        const std::string& initialOption) {
  RemoveAllOptions();
  CaptureColours();
  PickerLabel(defaultPickerWheelItem)->SetColor(textColor);  // it may still have the colour of a selected item
  SetUpDefaultItem(fontSize);                                // before the options, which are copies of it

  currentlySelectedItem = {};
  AddOptionsAroundDefault(pickerWheelOptions, initialOption);
  if (pickerWheelItems.empty()) return;

  if (!currentlySelectedItem) currentlySelectedItem = pickerWheelItems[0];
  currentlySelectedItemText = PickerLabel(currentlySelectedItem);

  // Space at both ends, so that the first and the last option can reach the band in the middle.
  pickerWheelEmptyTop->SetAsFirstSibling();
  pickerWheelEmptyBottom->SetAsLastSibling();
  LayoutNow(*pickerWheelContent);
  SnapToItem(currentlySelectedItem);
}

// Adds the options below and above the first item in turn, so that the wheel starts in the middle: 4 2 [default] 1 3 5,
// or 4 2 [1] 3 5 if there's no default item.
void PickerWheel::AddOptionsAroundDefault(const std::vector<std::string>& options, const std::string& initialOption) {
  for (size_t i = 0; i < options.size(); ++i) {
    const size_t number = i + 1;
    const Ref<SceneObject> item = AddItem(options[i]);
    item->name = "pickerWheelOption" + std::to_string(number);
    const bool belongsAbove = number % 2 == 0;
    if (belongsAbove) item->SetAsFirstSibling();
    if (options[i] == initialOption) currentlySelectedItem = item;
  }
}

// Only reads the colours once, because the template may change colour when it's selected.
void PickerWheel::CaptureColours() {
  if (coloursAreKnown) return;
  textColor = PickerLabel(defaultPickerWheelItem)->GetColor();
  if (Background()) backgroundColor = Background()->GetColor();
  coloursAreKnown = true;
}

Ref<SceneObject> PickerWheel::AddItem(const std::string& text) {
  Ref<SceneObject> item = Duplicate(*defaultPickerWheelItem, pickerWheelContent.Get());
  item->SetAsLastSibling();
  PickerLabel(item)->SetText(text);
  pickerWheelItems.push_back(item);
  return item;
}

void PickerWheel::AddOption(const std::string& optionToAdd) {
  const Ref<SceneObject> item = AddItem(optionToAdd);
  PickerLabel(item)->SetColor(textColor);  // the template may have the colour of a selected item
  pickerWheelEmptyBottom->SetAsLastSibling();
}

void PickerWheel::RemoveOption(const std::string& optionToRemove) {
  auto isRemovable = [&](const Ref<SceneObject>& item) {
    const bool isInUse = item == currentlySelectedItem || item == defaultPickerWheelItem;
    return !isInUse && PickerLabel(item)->GetText() == optionToRemove;
  };
  const auto item = std::ranges::find_if(pickerWheelItems, isRemovable);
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

bool PickerWheel::IsSelectable(const Ref<SceneObject>& item) const {
  return item != defaultPickerWheelItem || defaultItemSelectable;
}

void PickerWheel::SnapToItem(const Ref<SceneObject>& item) {
  if (!item) return;  // a wheel without options
  previouslySelectedItem = currentlySelectedItem;
  previouslySelectedItemText = currentlySelectedItemText;
  currentlySelectedItem = item;
  currentlySelectedItemText = PickerLabel(item);
  MoveToBand(*item);
  if (changeTextColorOnSelection) currentlySelectedItemText->SetColor(selectedItemTextColor);
}

// Moves the item to the middle of the band, which is where the content is anchored.
void PickerWheel::MoveToBand(const SceneObject& item) {
  const SceneObject& view = *pickerWheelScrollView->object;
  const Vec2 contentPosition = view.CanvasToLocal(pickerWheelContent->Position());
  const Vec2 itemPosition = view.CanvasToLocal(item.Position());
  pickerWheelScrollView->Stop();
  Tweens::StopTweensOf(*pickerWheelContent);
  Tweens::MoveAnchoredTo(*pickerWheelContent, contentPosition - itemPosition, snapTime);
}

// If two items overlap the band equally, returns the later one.
Ref<SceneObject> PickerWheel::GetMostOverlappingItem() const {
  Ref<SceneObject> deepestItem;
  float smallestDistance = 0;  // the deeper the overlap, the further below 0
  for (const Ref<SceneObject>& item : pickerWheelItems) {
    const auto area = item->Get<Area>();
    if (!Overlap(*selectedArea, *area)) continue;
    const float distance = Distance(*selectedArea, *area);
    if (deepestItem && smallestDistance < distance) continue;
    deepestItem = item;
    smallestDistance = distance;
  }
  return deepestItem;
}

// --- Scrolling

void PickerWheel::SetColours(const Color& background, const Color& text) {
  Background()->SetColor(background);
  for (const Ref<SceneObject>& item : pickerWheelItems) PickerLabel(item)->SetColor(text);
}

void PickerWheel::OnScrollStart() {
  Tweens::StopTweensOf(*pickerWheelContent);
  if (selectedAreaOverlay) {
    selectedAreaOverlay->SetColor(Color(1, 1, 1, 1));
    if (changeTextColorOnSelection) currentlySelectedItemText->SetColor(textColor);
  }
  if (invertColorsDuringSelection) SetColours(/*background=*/textColor, /*text=*/backgroundColor);
}

// Returns the item in the band. If the wheel was pulled beyond its end, returns the item at that end. To find it, moves
// the wheel back to its end for a moment, because the overlap can only be measured where the items are.
Ref<SceneObject> PickerWheel::ItemToSnapTo() const {
  const Vec2 pulledPosition = pickerWheelContent->AnchoredPosition();
  pickerWheelScrollView->SetPosition(pickerWheelScrollView->Position());  // limits it to the wheel's ends
  const Ref<SceneObject> item = GetMostOverlappingItem();
  pickerWheelContent->SetAnchoredPosition(pulledPosition);
  return item;
}

void PickerWheel::OnScrollEnd() {
  const Ref<SceneObject> item = std::exchange(touchedItem, {});
  const bool wasTapped = item && pickerWheelScrollView->LastDragMayBeTap();
  if (wasTapped) pickerWheelContent->SetAnchoredPosition(-item->LocalPosition());  // moves the item to the band

  const Ref<SceneObject> itemInBand = ItemToSnapTo();
  if (invertColorsDuringSelection) SetColours(backgroundColor, textColor);
  const bool canSelect = itemInBand && IsSelectable(itemInBand);
  SnapToItem(canSelect ? itemInBand : Ref<SceneObject>(currentlySelectedItem));

  const bool hasChosen = currentlySelectedItem != defaultPickerWheelItem;
  if (selectedAreaOverlay && hasChosen) {
    selectedAreaOverlay->SetColor(BrandColor::SetSaturation(BrandColor::Yellow, 0.6f));
  }
  if (currentlySelectedItem != previouslySelectedItem) onSelectionCallback.Call(this);
}

void PickerWheel::ScrollToItem(const Ref<SceneObject>& item) {
  OnScrollStart();
  pickerWheelContent->SetAnchoredPosition(-item->LocalPosition());  // moves the item to the band
  OnScrollEnd();
}

void PickerWheel::OnPointerDown(const PointerEvent& event) {
  touchedItem = {};
  for (const Ref<SceneObject>& item : pickerWheelItems) {
    const bool isTouched = item->LocalRect().Contains(item->CanvasToLocal(event.position));
    if (isTouched && IsSelectable(item)) touchedItem = item;
  }
}

void PickerWheel::OnPointerClick(const PointerEvent&) {
  const Ref<SceneObject> tappedItem = std::exchange(touchedItem, {});
  if (tappedItem) ScrollToItem(tappedItem);
}

void PickerWheel::FinishScrolling() {
  if (pickerWheelScrollView->Velocity() != Vec2()) OnScrollEnd();
}

// Detects the start and the end of a turn by the mouse wheel, because no finger begins or ends a drag then.
void PickerWheel::Update() {
  const bool glides = !pickerWheelScrollView->IsDragged() && pickerWheelScrollView->Velocity() != Vec2();
  if (glides == isGliding) return;
  const bool isSnapping = Tweens::IsTweening(*pickerWheelContent);
  if (!isSnapping) {
    if (glides) OnScrollStart();
    else OnScrollEnd();
  }
  isGliding = glides;
}

Routine PickerWheel::Wait() {
  co_await EndOfFrame();
  SnapToItem(currentlySelectedItem);
}
