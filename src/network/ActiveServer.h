// Chooses the backend environment of a development build, which is stored in the setting "server", such as "UK-QA".
#pragma once

namespace Util {
// Sets the backend's addresses to the stored environment. Unknown names mean UK production.
void SetUrlsForActiveServer();
}  // namespace Util
