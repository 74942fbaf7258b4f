// The strip of tools over the question: one tool at a time, pencil and eraser for its sheet, the magnifier, and a list
// to choose another tool from.
#pragma once

#include <string>
#include <vector>

#include "engine/objects/Layouts.h"
#include "exercise/tools/Manipulative.h"
#include "ui/buttons/CompositeButton.h"

class ExerciseManager;

class Toolbar : public Component {
 public:
  Optional<ExerciseManager> exerciseManager;  // the scene fills it, and the lens
  Ref<CompositeButton> eraser, magnifyingGlass, pencil, previous, select;
  Optional<SceneObject> magnifier;
  Ref<SceneObject> selectionPopup, infoPopup, infoTooltip;
  Template rowTemplate;
  Ref<Manipulative> kelvraPad;

  std::vector<Ref<Manipulative>> validManipulatives;  // for this question
  Ref<Manipulative> currentManipulative, previousManipulative;
  Ref<Manipulative> selectedManipulative;  // in the list

  // For a new question. The tools beside the pad are given by the names of their objects.
  void Reset(std::vector<std::string> extraManipulatives = {});
  void SetManipulative(Ref<Manipulative> tool);
  void SetDrawingState(bool isDrawing, bool isErasing);
  void SetMagnifier(bool magnifierActive);
  void ShowSelect(bool selecting);
  void SetSelection(const Ref<Manipulative>& tool);
  void Start() override;

  // --- Bound in the layout file
  void ExitPressed() { object->SetActive(false); }
  void PencilPressed() { SetDrawingState(!pencil->toggledOn, false); }
  void EraserPressed() { SetDrawingState(false, !eraser->toggledOn); }
  void MagnifierPressed() { SetMagnifier(!magnifier->ActiveSelf()); }
  void PreviousPressed() { SetManipulative(previousManipulative); }
  void SelectPressed() { ShowSelect(!selectionPopup->ActiveSelf()); }
  void InfoPressed();
  void LetsGoPressed() { SetManipulative(selectedManipulative); }

  FIELDS(exerciseManager, eraser, magnifyingGlass, pencil, previous, select, magnifier, selectionPopup, infoPopup,
         infoTooltip, rowTemplate, kelvraPad)
  ACTIONS(ExitPressed, PencilPressed, EraserPressed, MagnifierPressed, PreviousPressed, SelectPressed, InfoPressed,
          LetsGoPressed)

 private:
  std::vector<Ref<Manipulative>> Manipulatives() const;
  void ListTools();
  void RecordUse(const Manipulative& tool);
};
