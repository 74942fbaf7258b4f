// Web pages that may show the app inside themselves and direct it: they sign users in, and are told names and tokens.
// The deployment file lists them by their origins, "embeddingPages": ["https://school.example"]. Nobody else is heard.
#pragma once

#include <string>
#include <vector>

namespace EmbeddingPages {

std::vector<std::string>& Get();  // read at the first use; none by default
bool IsOrigin(const std::string& text);

}  // namespace EmbeddingPages
