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
    if (const std::optional<int64_t> number = ParseInt64(name)) {
      const bool exists = *number >= 0 && *number <= groups;
      return exists ? std::optional<uint32_t>(*number) : std::nullopt;
    }
    const int number = pcre2_substring_number_from_name(code.get(), PCRE2_SPTR(name.c_str()));
    const bool exists = number > 0;
    return exists ? std::optional<uint32_t>(number) : std::nullopt;
  }
};

namespace {

// Stops a search after about ten milliseconds, because an expression that needs longer would hardly ever finish.
constexpr uint32_t patternMatchLimit = 1'000'000;

pcre2_compile_context* GetCompileContext() {
  static auto* context = [] {
    auto* context = pcre2_compile_context_create(nullptr);
    pcre2_set_newline(context, PCRE2_NEWLINE_LF);
    return context;
  }();
  return context;
}

std::string PatternErrorText(int error) {
  char text[200] = "";
  pcre2_get_error_message(error, reinterpret_cast<PCRE2_UCHAR*>(text), sizeof text);
  return text;
}

std::shared_ptr<const CompiledPattern> CompilePattern(std::string_view expression, int options) {
  uint32_t flags = PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF;
  if (options & Pattern::IgnoreCase) flags |= PCRE2_CASELESS;
  if (options & Pattern::DollarAtEndOnly) flags |= PCRE2_DOLLAR_ENDONLY;

  int error = 0;
  size_t offset = 0;
  auto compiled = std::make_shared<CompiledPattern>();
  compiled->code.reset(
      pcre2_compile(PCRE2_SPTR(expression.data()), expression.size(), flags, &error, &offset, GetCompileContext()));
  if (compiled->code) pcre2_pattern_info(compiled->code.get(), PCRE2_INFO_CAPTURECOUNT, &compiled->groups);
  else Log::Warning("The pattern \"{}\" has an error at {}: {}", expression, offset, PatternErrorText(error));
  return compiled;
}

std::shared_ptr<const CompiledPattern> GetCachedPattern(std::string_view expression, int options) {
  static auto* cache = new std::unordered_map<std::string, std::shared_ptr<const CompiledPattern>>;
  const std::string key = char('0' + options) + std::string(expression);
  const auto found = cache->find(key);
  if (found != cache->end()) return found->second;

  // Limit the cache. It would grow for ever, because expressions are also made from words in the content.
  constexpr size_t maxCachedPatterns = 2000;
  if (cache->size() >= maxCachedPatterns) cache->clear();
  return (*cache)[key] = CompilePattern(expression, options);
}

pcre2_match_context* GetMatchContext() {
  static auto* context = [] {
    auto* context = pcre2_match_context_create(nullptr);
    pcre2_set_match_limit(context, patternMatchLimit);
    return context;
  }();
  return context;
}

// Iterates over the matches in a string.
class PatternSearch {
 public:
  PatternSearch(const CompiledPattern& pattern, std::string_view text, int from = 0)
      : pattern(pattern), text(text.data() ? text : ""), next(Chars::IndexToByteOffset(text, from)) {}

  bool Next() {
    if (!pattern.code || next > text.size()) return false;

    if (!data) data.reset(pcre2_match_data_create_from_pattern(pattern.code.get(), nullptr));
    const int result = pcre2_match(pattern.code.get(), PCRE2_SPTR(text.data()), text.size(), next, /*options=*/0,
                                   data.get(), GetMatchContext());
    if (result <= 0) return false;

    next = End();
    const bool isEmptyMatch = Begin() >= End();
    if (isEmptyMatch) SkipNextChar();  // otherwise, the same match would be found for ever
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
      const bool tookPart = Begin(i) != PCRE2_UNSET;
      const int index = tookPart ? CharIndex(Begin(i)) : -1;
      const std::string_view groupText = Text(i);
      match.groups.push_back({std::string(groupText), index, Chars::Length(groupText)});
    }
    static_cast<Pattern::Group&>(match) = match.groups[0];
    return match;
  }

 private:
  void SkipNextChar() {
    const bool isAtEnd = next >= text.size();
    if (isAtEnd) next = text.size() + 1;  // ends the search
    else next += Chars::IndexToByteOffset(text.substr(next), 1);
  }

  // Continues counting from the previous call where possible.
  int CharIndex(size_t byteOffset) {
    if (byteOffset < countedBytes) countedBytes = countedChars = 0;
    countedChars += Chars::ByteOffsetToIndex(text.substr(countedBytes), byteOffset - countedBytes);
    countedBytes = byteOffset;
    return countedChars;
  }

  const CompiledPattern& pattern;
  std::string_view text;
  size_t next;  // the byte offset where the next search starts
  size_t countedBytes = 0;
  int countedChars = 0;
  std::unique_ptr<pcre2_match_data, decltype(&pcre2_match_data_free)> data{nullptr, pcre2_match_data_free};
};

// "$1", "${1}" or "${name}" in a replacement.
struct GroupReference {
  std::string name;
  size_t size;  // of the whole reference, in bytes
};

// Reads the reference at the start of the text. Its name is empty if the "$" is just a dollar sign.
GroupReference ReadGroupReference(std::string_view text) {
  if (text.starts_with("${")) {
    const size_t end = text.find('}');
    if (end == text.npos) return {"", 1};
    return {std::string(text.substr(2, end - 2)), end + 1};
  }
  size_t size = 1;
  while (size < text.size() && text[size] >= '0' && text[size] <= '9') ++size;
  return {std::string(text.substr(1, size - 1)), size};
}

// Leaves "$1" as it is if there is no such group, because it may be a price.
std::string FillInGroups(std::string_view replacement, const CompiledPattern& pattern, const PatternSearch& match) {
  std::string filled;
  while (!replacement.empty()) {
    std::optional<uint32_t> group;
    size_t size = 1;
    if (replacement[0] == '$') {
      const GroupReference reference = ReadGroupReference(replacement);
      if (!reference.name.empty()) group = pattern.GroupNumber(reference.name);
      if (group) size = reference.size;
    }
    filled += group ? match.Text(*group) : replacement.substr(0, 1);
    replacement.remove_prefix(size);
  }
  return filled;
}

// If a lookaround calls a group that contains "\K", a match can begin before the end of the last one, or after its own
// end.
template <class Fill>
std::string ReplaceMatches(const CompiledPattern& pattern, std::string_view text, const Fill& fill) {
  std::string result;
  size_t copiedUntil = 0;
  for (PatternSearch search(pattern, text); search.Next();) {
    if (search.Begin() < copiedUntil) continue;
    result += text.substr(copiedUntil, search.Begin() - copiedUntil);
    result += fill(search);
    copiedUntil = std::max(search.Begin(), search.End());
  }
  return result += text.substr(copiedUntil);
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
  size_t partBegin = 0;
  for (PatternSearch search(*compiled, text); search.Next();) {
    if (search.Begin() < partBegin) continue;
    parts.emplace_back(text.substr(partBegin, search.Begin() - partBegin));
    partBegin = search.End();
  }
  parts.emplace_back(text.substr(partBegin));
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
