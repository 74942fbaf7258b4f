// Plays rows of one style code on the real question screen, using the style's player. Tests run once for each code, and
// have it in their names: --gtest_filter='*/clock'.
#pragma once

#include <set>

#include "app/SampleRows.h"
#include "exercise/ExerciseFixture.h"
#include "questionstyles/StylePlayer.h"

class RowFixture : public ExerciseFixture, public testing::WithParamInterface<std::string> {
 protected:
  struct Way {
    StylePlayer::Hands hands = StylePlayer::Hands::Finger;
    std::string pictures;  // prefix for the names of pictures, or empty to take none
  };

  const std::string& Code() const { return GetParam(); }
  void SignInTo(const std::string& productName);

  // Answers each row first with a mistake and then correctly, and fails if it's marked in any other way. Also fails if
  // the app lacks a picture or a clip.
  void PlayRows(const std::vector<Question>& rows, const Way& way);
  // Opens the rows with one more question at the end, so that the screen stays open.
  void Open(std::vector<Question> rows);

 private:
  std::set<std::string> shippedClips;

  int PlayOpenRows(const std::vector<Question>& rows, const Way& way);
  void PlayRow(const Question& row, const Way& way);
  std::string MarksOf(int index) const;
  void CheckPictures(const Question& row);
  void WaitUntil(const std::function<bool()>& condition);
};

std::vector<std::string> AllStyleCodes();
std::string NameOfCode(const testing::TestParamInfo<std::string>& code);
#define FOR_EVERY_STYLE_CODE(Suite) INSTANTIATE_TEST_SUITE_P(, Suite, testing::ValuesIn(AllStyleCodes()), NameOfCode);
