// Runs the services without a web server, with the accounts from support/backend/people.txt.
#pragma once

#include <gmock/gmock.h>

#include "engine/values/Json.h"
#include "support/backend/TestPeople.h"

class ServiceTest : public testing::Test {
 protected:
  static constexpr int sam = 101, ann = 102, kim = 104, eve = 108;
  static constexpr int maths = 1, english = 2, tables = 3, spelling = 4;

  ServiceTest() {
    Clock::SetUtc(MakeDateTime(2026, 3, 10, 15));
    service = ServiceWithTestPeople([this](const std::string& line) { log.push_back(line); });
  }
  ~ServiceTest() { Clock::Reset(); }

  // Returns the whole reply. `members` are the request's members, without the braces.
  Json Ask(const std::string& operation, const std::string& members) {
    const Services::Answer answer = service->Respond({.path = "/api/" + operation, .body = "{" + members + "}"});
    EXPECT_EQ(answer.status, 200) << answer.body;
    return answer.status == 200 ? Json::Parse(answer.body) : Json();
  }
  static std::string As(int child, int product = maths) {
    return fmt::format(R"("user_id":{0},"api_token":"token-{0}","product_id":{1})", child, product);
  }
  Json Data(const std::string& operation, const std::string& members) {
    const Json reply = Ask(operation, members);
    EXPECT_FALSE(reply.Get("error", true)) << operation << ": " << reply.Get("message", "");
    return reply["data"];
  }
  // Returns the message of a refusal, or "" if the request wasn't refused.
  std::string Refusal(const std::string& operation, const std::string& members) {
    const Json reply = Ask(operation, members);
    return reply.Get("error", false) ? reply.Get("message", "") : "";
  }

  void Save(int child, int product, const std::string& document) {
    Data("updatestudent", As(child, product) + R"(,"current_state":)" + Json(document).Write());
  }
  // Returns the child's record, or null if the sign-in is refused.
  Json SignIn(const std::string& name, const Json& password, const Json& token = nullptr) {
    return Data("authenticatestudent", fmt::format(R"("username":"{}","password":{},"api_token":{})", name,
                                                   password.Write(), token.Write()))["student"];
  }
  // Returns this member of each item: "101 104".
  static std::string Each(const Json& list, const char* member) {
    std::string values;
    for (const Json& item : list.Items()) {
      if (!values.empty()) values += " ";
      values += item.Get(member, "");
    }
    return values;
  }

  std::unique_ptr<Services::Service> service;
  std::vector<std::string> log;
};
