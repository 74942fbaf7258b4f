#include "learningzone/path/UpcomingExerciseModal.h"

#include "engine/tasks/Waits.h"
#include "learningzone/ILearningZone.h"
#include "learningzone/path/LZUpcomingExercise.h"
#include "localisation/Terms.h"
#include "state/ExerciseNames.h"

COMPONENT(UpcomingExerciseModal)

void UpcomingExerciseModal::ShowPopup(Callback<> closeButtonOnClick) {
  if (!initialised) CopyExercises(*object->GetInParents<ILearningZone>());
  initialised = true;
  closeCallback = closeButtonOnClick;
  Open();
  waving.Stop();
  waving = PulseExerciseButtons();
}

// Copies today's first four nodes. If one of them is the button for adding an assignment, leaves it out.
void UpcomingExerciseModal::CopyExercises(ILearningZone& learningZone) {
  std::vector<Ref<SceneObject>> exercises = learningZone.availableExercises;
  exercises.resize(std::min(exercises.size(), size_t(maximumExerciseButtons)));
  std::erase_if(exercises, [](const Ref<SceneObject>& node) {
    return !node || node->Get<LZUpcomingExercise>()->exercise == ExerciseNames::addAnExtra;
  });
  title->SetText(exercises.size() == 1 ? Terms::titleCompleteYourActivityToKeepStreak()
                                       : Terms::titleChooseActivityToKeepStreak());

  for (const Ref<SceneObject>& node : exercises) AddButton(*node);
}

// Adds a copy of this node, without its decoration.
void UpcomingExerciseModal::AddButton(const SceneObject& node) {
  const Ref<SceneObject> copy = Duplicate(node, exerciseButtonLayout.Get());
  const Ref<LZUpcomingExercise> exercise = copy->Get<LZUpcomingExercise>();
  if (exercise->fill) exercise->SetBorderColour(exercise->fill->GetColor());  // the whole button in one colour
  exercise->SetShadowEnabled(false);
  exercise->SetTodayDecorationVisible(false);
  copy->GetInSubtree<Button>()->onClick.Add(this, [this] { ClosePopup(); });
  copy->SetScale({exerciseButtonSize / copy->Width(), exerciseButtonSize / copy->Height()});
  exerciseButtons.push_back(copy);
}

// The buttons take turns to pulse for as long as the dialog is open.
Routine UpcomingExerciseModal::PulseExerciseButtons() {
  for (size_t i = 0; !exerciseButtons.empty(); i = (i + 1) % exerciseButtons.size()) {
    SceneObject& button = *exerciseButtons[i];
    const Vec2 scale = {exerciseButtonSize / button.Width(), exerciseButtonSize / button.Height()};
    Tweens::StopTweensOf(button);
    button.SetScale(scale);
    Tweens::ScaleTo(button, 1.1f * scale.x, buttonAnimationTime).Loop(2, true);
    co_await Seconds(2 * buttonAnimationTime);
  }
}

void UpcomingExerciseModal::CloseButtonPressed() {
  ClosePopup();
  closeCallback.Call();
}
