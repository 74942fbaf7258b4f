#include "flow/session/RememberedPupil.h"

#include "engine/storage/StoredSettings.h"

void RememberedPupil::ClearSignUpAnswers() {
  for (const char* answer : {"ChildDateOfBirth", "ParentFirstName", "ParentLastName"}) StoredSettings::Delete(answer);
}

void RememberedPupil::Store(const Student& pupil, bool loggedInWithSso) {
  ClearSignUpAnswers();  // even if it's the same pupil again, as a guest may have used the app since
  // Forget the curriculum that a guest may have tried here. Otherwise, a new pupil without one would get it, and its
  // language.
  StoredSettings::Delete("ChildCurriculum");
  StoredSettings::SetText("loginState", "student");
  StoredSettings::SetText("lastLoginType", "student");
  if (loggedInWithSso) {
    StoredSettings::Delete("lastLoginUsername");
    StoredSettings::Delete("lastLoggedInUserID");
  } else {
    StoredSettings::Delete("lastSSOProvider");
    StoredSettings::SetText("lastLoginUsername", pupil.username);
    StoredSettings::SetNumber("lastLoggedInUserID", pupil.id);
  }
}
