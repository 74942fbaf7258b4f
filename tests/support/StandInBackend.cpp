#include "support/StandInBackend.h"

#include <algorithm>
#include <chrono>
#include <fstream>
#include <sstream>

#include "support/BackendOperations.h"

// --- Checks

// What is wrong with a value that should look like the example; empty when nothing is.
static std::string FaultOfValue(const Json& value, const Json& example, const std::string& name) {
  using Kind = Json::Kind;
  if (value.IsNull()) return "";
  const bool areNumbers = example.GetKind() == Kind::Fraction && value.GetKind() == Kind::Whole;
  if (value.GetKind() != example.GetKind() && !areNumbers) return name + " has the wrong kind";
  if (value.IsList()) {
    for (const Json& item : value.Items()) {
      if (auto fault = FaultOfValue(item, example[size_t(0)], name); !fault.empty()) return fault;
    }
  }
  if (!value.IsObject() || example.Size() == 0) return "";

  auto members = value.Members(), expected = example.Members();
  for (size_t i = 0; i < std::max(members.size(), expected.size()); ++i) {
    if (i >= members.size()) return name + " lacks " + expected[i].first;
    if (i >= expected.size()) return name + " has too much: " + members[i].first;
    if (members[i].first != expected[i].first) return name + " has " + members[i].first + " for " + expected[i].first;
    auto fault = FaultOfValue(members[i].second, expected[i].second, name + "." + members[i].first);
    if (!fault.empty()) return fault;
  }
  return "";
}

static Json Succeed(const Json& data) { return Json::Object({{"error", false}, {"message", ""}, {"data", data}}); }
static Json Refuse(const std::string& message) {
  return Json::Object({{"error", true}, {"message", message}, {"data", nullptr}});
}

// Whether the request gives this value. Nothing is no password.
static bool Gives(const Json& request, std::string_view member, const std::string& value) {
  return !value.empty() && request.Get(member, "") == value;
}

static std::string TokenOf(int id) { return "token-" + std::to_string(id); }

// Operations with a token name its owner in one of these members. Signing in has rules of its own.
static bool HasRightToken(const std::string& operation, const Json& request) {
  if (!request.Has("api_token") || operation.starts_with("authenticate")) return true;
  for (const char* owner : {"student_id", "user_id", "parent_id", "sender_user_id", "receiver_user_id"}) {
    if (request.Has(owner)) return request.Get("api_token", "") == TokenOf(request.Get(owner, 0));
  }
  return false;
}

// --- The server

static HttpAnswer AnswerBucketFile(const HttpRequest& request) {
  std::string name = request.path.substr(request.path.rfind('/') + 1);
  std::ifstream file("tests/support/bucket/" + name, std::ios::binary);
  if (name.empty() || !file) return {.status = 404};
  std::ostringstream content;
  content << file.rdbuf();
  return {.body = content.str(), .headers = {}};
}

StandInBackend::StandInBackend(std::function<void(const std::string&)> complain, int port)
    : server(port), complain(std::move(complain)) {
  students[101] = {"sam7", "apples", "Sam", "Hill", "2018-04-12", 11, "1234", ""};
  parents[201] = {"pat@example.org", "Kites-42", "Pat", "Hill", "", 11, "1234", ""};

  auto always = [](std::string body) { return [=](const HttpRequest&) { return HttpAnswer{.body = body}; }; };
  server.On("GET", "/api/checkconnection", always("{}"));
  server.On("GET", "/api/forced_update", always(R"({"status":0,"message":null,"upgradeURL":null})"));
  server.On("GET", "/prod/userlocation", always(R"({"country":"GB"})"));
  server.On("GET", "/stage/userlocation", always(R"({"country":"GB"})"));
  server.On("GET", "/", AnswerBucketFile);  // "/bucket/network_diagnostics.txt" and the like
  server.On("POST", "/graphql", [](const HttpRequest& request) {
    if (!request.Header("Authorization").starts_with("Bearer ")) return HttpAnswer{.status = 401};
    return HttpAnswer{.body = R"({"data":{"concept":{"questions":[]}}})"};
  });
  server.On("POST", "/api/", [this](const HttpRequest& request) { return AnswerOperation(request); });
}

HttpAnswer StandInBackend::AnswerOperation(const HttpRequest& request) {
  const std::string operation = request.path.substr(std::string("/api/").size());
  auto known = backendOperations.find(operation);
  if (known == backendOperations.end()) return {.status = 404};

  std::string fault;
  Json body;
  try {
    body = Json::Parse(request.body);
    fault = FaultOfValue(body, Json::Parse(known->second.request), operation);
  } catch (const JsonError& error) {
    fault = operation + " got no JSON: " + error.what();
  }
  if (!fault.empty()) {
    complain(fault);
    return {.status = 400, .body = fault};
  }
  Json answer = HasRightToken(operation, body) ? Perform(operation, body) : Refuse("The token is wrong");
  return {.body = answer.Write()};
}

std::vector<Json> StandInBackend::Received(const std::string& operation) const {
  std::vector<Json> bodies;
  for (const HttpRequest& request : server.Requests()) {
    if (request.path == "/api/" + operation) bodies.push_back(Json::Parse(request.body));
  }
  return bodies;
}

