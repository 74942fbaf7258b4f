// The functions of all pages. Pages.cpp has their addresses.
#pragma once

#include "services/pages/Visit.h"

namespace Services {

// --- SignIn.cpp
Html ShowSignIn(Visit& visit);
std::string HandleSignInForm(Visit& visit);
Html ShowSignOut(Visit& visit);
std::string HandleSignOutForm(Visit& visit);

inline constexpr int maxNameLength = 60;  // for parents and children

// --- Family.cpp: the children at a glance, and the parent's own account
std::vector<Account> ChildrenOf(Database& store, const Account& parent);
Html ShowFamily(Visit& visit);
Html ShowPin(Visit& visit);
std::string HandlePinForm(Visit& visit);
Html ShowAccount(Visit& visit);
std::string HandleAccountForm(Visit& visit);
Html ShowPassword(Visit& visit);

// --- ChildWork.cpp, ChildPlan.cpp, ChildRewards.cpp, ChildDetails.cpp: a child's pages
Html ShowWork(Visit& visit);
Html ShowGoals(Visit& visit);
std::string HandleGoalsForm(Visit& visit);
Html ShowAssignments(Visit& visit);
std::string HandleAssignmentsForm(Visit& visit);
Html ShowRewards(Visit& visit);
std::string HandleRewardsForm(Visit& visit);
Html ShowDetails(Visit& visit);
std::string HandleDetailsForm(Visit& visit);

// --- Deletion.cpp
Html ShowChildDeletion(Visit& visit);
std::string HandleChildDeletionForm(Visit& visit);
Html ShowAccountDeletion(Visit& visit);
std::string HandleAccountDeletionForm(Visit& visit);

// --- Notices.cpp: what everybody may read
Html ShowTerms(Visit& visit);
Html ShowPrivacy(Visit& visit);
Html ShowTeachers(Visit& visit);
Html ShowOtherAccounts(Visit& visit);
Html TeachersNotice();

// Returns the links to the child's pages, with the current one marked.
Html ChildNavigation(const Visit& visit);

}  // namespace Services
