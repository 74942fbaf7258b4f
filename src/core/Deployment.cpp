#include "core/Deployment.h"

#include <cstdlib>
#include <stdexcept>

#include "engine/storage/Files.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/Log.h"
#include "engine/values/Pattern.h"

std::filesystem::path Deployment::File() {
  const char* home = std::getenv("HOME");
  std::filesystem::path configFolder = std::filesystem::path(home ? home : ".") / ".config";
  const char* chosenFolder = std::getenv("XDG_CONFIG_HOME");
  if (chosenFolder && *chosenFolder) configFolder = chosenFolder;
  return configFolder / "kelvra" / "deployment.json";
}

// Changes the document in place, because JSON objects are shared.
static void ReplaceHost(Json deployment, const Json& oldHost, const std::string& newHost) {
  for (const auto& [name, value] : deployment.Members()) {
    const bool mayHaveHosts = value.IsObject() && name != "remoteConfiguration";
    if (mayHaveHosts) ReplaceHost(value, oldHost, newHost);
    if (value == oldHost) deployment.Set(name, newHost);
  }
}

Deployment Deployment::WithDefaultHost(const char* address) const {
  const bool hasAddress = address && *address;
  const bool hasBackend = production.api != nowhere;
  if (!hasAddress || hasBackend) return *this;
  const Json hosts = ToJson(*this);
  ReplaceHost(hosts, nowhere, address);
  return FromJson<Deployment>(hosts);
}

// Uses this address for all speech buckets that aren't set. `run` sets LOCAL_SPEECH if some clips haven't been made
// yet, and the app doesn't need the local services for anything else.
static Deployment WithDefaultSpeechBucket(Deployment deployment, const char* address) {
  if (!address) return deployment;
  const std::string unset = Deployment().speechBucket;
  for (auto bucket : {&Deployment::speechBucket, &Deployment::spellingSpeechBucket, &Deployment::conceptSpeechBucket})
    if (deployment.*bucket == unset) deployment.*bucket = address;
  return deployment;
}

// Doesn't throw if the file is invalid, because the app has to open before it can show what is wrong. ChooseDataFolder
// then keeps it away from stored data.
static Deployment ReadOrDefault(const std::filesystem::path& file) {
  try {
    return Deployment::Read(file);
  } catch (const std::exception& error) {
    Log::Error("Nothing can be saved without a valid {}. {}", file.string(), error.what());
    return {};
  }
}

Deployment& Deployment::Get() {
  static Deployment deployment = [] {
    const Deployment fromFile = ReadOrDefault(File());
    const Deployment withServices = fromFile.WithDefaultHost(std::getenv("LOCAL_SERVICES"));
    return WithDefaultSpeechBucket(withServices, std::getenv("LOCAL_SPEECH"));
  }();
  return deployment;
}

static void ThrowUnlessValid(bool isValid, const char* fault) {
  if (!isValid) throw std::runtime_error(std::string("The deployment file can't be used: ") + fault);
}

static bool IsHexString(const std::string& text, size_t length) {
  return text.size() == length && text.find_first_not_of("0123456789abcdef") == std::string::npos;
}

// A host that contains usDomain would switch the app to the US region.
static void ThrowIfUkHostContainsUsDomain(const Deployment& deployment) {
  for (const Deployment::Backend* uk : {&deployment.dev, &deployment.staging, &deployment.qa, &deployment.production}) {
    for (const std::string* host : {&uk->api, &uk->graphQL, &uk->parents, &uk->students, &uk->schools}) {
      ThrowUnlessValid(host->find(deployment.usDomain) == std::string::npos, "a UK host contains usDomain");
    }
  }
}

static void DropInsecurePages(Deployment& deployment) {
  auto isInsecure = [](const std::string& page) { return !Deployment::IsSecureOrigin(page); };
  const size_t ignoredPages = std::erase_if(deployment.embeddingPages, isInsecure);
  if (ignoredPages == 0) return;
  Log::Error(
      "Ignoring an entry of embeddingPages in the deployment file: it must be an origin, such as "
      "https://school.example");
}

Deployment Deployment::Read(const std::filesystem::path& file) {
  const auto text = Files::Read(file);
  ThrowUnlessValid(text.has_value(), text ? "" : text.error().c_str());
  Deployment deployment = FromJson<Deployment>(Json::Parse(*text));

  ThrowUnlessValid(IsHexString(deployment.encryptionKey, 32), "encryptionKey must be 32 hexadecimal digits");
  ThrowUnlessValid(IsHexString(deployment.encryptionIV, 16), "encryptionIV must be 16 hexadecimal digits");
  ThrowUnlessValid(!deployment.usDomain.empty(), "usDomain is empty");
  ThrowUnlessValid(deployment.ukDomain.find(deployment.usDomain) == std::string::npos, "ukDomain contains usDomain");
  ThrowIfUkHostContainsUsDomain(deployment);
  DropInsecurePages(deployment);
  return deployment;
}

bool Deployment::IsSecureOrigin(const std::string& text) {
  static const Pattern origin(R"(^(https://[a-z0-9.-]+|http://(127\.0\.0\.1|localhost))(:\d+)?$)",
                              Pattern::DollarAtEndOnly);
  return origin.IsFoundIn(text);
}

// Only allows a port after the address. Otherwise, "http://127.0.0.1:1@another.example" would lead to another machine.
static bool IsLocalService(const std::string& host) {
  constexpr std::string_view thisMachine = "http://127.0.0.1:";
  return host.starts_with(thisMachine) && host.find_first_not_of("0123456789", thisMachine.size()) == host.npos;
}

std::string Deployment::Address(const std::string& host, std::string_view path) {
  const bool hasScheme = IsLocalService(host) || host.starts_with("https://");
  return std::string(hasScheme ? "" : "https://").append(host).append(path);
}
