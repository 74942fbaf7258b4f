#include "support/SiteHost.h"

#include "services/Site.h"

SiteHost::SiteHost(const std::filesystem::path& site)
    : address("http://localhost" + Address().substr(Address().rfind(':'))) {
  ReplaceSite(site);
}

void SiteHost::ReplaceSite(const std::filesystem::path& site) {
  On("GET", "/", [site](const HttpRequest& request) {
    auto file = Services::AnswerFile({.method = "GET", .path = request.path}, {.site = site});
    if (!file) file = Services::AnswerFile({.method = "GET", .path = "/"}, {.site = site});
    if (!file) return HttpAnswer{.status = 404};

    return HttpAnswer{
        .body = file->body,
        .headers = {{"Content-Type", file->contentType}, {"Last-Modified", "Wed, 01 Jan 2020 00:00:00 GMT"}}};
  });
}
