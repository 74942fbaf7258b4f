#include <gtest/gtest.h>

#include "concepts/ConceptAudio.h"

TEST(ConceptAudio, KeysMatchTheRecordedClips) {
  const std::pair<const char*, std::optional<std::string>> cases[] = {
      {"abc", "eng_102Aab294_1"},
      {"abcd", "eng_136BAbc394_1"},
      {"12", "eng_88bo99_1"},
      {"3 × 4 means 3 groups of 4.", "eng_708Z2GNjMH9Lh6mdWfqntor2108_1"},
      {"a🐱", "eng_111krB111823_1"},  // an emoji counts as two UTF-16 code units
      {" ", {}},
      {"é?!", {}}};
  for (const auto& [sentence, key] : cases)
    EXPECT_EQ(ConceptAudio::AudioKeyForProduct(sentence, "eng", /*productId=*/1), key) << sentence;
}

TEST(ConceptAudio, TextIsSplitIntoPlainLinesAndSounds) {
  const std::pair<const char*, std::vector<std::string>> cases[] = {
      {"A <b>  bold</b> word\n<audio src=\"Audio/Clap\" />", {"A bold word", "@Audio/Clap"}},
      {"One<audio src=\"a\" />two <audio src=\"b\" />", {"One", "@a", "two", "@b"}},
      {"3 < 5 and 7 > 2", {"3 < 5 and 7 > 2"}},
      {"<b></b>\n ", {}}};
  for (const auto& [text, parts] : cases) EXPECT_EQ(ConceptAudio::ProcessValue(text), parts) << text;
}

TEST(ConceptAudio, VoiceDependsOnTheCurriculum) {
  const std::pair<int, const char*> cases[] = {{5030, "eng"}, {8801, "eng"}, {8901, "usa"},
                                               {9501, "esp"}, {4101, "br"},  {7701, "eng"}};
  for (const auto& [id, country] : cases) EXPECT_EQ(ConceptAudio::GetCountry(id), country) << id;
}
