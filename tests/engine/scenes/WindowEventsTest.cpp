#include <SDL.h>
#include <SDL_mixer.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <thread>

#include "engine/audio/Audio.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Application.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Siblings.h"
#include "engine/storage/Files.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Clock.h"
#include "engine/web/WebRequest.h"
#include "support/TemporaryFolder.h"
#include "support/backend/HttpServer.h"

// Returns what the app hears of these events, without the pause that always comes when it's closed.
static std::string HeardOf(std::vector<SDL_Event> events) {
  Application application({"Test", 320, 200, Window::Kind::Offscreen});
  std::string heard;
  Platform::onPauseChanged.Add(&Stage::Scene(), [&](bool paused) { heard += paused ? "pause " : "resume "; });
  Platform::onLinkOpened.Add(&Stage::Scene(), [&](const std::string& link) { heard += link + " "; });
  events.push_back({.type = SDL_QUIT});
  for (SDL_Event& event : events) SDL_PushEvent(&event);
  application.Run();

  const std::string pauseWhenClosed = "pause ";
  if (!heard.ends_with(pauseWhenClosed)) return "not even closing the app has paused it";
  return heard.substr(0, heard.size() - pauseWhenClosed.size());
}

static SDL_Event OfWindow(SDL_WindowEventID what) {
  return {.window = {.type = SDL_WINDOWEVENT, .event = Uint8(what)}};
}

static void QuitApp() {
  SDL_Event quit = {.type = SDL_QUIT};
  SDL_PushEvent(&quit);
}

TEST(WindowEvents, ResumeOnlyFollowsAPause) {
  const SDL_Event minimised = OfWindow(SDL_WINDOWEVENT_MINIMIZED);
  const SDL_Event maximised = OfWindow(SDL_WINDOWEVENT_MAXIMIZED);
  const SDL_Event restored = OfWindow(SDL_WINDOWEVENT_RESTORED);
  EXPECT_EQ(HeardOf({maximised, restored}), "");
  EXPECT_EQ(HeardOf({minimised, restored}), "pause resume ");
  EXPECT_EQ(HeardOf({minimised, maximised}), "pause resume ");
}

TEST(WindowEvents, SoundStartsWhenADeviceIsPluggedInLater) {
  while (Mix_QuerySpec(nullptr, nullptr, nullptr) > 0) Mix_CloseAudio();  // other tests may have left it open
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  setenv("SDL_AUDIODRIVER", "missing", 1);
  Audio::SetOn(true);
  EXPECT_FALSE(Audio::IsOn());
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  HeardOf({{.adevice = {.type = SDL_AUDIODEVICEADDED}}});
  EXPECT_TRUE(Audio::IsOn());
  Audio::SetOn(false);
}

TEST(WindowEvents, GameTimeStopsWhileTheWindowIsMinimised) {
  Application application({"Test", 320, 200, Window::Kind::Offscreen});
  std::optional<double> pauseStart;
  Platform::onPauseChanged.Add(&Stage::Scene(), [&](bool) {
    if (!pauseStart) pauseStart = Clock::Now();
  });
  SDL_Event minimised = OfWindow(SDL_WINDOWEVENT_MINIMIZED);
  SDL_PushEvent(&minimised);
  std::jthread closing([] {
    std::this_thread::sleep_for(std::chrono::milliseconds(400));
    QuitApp();
  });
  application.Run();
  EXPECT_LT(Clock::Now() - pauseStart.value(), 0.2);
}

TEST(WindowEvents, RequestsSentWhileClosingStillArrive) {
  HttpServer server;
  server.On("POST", "/save", [](const HttpRequest&) { return HttpAnswer{}; });
  Application application({"Test", 320, 200, Window::Kind::Offscreen});
  Platform::onPauseChanged.Add(&Stage::Scene(), [&](bool) {
    Web::Send(WebRequest::PostJson(server.Address() + "/save", "{}"), [](const WebReply&) {});
  });
  QuitApp();
  application.Run();
  EXPECT_EQ(server.Requests().size(), 1u);
}

TEST(WindowEvents, ClosingAppAcceptsNoLinks) {
  const TemporaryFolder folder;
  Siblings::Listen(folder.path);
  Application application({"Test", 320, 200, Window::Kind::Offscreen});
  QuitApp();
  application.Run();
  EXPECT_FALSE(Siblings::SendLinkToRunningApp(folder.path, ""))
      << "a new instance would pass its link to one that is closing";
}

// Writes "pause (began 3600 s ago), " if the app only hears of a pause an hour after it began.
static void NotePauses(std::string& heard) {
  Platform::onPauseChanged.Add(&Stage::Scene(), [&heard](bool paused) {
    heard += paused ? "pause" : "resume";
    if (Platform::secondsSincePause != 0) heard += " (began " + std::to_string(Platform::secondsSincePause) + " s ago)";
    heard += ", ";
  });
}

