// The web pages for parents. They all stand below /parents, and so does their cookie: neither comes near the app's own
// calls. The addresses that the app opens lead there.
#pragma once

#include "services/Service.h"

namespace Services {

bool IsPage(const std::string& path);
Answer AnswerPage(Service& service, const Request& request);
// Never status 200: the app would take the page for the lesson that it asked a bucket for.
Answer NoSuchPage();

}  // namespace Services
