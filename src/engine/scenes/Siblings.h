// Other programs of the same family. A program counts as installed if it's in the same folder as this one.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace Siblings {

bool IsInstalled(const std::string& program);
// Starts a program, without using a shell, and passes it a link in an environment variable, which other users of the
// machine can't read. Returns false if the program doesn't start.
bool Open(const std::string& program, const std::string& link);
// Returns the link that this program was opened with. From the second call on, returns an empty string.
std::string TakeLaunchLink();

// A program can't run twice at the same time, so the second launch passes its link to the first, through a named pipe
// in their data folder. That way, the link is neither stored nor visible to other users.
void Listen(const std::filesystem::path& dataFolder);
void StopListening();
// Returns false if no program is listening.
bool SendLinkToRunningApp(const std::filesystem::path& dataFolder, const std::string& link);
// Returns the link of a second launch, if there has been one since the last call; empty if that launch had no link.
std::optional<std::string> TakeLinkFromSecondLaunch();

void OverrideProgramFolder(std::filesystem::path folder);  // for tests; empty: this program's own folder

}  // namespace Siblings