std::string StandInBackend::StateOf(int studentId) {
  std::string state;
  server.With([&] { state = students[studentId].state; });
  return state;
}

void StandInBackend::SetState(int studentId, std::string state) {
  server.With([&] { students[studentId].state = std::move(state); });
}

// --- Operations that depend on what was done before

Json StandInBackend::Perform(const std::string& operation, const Json& request) {
  const int user = request.Get("user_id", 0);
  if (operation == "authenticatestudent") return SignInStudent(request);
  if (operation == "authenticateparent") return SignInParent(request);
  if (operation == "assignparent") return AssignParent(request);
  if (operation == "registerparent") return RegisterParent(request);
  if (operation == "registerhomestudent") return RegisterHomeStudent(request);
  if (operation == "registerschoolstudent") return RegisterSchoolStudent(request);
  if (operation == "unlockadult") return UnlockAdult(request);
  if (operation == "unlockadultbypin") return UnlockByPin(request);
  if (operation == "assignaddedextra") return Assign(request);
  if (operation == "getaddedextras") {
    if (!assignments.contains(user)) assignments[user] = {NewAssignment(501, user, request.Get("product_id", 1))};
    Json list = Json::List();
    for (const Json& assignment : assignments[user]) list.Add(assignment);
    return Succeed(list);
  }
  if (operation == "removeaddedextra") {
    std::erase_if(assignments[user],
                  [&](const Json& each) { return each.Get("id", 0) == request.Get("added_extra_id", 0); });
  }
  if (operation == "updatestudent") students[user].state = request.Get("current_state", "");
  if (operation == "getinitialdata") return Succeed(StartData());
  if (operation == "getdetailsfromclasscode" && request.Get("class_code", "") != "HILL3") {
    return Refuse("There is no such class");
  }
  if (operation == "checkusername") {
    const std::string name = request.Get("username", "");
    auto isTaken = [&](const auto& entry) { return entry.second.username == name; };
    if (std::ranges::any_of(students, isTaken) || std::ranges::any_of(parents, isTaken)) {
      return Succeed(Json::Object({{"available", false}, {"message", "This name is taken"}}));
    }
  }
  return Succeed(Json::Parse(backendOperations.at(operation).data));
}

Json StandInBackend::StartData() const {
  using namespace std::chrono;
  const int64_t machine = duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
  Json data = Json::Parse(R"({"reassessment":{"in_reassessment":false,"assessment_uuid":null},"user_goal":{},
      "added_extras":[],
      "settings":{"secretfiles_unlocked":true,"leaderboards_unlocked":true,"newsfeed_unlocked":true},"events_liked":0,
      "badge_progress":null,"rewards":[],
      "feature_flags":{"streak_saver_enabled":true,"badges_redesign_enabled":false,
                       "christmas_features_enabled":true}})");
  data.Set("timestamp_unix", unixTime ? int64_t(unixTime) : machine);
  return data;
}

// --- Assignments

Json StandInBackend::NewAssignment(int id, int user, int product) {
  static constexpr int firstConcepts[] = {1001, 1001, 2001, 1, 5001};  // by product
  return Json::Object({{"id", id},
                       {"concept_id", firstConcepts[std::clamp(product, 0, 4)]},
                       {"user_id", user},
                       {"completed", 0},
                       {"modified_by", 201},
                       {"date_to_show", "2026-01-05 00:00:00"},
                       {"set_by_type_id", 5},
                       {"updated_at", "2026-01-05 00:00:00"},
                       {"question_only", false},
                       {"concept", nullptr}});
}

Json StandInBackend::Assign(const Json& request) {
  const int user = request.Get("user_id", 0);
  Json assignment = NewAssignment(nextAssignment++, user, 1);
  assignment.Set("concept_id", request["topic_id"]);
  assignment.Set("date_to_show", request["date_to_show"]);
  assignment.Set("set_by_type_id", request["assigned_by_user_type_id"]);
  assignments[user].push_back(assignment);
  return Succeed(Json::Object({{"added_extra", assignment}}));
}

// --- Signing in

Json StandInBackend::StudentRecord(int id) const {
  const Account& student = students.at(id);
  return Json::Object({{"id", id},
                       {"username", student.username},
                       {"first_name", student.firstName},
                       {"last_name", student.lastName},
                       {"api_token", TokenOf(id)},
                       {"family_id", student.familyId ? Json(student.familyId) : Json()},
                       {"is_velmix_user", false},
                       {"json", student.state.empty() ? Json() : Json(student.state)},
                       {"created_at", "2025-09-01 09:00:00"},
                       {"country_code", "eng"},
                       {"date_of_birth", student.dateOfBirth},
                       {"actual_age", 7},
                       {"classes", Json::List()}});
}

Json StandInBackend::ParentRecord(int id) const {
  const Account& parent = parents.at(id);
  return Json::Object({{"id", id},
                       {"email", parent.username},
                       {"first_name", parent.firstName},
                       {"last_name", parent.lastName},
                       {"family_id", parent.familyId},
                       {"api_token", TokenOf(id)}});
}

