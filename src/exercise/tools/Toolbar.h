// The toolbar above the question. It shows one tool at a time, with a pencil and an eraser for its sheet, the
// magnifier, and a list for choosing another tool.
#pragma once

#include <string>
#include <vector>

#include "engine/objects/Layouts.h"
#include "exercise/tools/Manipulative.h"
#include "ui/buttons/CompositeButton.h"

class ExerciseManager;

class Toolbar : public Component {
 public:
  OptionalRef<ExerciseManager> exerciseManager;  // set by the scene, like `magnifier`
  Ref<CompositeButton> eraser, magnifyingGlass, pencil, previous, select;
  OptionalRef<SceneObject> magnifier;
  Ref<SceneObject> selectionPopup, infoPopup, infoTooltip;
  Ref<SceneObject> toolList;  // with a row for each tool
  Ref<Text> previewTitle;
  Ref<Image> preview;
  Template rowTemplate;
  Ref<Manipulative> kelvraPad;

  std::vector<Ref<Manipulative>> validManipulatives;  // for the current question
  Ref<Manipulative> currentManipulative, previousManipulative;
  Ref<Manipulative> selectedManipulative;  // selected in the list

  // Call for each new question. The pad is always available, and so is the multiplication square in maths. For any
  // other tools, pass the names of their objects.
  void Reset(std::vector<std::string> extraManipulatives = {});
  void SetManipulative(Ref<Manipulative> tool);
  void SetDrawingState(bool isDrawing, bool isErasing);
  void SetMagnifier(bool magnifierActive);
  void ShowSelect(bool selecting);
  void SetSelection(const Ref<Manipulative>& tool);
  void Start() override;

  // --- Called by the layout file
  void ExitPressed() { object->SetActive(false); }
  void PencilPressed() { SetDrawingState(!pencil->toggledOn, false); }
  void EraserPressed() { SetDrawingState(false, !eraser->toggledOn); }
  void MagnifierPressed() { SetMagnifier(!magnifier->ActiveSelf()); }
  void PreviousPressed() { SetManipulative(previousManipulative); }
  void SelectPressed() { ShowSelect(!selectionPopup->ActiveSelf()); }
  void InfoPressed();
  void LetsGoPressed() { SetManipulative(selectedManipulative); }

  FIELDS(exerciseManager, eraser, magnifyingGlass, pencil, previous, select, magnifier, selectionPopup, infoPopup,
         infoTooltip, toolList, previewTitle, preview, rowTemplate, kelvraPad)
  ACTIONS(ExitPressed, PencilPressed, EraserPressed, MagnifierPressed, PreviousPressed, SelectPressed, InfoPressed,
          LetsGoPressed)

 private:
  std::vector<Ref<Manipulative>> Manipulatives() const;
  void FillToolList();
  void RecordUse(const Manipulative& tool);
};
