// The web pages that the adults' pages link to, for the child's region.
#pragma once

#include <string>

namespace Dashboards {

std::string ParentLogin();
std::string TeacherLogin();
std::string PasswordReset();
std::string ParentDeletion(int parentId);
std::string StudentDeletion(int studentId);

}  // namespace Dashboards
