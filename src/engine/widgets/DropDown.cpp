#include "engine/widgets/DropDown.h"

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
  SetChosen(chosen);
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
  int before = chosen;
  SetChosen(optionIndex);
  if (chosen != before) onChange.Call(chosen);
}

std::string DropDown::ChosenText() const {
  return chosen >= 0 && chosen < int(options.size()) ? options[chosen].text : "";
}

void DropDown::UpdateCaption() {
  if (caption) caption->SetText(ChosenText());
  if (!captionPicture) return;
  Picture picture = ChosenText().empty() ? Picture() : options[chosen].picture;
  captionPicture->SetPicture(picture);
  captionPicture->object->SetActive(bool(picture));
}

// --- The open list

void DropDown::Open() {
  if (IsOpen() || options.empty() || !IsActiveAndEnabled()) return;
  MakeBlocker();
  openList = Duplicate(list, object.Get());
  openList->name = "Dropdown List";
  auto graphic = openList->Get<Graphic>();
  if (!graphic) {
    graphic = openList->Add<Image>();
    graphic->SetOpacity(0);
  }
  graphic->drawOnTop = true;
  PlaceList(MakeRowsAndMeasure());
  onOpen.Call();
}

void DropDown::Close() {
  if (!IsOpen()) return;
  Destroy(blocker);
  Destroy(openList);
  onClose.Call();
}

void DropDown::MakeBlocker() {
  blocker = SceneObject::Create("Blocker", object.Get());
  Vec2 scale = blocker->WorldScale();
  blocker->SetWorldRotation(0);
  blocker->SetSize({Stage::Size().x / scale.x, Stage::Size().y / scale.y});
  blocker->SetPosition(Stage::Size() / 2);
  auto image = blocker->Add<Image>();
  image->SetOpacity(0);
  image->drawOnTop = true;
  ListenToPointer(*blocker, PointerKind::Down, this, [this](const PointerEvent&) { Close(); });
}

// Returns the height that all rows need.
float DropDown::MakeRowsAndMeasure() {
  SceneObject& pattern = *openList->GetInSubtree<DropDownRow>(true)->object;
  SceneObject& content = *pattern.Parent();
  float rowHeight = pattern.Height(), rowsHeight = rowHeight * options.size();
  float rowTop = pattern.ConvertPointTo(*openList, {0, pattern.LocalRect().Top()}).y;
  float margin = std::max(0.f, openList->LocalRect().Top() - rowTop);
  for (int i = 0; i < int(options.size()); ++i) {
    auto row = Duplicate(pattern);
    row->name = pattern.name + std::to_string(i);
    row->SetAnchoredPosition(pattern.AnchoredPosition() - Vec2(0, rowHeight * i));
    row->Get<DropDownRow>()->Show(options[i], i == chosen);
    ListenToPointer(*row, PointerKind::Click, this, [this, i](const PointerEvent&) {
      Close();
      Choose(i);
    });
  }
  pattern.SetActive(false);
  if (openList != &content) content.SetHeight(rowsHeight);
  return rowsHeight + 2 * margin;
}

// Puts the list where the layout file has its template, below the field. If it doesn't fit there and there is more room
// above, puts it above the field, at the same distance.
void DropDown::PlaceList(float height) {
  float top = list->ConvertPointTo(*object, {0, list->LocalRect().Top()}).y;
  openList->SetHeight(std::min(height, list->Height()));
  height = openList->Height() * openList->Scale().y;

  Rect field = object->LocalRect();
  float gap = field.Bottom() - top, upperTop = field.Top() + gap + height;
  float roomBelow = object->LocalToCanvas().Point({0, top - height}).y;
  float roomAbove = Stage::Size().y - object->LocalToCanvas().Point({0, upperTop}).y;
  if (roomBelow < 0 && roomAbove > roomBelow) top = upperTop;
  float topNow = openList->ConvertPointTo(*object, {0, openList->LocalRect().Top()}).y;
  openList->SetAnchoredPosition(openList->AnchoredPosition() + Vec2(0, top - topNow));
}
