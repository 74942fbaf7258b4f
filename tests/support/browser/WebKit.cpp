#include "support/browser/WebKit.h"

#include <curl/curl.h>
#include <signal.h>

#include <chrono>
#include <fstream>
#include <map>
#include <stdexcept>
#include <thread>
#include <vector>

#include "engine/storage/Files.h"
#include "support/backend/HttpServer.h"

// --- The three processes: a display, the browser, and the driver that controls it. They all end with the tests.

// Returns an address that no program is using, such as "127.0.0.1:40123".
static std::string FreeAddress() {
  const std::string address = HttpServer().Address();
  return address.substr(std::string("http://").size());
}

WebKit::WebKit() : Browser(AnotherProgram()), display({"-screen", "0", "880x500x24"}) {
  const std::string inspectorAddress = FreeAddress();
  StartBrowser(inspectorAddress);
  driverAddress = FreeAddress();
  const std::string port = driverAddress.substr(driverAddress.find(':') + 1);
  driver = StartProgram({"WebKitWebDriver", "--port=" + port, "--target=" + inspectorAddress});
  Join();
  // A small window, because there's no GPU.
  Ask("POST", "/window/rect", Json::Parse(R"({"width": 880, "height": 500})"));
}

void WebKit::StartBrowser(const std::string& inspectorAddress) {
  std::string variables = "DISPLAY=" + display.name + " WEBKIT_INSPECTOR_SERVER=" + inspectorAddress;
  for (const char* folder : {"HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME", "XDG_CONFIG_HOME"}) {
    variables += std::string(" ") + folder + "=" + profile.path.string();
  }
  // The shell finds the folder, which depends on the kind of processor.
  const std::string browser = "/usr/lib/*/webkit2gtk-4.1/MiniBrowser --automation --full-screen";
  process = StartProgram({"sh", "-c", "export " + variables + "; exec " + browser});
}

WebKit::~WebKit() { EndProgram(driver); }

void WebKit::KillDatabaseProcess() {
  const std::string browserId = std::to_string(process);
  std::ifstream children("/proc/" + browserId + "/task/" + browserId + "/children");
  for (int child; children >> child;) {
    const std::string name = Files::Read("/proc/" + std::to_string(child) + "/comm").value_or("");
    if (name.starts_with("WebKitNetwork")) kill(child, SIGKILL);
  }
  WaitForSessionEnd();  // killing that process also ends the driver's session
  Join();
}

void WebKit::WaitForSessionEnd() {
  const auto deadline = std::chrono::steady_clock::now() + timeout;
  while (std::chrono::steady_clock::now() <= deadline) {
    try {
      Ask("GET", "/url");
    } catch (const std::runtime_error& error) {
      const bool hasEnded = std::string(error.what()).contains("invalid session id");
      if (hasEnded) return;
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  }
  throw std::runtime_error("WebKit's databases live on");
}

// --- The driver

void WebKit::Join() {
  session.clear();
  const auto deadline = std::chrono::steady_clock::now() + timeout;
  while (session.empty()) {
    try {
      const Json opened = Ask("POST", "/session", Json::Parse(R"({"capabilities": {}})"));
      session = "/session/" + opened.Get("sessionId", "");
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
  const std::string address = "http://" + driverAddress + session + path;
  const std::string text = body.Write();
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

// Translates the commands that Browser sends to Chromium.
Json WebKit::Send(const std::string& method, const Json& parameters) {
  if (method == "Page.navigate") Ask("POST", "/url", parameters);
  if (method == "Input.dispatchMouseEvent") SendMouseEvent(parameters);
  if (method == "Runtime.evaluate") return RunScript(parameters["expression"]);
  if (method == "Page.captureScreenshot") return Json::Object({{"data", Ask("GET", "/screenshot")}});
  if (method == "Page.getLayoutMetrics") return Json::Object({{"cssContentSize", Json::Object()}});
  return Json::Object();
}

// Returns the value or the error in the same form as Chromium.
Json WebKit::RunScript(const Json& expression) {
  const char* script = R"(
      const [expression, done] = arguments;
      (async () => (0, eval)(expression))().then(
        value => done({result: {value: value ?? null}}),
        error => done({exceptionDetails: {exception: {description: String(error)}}}));)";
  return Ask("POST", "/execute/async", Json::Object({{"args", Json::List({expression})}, {"script", script}}));
}

void WebKit::SendMouseEvent(const Json& event) {
  static const std::map<std::string, std::string> actionTypes = {
      {"mouseMoved", "pointerMove"}, {"mousePressed", "pointerDown"}, {"mouseReleased", "pointerUp"}};
  const Json action = Json::Object({{"type", actionTypes.at(event.Get("type", ""))},
                                    {"x", int(event.Get("x", 0.0))},
                                    {"y", int(event.Get("y", 0.0))},
                                    {"button", 0}});
  const Json mouse = Json::Object({{"type", "pointer"}, {"id", "mouse"}, {"actions", Json::List({action})}});
  Ask("POST", "/actions", Json::Object({{"actions", Json::List({mouse})}}));
}
