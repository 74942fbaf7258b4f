// Who is signed in. Screens read and change both records directly; a save stores the student.
//
//   if (UserManager::student) token = UserManager::student->api_token;
//
// After a wait the child may have signed out: test again, or copy before the wait what you need.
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
  // The child's document is the one of this device. The backend may have later work, and was not asked yet.
  static bool signedInOffline;

  // Every way of signing in ends here: takes both records and loads the child's document.
  static Task<void> InitialiseParentAndStudent(std::optional<Parent> parent, std::optional<Student> student);
  // Copies what the document knows better back into the student's record.
  static Task<void> InitialisePropertiesFromCurrentState();
  // A parent for the signed-in child, here, in its document and in the user database. Brothers and sisters on this
  // device stay as they are.
  static void TakeParent(const Parent& parent);
  // Saves the signed-in child with the live document on this device; and a parent who is given.
  static void SaveStudentOnDevice(const std::optional<Parent>& withParent = {});
  // The same at the end of the frame, with all that has changed by then. For what the child would miss if the app ended
  // before the next screen: a device may end it at any moment, and Safari drops what is saved while a page is left.
  static Task<void> SaveStudentSoon();
  static void NullParentAndStudent(bool nullParent);
  // Signs in the test user of a development build.
  static Task<void> DevelopmentInitialisation();

  // The first name as texts show it, also inside a sentence. Empty without one.
  static std::string ShownName();
  // As results name the child, also before its sign-up is over. A guest is "Guest" on the trophy, and is praised
  // without a name.
  static std::string NameOnTrophy();
  static std::string NameInPraise();

  // --- What kind of account this is
  static bool HasAccount();            // a child is signed in, and is no guest
  static bool LearnsWithoutAccount();  // it is one: there is no PIN, and its work stays on this device
  static bool NoChild();
  static bool NoParent();
  static bool NoSchool();
  static bool NoChildAndNoParent();
  static bool ChildNoParent();
  static bool ChildAndParent();
  static bool ParentNoChild();

  // The id of the child's school on the backend; none when it can't be found out.
  static Task<std::optional<int>> GetSchoolIDAsync();
  static void CheckIfInBadgesBetaControlGroup();

  void Awake() override;

 private:
  bool willSave = false;
};
