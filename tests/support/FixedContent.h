// Fixed content for tests of the app's rules, so that they don't break when writers or tuning change the real content.
// Maths, English and spelling have 46 concepts each, 0.2 years apart from age 4.0, with 30, 20 and 20 questions per
// concept. The sources are in tests/support/content.
#pragma once

#include <filesystem>

// Returns the catalogue's folder, which the first call creates. Its concepts have no lessons, but the rest is as
// shipped.
std::filesystem::path FixedContent();
