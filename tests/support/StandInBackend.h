// Stands in for the maker's backend on the loopback address: it answers every operation, checks what it is asked, and
// remembers what a child's next sign-in needs. Tests use it through TestBackend.h, people through the program of
// tools/backend.
//
// There are the student "sam7" with the password "apples", his mother "pat@example.org" with "Kites-42" and the PIN
// "1234", and the class code "HILL3". A user's token is "token-ID".
#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/values/Json.h"
#include "support/HttpServer.h"

class StandInBackend {
 public:
  // `complain` hears of requests that the real backend would not understand; they are answered with 400.
  explicit StandInBackend(std::function<void(const std::string& fault)> complain, int port = 0);  // 0: a free one

  std::string Address() const { return server.Address(); }
  HttpServer server;  // to replace an answer, or to switch it off

  // The bodies that this operation got, in order: Received("updatestudent")
  std::vector<Json> Received(const std::string& operation) const;
  // The state document that a student saved last.
  std::string StateOf(int studentId);
  void SetState(int studentId, std::string state);
  std::atomic<int64_t> unixTime = 0;  // the backend's clock; 0: this machine's

 private:
  struct Account {
    std::string username, password, firstName, lastName, dateOfBirth;
    int familyId = 0;
    std::string pin, state;
  };
  using Answer = Json;  // {"error": …, "message": …, "data": …}

  HttpAnswer AnswerOperation(const HttpRequest& request);
  Answer Perform(const std::string& operation, const Json& request);

  Answer SignInStudent(const Json& request);
  Answer SignInParent(const Json& request);
  Answer AssignParent(const Json& request);
  Answer RegisterHomeStudent(const Json& request);
  Answer RegisterSchoolStudent(const Json& request);
  Answer RegisterParent(const Json& request);
  Answer UnlockAdult(const Json& request);
  Answer UnlockByPin(const Json& request);
  Answer Assign(const Json& request);
  static Json NewAssignment(int id, int user, int product);

  Json StudentRecord(int id) const;
  Json ParentRecord(int id) const;
  Json ParentOfFamily(int familyId) const;
  Json StartData() const;
  std::vector<int> ChildrenOf(int familyId) const;

  std::function<void(const std::string&)> complain;
  std::map<int, Account> students, parents;
  std::map<int, std::vector<Json>> assignments;  // by student
  int nextAssignment = 502, nextHomeStudent = 102, nextSchoolStudent = 103, nextParent = 202, nextFamily = 12;
};
