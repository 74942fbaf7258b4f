#include "flow/session/RememberedPupil.h"

#include "engine/storage/StoredSettings.h"

void RememberedPupil::ForgetAnswers() {
  for (const char* answer : {"ChildDateOfBirth", "ParentFirstName", "ParentLastName"}) StoredSettings::Delete(answer);
}

void RememberedPupil::Store(const Student& pupil, bool usedOtherAccount) {
  ForgetAnswers();  // also when this pupil was the last one: a guest may have been here since
  // A new pupil has no curriculum yet, and would get what a guest has tried here, with its language.
  StoredSettings::Delete("ChildCurriculum");
  StoredSettings::SetText("loginState", "student");
  StoredSettings::SetText("lastLoginType", "student");
  if (usedOtherAccount) {
    StoredSettings::Delete("lastLoginUsername");
    StoredSettings::Delete("lastLoggedInUserID");
  } else {
    StoredSettings::Delete("lastSSOProvider");
    StoredSettings::SetText("lastLoginUsername", pupil.username);
    StoredSettings::SetNumber("lastLoggedInUserID", pupil.id);
  }
}
