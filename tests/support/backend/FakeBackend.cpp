#include "support/backend/FakeBackend.h"

#include <algorithm>

#include "support/backend/BackendOperations.h"
#include "support/backend/TestPeople.h"

// Returns what's wrong with a value that should look like the example, or "" if it's fine.
static std::string DescribeMismatch(const Json& value, const Json& example, const std::string& name) {
  using Kind = Json::Kind;
  if (value.IsNull()) return "";
  const bool areNumbers = example.GetKind() == Kind::Double && value.GetKind() == Kind::Integer;
  if (value.GetKind() != example.GetKind() && !areNumbers) return name + " has the wrong kind";
  if (value.IsList()) {
    for (const Json& item : value.Items()) {
      if (auto fault = DescribeMismatch(item, example[size_t(0)], name); !fault.empty()) return fault;
    }
  }
  if (!value.IsObject() || example.Size() == 0) return "";

  auto members = value.Members(), expected = example.Members();
  for (size_t i = 0; i < std::max(members.size(), expected.size()); ++i) {
    if (i >= members.size()) return name + " lacks " + expected[i].first;
    if (i >= expected.size()) return name + " has too much: " + members[i].first;
    if (members[i].first != expected[i].first) return name + " has " + members[i].first + " for " + expected[i].first;
    auto fault = DescribeMismatch(members[i].second, expected[i].second, name + "." + members[i].first);
    if (!fault.empty()) return fault;
  }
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
  if (const std::string fault = DescribeWrongRequest(request); !fault.empty()) {
    onWrongRequest(fault);
    return {.status = 400, .body = fault};
  }
  Services::Request asked{.method = request.method,
                          .path = request.path,
                          .query = request.query,
                          .host = request.Header("Host"),
                          .contentType = request.Header("Content-Type"),
                          .origin = request.Header("Origin"),
                          .cookie = request.Header("Cookie"),
                          .body = request.body};
  if (unixTime) asked.unixSeconds = unixTime;
  Services::Answer answer = service->Respond(asked);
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
