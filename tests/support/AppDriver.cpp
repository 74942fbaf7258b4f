#include "support/AppDriver.h"

#include <gtest/gtest.h>

#include "engine/input/Pointer.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "engine/web/WebRequest.h"

namespace {
constexpr double driverFrame = 1 / 60.0;
std::vector<std::string> loggedErrors;
Log::Sink sinkBefore;

bool IsOrHolds(const SceneObject& outer, const Ref<SceneObject>& inner) { return inner && inner->IsBelow(outer); }
}  // namespace

AppDriver::AppDriver(const std::string& layout, Window::Kind window) {
  loggedErrors.clear();
  sinkBefore = Log::SetSink([](Log::Level level, const std::string& line) {
    if (level == Log::Level::Error) loggedErrors.push_back(line);
  });
  Layouts::SetFolder("src");
  application = std::make_unique<Application>(Application::Options{"Test", 1280, 727, window});
  if (layout.empty()) return;
  root = Instantiate({layout}, &Stage::Scene());
  Frame();
}

AppDriver::~AppDriver() {
  application.reset();
  Log::SetSink(sinkBefore);
  for (const std::string& error : loggedErrors) ADD_FAILURE() << "logged: " << error;
}

void AppDriver::Wait(double seconds) {
  for (double left = seconds; left > driverFrame / 2; left -= driverFrame) {
    while (Web::Pending() > 0) {
      Web::Wait(0.1);
      application->RunFrame(0);
    }
    application->RunFrame(driverFrame);
  }
}

Ref<SceneObject> AppDriver::Find(const std::string& name) {
  size_t slash = name.find('/');
  Ref<SceneObject> found = Stage::Find(name.substr(0, slash));
  if (found && slash != name.npos) found = found->Find(name.substr(slash + 1));
  if (!found) ADD_FAILURE() << "there is no " << name;
  return found;
}

// The middle of the target, where the finger would go.
Vec2 AppDriver::TouchPoint(const std::string& name) {
  Ref<SceneObject> target = Find(name);
  if (!target) return {-1, -1};
  if (!target->IsActive()) ADD_FAILURE() << name << " is hidden";
  Vec2 middle = target->ToCanvas().Point(target->LocalRect().Centre());
  Ref<SceneObject> hit = Input::HitAt(middle);
  if (!IsOrHolds(*target, hit)) ADD_FAILURE() << name << " is covered by " << (hit ? hit->Path() : "nothing: it catches no touch");
  return middle;
}

void AppDriver::Tap(const std::string& name) { TapAt(TouchPoint(name)); }

void AppDriver::TapAt(Vec2 canvas) {
  finger = canvas;
  Input::PointerPressed(0, finger);
  Frame();
  Release();
}

void AppDriver::Press(const std::string& name) {
  finger = TouchPoint(name);
  Input::PointerPressed(0, finger);
  Frame();
}

void AppDriver::MoveTo(Vec2 canvas) {
  Vec2 start = finger;
  constexpr int steps = 6;
  for (int i = 1; i <= steps; ++i) {
    finger = Lerp(start, canvas, float(i) / steps);
    Input::PointerMoved(0, finger);
    Frame();
  }
}

void AppDriver::Release() {
  Input::PointerReleased(0, finger);
  Frame();
}

void AppDriver::Drag(const std::string& from, const std::string& to) {
  Ref<SceneObject> target = Find(to);
  if (target) Drag(from, target->ToCanvas().Point(target->LocalRect().Centre()));
}

void AppDriver::Drag(const std::string& from, Vec2 canvas) {
  Press(from);
  MoveTo(canvas);
  Release();
}

void AppDriver::PressKey(Key key) {
  Input::KeyPressed(key);
  Frame();
  Input::KeyReleased(key);
  Frame();
}

void AppDriver::Type(const std::string& characters) {
  Input::CharactersTyped(characters);
  Frame();
}

void AppDriver::ExpectError(const std::string& text) {
  for (auto error = loggedErrors.begin(); error != loggedErrors.end(); ++error)
    if (error->find(text) != std::string::npos) {
      loggedErrors.erase(error);
      return;
    }
  ADD_FAILURE() << "no error was logged with: " << text;
}

void AppDriver::SavePicture(const std::string& path) {
  if (!application->GetDrawing().SavePicture(path)) ADD_FAILURE() << "no picture could be taken";
}
