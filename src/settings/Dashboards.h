// The web pages that the adults' pages link to, for the child's region.
#pragma once

#include <string>

namespace Dashboards {

std::string ParentLoginUrl();
std::string TeacherLoginUrl();
std::string PasswordResetUrl();
std::string ParentDeletionUrl(int parentId);
std::string StudentDeletionUrl(int studentId);

}  // namespace Dashboards
