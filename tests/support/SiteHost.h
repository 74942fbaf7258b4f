// A host of plain files, with the manners of real ones: its files are old, so browsers keep them for months without
// asking again, and for a missing one it sends its first page. With AnswerNext(…), a file comes late or breaks off.
#pragma once

#include "engine/storage/Files.h"
#include "support/backend/HttpServer.h"

class SiteHost : public HttpServer {
 public:
  explicit SiteHost(const std::filesystem::path& site = Files::ContentFolder().parent_path() / "site");

  // Under the name localhost. 127.0.0.1 is where the app looks for the local services.
  const std::string address;

  // From now on, as after an update.
  void Serve(const std::filesystem::path& site);
};
