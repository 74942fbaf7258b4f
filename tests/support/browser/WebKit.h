// Safari's engine as a browser of tests, for what it does otherwise than Chromium: WebKitGTK, in a window that nobody
// sees. A finger is a mouse there. Of Browser's commands it knows those with which a page is opened, asked, clicked on
// and pictured; the others do nothing.
//
//   AppInBrowser app(std::make_unique<WebKit>());
//   app.Open("tables");
#pragma once

#include "support/browser/Browser.h"
#include "support/browser/Display.h"

class WebKit : public Browser {
 public:
  WebKit();
  ~WebKit() override;

  Json Send(const std::string& method, const Json& parameters = Json::Object()) override;

  // Ends the process that holds the databases, as an iPad does. The pages live on.
  void EndDatabases();

 private:
  void Join();
  Json Ask(const std::string& method, const std::string& path, const Json& body = Json::Object());

  Display display;
  int driver = 0;
  std::string driverAddress, session;
};
