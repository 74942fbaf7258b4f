#include "support/browser/Browser.h"

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <map>
#include <stdexcept>
#include <thread>
#include <vector>

#include "engine/storage/Encryption.h"
#include "engine/storage/Files.h"

// --- The process. It reads commands from file descriptor 3 and writes to 4. Each message ends with a null character.

static std::vector<std::string> CommandLine(const std::filesystem::path& profile) {
  std::vector<std::string> words = {
      "chromium", "--headless=new", "--remote-debugging-pipe", "--user-data-dir=" + profile.string(), "--no-first-run",
      "--disable-background-networking", "--disable-component-update", "--disable-sync", "--disable-dev-shm-usage",
      // Draws without a GPU; safe, because we only open our own pages.
      "--enable-unsafe-swiftshader", "about:blank"};
  // Chromium refuses to run as root with its sandbox.
  if (geteuid() == 0) words.insert(words.begin() + 1, "--no-sandbox");
  return words;
}

Browser::Browser(Look look) : look(look) { Start(); }

void Browser::Start() {
  StartProcess();
  const Json page = Send("Target.createTarget", Json::Object({{"url", "about:blank"}}));
  const Json target = Json::Object({{"targetId", page.Get("targetId", "")}, {"flatten", true}});
  session = Send("Target.attachToTarget", target).Get("sessionId", "");
  Resize(look);
}

void Browser::StartProcess() {
  int commands[2];
  int answers[2];
  if (pipe2(commands, O_CLOEXEC) != 0 || pipe2(answers, O_CLOEXEC) != 0)
    throw std::runtime_error("no pipe to Chromium");
  // Chromium gets these ends as descriptors 3 and 4. Move them to higher numbers first, because one that already has
  // the other's number would be overwritten before it's copied.
  const int input = fcntl(commands[0], F_DUPFD_CLOEXEC, 10);
  const int output = fcntl(answers[1], F_DUPFD_CLOEXEC, 10);
  close(commands[0]);
  close(answers[1]);
  inputPipe = commands[1];
  outputPipe = answers[0];

  std::vector<std::string> words = CommandLine(profile.path);
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);

  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, input, 3);
  posix_spawn_file_actions_adddup2(&files, output, 4);
  posix_spawn_file_actions_addopen(&files, 1, "/dev/null", O_WRONLY, 0);
  posix_spawn_file_actions_addopen(&files, 2, "/dev/null", O_WRONLY, 0);
  const int fault = posix_spawnp(&process, arguments[0], &files, nullptr, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&files);
  close(input);
  close(output);
  if (fault != 0) throw std::runtime_error("Chromium does not start: is the package chromium installed?");
}

void Browser::KillAndRestart() {
  kill(process, SIGKILL);
  waitpid(process, nullptr, 0);
  close(inputPipe);
  close(outputPipe);
  for (const char* lock : {"SingletonLock", "SingletonSocket", "SingletonCookie"})
    std::filesystem::remove(profile.path / lock);
  session.clear();
  received.clear();
  Start();
}

Browser::~Browser() {
  // Chromium also ends when the pipe closes, but it might still write to the profile then.
  kill(process, SIGTERM);
  waitpid(process, nullptr, 0);
  close(inputPipe);
  close(outputPipe);
}

// --- The protocol

static void WriteAll(int pipe, const std::string& text) {
  size_t sent = 0;
  while (sent < text.size()) {
    const ssize_t count = write(pipe, text.data() + sent, text.size() - sent);
    if (count <= 0) throw std::runtime_error("Chromium has ended");
    sent += size_t(count);
  }
}

Json Browser::Send(const std::string& method, const Json& parameters) {
  ++lastId;
  Json message = Json::Object({{"id", lastId}, {"method", method}, {"params", parameters}});
  if (!session.empty()) message.Set("sessionId", session);
  WriteAll(inputPipe, message.Write() + '\0');

  const Json answer = Receive(lastId);
  if (answer.Has("error")) throw std::runtime_error(method + ": " + answer["error"].Get("message", ""));
  return answer["result"];
}

// Returns the answer to the command with this ID, and skips events.
Json Browser::Receive(int id) {
  const auto deadline = std::chrono::steady_clock::now() + timeout;
  while (true) {
    const std::optional<Json> message = TakeReceivedMessage();
    if (!message) WaitForData(deadline);
    else if (message->Get("id", 0) == id) return *message;
  }
}

// Returns nothing if the next message hasn't arrived completely.
std::optional<Json> Browser::TakeReceivedMessage() {
  const size_t end = received.find('\0');
  if (end == received.npos) return {};
  const Json message = Json::Parse(received.substr(0, end));
  received.erase(0, end + 1);
  return message;
}

void Browser::WaitForData(std::chrono::steady_clock::time_point deadline) {
  const auto left = std::chrono::ceil<std::chrono::milliseconds>(deadline - std::chrono::steady_clock::now());
  pollfd pipe{outputPipe, POLLIN, 0};
  const bool hasData = left.count() > 0 && poll(&pipe, 1, int(left.count())) > 0;
  char data[65536];
  const ssize_t count = hasData ? read(outputPipe, data, sizeof data) : 0;
  if (count <= 0) throw std::runtime_error("Chromium does not answer");
  received.append(data, size_t(count));
}

Json Browser::Evaluate(const std::string& script) {
  const Json result = Send(
      "Runtime.evaluate",
      Json::Object({{"expression", script}, {"returnByValue", true}, {"awaitPromise", true}, {"userGesture", true}}));
  if (result.Has("exceptionDetails")) {
    throw std::runtime_error(script + ": " + result["exceptionDetails"]["exception"].Get("description", "failed"));
  }
  return result["result"]["value"];
}

// --- Pages

