#include "core/EmbeddingPages.h"

#include "core/Deployment.h"
#include "engine/storage/Files.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/Log.h"
#include "engine/values/Pattern.h"

// As browsers write it: no path, and no stroke at the end.
bool EmbeddingPages::IsOrigin(const std::string& text) {
  static const Pattern origin(R"(^(https://[a-z0-9.-]+|http://(127\.0\.0\.1|localhost))(:\d+)?$)",
                              Pattern::DollarAtEndOnly);
  return origin.Matches(text);
}

static std::vector<std::string> ReadEmbeddingPages() {
  const auto text = Files::Read(Deployment::File());
  if (!text) return {};
  std::vector<std::string> pages;
  for (const Json& page : Json::Parse(*text)["embeddingPages"].Items()) {
    if (EmbeddingPages::IsOrigin(page.As<std::string>())) pages.push_back(page.As<std::string>());
    else Log::Error("Of the deployment's embeddingPages, one is no origin such as https://school.example");
  }
  return pages;
}

std::vector<std::string>& EmbeddingPages::Get() {
  static std::vector<std::string> pages = ReadEmbeddingPages();
  return pages;
}
