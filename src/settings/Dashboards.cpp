#include "settings/Dashboards.h"

#include <fmt/format.h>

#include "core/Constants.h"
#include "core/Util.h"
#include "engine/values/culture/Culture.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"

namespace Dashboards {

static bool IsInUSRegion() { return CurrentStateManager::UserRegion() == Constants::Region::US; }

// Returns the app's name in URLs, such as "maths".
static std::string AppNameInUrls() { return Culture::Invariant().Lower(Util::GetProduct()); }

std::string ParentLoginUrl() { return IsInUSRegion() ? Constants::usParentLoginUrl() : Constants::parentLoginUrl(); }
std::string TeacherLoginUrl() { return IsInUSRegion() ? Constants::usTeacherLoginUrl() : Constants::teacherLoginUrl(); }
std::string PasswordResetUrl() {
  return IsInUSRegion() ? Constants::usPasswordResetUrl() : Constants::passwordResetUrl();
}

std::string ParentDeletionUrl(int parentId) {
  return fmt::format("{}/account/parentdelete?app={}&parent_user_id={}", Util::GetParentDashboardUrl(), AppNameInUrls(),
                     parentId);
}

std::string StudentDeletionUrl(int studentId) {
  return fmt::format("{}/account/studentdelete?app={}&student_user_id={}", Util::GetParentDashboardUrl(),
                     AppNameInUrls(), studentId);
}

}  // namespace Dashboards
