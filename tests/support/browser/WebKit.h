// Safari's engine, to test where it behaves differently from Chromium: WebKitGTK in an invisible window. Supports only
// Browser's commands for opening pages, evaluating scripts, clicking and taking pictures. All others do nothing.
//
//   AppInBrowser app(std::make_unique<WebKit>());
//   app.hasTouch = false;  // it can only click
//   app.Open("tables");
#pragma once

#include "support/browser/Browser.h"
#include "support/browser/Display.h"

class WebKit : public Browser {
 public:
  WebKit();
  ~WebKit() override;

  Json Send(const std::string& method, const Json& parameters = Json::Object()) override;

  // Kills the process that holds the databases, as iPads do. The pages stay open.
  void KillDatabaseProcess();

 private:
  void StartBrowser(const std::string& inspectorAddress);
  void Join();
  void WaitForSessionEnd();
  Json RunScript(const Json& expression);
  void SendMouseEvent(const Json& event);
  Json Ask(const std::string& method, const std::string& path, const Json& body = Json::Object());

  Display display;
  int driver = 0;
  std::string driverAddress, session;
};
