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
  constexpr Owner anybody, child{"user_id", UserType::Child}, childOrGuest{"user_id", UserType::Child, true};
  constexpr Operation leftOut{anybody, RefuseUnsupported};
  static const std::map<std::string, Operation> operations = {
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

      {"getleaderboarddata", {child, GetLeaderboardData}},
      {"getevents", {child, GetEvents}},
      {"likeevent", {child, LikeEvent}},

      {"unlockadult", leftOut},
      {"checkreassessment", leftOut},
      {"recordevent", leftOut},
      {"setusergoal", leftOut},
      {"removeusergoal", leftOut},
      {"getavailablegoals", leftOut},
      {"getusersgoal", leftOut},
      {"getusersgoalsbyproduct", leftOut},
      {"sendmessage", leftOut},
      {"updatemessage", leftOut},
      {"getconversationalmessages", leftOut},
      {"getunreadmessagescount", leftOut},
      {"getquestions", leftOut},
      {"getconcepts", leftOut},
      {"getcountries", leftOut},
      {"getares", leftOut},
  };
  auto found = operations.find(name);
  return found == operations.end() ? nullptr : &found->second;
}

static Account AuthenticateCaller(const Call& call, const Owner& owner) {
  const std::optional<Account> account = call.store.Find<Account>(call.Whole(owner.member));
  const std::string token = call.Text("api_token");
  if (!account || account->type != owner.type || !IsSameToken(token, account->token)) {
    throw Refusal("The token is wrong");
  }
  return *account;
}

Json Perform(const Operation& operation, Call& call) {
  const Owner& owner = operation.owner;
  const bool isNobody = owner.allowsGuest && call.Whole(owner.member) == -1;
  if (owner.member && !isNobody) call.caller = AuthenticateCaller(call, owner);
  return operation.run(call);
}

}  // namespace Services
