#define PCRE2_CODE_UNIT_WIDTH 8
#include "engine/values/Pattern.h"

#include <pcre2.h>

#include <unordered_map>

#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "engine/values/Numbers.h"

struct CompiledPattern {
  std::unique_ptr<pcre2_code, decltype(&pcre2_code_free)> code{nullptr, pcre2_code_free};
  uint32_t groups = 0;  // not counting group 0, the whole match

  std::optional<uint32_t> GroupNumber(const std::string& name) const {
    if (auto number = ParseInt64(name)) {
      return *number >= 0 && *number <= groups ? std::optional<uint32_t>(*number) : std::nullopt;
    }
    int number = pcre2_substring_number_from_name(code.get(), PCRE2_SPTR(name.c_str()));
    return number > 0 ? std::optional<uint32_t>(number) : std::nullopt;
  }
};

namespace {

// Stops a search after about ten milliseconds, because an expression that needs longer would hardly ever finish.
constexpr uint32_t patternMatchLimit = 1'000'000;

std::shared_ptr<const CompiledPattern> CompilePattern(std::string_view expression, int options) {
  static auto* context = [] {
    auto* context = pcre2_compile_context_create(nullptr);
    pcre2_set_newline(context, PCRE2_NEWLINE_LF);
    return context;
  }();
  uint32_t flags = PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF;
  if (options & Pattern::IgnoreCase) flags |= PCRE2_CASELESS;
  if (options & Pattern::DollarAtEndOnly) flags |= PCRE2_DOLLAR_ENDONLY;

  int error = 0;
  size_t place = 0;
  auto compiled = std::make_shared<CompiledPattern>();
  compiled->code.reset(pcre2_compile(PCRE2_SPTR(expression.data()), expression.size(), flags, &error, &place, context));
  if (compiled->code) {
    pcre2_pattern_info(compiled->code.get(), PCRE2_INFO_CAPTURECOUNT, &compiled->groups);
  } else {
    char reason[200] = "";
    pcre2_get_error_message(error, reinterpret_cast<PCRE2_UCHAR*>(reason), sizeof reason);
    Log::Warning("The pattern \"{}\" has an error at {}: {}", expression, place, reason);
  }
  return compiled;
}

std::shared_ptr<const CompiledPattern> GetCachedPattern(std::string_view expression, int options) {
  static auto* kept = new std::unordered_map<std::string, std::shared_ptr<const CompiledPattern>>;
  std::string key = char('0' + options) + std::string(expression);
  auto found = kept->find(key);
  if (found != kept->end()) return found->second;
  // Limit the cache. It would grow for ever, because expressions are also made from words in the content.
  if (kept->size() >= 2000) kept->clear();
  return (*kept)[key] = CompilePattern(expression, options);
}

// Iterates over the matches in a string.
class PatternSearch {
 public:
  PatternSearch(const CompiledPattern& pattern, std::string_view text, int from = 0)
      : pattern(pattern), text(text.data() ? text : ""), next(Chars::IndexToByteOffset(text, from)) {}

  bool Next() {
    if (!pattern.code || next > text.size()) return false;
    static auto* context = [] {
      auto* context = pcre2_match_context_create(nullptr);
      pcre2_set_match_limit(context, patternMatchLimit);
      return context;
    }();
    if (!data) data.reset(pcre2_match_data_create_from_pattern(pattern.code.get(), nullptr));
    int result = pcre2_match(pattern.code.get(), PCRE2_SPTR(text.data()), text.size(), next, 0, data.get(), context);
    if (result <= 0) return false;
    // Step past an empty match, otherwise it would be found again for ever.
    next = End();
    if (Begin() >= End()) next = next < text.size() ? next + BytesOfNextChar() : text.size() + 1;
    return true;
  }

  size_t Begin(size_t group = 0) const { return pcre2_get_ovector_pointer(data.get())[group * 2]; }
  size_t End(size_t group = 0) const { return pcre2_get_ovector_pointer(data.get())[group * 2 + 1]; }
  std::string_view Text(size_t group = 0) const {
    if (Begin(group) == PCRE2_UNSET || End(group) < Begin(group)) return "";
    return text.substr(Begin(group), End(group) - Begin(group));
  }

