#include "core/BuildSettings.h"

#include "core/Constants.h"
#include "engine/storage/Files.h"
#include "engine/values/JsonRecords.h"

BuildSettings* BuildSettings::Shared::operator->() const {
  static BuildSettings settings;
  return &settings;
}

BuildSettings::BuildSettings() { UseBackend(Constants::production()); }

void BuildSettings::UseBackend(const Constants::Addresses& addresses) {
  internetConnectivityUrl = addresses.connectivityUrl;
  baseUrl = addresses.url;
  graphQLUrl = addresses.graphQLUrl;
  ssoUrl = addresses.ssoUrl;
  studentSsoUrl = addresses.studentSsoUrl;
  authSsoUrl = addresses.authSsoUrl;
}

BuildSettings BuildSettings::Read(const std::filesystem::path& file) {
  const auto text = Files::Read(file);
  if (!text) throw std::runtime_error("No build settings: " + text.error());

  const Json json = Json::Parse(*text);
  for (const auto& [name, value] : json.Members()) {
    bool isKnown = false;
    VisitMembers<BuildSettings>([&](const char* member, auto) { isKnown |= name == member; });
    if (!isKnown) throw std::runtime_error(file.string() + ": there is no build setting " + name);
  }
  return FromJson<BuildSettings>(json);
}
