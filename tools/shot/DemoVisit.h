// Signs in as one of the demo's children, for screenshots of the app when it's online. The services work on a copy of
// the demo's data, so that every run starts in the same way.
#pragma once

#include "app/App.h"
#include "demo/Demo.h"
#include "services/program/WebServer.h"
#include "support/TemporaryFolder.h"

class DemoVisit {
 public:
  static constexpr char filledFolder[] = "build/demo";

  // Create this before the app starts. If `child` is empty, it's the demo's first child.
  DemoVisit(AppOptions& options, std::string child);

 private:
  std::filesystem::path CopyOfServices() const;

  TemporaryFolder scratch;
  Services::Service service{{.folder = CopyOfServices()}};
  Services::WebServer server{service, 0};
};