  Pattern::Match Match() {
    Pattern::Match match;
    for (size_t i = 0; i <= pattern.groups; ++i) {
      bool found = Begin(i) != PCRE2_UNSET;
      std::string_view part = Text(i);
      match.groups.push_back({std::string(part), found ? Place(Begin(i)) : -1, Chars::Length(part)});
    }
    static_cast<Pattern::Group&>(match) = match.groups[0];
    return match;
  }

 private:
  size_t BytesOfNextChar() const { return Chars::IndexToByteOffset(text.substr(next), 1); }

  // Converts a byte offset to a character position. Continues counting from the previous call where possible.
  int Place(size_t byte) {
    if (byte < countedBytes) countedBytes = countedPlaces = 0;
    countedPlaces += Chars::ByteOffsetToIndex(text.substr(countedBytes), byte - countedBytes);
    countedBytes = byte;
    return countedPlaces;
  }

  const CompiledPattern& pattern;
  std::string_view text;
  size_t next, countedBytes = 0;
  int countedPlaces = 0;
  std::unique_ptr<pcre2_match_data, decltype(&pcre2_match_data_free)> data{nullptr, pcre2_match_data_free};
};

std::string FillInGroups(std::string_view replacement, const CompiledPattern& pattern, const PatternSearch& match) {
  std::string filled;
  for (size_t i = 0; i < replacement.size();) {
    size_t end = i + 1;
    std::string name;
    if (replacement.substr(i).starts_with("${")) {
      end = std::min(replacement.find('}', i), replacement.size() - 1) + 1;
      name = replacement.substr(i + 2, end - i - 3);
    } else if (replacement[i] == '$') {
      while (end < replacement.size() && replacement[end] >= '0' && replacement[end] <= '9') ++end;
      name = replacement.substr(i + 1, end - i - 1);
    }
    auto group = name.empty() ? std::nullopt : pattern.GroupNumber(name);
    if (!group) end = i + 1;
    filled += group ? match.Text(*group) : replacement.substr(i, 1);
    i = end;
  }
  return filled;
}

template <class Fill>
std::string ReplaceMatches(const CompiledPattern& pattern, std::string_view text, const Fill& fill) {
  std::string result;
  size_t done = 0;
  for (PatternSearch search(pattern, text); search.Next();) {
    if (search.Begin() < done) continue;
    result += text.substr(done, search.Begin() - done);
    result += fill(search);
    done = std::max(search.Begin(), search.End());
  }
  return result += text.substr(done);
}

}  // namespace

Pattern::Pattern(std::string_view expression, int options) : compiled(GetCachedPattern(expression, options)) {}

bool Pattern::IsFoundIn(std::string_view text) const { return PatternSearch(*compiled, text).Next(); }

std::optional<Pattern::Match> Pattern::Find(std::string_view text, int from) const {
  PatternSearch search(*compiled, text, from);
  if (!search.Next()) return {};
  return search.Match();
}

std::vector<Pattern::Match> Pattern::FindAll(std::string_view text) const {
  std::vector<Match> matches;
  for (PatternSearch search(*compiled, text); search.Next();) matches.push_back(search.Match());
  return matches;
}

std::string Pattern::Replace(std::string_view text, std::string_view replacement) const {
  return ReplaceMatches(*compiled, text,
                        [&](PatternSearch& search) { return FillInGroups(replacement, *compiled, search); });
}

std::string Pattern::Replace(std::string_view text, const std::function<std::string(const Match&)>& replacement) const {
  return ReplaceMatches(*compiled, text, [&](PatternSearch& search) { return replacement(search.Match()); });
}

std::vector<std::string> Pattern::Split(std::string_view text) const {
  std::vector<std::string> parts;
  size_t done = 0;
  for (PatternSearch search(*compiled, text); search.Next();) {
    if (search.Begin() < done) continue;
    parts.emplace_back(text.substr(done, search.Begin() - done));
    done = search.End();
  }
  parts.emplace_back(text.substr(done));
  return parts;
}

std::string Pattern::Escape(std::string_view text) {
  std::string escaped;
  for (char c : text) {
    if (std::string_view("\\^$.|?*+()[]{}#").contains(c)) escaped += '\\';
    escaped += c;
  }
  return escaped;
}
