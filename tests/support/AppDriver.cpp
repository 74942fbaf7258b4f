#include "support/AppDriver.h"

#include <gtest/gtest.h>

#include "driver/WindowShapes.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/values/Log.h"
#include "support/EnglishTexts.h"

namespace {
std::vector<std::string> loggedErrors;
Log::Sink sinkBefore;
}  // namespace

AppDriver::AppDriver(const std::string& layout, Window::Kind window) {
  loggedErrors.clear();
  sinkBefore = Log::SetSink([](Log::Level level, const std::string& line) {
    if (level == Log::Level::Error) loggedErrors.push_back(line);
  });
  Layouts::SetSource(Layouts::SourceFromFolders({"src", "tests"}));
  UseEnglishTexts();

  application = std::make_unique<Application>(
      Application::Options{"Test", enclosingWindowShape.width, enclosingWindowShape.height, window});
  application->Resize(1280, 727);
  application->DrawOnlyForScreenshots();

  if (layout.empty()) return;
  root = Instantiate({layout}, &Stage::Scene());
  Frame();
}

AppDriver::~AppDriver() {
  application.reset();
  Log::SetSink(sinkBefore);
  for (const std::string& error : loggedErrors) ADD_FAILURE() << "logged: " << error;
}

void AppDriver::ReportFailure(const std::string& what) { ADD_FAILURE() << what; }

void AppDriver::ExpectError(const std::string& text) {
  auto hasText = [&](const std::string& error) { return error.contains(text); };
  const auto expected = std::ranges::find_if(loggedErrors, hasText);
  if (expected == loggedErrors.end()) ADD_FAILURE() << "no error was logged with: " << text;
  else loggedErrors.erase(expected);
}

void AppDriver::IgnorePastErrors(const std::string& text) {
  std::erase_if(loggedErrors, [&](const std::string& error) { return error.contains(text); });
}
