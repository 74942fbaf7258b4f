#include "services/FixedAnswers.h"

#include "engine/values/Json.h"

namespace Services {

// Returns four silent frames of MP3.
static std::string SilentClip() {
  constexpr char header[] = "\xff\xfb\x10\xc0";        // MPEG-1 layer 3, 32 kbit/s, 44.1 kHz, mono
  constexpr size_t frameSize = 144 * 32'000 / 44'100;  // in bytes, as the format defines it
  std::string frame = header;
  frame.resize(frameSize);  // zeros are silence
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
