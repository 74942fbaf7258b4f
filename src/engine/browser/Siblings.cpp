// The other products are pages on the same site. They pass links through their shared storage, never in an address.
#include "engine/scenes/Siblings.h"

#include "engine/browser/Page.h"

bool Siblings::IsInstalled(const std::string& program) { return HasSiblingApp(program.c_str()); }

bool Siblings::Open(const std::string& program, const std::string& link) {
  return IsInstalled(program) && OpenSiblingApp(program.c_str(), link.c_str());
}

std::string Siblings::TakeLaunchLink() { return CopyAndFree(TakeLinkFromLaunch()); }

// Not needed here, because page.js does it: a second tab passes its link to the first one, and says that the app is
// already open.
void Siblings::Listen(const std::filesystem::path&) {}
void Siblings::StopListening() {}
bool Siblings::SendLinkToRunningApp(const std::filesystem::path&, const std::string&) { return false; }

std::optional<std::string> Siblings::TakeLinkFromSecondLaunch() {
  char* link = TakeLinkFromOtherTab();
  return link ? std::optional(CopyAndFree(link)) : std::nullopt;
}

void Siblings::OverrideProgramFolder(std::filesystem::path) {}
