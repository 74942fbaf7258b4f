#include "engine/widgets/DropDown.h"

#include "engine/input/IgnoredInput.h"
#include "engine/objects/Layouts.h"

COMPONENT(DropDown)
COMPONENT(DropDownRow)
ELEMENT(dropdown, "DropDown", "UIRoundedRect")

void DropDownRow::Show(const DropDownOption& option, bool isChosen) {
  if (label) {
    label->SetText(option.text);
    label->SetBold(isChosen);
  }
  if (picture) {
    picture->SetPicture(option.picture);
    picture->object->SetActive(bool(option.picture));
  }
  if (mark) mark->SetActive(isChosen);
}

void DropDown::Awake() {
  Pressable::Awake();
  Destroy(openList);  // if this is a copy of an open drop-down
  Destroy(blocker);
  list->SetActive(false);
  UpdateCaption();
}

void DropDown::OnDisable() {
  Close();
  Pressable::OnDisable();
}

void DropDown::OnPointerClick(const PointerEvent&) {
  if (IsInteractable()) Open();
}

// --- Options

void DropDown::SetOptions(std::vector<DropDownOption> value) {
  Close();
  options = std::move(value);
  SetChosen(chosen);  // there may be fewer options now
}

void DropDown::AddOption(DropDownOption option) {
  options.push_back(std::move(option));
  UpdateCaption();
}

void DropDown::SetChosen(int optionIndex) {
  chosen = std::clamp(optionIndex, -1, int(options.size()) - 1);
  UpdateCaption();
}

void DropDown::Choose(int optionIndex) {
  const int chosenBefore = chosen;
  SetChosen(optionIndex);
  if (chosen != chosenBefore) onChange.Call(chosen);
}

DropDownOption DropDown::ChosenOption() const {
  const bool isAnyChosen = chosen >= 0 && chosen < int(options.size());
  return isAnyChosen ? options[chosen] : DropDownOption();
}

void DropDown::UpdateCaption() {
  const DropDownOption option = ChosenOption();
  if (caption) caption->SetText(option.text);
  if (!captionPicture) return;
  captionPicture->SetPicture(option.picture);
  captionPicture->object->SetActive(bool(option.picture));
}

// --- The open list

// Draws the object and its children above everything else in its layer. Only a graphic can do that, so adds an
// invisible one if there is none.
static void BringToTop(SceneObject& object) {
  auto graphic = object.Get<Graphic>();
  if (!graphic) {
    graphic = object.Add<Image>();
    graphic->SetOpacity(0);
  }
  graphic->drawOnTop = true;
}

void DropDown::Open() {
  if (IsOpen() || options.empty() || !IsActiveAndEnabled()) return;

  MakeBlocker();
  openList = Duplicate(list, object.Get());  // unlike the template, a copy is always visible
  openList->name = "Dropdown List";          // screens find the open list by this name
  BringToTop(*openList);

  const float margin = MarginAboveRows();  // the same as below the rows
  const float rowsHeight = MakeRows();
  PlaceList(rowsHeight + 2 * margin);
  onOpen.Call();
}

void DropDown::Close() {
  if (!IsOpen()) return;
  Destroy(blocker);
  Destroy(openList);
  onClose.Call();
}

// Covers the whole screen with an invisible object that closes the list when it's touched.
void DropDown::MakeBlocker() {
  blocker = SceneObject::Create("Blocker", object.Get());
  const Vec2 scale = blocker->CanvasScale();  // its ancestors may be scaled and rotated
  blocker->SetCanvasRotation(0);
  blocker->SetSize({Stage::Size().x / scale.x, Stage::Size().y / scale.y});
  blocker->SetPosition(Stage::Size() / 2);
  auto image = blocker->Add<Image>();
  image->SetOpacity(0);
  image->drawOnTop = true;

  ListenToPointer(*blocker, PointerKind::Down, this, [this](const PointerEvent&) {
    Input::IgnoreSecondTapOn(object);  // a second tap would open the list again
    Close();
  });
  // Without a click listener, a tap on the field would also click the field, and open the list again.
  ListenToPointer(*blocker, PointerKind::Click, this, [](const PointerEvent&) {});
}

// Returns the single row of the template, in the open list.
SceneObject& DropDown::TemplateRow() const {
  return *openList->GetInSubtree<DropDownRow>(/*includeInactive=*/true)->object;
}

float DropDown::MarginAboveRows() const {
  const SceneObject& firstRow = TemplateRow();
  const float firstRowTop = firstRow.ConvertPointTo(*openList, {0, firstRow.LocalRect().Top()}).y;
  return std::max(0.f, openList->LocalRect().Top() - firstRowTop);
}

// Adds a row for each option. Returns their total height.
float DropDown::MakeRows() {
  SceneObject& templateRow = TemplateRow();
  const float rowsHeight = templateRow.Height() * options.size();
  for (int i = 0; i < int(options.size()); ++i) AddRow(templateRow, i);
  templateRow.SetActive(false);

  SceneObject& content = *templateRow.Parent();
  const bool isInScrollView = openList != &content;
  if (isInScrollView) content.SetHeight(rowsHeight);
  return rowsHeight;
}

void DropDown::AddRow(SceneObject& templateRow, int optionIndex) {
  const Ref<SceneObject> row = Duplicate(templateRow);
  row->name = templateRow.name + std::to_string(optionIndex);
  row->SetAnchoredPosition(templateRow.AnchoredPosition() - Vec2(0, templateRow.Height() * optionIndex));
  row->Get<DropDownRow>()->Show(options[optionIndex], optionIndex == chosen);
  ListenToPointer(*row, PointerKind::Click, this, [this, optionIndex](const PointerEvent&) {
    Close();
    Choose(optionIndex);
  });
}

void DropDown::PlaceList(float neededHeight) {
  openList->SetHeight(std::min(neededHeight, list->Height()));
  const float wantedTop = ChooseListTop(openList->Height() * openList->Scale().y);
  const float currentTop = openList->ConvertPointTo(*object, {0, openList->LocalRect().Top()}).y;
  openList->SetAnchoredPosition(openList->AnchoredPosition() + Vec2(0, wantedTop - currentTop));
}

// Returns the position of the list's top, in the field's own units. The list goes where the layout file has its
// template, below the field. If it doesn't fit there and there is more room above, it goes above the field, at the same
// distance.
float DropDown::ChooseListTop(float listHeight) const {
  const Rect field = object->LocalRect();
  const float topIfBelow = list->ConvertPointTo(*object, {0, list->LocalRect().Top()}).y;
  const float gap = field.Bottom() - topIfBelow;
  const float topIfAbove = field.Top() + gap + listHeight;

  // In canvas units; negative if the list would reach beyond the edge of the screen.
  const float roomBelow = object->LocalToCanvas().Point({0, topIfBelow - listHeight}).y;
  const float roomAbove = Stage::Size().y - object->LocalToCanvas().Point({0, topIfAbove}).y;
  const bool opensUpwards = roomBelow < 0 && roomAbove > roomBelow;
  return opensUpwards ? topIfAbove : topIfBelow;
}
