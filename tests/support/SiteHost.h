// A static file host that behaves like real ones. Its files have an old date, so browsers cache them for months without
// asking again, and it sends the home page instead of missing files. AnswerNext(…) can delay a file or cut it off.
#pragma once

#include "engine/storage/Files.h"
#include "support/backend/HttpServer.h"

class SiteHost : public HttpServer {
 public:
  explicit SiteHost(const std::filesystem::path& site = Files::ContentFolder().parent_path() / "site");

  // Uses the name localhost, because at 127.0.0.1 the app would look for the local services.
  const std::string address;

  // Serves another version of the site from now on, as after an update.
  void ReplaceSite(const std::filesystem::path& site);
};
