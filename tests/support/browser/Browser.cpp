#include "support/browser/Browser.h"

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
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
  int commands[2], answers[2];
  if (pipe2(commands, O_CLOEXEC) != 0 || pipe2(answers, O_CLOEXEC) != 0)
    throw std::runtime_error("no pipe to Chromium");
  // Chromium gets these ends as descriptors 3 and 4. Move them to higher numbers first, because one that already has
  // the other's number would be overwritten before it's copied.
  const int input = fcntl(commands[0], F_DUPFD_CLOEXEC, 10), output = fcntl(answers[1], F_DUPFD_CLOEXEC, 10);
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

  const std::string page = Send("Target.createTarget", Json::Object({{"url", "about:blank"}})).Get("targetId", "");
  session = Send("Target.attachToTarget", Json::Object({{"targetId", page}, {"flatten", true}})).Get("sessionId", "");
  Resize(look);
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

Json Browser::Send(const std::string& method, const Json& parameters) {
  Json message = Json::Object({{"id", ++lastId}, {"method", method}, {"params", parameters}});
  if (!session.empty()) message.Set("sessionId", session);
  const std::string text = message.Write() + '\0';
  for (size_t sent = 0; sent < text.size();) {
    const ssize_t count = write(inputPipe, text.data() + sent, text.size() - sent);
    if (count <= 0) throw std::runtime_error("Chromium has ended");
    sent += size_t(count);
  }
  const Json answer = Receive(lastId);
  if (answer.Has("error")) throw std::runtime_error(method + ": " + answer["error"].Get("message", ""));
  return answer["result"];
}

Json Browser::Receive(int id) {
  const auto deadline = std::chrono::steady_clock::now() + timeout;
  while (true) {
    for (size_t end; (end = received.find('\0')) != received.npos;) {
      const Json message = Json::Parse(received.substr(0, end));
      received.erase(0, end + 1);
      if (message.Get("id", 0) == id) return message;  // skip events
    }
    pollfd waiting{outputPipe, POLLIN, 0};
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(deadline - std::chrono::steady_clock::now());
    char part[65536];
    const ssize_t count =
        left.count() > 0 && poll(&waiting, 1, int(left.count())) > 0 ? read(outputPipe, part, sizeof part) : 0;
    if (count <= 0) throw std::runtime_error("Chromium does not answer");
    received.append(part, size_t(count));
  }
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
  Send("Emulation.setDeviceMetricsOverride", Json::Object({{"width", look.width},
                                                           {"height", look.height},
                                                           {"deviceScaleFactor", look.density},
                                                           {"mobile", look.width < 600}}));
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
  const Json place = Evaluate("(() => { const target = " + found + R"(;
    target.scrollIntoView({block: 'center', behavior: 'instant'});
    window.isBeingLeft = true;
    const box = target.getClientRects()[0];
    return [box.x + box.width / 2, box.y + box.height / 2]; })())");
  ClickAt(place[size_t(0)].As(0.0), place[size_t(1)].As(0.0));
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

void Browser::TouchAt(double x, double y) {
  Send("Input.dispatchTouchEvent",
       Json::Object({{"type", "touchStart"}, {"touchPoints", Json::List({Json::Object({{"x", x}, {"y", y}})})}}));
  std::this_thread::sleep_for(std::chrono::milliseconds(60));
  Send("Input.dispatchTouchEvent", Json::Object({{"type", "touchEnd"}, {"touchPoints", Json::List()}}));
}

void Browser::Swipe(double x, double y, double by) {
  constexpr int steps = 20;
  for (int step = 0; step <= steps; ++step) {
    const Json finger = Json::Object({{"x", x}, {"y", y + by * step / steps}});
    Send("Input.dispatchTouchEvent",
         Json::Object({{"type", step == 0 ? "touchStart" : "touchMove"}, {"touchPoints", Json::List({finger})}}));
    std::this_thread::sleep_for(std::chrono::milliseconds(30));
  }
  Send("Input.dispatchTouchEvent", Json::Object({{"type", "touchEnd"}, {"touchPoints", Json::List()}}));
  std::this_thread::sleep_for(std::chrono::seconds(1));  // until lists have stopped scrolling
}

void Browser::PressKey(const std::string& key) {
  static const std::vector<std::pair<std::string, int>> codes = {{"Backspace", 8}, {"Tab", 9}, {"Enter", 13},
                                                                 {"Escape", 27},   {" ", 32},  {"Home", 36}};
  for (const auto& [name, code] : codes) {
    if (name != key) continue;
    Json event = Json::Object({{"type", "keyDown"}, {"key", key}, {"code", key}, {"windowsVirtualKeyCode", code}});
    if (key == "Enter") event.Set("text", "\r");
    Send("Input.dispatchKeyEvent", event);
    event.Set("type", "keyUp");
    event.Remove("text");
    Send("Input.dispatchKeyEvent", event);
    return;
  }
  throw std::invalid_argument(key + " is not among the keys");
}

// --- Pictures

std::string Browser::TakeScreenshot(bool whole) {
  Json wanted = Json::Object({{"format", "png"}, {"captureBeyondViewport", whole}});
  if (whole) {
    Json area = Send("Page.getLayoutMetrics")["cssContentSize"];
    area.Set("scale", 1);
    wanted.Set("clip", area);
  }
  return Encryption::FromBase64(Send("Page.captureScreenshot", wanted).Get("data", "")).value_or("");
}

void Browser::Picture(const std::string& name) {
  if (const char* folder = std::getenv("PICTURES")) {
    (void)Files::Write(std::filesystem::path(folder) / (name + ".png"), TakeScreenshot());
  }
}
