#include <gtest/gtest.h>

#include "concepts/ConceptAudio.h"

// A key consists of the voice's country, letters and digits that are computed from the sentence, and the product. The
// formula is arbitrary, but mustn't change, because these clips have already been recorded.
TEST(ConceptAudio, KeysMatchTheRecordedClips) {
  constexpr std::nullopt_t nothingToSay = std::nullopt;
  const std::pair<const char*, std::optional<std::string>> cases[] = {
      {"abc", "eng_102Aab294_1"},    {"abcd", "eng_136BAbc394_1"},
      {"12", "eng_88bo99_1"},        {"3 × 4 means 3 groups of 4.", "eng_708Z2GNjMH9Lh6mdWfqntor2108_1"},
      {"a🐱", "eng_111krB111823_1"},                          // an emoji counts as two UTF-16 code units
      {" ", nothingToSay},           {"é?!", nothingToSay}};  // only letters without accents count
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

// The first two digits of a lesson's ID stand for its curriculum.
TEST(ConceptAudio, VoiceDependsOnTheCurriculum) {
  const struct {
    const char* curriculum;
    int lessonId;
    const char* voice;
  } cases[] = {{"British", 5030, "eng"},
               {"American", 8901, "usa"},
               {"American, but recorded with a British voice", 8801, "eng"},
               {"Colombian", 9501, "esp"},
               {"Brazilian", 4101, "br"},
               {"Australian, which has no voice of its own", 7701, "eng"}};
  for (const auto& [curriculum, lessonId, voice] : cases)
    EXPECT_EQ(ConceptAudio::GetCountry(lessonId), voice) << curriculum;
}
