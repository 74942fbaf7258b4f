// Base class of the login scene.
#pragma once

#include <string>

#include "engine/tasks/Task.h"
#include "engine/ui/View.h"
#include "login/signin/LoginStudent.h"
#include "login/signin/StudentTiles.h"
#include "ui/dialogs/ChoiceModal.h"

class ILoginNavigation : public Component {
 public:
  Ref<View> loginView;  // asks whether a child or a grown-up is signing in
  Ref<View> parentLoginView, studentLoginView;
  Ref<View> studentTilesView;  // the family's children
  Ref<ChoiceModal> choiceModal;
  Ref<SceneObject> backButton;  // leads to the access code screen
  Ref<LoginStudent> loginStudent;
  Ref<StudentTiles> studentTiles;

  virtual Task<void> CheckForForcedUpdate() = 0;
  virtual void HideParentSignUpMethodView() = 0;
  virtual Task<void> DetermineFirstViewToShow() = 0;
  virtual void HideAllViews();

  Task<bool> AuthenticateAndLogInParent(std::string userId, std::string apiToken);
  void BackButtonPressed();

  void Awake() override;
  void Start() override;

  FIELDS(loginView, parentLoginView, studentLoginView, studentTilesView, choiceModal, backButton, loginStudent,
         studentTiles)
  ACTIONS(BackButtonPressed)

 private:
  Task<void> Open();
};
