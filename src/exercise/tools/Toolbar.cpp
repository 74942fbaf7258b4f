#include "exercise/tools/Toolbar.h"

#include <algorithm>

#include "core/Util.h"
#include "exercise/ExerciseManager.h"

COMPONENT(Toolbar)

std::vector<Ref<Manipulative>> Toolbar::Manipulatives() const {
  std::vector<Ref<Manipulative>> tools;
  for (const Ref<SceneObject>& child : object->Children())
    if (auto tool = child->Get<Manipulative>()) tools.push_back(tool);
  return tools;
}

void Toolbar::Start() {
  for (const Ref<CompositeButton>& toggle : {pencil, eraser, magnifyingGlass, previous, select})
    toggle->object->Get<Button>()->onClick.Add(this, [] { Input::IgnoreSecondTap(); });  // it would undo the first
}

void Toolbar::Reset(std::vector<std::string> extraManipulatives) {
  currentManipulative = previousManipulative = nullptr;
  validManipulatives = {kelvraPad};
  if (BuildSettings::IsCurrentProduct(Constants::MATHS)) extraManipulatives.push_back("MultiplicationSquare");
  for (const std::string& name : extraManipulatives)
    for (const Ref<Manipulative>& tool : Manipulatives())
      if (tool->object->name == name && !std::ranges::count(validManipulatives, tool))
        validManipulatives.push_back(tool);

  for (const Ref<CompositeButton>& button : {select, previous})
    button->object->SetActive(validManipulatives.size() > 1);
  FillToolList();
  for (const Ref<Manipulative>& tool : validManipulatives) tool->Reset();
  SetMagnifier(false);
  exerciseManager->toolbar->SetMagnifierSwitch(false);
  SetManipulative(kelvraPad);
}

void Toolbar::SetManipulative(Ref<Manipulative> tool) {
  if (!tool) return;
  if (object->IsActive()) RecordUse(*tool);
  ShowSelect(false);
  if (tool != currentManipulative) {
    previousManipulative = std::exchange(currentManipulative, tool);
    SetDrawingState(tool->defaultDrawing, false);
  }
  previous->SetEnabled(bool(previousManipulative));
  Util::LoadQuestionSpriteToImage("M/" + (previousManipulative ? previousManipulative : kelvraPad)->icon,
                                  previous->icon);
  for (const Ref<Manipulative>& other : Manipulatives()) other->object->SetActive(other == tool);
}

void Toolbar::RecordUse(const Manipulative& tool) {
  std::vector<int>& used = exerciseManager->manipulativesAccessed;
  if (!std::ranges::count(used, tool.Id())) used.push_back(tool.Id());
  tool.LogSelection(exerciseManager->questionIndex < 0 ? "-1" : std::to_string(exerciseManager->questionData.id));
}

// If neither is on, touches go through the sheet to whatever is behind it.
void Toolbar::SetDrawingState(bool isDrawing, bool isErasing) {
  if (currentManipulative) {
    currentManipulative->canvas->erasing = isErasing;
    currentManipulative->drawingArea->catchesTouches = isDrawing || isErasing;
  }
  pencil->SetEnabled(isDrawing);
  eraser->SetEnabled(isErasing);
}

void Toolbar::SetMagnifier(bool magnifierActive) {
  magnifier->SetActive(magnifierActive);
  magnifyingGlass->SetEnabled(magnifierActive);
}

// --- The list of tools

void Toolbar::FillToolList() {
  const Ref<SceneObject> list = selectionPopup->Find("ManipulativeList");
  for (const Ref<SceneObject>& row : list->Children()) Destroy(row);
  for (const Ref<Manipulative>& tool : validManipulatives) {
    const Ref<SceneObject> row = Instantiate(rowTemplate, list.Get());
    row->name = tool->object->name + "Row";
    row->GetInSubtree<Text>(true)->SetText(tool->Title());
    row->Get<Button>()->onClick.Add(this, [this, tool] { SetSelection(tool); });
  }
}

void Toolbar::ShowSelect(bool selecting) {
  selectionPopup->SetActive(selecting);
  select->SetEnabled(selecting);
  if (selecting) SetSelection(validManipulatives.at(0));
}

void Toolbar::SetSelection(const Ref<Manipulative>& tool) {
  infoTooltip->SetActive(false);
  infoPopup->SetActive(false);
  selectedManipulative = tool;
  selectionPopup->Find("Preview/Title")->Get<Text>()->SetText(tool->Title());
  Util::LoadQuestionSpriteToImage("M/" + tool->icon + "Preview", selectionPopup->Find("Preview/Image")->Get<Image>());
  for (const Ref<SceneObject>& row : selectionPopup->Find("ManipulativeList")->Children())
    row->Get<CompositeButton>()->SetEnabled(row->name == tool->object->name + "Row");
}

void Toolbar::InfoPressed() {
  for (const Ref<SceneObject>& part : {infoTooltip, infoPopup}) part->SetActive(!part->ActiveSelf());
  infoPopup->GetInSubtree<Text>(true)->SetText(selectedManipulative->Description());
}
