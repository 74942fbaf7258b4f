// Rows of one style code on the real question screen, played by the style's player. A test of it runs once for each
// code, and carries it in its name: --gtest_filter='*/clock'.
#pragma once

#include <set>

#include "app/SampleRows.h"
#include "exercise/ExerciseFixture.h"
#include "questionstyles/StylePlayer.h"

class RowFixture : public ExerciseFixture, public testing::WithParamInterface<std::string> {
 protected:
  struct Way {
    StylePlayer::Hands hands = StylePlayer::Hands::Finger;
    std::string pictures;  // how their names begin; empty: none are kept
  };

  const std::string& Code() const { return GetParam(); }
  void SignInTo(const std::string& productName);

  // Each with a mistake and then the right answer, which must be its only two marks. Fails too for a picture or a clip
  // that the app does not have.
  void PlayRows(const std::vector<Question>& rows, const Way& way);
  // With another question behind them, so that the screen stays.
  void Open(std::vector<Question> rows);

 private:
  std::set<std::string> shippedClips;

  void PlayRow(const Question& row, const Way& way);
  void CheckPictures(const Question& row);
  void WaitUntil(const std::function<bool()>& isSo);
};

std::vector<std::string> AllStyleCodes();
std::string NameOfCode(const testing::TestParamInfo<std::string>& code);
#define FOR_EVERY_STYLE_CODE(Suite) INSTANTIATE_TEST_SUITE_P(, Suite, testing::ValuesIn(AllStyleCodes()), NameOfCode);
