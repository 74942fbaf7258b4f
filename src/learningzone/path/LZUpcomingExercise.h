// One of today's exercises on the path. A tap opens its intro or concept page, or the dialogs before the placement.
#pragma once

#include <optional>
#include <string>

#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "state/progress/ExerciseKinds.h"
#include "ui/dialogs/OkPopup.h"

class ILearningZone;

class LZUpcomingExercise : public Component {
 public:
  ExerciseKind exercise;
  OptionalRef<Image> border, fill, edge;  // in the colours of the exercise
  OptionalRef<Text> xADayLabel;           // today's number of questions
  OptionalRef<Text> caption;              // can be tapped, too
  OptionalRef<Shadow> shadow;
  OptionalRef<SceneObject> todayDecoration;  // the white rim, which finished nodes don't have
  Ref<ILearningZone> learningZone;
  Ref<OkPopup> okPopup;

  // Activates the node. Until then, a tap does nothing.
  Task<void> Initialise(Ref<ILearningZone> learningZone, Ref<OkPopup> okPopup);

  Task<void> OnPress();
  // Opens the exercise's intro screen.
  void LoadIntro(ExerciseKind exercise, int conceptId = 0, std::optional<int> assignmentId = {},
                 const std::string& viewToShow = "");
  // The same, but if the concept has a scrolling page, opens that instead.
  Task<void> LoadIntroOrConcept(ExerciseKind exercise, int conceptId, std::optional<int> assignmentId,
                                std::string viewToShow);

  void SetTodayDecorationVisible(bool on);  // shows or hides the rim and the caption
  bool ShadowEnabled() const { return shadow && shadow->IsEnabled(); }
  void SetShadowEnabled(bool on);
  Color BorderColour() const;
  void SetBorderColour(const Color& colour);

  void Awake() override;

  FIELDS(exercise, border, fill, edge, xADayLabel, caption, shadow, todayDecoration)
  ACTIONS(OnPress)

 private:
  Task<void> ShowQuestionCount();
  Task<void> SendDateOfBirth(std::string dateOfBirth);  // to the backend
  Task<void> StartPlacement();
  Task<void> StartAssignment();
  Task<void> StartTablesExercise();
};
