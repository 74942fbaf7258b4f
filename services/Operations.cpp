#include "services/Operations.h"

#include <map>

namespace Services {

// The type of account whose token a call needs, and the request's member with that account's ID.
struct Owner {
  const char* member = nullptr;
  int type = 0;
  bool allowsGuest = false;  // guests have the ID -1
};

struct Operation {
  Owner owner;
  Json (*run)(Call&);
};

static Json NoContentChanges(Call&) {
  Json lists = Json::Object();
  for (auto name : {"questions", "concepts", "concept_to_countries", "ares", "are_to_concepts", "are_to_countries"}) {
    lists.Set(name, Json::List());
  }
  return lists;
}
static Json NoSuchFeature(Call&) { return Json::Object({{"is_feature_enabled", false}}); }
static Json RefuseUnsupported(Call&) { throw Refusal("The local services don't offer this"); }

const Operation* FindOperation(const std::string& name) {
  constexpr Owner anybody;
  constexpr Owner child{.member = "user_id", .type = UserType::Child};
  constexpr Owner childOrGuest{.member = "user_id", .type = UserType::Child, .allowsGuest = true};
  constexpr Operation unsupported{anybody, RefuseUnsupported};

  static const std::map<std::string, Operation> operations = {
      // Accounts and signing in
      {"checkusername", {anybody, CheckUsername}},
      {"registerparent", {anybody, RegisterParent}},
      {"registerhomestudent", {{"parent_id", UserType::Parent}, RegisterHomeStudent}},
      {"registerschoolstudent", {anybody, RegisterSchoolStudent}},
      {"authenticatestudent", {anybody, AuthenticateStudent}},
      {"authenticateparent", {anybody, AuthenticateParent}},
      {"assignparent", {{"student_id", UserType::Child}, AssignParent}},
      {"updatemysettings", {child, UpdateMySettings}},
      {"getdetailsfromclasscode", {anybody, GetDetailsFromClassCode}},
      {"getschools", {child, GetSchools}},
      {"unlockadultbypin", {child, UnlockAdultByPin}},

      // Learning
      {"updatestudent", {child, UpdateStudent}},
      {"recordexerciseattempt", {child, RecordExerciseAttempt}},
      {"setreassessment", {child, SetReassessment}},
      {"getinitialdata", {child, GetInitialData}},
      {"assignaddedextra", {child, AssignAddedExtra}},
      {"getaddedextras", {child, GetAddedExtras}},
      {"removeaddedextra", {child, RemoveAddedExtra}},
      {"updaterewardstatus", {child, UpdateRewardStatus}},
      {"topicfeedback", {child, StoreReport}},
      {"reportquestion", {childOrGuest, StoreReport}},
      {"reporttopic", {childOrGuest, StoreReport}},
      {"checkdatabase", {child, NoContentChanges}},
      {"getgrowthbookfeatureenabled", {child, NoSuchFeature}},

      // Friends
      {"getleaderboarddata", {child, GetLeaderboardData}},
      {"getevents", {child, GetEvents}},
      {"likeevent", {child, LikeEvent}},

      // Not offered by the local services
      {"unlockadult", unsupported},
      {"checkreassessment", unsupported},
      {"recordevent", unsupported},
      {"setusergoal", unsupported},
      {"removeusergoal", unsupported},
      {"getavailablegoals", unsupported},
      {"getusersgoal", unsupported},
      {"getusersgoalsbyproduct", unsupported},
      {"sendmessage", unsupported},
      {"updatemessage", unsupported},
      {"getconversationalmessages", unsupported},
      {"getunreadmessagescount", unsupported},
      {"getquestions", unsupported},
      {"getconcepts", unsupported},
      {"getcountries", unsupported},
      {"getares", unsupported},
  };
  const auto found = operations.find(name);
  return found == operations.end() ? nullptr : &found->second;
}

static Account AuthenticateCaller(const Call& call, const Owner& owner) {
  const std::optional<Account> account = call.store.Find<Account>(call.Whole(owner.member));
  const std::string token = call.Text("api_token");
  const bool isOwner = account && account->type == owner.type && IsSameToken(token, account->token);
  if (!isOwner) throw Refusal("The token is wrong");
  return *account;
}

Json Perform(const Operation& operation, Call& call) {
  constexpr int guestId = -1;
  const Owner& owner = operation.owner;
  const bool isForAnybody = !owner.member;
  const bool isGuest = owner.allowsGuest && call.Whole(owner.member) == guestId;
  const bool needsToken = !isForAnybody && !isGuest;
  if (needsToken) call.caller = AuthenticateCaller(call, owner);
  return operation.run(call);
}

}  // namespace Services
