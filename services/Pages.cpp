#include "services/Pages.h"

#include "engine/values/Json.h"

namespace Services {

// The buttons for dashboard, sign-on and terms open it.
constexpr char noSuchPage[] = R"(<!DOCTYPE html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Kelvra on this machine</title>
<body style="font: 1.2rem/1.5 sans-serif; max-width: 36rem; margin: 4rem auto; padding: 0 1rem">
<h1>This page doesn't exist here</h1>
<p>Kelvra is running with its local services. They have no dashboard, no sign-on and no other web pages.</p>
<p>Accounts and all that children do stay on this machine. No mail is sent.</p>
<h2>Setting a PIN</h2>
<p>A PIN opens the locked parts of the grown-ups' area. Type this in Kelvra's folder, with the address that you signed
up with. It asks for four digits.</p>
<pre>./run --pin EMAIL</pre>
<p>If Kelvra is installed:</p>
<pre>kelvramaths --pin EMAIL</pre>
<h2>A forgotten password</h2>
<p>Type the same with <code>--password</code> in place of <code>--pin</code>. It asks for the new password.</p>
</body>
</html>
)";

// Four frames of MP3 without a sound.
static std::string SilentClip() {
  std::string frame("\xff\xfb\x10\xc0", 4);
  frame.resize(104);
  return frame + frame + frame + frame;
}

Answer AnswerOtherAddress(const Request& request, const Options& options) {
  const std::string address = request.method + " " + request.path;
  if (address == "GET /api/checkconnection") {
    return {.body = Json::Object({{"service", serviceName}, {"folder", options.folder.string()}}).Write()};
  }
  if (address == "GET /api/forced_update") return {.body = R"({"status":0,"message":null,"upgradeURL":null})"};
  if (address == "GET /prod/userlocation" || address == "GET /stage/userlocation") {
    return {.body = R"({"country":"GB"})"};
  }
  // These three are for the network diagnostics.
  if (address == "POST /graphql") return {.body = R"({"data":{"concept":{"questions":[]}}})"};
  if (address == "GET /network_diagnostics.txt") return {200, "The content can be reached.\n", "text/plain"};
  if (address == "GET /network_diagnostics.mp3") return {200, SilentClip(), "audio/mpeg"};
  // Never 200: the app would take the page for the lesson that it asked a bucket for.
  return {404, noSuchPage, "text/html; charset=utf-8"};
}

}  // namespace Services
