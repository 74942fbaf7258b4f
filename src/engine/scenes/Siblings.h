// Other programs of the same family. One counts as installed when it lies beside this one.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace Siblings {

bool IsInstalled(const std::string& program);
// Starts it, without a shell, and hands it a link. The link travels in the environment, which other users of the
// machine can't read. False: it does not start.
bool Open(const std::string& program, const std::string& link);
// The link that this program was opened with; empty from the second call on.
std::string TakeLink();

// A program that is open already can't start again, so the second start hands its link to the first: through a pipe in
// their data folder, where it is neither stored nor seen by other users.
void Listen(const std::filesystem::path& dataFolder);                             // empty: no longer
bool HandOver(const std::filesystem::path& dataFolder, const std::string& link);  // false: nobody listens
// Of a second start since the last call; empty when that had no link.
std::optional<std::string> TakeHandedLink();

void SetFolder(std::filesystem::path folder);  // for tests; empty: this program's own

}  // namespace Siblings
