#include "support/browser/WebKit.h"

#include <curl/curl.h>
#include <signal.h>

#include <chrono>
#include <fstream>
#include <stdexcept>
#include <thread>
#include <vector>

#include "engine/storage/Files.h"
#include "support/backend/HttpServer.h"

// --- The three processes: a display, the browser, and the driver that controls it. They all end with the tests.

static std::string FreeAddress() { return HttpServer().Address().substr(7); }

WebKit::WebKit() : Browser(AnotherProgram()), display({"-screen", "0", "880x500x24"}) {
  const std::string browserAddress = FreeAddress(), home = profile.path;
  process =
      StartProgram({"sh", "-c",
                    "export DISPLAY=" + display.name + " WEBKIT_INSPECTOR_SERVER=" + browserAddress + " HOME=" + home +
                        " XDG_DATA_HOME=" + home + " XDG_CACHE_HOME=" + home + " XDG_CONFIG_HOME=" + home +
                        "; exec /usr/lib/*/webkit2gtk-4.1/MiniBrowser --automation --full-screen"});
  driverAddress = FreeAddress();
  driver = StartProgram(
      {"WebKitWebDriver", "--port=" + driverAddress.substr(driverAddress.find(':') + 1), "--target=" + browserAddress});
  Join();
  // A small window, because there's no GPU.
  Ask("POST", "/window/rect", Json::Parse(R"({"width": 880, "height": 500})"));
}

WebKit::~WebKit() { EndProgram(driver); }

void WebKit::KillDatabaseProcess() {
  const std::string own = std::to_string(process);
  std::ifstream children("/proc/" + own + "/task/" + own + "/children");
  for (int child; children >> child;) {
    if (Files::Read("/proc/" + std::to_string(child) + "/comm").value_or("").starts_with("WebKitNetwork"))
      kill(child, SIGKILL);
  }
  // Killing that process also ends the driver's session, so wait until it's gone.
  const auto deadline = std::chrono::steady_clock::now() + timeout;
  for (std::string answer; !answer.contains("invalid session id");) {
    if (std::chrono::steady_clock::now() > deadline) throw std::runtime_error("WebKit's databases live on");
    try {
      Ask("GET", "/url");
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
    } catch (const std::runtime_error& error) {
      answer = error.what();
    }
  }
  Join();
}

// --- The driver

void WebKit::Join() {
  session.clear();
  const auto deadline = std::chrono::steady_clock::now() + timeout;
  while (session.empty()) {
    try {
      session = "/session/" + Ask("POST", "/session", Json::Parse(R"({"capabilities": {}})")).Get("sessionId", "");
    } catch (const std::runtime_error&) {  // the processes may still be starting
      if (std::chrono::steady_clock::now() > deadline) throw;
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
  }
  // Each new session opens another window, so switch back to the one with our page.
  for (const Json& window : Ask("GET", "/window/handles").Items()) {
    Ask("POST", "/window", Json::Object({{"handle", window}}));
    if (Address() != "about:blank") break;
  }
}

Json WebKit::Ask(const std::string& method, const std::string& path, const Json& body) {
  const std::string address = "http://" + driverAddress + session + path, text = body.Write();
  std::string answer;
  CURL* transfer = curl_easy_init();
  curl_easy_setopt(transfer, CURLOPT_URL, address.c_str());
  curl_easy_setopt(transfer, CURLOPT_CUSTOMREQUEST, method.c_str());
  if (method == "POST") curl_easy_setopt(transfer, CURLOPT_POSTFIELDS, text.c_str());
  curl_easy_setopt(transfer, CURLOPT_TIMEOUT, long(std::chrono::seconds(timeout).count()));
  curl_easy_setopt(transfer, CURLOPT_WRITEDATA, &answer);
  curl_easy_setopt(
      transfer, CURLOPT_WRITEFUNCTION, +[](char* part, size_t, size_t length, std::string* whole) {
        whole->append(part, length);
        return length;
      });
  const CURLcode fault = curl_easy_perform(transfer);
  curl_easy_cleanup(transfer);
  if (fault != CURLE_OK) throw std::runtime_error("WebKit's driver: " + std::string(curl_easy_strerror(fault)));
  const Json value = Json::Parse(answer)["value"];
  if (value.Has("error")) throw std::runtime_error("WebKit: " + value.Write());
  return value;
}

// --- Browser commands

Json WebKit::Send(const std::string& method, const Json& parameters) {
  if (method == "Page.navigate") {
    Ask("POST", "/url", parameters);
  } else if (method == "Runtime.evaluate") {
    return Ask("POST", "/execute/async", Json::Object({{"args", Json::List({parameters["expression"]})}, {"script", R"(
        const [expression, done] = arguments;
        (async () => (0, eval)(expression))().then(
          value => done({result: {value: value ?? null}}),
          error => done({exceptionDetails: {exception: {description: String(error)}}}));)"}}));
  } else if (method == "Input.dispatchMouseEvent") {
    const std::string kind = parameters.Get("type", "");
    const Json action = Json::Object({{"type", kind == "mouseMoved"     ? "pointerMove"
                                               : kind == "mousePressed" ? "pointerDown"
                                                                        : "pointerUp"},
                                      {"x", int(parameters.Get("x", 0.0))},
                                      {"y", int(parameters.Get("y", 0.0))},
                                      {"button", 0}});
    const Json mouse = Json::Object({{"type", "pointer"}, {"id", "mouse"}, {"actions", Json::List({action})}});
    Ask("POST", "/actions", Json::Object({{"actions", Json::List({mouse})}}));
  } else if (method == "Page.captureScreenshot") {
    return Json::Object({{"data", Ask("GET", "/screenshot")}});
  } else if (method == "Page.getLayoutMetrics") {
    return Json::Object({{"cssContentSize", Json::Object()}});
  }
  return Json::Object();
}
