#include "engine/text/LineBreaks.h"

#include <unicode/ubrk.h>
#include <unicode/uscript.h>
#include <unicode/utf16.h>

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <string>

namespace {

using Breaker = std::unique_ptr<UBreakIterator, decltype(&ubrk_close)>;

Breaker OpenRules(UBreakIteratorType kind, const char* language) {
  UErrorCode error = U_ZERO_ERROR;
  UBreakIterator* made = ubrk_open(kind, language, nullptr, 0, &error);
  return {U_FAILURE(error) ? nullptr : made, ubrk_close};
}

// The text in UTF-16 units, as ICU counts them.
struct Units {
  std::u16string units;
  std::vector<size_t> characterOf;  // for each unit

  void Read(std::u32string_view text) {
    units.clear();
    characterOf.clear();
    for (size_t i = 0; i < text.size(); i++) {
      const char32_t c = text[i];
      const bool isOneUnit = U_IS_BMP(c);
      if (isOneUnit) {
        units.push_back(char16_t(c));
      } else {
        units.push_back(U16_LEAD(c));
        units.push_back(U16_TRAIL(c));
      }
      characterOf.resize(units.size(), i);
    }
  }

  // Splits the text by these rules, and calls `onPiece` with the position of each piece's last character.
  void Split(UBreakIterator* rules, const auto& onPiece) const {
    UErrorCode error = U_ZERO_ERROR;
    ubrk_setText(rules, units.data(), int32_t(units.size()), &error);
    if (U_FAILURE(error)) return;
    for (int32_t end = ubrk_next(rules); end != UBRK_DONE; end = ubrk_next(rules)) {
      onPiece(characterOf[size_t(end) - 1]);
    }
  }
};

bool IsChinese(char32_t c) { return uscript_hasScript(UChar32(c), USCRIPT_HAN); }

// Returns rules for finding the words in Chinese text, which has no spaces. Its lines may end between any two
// characters, but for children who are learning to read, we only break them between words. Returns null if ICU has no
// dictionary.
UBreakIterator* ChineseWords() {
  static const Breaker words = [] {
    Breaker rules = OpenRules(UBRK_WORD, "zh");
    Units sample;
    sample.Read(U"星星奖章");
    int count = 0;
    if (rules) sample.Split(rules.get(), [&](size_t) { ++count; });
    const bool hasDictionary = count == 2;  // 星星 and 奖章
    return hasDictionary ? std::move(rules) : Breaker(nullptr, ubrk_close);
  }();
  return words.get();
}

// Particles that belong to the word before them.
constexpr std::u32string_view endings = U"了的着们吗吧呢";

// Everyday words that aren't in ICU's dictionary.
constexpr std::u32string_view furtherWords[] = {U"口诀",   U"账号",   U"联网",   U"天数",   U"圆圈",  U"小鸟",
                                                U"上传",   U"页面",   U"点唱机", U"班级码", U"PIN码", U"用户名",
                                                U"浏览器", U"新鲜事", U"主屏幕", U"程序坞"};

// Returns true if a line mustn't end between the character `i` and the Chinese one after it.
bool StaysWithNext(std::u32string_view text, size_t i, const std::vector<bool>& endsWord) {
  if (!IsChinese(text[i + 1])) return false;
  const bool isInWord = !endsWord[i] && IsChinese(text[i]);
  const bool isNumberOfThings = text[i] >= '0' && text[i] <= '9';  // as in "3月" and "5天"
  const bool isBeforeEnding = endsWord[i + 1] && endings.contains(text[i + 1]);
  return isInWord || isNumberOfThings || isBeforeEnding;
}

void KeepChineseWordsTogether(const Units& units, std::u32string_view text, std::vector<LineBreak>& breaks) {
  if (std::ranges::none_of(text, IsChinese) || !ChineseWords()) return;
  std::vector<bool> endsWord(text.size());
  units.Split(ChineseWords(), [&](size_t last) { endsWord[last] = true; });
  for (size_t i = 0; i + 1 < text.size(); i++) {
    if (breaks[i] == LineBreak::Allowed && StaysWithNext(text, i, endsWord)) breaks[i] = LineBreak::No;
  }

  for (std::u32string_view word : furtherWords) {
    for (size_t start = text.find(word); start != text.npos; start = text.find(word, start + word.size())) {
      std::fill_n(&breaks[start], word.size() - 1, LineBreak::No);
    }
  }
}

}  // namespace

std::vector<LineBreak> FindLineBreaks(std::u32string_view text) {
  static const Breaker rules = OpenRules(UBRK_LINE, "");
  if (!rules) throw std::runtime_error("The line-breaking rules are missing");
  static Units units;
  units.Read(text);

  std::vector<LineBreak> breaks(text.size(), LineBreak::No);
  units.Split(rules.get(), [&](size_t last) {
    const bool isForced = ubrk_getRuleStatus(rules.get()) >= UBRK_LINE_HARD;
    breaks[last] = isForced ? LineBreak::Forced : LineBreak::Allowed;
  });
  KeepChineseWordsTogether(units, text, breaks);
  return breaks;
}