TEST(WindowEvents, SleepingDevicePausesTheApp) {
  Clock::Reset();
  Application application({"Test", 320, 200, Window::Kind::Offscreen});
  std::string heard;
  NotePauses(heard);
  After(0.1, &Stage::Lasting(), [] { Clock::Skip(std::chrono::hours(1)); });
  After(0.4, &Stage::Lasting(), QuitApp);
  application.Run();
  Clock::Skip(-std::chrono::hours(1));
  const std::string pauseWhenClosed = "pause, ";
  EXPECT_EQ(heard, "pause (began 3600 s ago), resume, " + pauseWhenClosed);
}

// If the computer sleeps all night, a browser may not report that the page is hidden until the morning.
TEST(WindowEvents, LateLockScreenEventDoesntHideANightAsleep) {
  Clock::Reset();
  Application application({"Test", 320, 200, Window::Kind::Offscreen});
  std::string heard;
  NotePauses(heard);
  Clock::Skip(std::chrono::hours(10));
  application.SetInBackground(true);
  application.SetInBackground(false);
  Clock::Skip(-std::chrono::hours(10));
  EXPECT_EQ(heard, "pause (began 36000 s ago), resume, pause, resume, ") << "the night is a pause of its own";
}

static SDL_Event DropOnWindow(const char* text) { return {.drop = {.type = SDL_DROPFILE, .file = SDL_strdup(text)}}; }

// On a phone, a link always brings the app back from the background. So it's the same on a computer.
TEST(WindowEvents, LinkArrivesWithAPauseAndAResume) {
  EXPECT_EQ(HeardOf({DropOnWindow("app://classcode")}), "app://classcode pause resume ");
}

TEST(WindowEvents, FileDroppedOnTheWindowIsIgnored) { EXPECT_EQ(HeardOf({DropOnWindow("/a/file")}), ""); }

// Returns what the open app hears if the child starts it again with this link.
static std::string HeardOfSecondStart(const std::string& link) {
  const TemporaryFolder folder;
  Siblings::Listen(folder.path);
  Siblings::SendLinkToRunningApp(folder.path, link);
  const std::string heard = HeardOf({});
  Siblings::StopListening();
  return heard;
}

TEST(WindowEvents, SecondStartPassesItsLinkToTheOpenApp) {
  EXPECT_EQ(HeardOfSecondStart("app://switchapp"), "app://switchapp pause resume ");
  const std::string noLink, nothing;
  EXPECT_EQ(HeardOfSecondStart(noLink), nothing);
}

TEST(WindowEvents, CanvasIsNeverNarrowerThanTheScreensAllow) {
  Application application({"Test", 320, 200, Window::Kind::Offscreen});
  constexpr int minWidth = 1090 * 4 / 3;  // as on a 4:3 screen
  for (auto [width, height] : {std::pair(400, 300), {480, 540}, {200, 500}}) {
    application.Resize(width, height);
    EXPECT_NEAR(Stage::Size().x, minWidth, 1) << width;
    EXPECT_NEAR(Stage::Size().y, float(minWidth) * height / width, 1) << width;
  }
}

// The local services run as long as any process holds their lock. Our other apps may inherit it, but a browser mustn't.
TEST(WindowEvents, BrowserInheritsNoOpenFiles) {
  const TemporaryFolder folder;
  // A program in place of the browser, which lists the files that it has open.
  const std::filesystem::path program = folder.path / "xdg-open";
  const std::filesystem::path list = folder.path / "list";
  ASSERT_TRUE(
      Files::Write(program, "#!/bin/sh\ncd " + folder.path.string() + "; ls -l /proc/$$/fd >new; mv new list\n"));
  std::filesystem::permissions(program, std::filesystem::perms::owner_all);
  const std::string pathBefore = std::getenv("PATH");
  setenv("PATH", (folder.path.string() + ":" + pathBefore).c_str(), 1);
  const int lock = open((folder.path / "in-use").c_str(), O_RDWR | O_CREAT, 0600);

  Platform::SetUrlOpeningEnabled(true);
  EXPECT_TRUE(Platform::OpenUrl("https://example.org"));
  for (int i = 0; i < 500 && !Files::Exists(list); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  const std::string openFiles = Files::Read(list).value_or("in-use");  // a missing list also fails the test
  EXPECT_FALSE(openFiles.contains("in-use"));
  EXPECT_EQ(fcntl(lock, F_GETFD), 0) << "our other apps may inherit the lock";

  Platform::SetUrlOpeningEnabled(false);
  setenv("PATH", pathBefore.c_str(), 1);
  close(lock);
}
