// Holds the signed-in child and parent. Screens read and change both records directly, and a save stores the child.
//
//   if (UserManager::student) token = UserManager::student->api_token;
//
// The child may sign out during a co_await. Check again afterwards, or copy what you need before it.
#pragma once

#include <optional>

#include "data/records/Parent.h"
#include "data/records/Student.h"
#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class UserManager : public Component {
 public:
  static Ref<UserManager> Instance;
  static std::optional<Student> student;
  static std::optional<Parent> parent;
  static bool isInBadgesBetaControlGroup;
  // True if the child's document comes from this device, and we haven't asked the backend for newer work yet.
  static bool signedInOffline;

  // Every sign-in ends here, except when a guest returns. Sets both records and loads the child's document.
  static Task<void> InitialiseParentAndStudent(std::optional<Parent> parent, std::optional<Student> student);
  // Updates the child's record from their document, which has newer values.
  static Task<void> InitialisePropertiesFromCurrentState();
  // Links a parent to the signed-in child: here, in the child's document and in the user database. Leaves siblings on
  // this device unchanged.
  static void LinkParentToStudent(const Parent& parent);
  // Saves the signed-in child with the live document on this device, and also the parent if one is given.
  static void SaveStudentOnDevice(const std::optional<Parent>& withParent = {});
  // Saves at the end of the frame, including all changes until then. Use this for changes that the child would miss if
  // the app ended before the next screen. A device may end the app at any moment, and Safari drops data that is saved
  // while the user leaves the page.
  static Task<void> SaveStudentSoon();
  static void NullParentAndStudent(bool nullParent);
  // For developers: signs in the first child who is stored on this device, if there is one.
  static Task<void> DevelopmentInitialisation();

  // Returns the first name as it's shown on the screen, or an empty string if there's none.
  static std::string DisplayName();
  // These return the child's name for the results, even before the sign-up is finished. For guests, the trophy says
  // "Guest", and the praise has no name.
  static std::string NameOnTrophy();
  static std::string NameInPraise();

  // --- What kind of account this is
  static bool HasAccount();            // a child is signed in who isn't a guest
  static bool LearnsWithoutAccount();  // a guest is signed in: there's no PIN, and their work stays on this device
  static bool NoChild();
  static bool NoParent();
  static bool NoSchool();
  static bool NoChildAndNoParent();
  static bool ChildNoParent();
  static bool ChildAndParent();
  static bool ParentNoChild();

  // Returns the backend's ID of the child's school: 0 if there's no such school, or null if we couldn't find out.
  static Task<std::optional<int>> GetSchoolIDAsync();
  static void CheckIfInBadgesBetaControlGroup();

  void Awake() override;

 private:
  bool willSave = false;
};