void Browser::WaitUntil(const std::string& condition) {
  const auto deadline = std::chrono::steady_clock::now() + timeout;
  while (std::chrono::steady_clock::now() < deadline) {
    try {
      if (Evaluate("Promise.resolve(" + condition + ").then(Boolean)").As(false)) return;
    } catch (const std::runtime_error&) {  // the page may be navigating away
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
  throw std::runtime_error("In vain: " + condition + "\n" + Address() + "\n" + Text());
}

// `isBeingLeft` is a variable of the old page, so it's gone once the new page has loaded.
void Browser::WaitForNewPage() { WaitUntil("!window.isBeingLeft && document.readyState === 'complete'"); }

void Browser::Resize(Look newLook) {
  look = newLook;
  const bool isPhone = look.width < 600;
  Send("Emulation.setDeviceMetricsOverride",
       Json::Object(
           {{"width", look.width}, {"height", look.height}, {"deviceScaleFactor", look.density}, {"mobile", isPhone}}));
}

void Browser::Open(const std::string& address) {
  Evaluate("window.isBeingLeft = true");
  const Json opened = Send("Page.navigate", Json::Object({{"url", address}}));
  if (opened.Has("errorText")) throw std::runtime_error(address + ": " + opened.Get("errorText", ""));
  WaitForNewPage();
}

std::string Browser::Address() { return Evaluate("location.href").As<std::string>(); }

std::string Browser::Text(const std::string& selector) {
  return Evaluate("document.querySelector(" + Json(selector).Write() + ")?.innerText ?? ''").As<std::string>();
}

// --- Input

void Browser::Press(const std::string& caption) {
  const std::string found =
      "[...document.querySelectorAll('a, button')].find(each => each.textContent.replace(/\\s+/g, ' ').trim() === " +
      Json(caption).Write() + ")";
  WaitUntil(found + " && getComputedStyle(" + found + ").pointerEvents !== 'none'");

  const Json position = Evaluate("(() => { const target = " + found + R"(;
    target.scrollIntoView({block: 'center', behavior: 'instant'});
    window.isBeingLeft = true;
    const box = target.getClientRects()[0];
    return [box.x + box.width / 2, box.y + box.height / 2]; })())");
  ClickAt(position[size_t(0)].As(0.0), position[size_t(1)].As(0.0));
  WaitForNewPage();
}

void Browser::Type(const std::string& label, const std::string& text) {
  const std::string field =
      "[...document.querySelectorAll('label')].find(each => each.innerText.trim() === " + Json(label).Write() +
      ")?.control";
  WaitUntil(field);
  Evaluate(field + ".focus()");
  Evaluate(field + ".select?.()");
  Send("Input.insertText", Json::Object({{"text", text}}));
}

void Browser::ClickAt(double x, double y) {
  for (const char* type : {"mouseMoved", "mousePressed", "mouseReleased"}) {
    Send("Input.dispatchMouseEvent",
         Json::Object({{"type", type}, {"x", x}, {"y", y}, {"button", "left"}, {"clickCount", 1}}));
  }
}

// `type` is "touchStart" or "touchMove".
static void PutFinger(Browser& browser, const char* type, double x, double y) {
  const Json finger = Json::Object({{"x", x}, {"y", y}});
  browser.Send("Input.dispatchTouchEvent", Json::Object({{"type", type}, {"touchPoints", Json::List({finger})}}));
}

static void LiftFinger(Browser& browser) {
  browser.Send("Input.dispatchTouchEvent", Json::Object({{"type", "touchEnd"}, {"touchPoints", Json::List()}}));
}

void Browser::TouchAt(double x, double y) {
  PutFinger(*this, "touchStart", x, y);
  std::this_thread::sleep_for(std::chrono::milliseconds(60));
  LiftFinger(*this);
}

void Browser::Swipe(double x, double y, double by) {
  constexpr int steps = 20;
  for (int step = 0; step <= steps; ++step) {
    PutFinger(*this, step == 0 ? "touchStart" : "touchMove", x, y + by * step / steps);
    std::this_thread::sleep_for(std::chrono::milliseconds(30));
  }
  LiftFinger(*this);
  std::this_thread::sleep_for(std::chrono::seconds(1));  // until lists have stopped scrolling
}

void Browser::PressKey(const std::string& key) {
  static const std::map<std::string, int> keyCodes = {{"Backspace", 8}, {"Tab", 9}, {"Enter", 13},
                                                      {"Escape", 27},   {" ", 32},  {"Home", 36}};
  const auto found = keyCodes.find(key);
  if (found == keyCodes.end()) throw std::invalid_argument(key + " is not among the keys");

  Json event =
      Json::Object({{"type", "keyDown"}, {"key", key}, {"code", key}, {"windowsVirtualKeyCode", found->second}});
  if (key == "Enter") event.Set("text", "\r");
  Send("Input.dispatchKeyEvent", event);
  event.Set("type", "keyUp");
  event.Remove("text");
  Send("Input.dispatchKeyEvent", event);
}

// --- Pictures

std::string Browser::TakeScreenshot(bool whole) {
  Json options = Json::Object({{"format", "png"}, {"captureBeyondViewport", whole}});
  if (whole) {
    Json area = Send("Page.getLayoutMetrics")["cssContentSize"];
    area.Set("scale", 1);
    options.Set("clip", area);
  }
  const Json screenshot = Send("Page.captureScreenshot", options);
  return Encryption::FromBase64(screenshot.Get("data", "")).value_or("");
}

void Browser::Picture(const std::string& name) {
  if (const char* folder = std::getenv("PICTURES")) {
    (void)Files::Write(std::filesystem::path(folder) / (name + ".png"), TakeScreenshot());
  }
}
