// Sends requests for the parents' pages without a browser. ParentsTest goes through the pages in one.
#pragma once

#include "ServiceTest.h"

class ServicePagesFixture : public ServiceTest {
 protected:
  static constexpr int afterSession = 31 * 60;  // parents are signed out after half an hour

  // A browser with its cookie.
  struct Visitor {
    Services::Service& service;
    std::string cookie = {};
    int64_t time = 1773154800;
    bool keepsCookies = true;

    // If a form is refused, returns the page that says why.
    Services::Answer Send(Services::Request request) {
      request.host = "127.0.0.1:8099";
      request.cookie = cookie;
      request.unixSeconds = time;
      const Services::Answer answer = service.Respond(request);
      for (const auto& [name, value] : answer.headers) {
        if (name == "Set-Cookie" && keepsCookies) cookie = value.substr(0, value.find(';'));
      }

      const std::string nextPage = LeadsTo(answer);
      const size_t refusal = nextPage.find("?refused");
      const bool isRefused = refusal != nextPage.npos;
      return isRefused ? Get(request.path, nextPage.substr(refusal + 1)) : answer;
    }
    Services::Answer Get(const std::string& path, const std::string& query = "") {
      return Send({.method = "GET", .path = path, .query = query});
    }
    // Sends a form with the token that the page has just given out.
    Services::Answer Post(const std::string& path, const std::string& fields) {
      return Send(Form(path, "token=" + Token(path) + "&" + fields));
    }
    std::string Token(const std::string& path) { return HiddenField(Get(path).body, "token"); }
    // Returns the hidden fields of the page's form, as the browser would send them.
    std::string HiddenFields(const std::string& path) {
      const std::string page = Get(path).body;
      return "token=" + HiddenField(page, "token") + "&form=" + HiddenField(page, "form");
    }
    // Returns the value from the page's last form, or "" if there's no such field.
    static std::string HiddenField(const std::string& page, const std::string& name) {
      const std::string beginning = "name=\"" + name + "\" value=\"";
      const size_t field = page.rfind(beginning);
      if (field == page.npos) return "";
      const size_t start = field + beginning.size();
      return page.substr(start, page.find('"', start) - start);
    }
    static Services::Request Form(const std::string& path, const std::string& fields) {
      return {.path = path,
              .contentType = "application/x-www-form-urlencoded",
              .origin = "http://127.0.0.1:8099",
              .body = fields};
    }
    Services::Answer SignIn(const std::string& email, const std::string& password) {
      return Post("/parents/sign-in", "email=" + email + "&password=" + password);
    }
  };
  static std::string LeadsTo(const Services::Answer& answer) {
    for (const auto& [name, value] : answer.headers) {
      if (name == "Location") return value;
    }
    return "";
  }
  std::string NameOfSam() { return SignIn("sam7", "apples").Get("first_name", ""); }

  Visitor pat{*service}, stranger{*service};
};
