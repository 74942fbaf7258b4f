// Other programs of the same family. One counts as installed when it lies beside this one.
#pragma once

#include <filesystem>
#include <string>

namespace Siblings {

bool IsInstalled(const std::string& program);
// Starts it, without a shell, and hands it a link. The link travels in the environment, which other users of the
// machine can't read. False: it does not start.
bool Open(const std::string& program, const std::string& link);
// The link that this program was opened with; empty from the second call on.
std::string TakeLink();

void SetFolder(std::filesystem::path folder);  // for tests; empty: this program's own

}  // namespace Siblings
