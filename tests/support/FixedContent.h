// Content for the tests of rules, so that they hold whatever writers and tuning change: in maths, english and spelling
// 46 concepts, 0.2 years apart from 4.0 on, with 30, 20 and 20 questions. Its sources stand in tests/support/content.
#pragma once

#include <filesystem>

// The folder of a catalogue, made at the first call. Its concepts have no lessons; all else in it is the shipped one.
std::filesystem::path FixedContent();
