// Pictures as a child of the demo, online. The services work on a copy, so every run begins alike.
#pragma once

#include "app/App.h"
#include "demo/Demo.h"
#include "services/program/WebServer.h"
#include "support/TemporaryFolder.h"

class DemoVisit {
 public:
  static constexpr char filledFolder[] = "build/demo";

  // Before the app starts. Without a name it is the demo's first child.
  DemoVisit(AppOptions& options, std::string child);

 private:
  std::filesystem::path CopyOfServices() const;

  TemporaryFolder scratch;
  Services::Service service{{.folder = CopyOfServices()}};
  Services::WebServer server{service, 0};
};
