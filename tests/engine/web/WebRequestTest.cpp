#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>

#include "../../support/backend/HttpServer.h"
#include "../values/CollectedLog.h"
#include "engine/objects/Component.h"
#include "engine/objects/Stage.h"
#include "engine/web/WebRequest.h"

namespace {

Task<void> AskForFirstAndSecond(std::string address, std::shared_ptr<std::string> seen) {
  WebReply first = co_await Web::Get(address + "/first");
  WebReply second = co_await Web::Post(address + "/second", "{}");
  *seen = "first: " + first.body + ", second: status " + std::to_string(second.status);
}

class WebRequestTestScreen : public Component {
 public:
  Task<void> Load(std::string address) {
    co_await Web::Post(address, "{}");
    ADD_FAILURE() << "this must not run after the screen was destroyed";
  }
};
COMPONENT(WebRequestTestScreen)

class WebRequests : public testing::Test {
 protected:
  WebRequests() { RunToTheEnd(); }  // an earlier test may have closed its app in the middle of a request

  // Sends the request, and runs frames until the answer has arrived.
  WebReply Ask(WebRequest request) {
    std::optional<WebReply> reply;
    Web::Send(std::move(request), [&](WebReply answer) { reply = std::move(answer); });
    EXPECT_FALSE(reply) << "the handler never runs inside the call";
    while (!reply) {
      Web::Wait(0.05);
      Web::Update();
    }
    return *reply;
  }

  void RunToTheEnd() {
    while (Web::PendingRequestCount() > 0) {
      Web::Wait(0.05);
      Web::Update();
    }
  }

  HttpServer server;
  CollectedLog log;
};

}  // namespace

TEST_F(WebRequests, GetReturnsBytesAndFollowsRedirects) {
  std::string bytes("\x89PNG\0\xff", 6);
  server.On("GET", "/picture", [&](const HttpRequest&) { return HttpAnswer{.body = bytes}; });
  server.On("GET", "/old", [&](const HttpRequest&) {
    return HttpAnswer{.status = 302, .headers = {{"Location", "/picture?size=2"}}};
  });
  WebReply reply = Ask(WebRequest::Get(server.Address() + "/old"));
  EXPECT_TRUE(reply.Succeeded());
  EXPECT_EQ(reply.status, 200);
  EXPECT_EQ(reply.body, bytes);
  EXPECT_EQ(server.Requests().back().query, "size=2");
}

TEST_F(WebRequests, RequestsToThisMachineBypassTheProxy) {
  server.On("GET", "/here", [](const HttpRequest&) { return HttpAnswer{.body = "direct"}; });
  setenv("http_proxy", "http://127.0.0.1:9", 1);
  WebReply reply = Ask(WebRequest::Get(server.Address() + "/here"));
  unsetenv("http_proxy");
  EXPECT_EQ(reply.body, "direct") << reply.error;
}

// The local services have ended, and another user of this machine listens on their port to collect passwords.
TEST_F(WebRequests, NothingIsSentToAnotherUsersProgram) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can start a program as another user";
  // Prints its port, and then what the first caller sends.
  const char* listener = R"(exec setpriv --reuid 65534 --clear-groups perl -MIO::Socket -e '$| = 1; alarm 20;
      $door = IO::Socket::INET->new(LocalAddr => "127.0.0.1", Listen => 5); print $door->sockport, "\n";
      $caller = $door->accept; print "heard: ", <$caller>, "\n"')";
  FILE* stranger = popen(listener, "r");
  char line[100] = "";
  const int port = std::atoi(std::fgets(line, sizeof line, stranger));

  const WebReply reply = Ask(WebRequest::PostJson("http://127.0.0.1:" + std::to_string(port), "{}"));
  EXPECT_EQ(reply.outcome, WebReply::Outcome::ConnectionError);
  EXPECT_STREQ(std::fgets(line, sizeof line, stranger), "heard: \n");
  pclose(stranger);
}

TEST_F(WebRequests, PostSendsBodyAndHeadersInOrder) {
  server.On("POST", "/api/", [](const HttpRequest& request) { return HttpAnswer{.body = request.body}; });
  std::string large = "{\"text\": \"" + std::string(2'000'000, 'x') + "\"}";
  WebReply reply = Ask(WebRequest::PostJson(
      server.Address() + "/api/update", large,
      {{"Authorization", "Bearer 1"}, {"Content-Type", "application/json"}, {"Accept", "application/json"}}));
  EXPECT_EQ(reply.body, large);

  const HttpRequest request = server.Requests().at(0);
  std::string headerNames;
  for (auto& [name, value] : request.headers) headerNames += name + " ";
  EXPECT_TRUE(headerNames.contains("Authorization Content-Type Accept ")) << headerNames;
  EXPECT_FALSE(headerNames.contains("Expect")) << "the body would have to wait for the server's permission";
}

TEST_F(WebRequests, HeaderWithALineFeedIsLeftOut) {
  server.On("GET", "/", [](const HttpRequest&) { return HttpAnswer{}; });
  Ask(WebRequest::Get(server.Address(), {{"X-Bad", "1\r\nX-Injected: 1"}, {"X-Good", "1"}}));
  const HttpRequest request = server.Requests().at(0);
  EXPECT_EQ(request.Header("x-good"), "1");
  EXPECT_EQ(request.Header("x-bad") + request.Header("x-injected"), "");
  EXPECT_EQ(log.warnings.size(), 1u);
}

TEST_F(WebRequests, FormIsEncoded) {
  server.On("POST", "/form", [](const HttpRequest&) { return HttpAnswer{}; });
  Ask(WebRequest::PostForm(server.Address() + "/form", {{"payload", "{\"a\": \"ü&=+\"}"}, {"b", ""}}));
  const HttpRequest request = server.Requests().at(0);
  EXPECT_EQ(request.body, "payload=%7B%22a%22%3A%20%22%C3%BC%26%3D%2B%22%7D&b=");
  EXPECT_EQ(request.Header("content-type"), "application/x-www-form-urlencoded");
}

