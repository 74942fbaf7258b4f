#include "support/backend/FakeBackend.h"

#include <algorithm>

#include "support/backend/BackendOperations.h"
#include "support/backend/TestPeople.h"

// Returns what's wrong with a value that should look like the example, or "" if it's fine.
static std::string DescribeMismatch(const Json& value, const Json& example, const std::string& name);

// The members must have the same names in the same order.
static std::string DescribeWrongMember(const Json& object, const Json& example, const std::string& name) {
  const auto members = object.Members();
  const auto expectedMembers = example.Members();
  for (size_t i = 0; i < std::max(members.size(), expectedMembers.size()); ++i) {
    if (i >= members.size()) return name + " lacks " + expectedMembers[i].first;
    if (i >= expectedMembers.size()) return name + " has too much: " + members[i].first;
    const auto& [key, member] = members[i];
    const auto& [expectedKey, expectedMember] = expectedMembers[i];
    if (key != expectedKey) return name + " has " + key + " for " + expectedKey;
    const std::string fault = DescribeMismatch(member, expectedMember, name + "." + key);
    if (!fault.empty()) return fault;
  }
  return "";
}

static std::string DescribeMismatch(const Json& value, const Json& example, const std::string& name) {
  using Kind = Json::Kind;
  if (value.IsNull()) return "";
  const bool areNumbers = example.GetKind() == Kind::Double && value.GetKind() == Kind::Integer;
  if (value.GetKind() != example.GetKind() && !areNumbers) return name + " has the wrong kind";

  if (value.IsList()) {
    for (const Json& item : value.Items()) {
      const std::string fault = DescribeMismatch(item, example[size_t(0)], name);
      if (!fault.empty()) return fault;
    }
  }
  const bool mayHaveAnyMembers = example.Size() == 0;
  if (value.IsObject() && !mayHaveAnyMembers) return DescribeWrongMember(value, example, name);
  return "";
}

static std::string DescribeWrongRequest(const HttpRequest& request) {
  const std::string operation = request.path.substr(request.path.rfind('/') + 1);
  const auto known = backendOperations.find(operation);
  if (request.method != "POST" || known == backendOperations.end()) return "";
  try {
    return DescribeMismatch(Json::Parse(request.body), Json::Parse(known->second), operation);
  } catch (const JsonError& error) {
    return operation + " got no JSON: " + error.what();
  }
}

FakeBackend::FakeBackend(std::function<void(const std::string&)> onWrongRequest)
    : service(ServiceWithTestPeople(onWrongRequest)), onWrongRequest(onWrongRequest) {
  for (const char* method : {"GET", "POST"}) {
    server.On(method, "/", [this](const HttpRequest& request) { return Answer(request); });
  }
}

FakeBackend::~FakeBackend() = default;

HttpAnswer FakeBackend::Answer(const HttpRequest& request) {
  const std::string fault = DescribeWrongRequest(request);
  if (!fault.empty()) {
    onWrongRequest(fault);
    return {.status = 400, .body = fault};
  }

  Services::Request serviceRequest{.method = request.method,
                                   .path = request.path,
                                   .query = request.query,
                                   .host = request.Header("Host"),
                                   .contentType = request.Header("Content-Type"),
                                   .origin = request.Header("Origin"),
                                   .cookie = request.Header("Cookie"),
                                   .body = request.body};
  if (unixTime) serviceRequest.unixSeconds = unixTime;
  Services::Answer answer = service->Respond(serviceRequest);
  answer.headers.push_back({"Content-Type", answer.contentType});
  return {answer.status, answer.body, answer.headers};
}

std::vector<Json> FakeBackend::ReceivedBodies(const std::string& operation) const {
  std::vector<Json> bodies;
  for (const HttpRequest& request : server.Requests()) {
    if (request.path == "/api/" + operation) bodies.push_back(Json::Parse(request.body));
  }
  return bodies;
}

std::string FakeBackend::StateOf(int studentId) {
  std::optional<Services::Document> document;
  service->Change([&](Database& store) { document = store.Find<Services::Document>(studentId); });
  return document ? document->json : "";
}

void FakeBackend::SetState(int studentId, std::string state) {
  service->Change([&](Database& store) { store.InsertOrReplace(Services::Document{studentId, state}); });
}
