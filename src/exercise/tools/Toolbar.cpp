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
  if (BuildSettings::IsCurrentProduct(Constants::MATHS)) extraManipulatives.push_back("MultiplicationSquare");
  currentManipulative = nullptr;
  previousManipulative = nullptr;
  validManipulatives = {kelvraPad};
  for (const Ref<Manipulative>& tool : Manipulatives()) {
    const bool isExtra = std::ranges::count(extraManipulatives, tool->object->name) > 0;
    if (isExtra && tool != kelvraPad) validManipulatives.push_back(tool);
  }

  const bool hasChoice = validManipulatives.size() > 1;
  select->object->SetActive(hasChoice);
  previous->object->SetActive(hasChoice);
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
    previousManipulative = currentManipulative;
    currentManipulative = tool;
    SetDrawingState(tool->defaultDrawing, false);
  }

  const bool hasPrevious = bool(previousManipulative);
  const std::string previousIcon = hasPrevious ? previousManipulative->icon : kelvraPad->icon;
  previous->SetEnabled(hasPrevious);
  Util::LoadQuestionSpriteToImage("M/" + previousIcon, previous->icon);
  for (const Ref<Manipulative>& other : Manipulatives()) other->object->SetActive(other == tool);
}

void Toolbar::RecordUse(const Manipulative& tool) {
  std::vector<int>& usedIds = exerciseManager->manipulativesAccessed;
  const bool isRecorded = std::ranges::count(usedIds, tool.Id()) > 0;
  if (!isRecorded) usedIds.push_back(tool.Id());

  const bool hasQuestion = exerciseManager->questionIndex >= 0;
  tool.LogSelection(hasQuestion ? std::to_string(exerciseManager->questionData.id) : "-1");
}

// If neither is on, touches go through the sheet to whatever is behind it.
void Toolbar::SetDrawingState(bool isDrawing, bool isErasing) {
  if (currentManipulative) {
    currentManipulative->canvas->erasing = isErasing;
    currentManipulative->drawingArea->catchesTouches = isDrawing || isErasing;
  }
  // These show which of the two is in use. The child can always press both.
  pencil->SetEnabled(isDrawing);
  eraser->SetEnabled(isErasing);
}

void Toolbar::SetMagnifier(bool magnifierActive) {
  magnifier->SetActive(magnifierActive);
  magnifyingGlass->SetEnabled(magnifierActive);
}

// --- The list of tools

void Toolbar::FillToolList() {
  for (const Ref<SceneObject>& row : toolList->Children()) Destroy(row);
  for (const Ref<Manipulative>& tool : validManipulatives) {
    const Ref<SceneObject> row = Instantiate(rowTemplate, toolList.Get());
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

  previewTitle->SetText(tool->Title());
  Util::LoadQuestionSpriteToImage("M/" + tool->icon + "Preview", preview);
  for (const Ref<SceneObject>& row : toolList->Children()) {
    const bool isSelected = row->name == tool->object->name + "Row";
    row->Get<CompositeButton>()->SetEnabled(isSelected);
  }
}

void Toolbar::InfoPressed() {
  infoTooltip->SetActive(!infoTooltip->ActiveSelf());
  infoPopup->SetActive(!infoPopup->ActiveSelf());
  infoPopup->GetInSubtree<Text>(true)->SetText(selectedManipulative->Description());
}
