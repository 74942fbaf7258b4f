// The operations under /api/. Operations.cpp says who may call which.
#pragma once

#include "services/Call.h"

namespace Services {

const Operation* FindOperation(const std::string& name);  // null when there is none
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
// Gives the account this name, unless another one has it.
void TakeName(Call& call, Account& account, const std::string& name);
void TakePassword(Call& call, Account& account, const std::string& password);

// --- SignIn.cpp
// After ten wrong ones it refuses all for a minute.
bool IsPasswordOf(Call& call, const Account& account, const std::string& password);
Json AuthenticateStudent(Call& call);
Json AuthenticateParent(Call& call);
Json AssignParent(Call& call);
Json UnlockAdultByPin(Call& call);
int AgeOn(DateTime day, const std::string& dateOfBirth);  // 0 when it is not known

// --- Learning.cpp
Json UpdateStudent(Call& call);
Json RecordExerciseAttempt(Call& call);
Json SetReassessment(Call& call);
Json GetInitialData(Call& call);
Json AssignAddedExtra(Call& call);
Json GetAddedExtras(Call& call);
Json RemoveAddedExtra(Call& call);
Json UpdateRewardStatus(Call& call);
Json KeepReport(Call& call);
// By the packaged databases. Null when none has this concept.
const Product* ProductOfConcept(const std::filesystem::path& content, int conceptId);

// --- Friends.cpp
Json GetLeaderboardData(Call& call);
Json GetEvents(Call& call);
Json LikeEvent(Call& call);
// After a save: what friends may see of the caller's section.
void StoreStanding(Call& call, const Product& product, const Json& section);

// --- News.cpp
// After a save: an event for each figure of the caller's section that has risen.
void StoreNews(Call& call, const Product& product, const Json& before, const Json& after);
// "Mia has earned a new badge", in the language of who reads it.
std::string NewsSentence(Call& call, const std::string& name, const FeedEvent& event);
// The value of an entry in a section's "records"; 0 when there is none.
int RecordValue(const Json& section, std::string_view recordId);

}  // namespace Services