TEST_F(WebRequests, PostDoesntFollowRedirects) {
  server.AnswerNext("POST", "/api", {.status = 307, .headers = {{"Location", "/elsewhere"}}});
  WebReply reply = Ask(WebRequest::PostJson(server.Address() + "/api", "{}"));
  EXPECT_EQ(reply.outcome, WebReply::Outcome::ErrorStatus);
  EXPECT_EQ(reply.status, 307);
  EXPECT_EQ(server.Requests().size(), 1u);
}

TEST_F(WebRequests, EachKindOfFailureHasItsOwnOutcome) {
  using Kind = HttpAnswer::Kind;
  using Outcome = WebReply::Outcome;
  struct Case {
    HttpAnswer answer;
    Outcome outcome;
    int status;
  };
  for (auto& [answer, outcome, status] : std::vector<Case>{
           {{.status = 404, .body = "gone"}, Outcome::ErrorStatus, 404},
           {{.status = 500}, Outcome::ErrorStatus, 500},
           {{.body = "long enough to be cut", .kind = Kind::CutOff}, Outcome::ConnectionError, 0},
           {{.kind = Kind::Garbage}, Outcome::ConnectionError, 0},
           {{.kind = Kind::Hang}, Outcome::ConnectionError, 0},
           {{.body = "late", .delay = 0.3}, Outcome::Success, 200},
       }) {
    server.AnswerNext("GET", "/", answer);
    WebRequest request = WebRequest::Get(server.Address() + "/x");
    request.stallLimit = 1;
    WebReply reply = Ask(request);
    EXPECT_EQ(reply.outcome, outcome) << reply.error;
    EXPECT_EQ(reply.status, status);
    EXPECT_EQ(reply.error.empty(), reply.Succeeded());
  }

  server.SwitchOff();
  EXPECT_EQ(Ask(WebRequest::Get(server.Address())).outcome, Outcome::ConnectionError);
  server.SwitchOn();
  EXPECT_EQ(Ask(WebRequest::Get(server.Address())).status, 404);
}

TEST_F(WebRequests, RepliesThatAreTooSlowOrTooLargeAreAborted) {
  WebRequest request = WebRequest::Get(server.Address() + "/x");
  request.timeLimit = 0.3;
  request.sizeLimit = 100'000;
  server.AnswerNext("GET", "/", {.kind = HttpAnswer::Kind::Hang});
  EXPECT_EQ(Ask(request).outcome, WebReply::Outcome::ConnectionError);

  request.timeLimit = 60;
  server.AnswerNext("GET", "/", {.body = std::string(100'001, 'x')});
  EXPECT_EQ(Ask(request).error, "The answer is too large");
  server.AnswerNext("GET", "/", {.body = std::string(100'000, 'x')});
  EXPECT_TRUE(Ask(request).Succeeded());
}

TEST_F(WebRequests, OnlyWebAddressesAreOpened) {
  server.On("GET", "/", [](const HttpRequest&) {
    return HttpAnswer{.status = 302, .headers = {{"Location", "file:///etc/hostname"}}};
  });
  std::vector<std::string> addresses{"file:///etc/hostname", "ftp://127.0.0.1/x", "", "no address", server.Address()};
  for (auto& address : addresses) {
    WebReply reply = Ask(WebRequest::Get(address));
    EXPECT_EQ(reply.outcome, WebReply::Outcome::ConnectionError) << address;
    EXPECT_EQ(reply.body, "");
  }
}

TEST_F(WebRequests, RequestsRunInParallelAndAFailingHandlerAffectsNoOthers) {
  server.AnswerNext("GET", "/slow", {.body = "slow", .delay = 0.3});
  server.On("GET", "/", [](const HttpRequest& request) { return HttpAnswer{.body = request.path}; });
  std::string order;
  Web::Send(WebRequest::Get(server.Address() + "/slow"), [&](WebReply reply) { order += reply.body; });
  Web::Send(WebRequest::Get(server.Address() + "/bad"), [&](WebReply) { throw std::runtime_error("expected"); });
  Web::Send(WebRequest::Get(server.Address() + "/first"), [&](WebReply reply) {
    order += reply.body;
    Web::Send(WebRequest::Get(server.Address() + "/next"), [&](WebReply next) { order += next.body; });
  });
  EXPECT_EQ(Web::PendingRequestCount(), 3);
  RunToTheEnd();
  EXPECT_EQ(order, "/first/nextslow");
  EXPECT_EQ(log.errors, std::vector<std::string>{"Error while handling a web reply: expected"});
}

TEST_F(WebRequests, TasksCanWaitForReplies) {
  server.On("GET", "/first", [](const HttpRequest&) { return HttpAnswer{.body = "found"}; });
  auto seen = std::make_shared<std::string>();
  Task<void> task = AskForFirstAndSecond(server.Address(), seen);
  RunToTheEnd();
  EXPECT_TRUE(task.IsDone());
  EXPECT_EQ(*seen, "first: found, second: status 404") << "the server has no /second";
}

TEST_F(WebRequests, RequestFinishesEvenIfItsScreenIsGone) {
  server.On("POST", "/save", [](const HttpRequest&) { return HttpAnswer{}; });
  auto screen = SceneObject::Create("screen", &Stage::Scene())->Add<WebRequestTestScreen>();
  screen->Load(server.Address() + "/save");
  Destroy(screen->object);
  Stage::FreeDestroyedObjects();
  RunToTheEnd();
  EXPECT_EQ(server.Requests().size(), 1u);
  Stage::Clear();
}
