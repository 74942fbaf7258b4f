#include "services/FixedAnswers.h"

#include "engine/values/Json.h"

namespace Services {

// Returns four silent frames of MP3.
static std::string SilentClip() {
  std::string frame("\xff\xfb\x10\xc0", 4);
  frame.resize(104);
  return frame + frame + frame + frame;
}

std::optional<Answer> FixedAnswer(const Request& request, const Options& options) {
  const std::string address = request.method + " " + request.path;
  if (address == "GET /api/checkconnection") {
    return Answer{.body = Json::Object({{"service", serviceName}, {"folder", options.folder.string()}}).Write()};
  }
  if (address == "GET /api/forced_update") return Answer{.body = R"({"status":0,"message":null,"upgradeURL":null})"};
  if (address == "GET /prod/userlocation" || address == "GET /stage/userlocation") {
    return Answer{.body = R"({"country":"GB"})"};
  }
  // These three are for the network diagnostics.
  if (address == "POST /graphql") return Answer{.body = R"({"data":{"concept":{"questions":[]}}})"};
  if (address == "GET /network_diagnostics.txt") return Answer{200, "The content can be reached.\n", "text/plain"};
  if (address == "GET /network_diagnostics.mp3") return Answer{200, SilentClip(), "audio/mpeg"};
  return std::nullopt;
}

}  // namespace Services
