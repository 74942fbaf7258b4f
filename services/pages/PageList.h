// The functions of all pages. Pages.cpp has their addresses.
#pragma once

#include "services/pages/Visit.h"

namespace Services {

// --- SignIn.cpp
Html ShowSignIn(Visit& visit);
std::string TakeSignIn(Visit& visit);
Html ShowSignOut(Visit& visit);
std::string TakeSignOut(Visit& visit);

// --- Family.cpp: the children at a glance, and the parent's own account
std::vector<Account> ChildrenOf(Database& store, const Account& parent);
Html ShowFamily(Visit& visit);
Html ShowPin(Visit& visit);
std::string TakePin(Visit& visit);
Html ShowAccount(Visit& visit);
std::string TakeAccount(Visit& visit);
Html ShowPassword(Visit& visit);

// --- ChildWork.cpp, ChildPlan.cpp, ChildDetails.cpp: a child's pages
Html ShowWork(Visit& visit);
Html ShowGoals(Visit& visit);
std::string TakeGoals(Visit& visit);
Html ShowAssignments(Visit& visit);
std::string TakeAssignments(Visit& visit);
Html ShowRewards(Visit& visit);
std::string TakeRewards(Visit& visit);
Html ShowDetails(Visit& visit);
std::string TakeDetails(Visit& visit);

// --- Deletion.cpp
Html ShowChildDeletion(Visit& visit);
std::string TakeChildDeletion(Visit& visit);
Html ShowAccountDeletion(Visit& visit);
std::string TakeAccountDeletion(Visit& visit);

// --- Notices.cpp: what everybody may read
Html ShowTerms(Visit& visit);
Html ShowPrivacy(Visit& visit);
Html ShowTeachers(Visit& visit);
Html ShowOtherAccounts(Visit& visit);
Html ForTeachers();

// Returns the links to all pages of the child, with the current one marked.
Html ChildNavigation(const Visit& visit);

}  // namespace Services
