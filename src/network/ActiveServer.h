// Chooses the backend environment of a development build, which is stored in the setting "server", such as "UK-QA".
#pragma once

namespace Util {
// Sets the backend's addresses to the stored environment, and shows its name on the offline flag. Unknown names mean UK
// production. If none is stored yet, stores "LIVE".
void SetUrlsForActiveServer();
}  // namespace Util
