// The web pages for parents. They are all below /parents, and browsers only send their cookie there, so they can't
// interfere with the app's own calls. The addresses that the app opens redirect to these pages.
#pragma once

#include "services/Service.h"

namespace Services {

bool IsPage(const std::string& path);
Answer AnswerPage(Service& service, const Request& request);
// Never has status 200, or the app would take this page for the lesson that it has asked a storage bucket for.
Answer PageNotFound();

}  // namespace Services
