// The operations under /api/. Operations.cpp says who may call which.
#pragma once

#include "services/Call.h"

namespace Services {

const Operation* FindOperation(const std::string& name);  // null if there's none
// Checks the caller's token, then runs the operation.
Json Perform(const Operation& operation, Call& call);

// --- Accounts.cpp
Json CheckUsername(Call& call);
Json RegisterParent(Call& call);
Json RegisterHomeStudent(Call& call);
Json RegisterSchoolStudent(Call& call);
Json UpdateMySettings(Call& call);
Json GetDetailsFromClassCode(Call& call);
Json GetSchools(Call& call);
// Gives the account this name, unless another account has it.
void SetUsername(Call& call, Account& account, const std::string& name);
void SetAccountPassword(Call& call, Account& account, const std::string& password);

// --- SignIn.cpp
// After ten wrong passwords, throws a Refusal for a minute, whatever the password is.
bool CheckPassword(Call& call, const Account& account, const std::string& password);
Json AuthenticateStudent(Call& call);
Json AuthenticateParent(Call& call);
Json AssignParent(Call& call);
Json UnlockAdultByPin(Call& call);
int AgeOn(DateTime day, const std::string& dateOfBirth);  // 0 if it isn't known

// --- Learning.cpp
Json UpdateStudent(Call& call);
Json RecordExerciseAttempt(Call& call);
Json SetReassessment(Call& call);
Json GetInitialData(Call& call);
Json AssignAddedExtra(Call& call);
Json GetAddedExtras(Call& call);
Json RemoveAddedExtra(Call& call);
Json UpdateRewardStatus(Call& call);
Json StoreReport(Call& call);
// Returns the `date_to_show` for an assignment that the app should show straight away. The app compares it with UTC, so
// in the east, the local date would still be in the future every morning.
std::string TodayInUtc();
// Looks for the concept in the packaged databases. Returns null if none of them has it.
const Product* ProductOfConcept(const Options& options, int conceptId);

// --- Friends.cpp
Json GetLeaderboardData(Call& call);
Json GetEvents(Call& call);
Json LikeEvent(Call& call);
// Called for each save. Stores what friends may see of the caller's section.
void StoreStanding(Call& call, const Product& product, const Json& section);

// --- News.cpp
// Called for each save. Adds an event for each number in the caller's section that has gone up.
void StoreNews(Call& call, const Product& product, const Json& before, const Json& after);
// Returns the language of the child who reads the feed. Like the app, chooses it by the country whose curriculum the
// child follows.
std::string_view LocaleOfCaller(Call& call);
// Returns a sentence such as "Mia has earned a new badge".
std::string NewsSentence(std::string_view locale, const std::string& name, const FeedEvent& event);
// Returns the value of an entry in a section's "records", or 0 if there's none.
int RecordValue(const Json& section, std::string_view recordId);

}  // namespace Services
