// The environment that a development build talks to: the stored setting "server", "UK-QA" for example.
#pragma once

namespace Util {
// Points the backend's addresses to it. An unknown name means UK production.
void SetUrlsForActiveServer();
}  // namespace Util