Json StandInBackend::ParentOfFamily(int familyId) const {
  for (auto& [id, parent] : parents) {
    if (familyId && parent.familyId == familyId) return ParentRecord(id);
  }
  return {};
}

std::vector<int> StandInBackend::ChildrenOf(int familyId) const {
  std::vector<int> children;
  for (auto& [id, student] : students) {
    if (student.familyId == familyId) children.push_back(id);
  }
  return children;
}

Json StandInBackend::SignInStudent(const Json& request) {
  for (auto& [id, student] : students) {
    const bool knowsSecret = Gives(request, "password", student.password) || Gives(request, "api_token", TokenOf(id));
    const bool isNamed = Gives(request, "username", student.username);
    if (!(isNamed && knowsSecret) && !Gives(request, "login_token", "login-" + std::to_string(id))) continue;
    return Succeed(Json::Object(
        {{"authenticated", true}, {"student", StudentRecord(id)}, {"parent", ParentOfFamily(student.familyId)}}));
  }
  return Succeed(Json::Object({{"authenticated", false}, {"student", nullptr}, {"parent", nullptr}}));
}

Json StandInBackend::SignInParent(const Json& request) {
  for (auto& [id, parent] : parents) {
    const bool hasPassword = Gives(request, "email", parent.username) && Gives(request, "password", parent.password);
    const bool hasToken = Gives(request, "user_id", std::to_string(id)) && Gives(request, "api_token", TokenOf(id));
    if (!hasPassword && !hasToken) continue;
    Json children = Json::List();
    for (int child : ChildrenOf(parent.familyId)) children.Add(StudentRecord(child));
    return Succeed(Json::Object({{"authenticated", true}, {"parent", ParentRecord(id)}, {"students", children}}));
  }
  return Succeed(Json::Object({{"authenticated", false}, {"parent", nullptr}, {"students", nullptr}}));
}

Json StandInBackend::AssignParent(const Json& request) {
  for (auto& [id, parent] : parents) {
    const bool hasPassword =
        Gives(request, "parent_email", parent.username) && Gives(request, "parent_password", parent.password);
    const bool hasToken = request.Get("parent_user_id", 0) == id && Gives(request, "parent_api_token", TokenOf(id));
    if (!hasPassword && !hasToken) continue;
    students[request.Get("student_id", 0)].familyId = parent.familyId;
    return Succeed(ParentRecord(id));
  }
  return Refuse("The parent could not be found");
}

// --- Adult checks

Json StandInBackend::UnlockAdult(const Json& request) {
  const bool isRight = request.Get("password", "") == "Kites-42";
  Json answer = Succeed(Json::Object({{"authenticated", isRight}}));
  const std::string adult = request.Get("type", 0) == 3 ? "Teacher" : "Parent";
  if (!isRight) answer.Set("message", adult + " password did not match");
  return answer;
}

Json StandInBackend::UnlockByPin(const Json& request) {
  const std::string pin = students[request.Get("user_id", 0)].pin;
  const bool isRight = Gives(request, "pin", pin);
  Json answer = Succeed(Json::Object({{"authenticated", isRight}, {"type", isRight ? 5 : 0}}));
  if (pin.empty()) answer.Set("message", "Pin not set");
  return answer;
}

// --- Signing up

Json StandInBackend::RegisterParent(const Json& request) {
  const int id = nextParent++, family = nextFamily++;
  const std::string firstName = request.Get("first_name", ""), lastName = request.Get("last_name", "");
  parents[id] = {request.Get("email", ""), request.Get("password", ""), firstName, lastName, "", family, "", ""};
  return Succeed(Json::Object({{"user_id", id},
                               {"name", firstName + " " + lastName},
                               {"email", request["email"]},
                               {"family_id", family},
                               {"api_token", TokenOf(id)}}));
}

Json StandInBackend::RegisterHomeStudent(const Json& request) {
  const int family = parents[request.Get("parent_id", 0)].familyId;
  if (ChildrenOf(family).size() >= 3) return Refuse("Child limit reached");
  const int id = std::exchange(nextHomeStudent, nextHomeStudent + 2);
  std::string username = request.Get("first_name", "") + std::to_string(id);
  std::ranges::transform(username, username.begin(), [](unsigned char letter) { return std::tolower(letter); });
  students[id] = {username,
                  "",
                  request.Get("first_name", ""),
                  request.Get("last_name", ""),
                  request.Get("date_of_birth", ""),
                  family,
                  "",
                  ""};
  return Succeed(
      Json::Object({{"user_id", id}, {"username", username}, {"family_id", family}, {"api_token", TokenOf(id)}}));
}

Json StandInBackend::RegisterSchoolStudent(const Json& request) {
  const int id = std::exchange(nextSchoolStudent, nextSchoolStudent + 2);
  students[id] = {request.Get("username", ""),
                  request.Get("password", ""),
                  request.Get("first_name", ""),
                  request.Get("last_name", ""),
                  request.Get("date_of_birth", ""),
                  0,
                  "",
                  ""};
  return Succeed(Json::Object({{"user_id", id}, {"api_token", TokenOf(id)}}));
}
