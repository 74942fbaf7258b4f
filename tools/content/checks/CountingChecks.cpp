// Checks questions with clocks, fruit, blocks and counters.
#include <algorithm>

#include "RowCheck.h"

namespace counting {

static bool IsBetween(const std::string& text, int least, int most) {
  auto number = WholeNumber(text);
  return number && *number >= least && *number <= most;
}
static int ValueOf(const std::string& text) { return WholeNumber(text).value_or(0); }

// --- Clocks

static std::optional<int> MinutesOf(const std::string& time) {
  auto parts = Pieces(time, '|');
  if (parts.size() != 2 || !IsBetween(parts[0], 0, 12) || !IsBetween(parts[1], 0, 59)) return {};
  return ValueOf(parts[0]) % 12 * 60 + ValueOf(parts[1]);
}

static std::string FaceProblem(const CheckedRow& row) {
  if (!MinutesOf(row.b)) return "write the time shown as hours|minutes, such as 3|30";
  return row.c.empty() || row.c == "roman" ? "" : "c must be \"roman\" or empty";
}

static std::string ClockProblem(const CheckedRow& row) {
  auto target = MinutesOf(row.a), start = MinutesOf(row.b);
  if (!target) return "write the time as hours|minutes, such as 3|30";
  if (!start) return FaceProblem(row);
  int apart = std::min(std::abs(*target - *start), 720 - std::abs(*target - *start));
  return apart < 5 || apart > 180 ? "start at least 5 minutes and at most 3 hours from the answer" : FaceProblem(row);
}
ROW_CHECK("clock", "maths", ClockProblem)

static std::string ClockAddProblem(const CheckedRow& row) {
  std::string hours = row.a;
  std::erase(hours, ' ');
  auto blanks = Pieces(hours, ',');
  bool areHours =
      std::ranges::all_of(blanks, [](const std::string& hour) { return IsBetween(hour, 1, 12) && hour[0] != '0'; });
  if (blanks.empty() || !areHours || !AllDiffer(blanks)) return "list different hours from 1 to 12, such as 3, 6, 9";
  return FaceProblem(row);
}
ROW_CHECK("clockadd", "maths", ClockAddProblem)

// --- Fruit

constexpr char noFruit[] = "write the fruit as a number up to 20 and a picture, such as 5|#DDAPPLE";

static std::optional<int> FruitOf(const CheckedRow& row) {
  auto parts = Pieces(row.b, '|');
  if (parts.empty() || parts.size() > 2 || !IsBetween(parts[0], 1, 20)) return {};
  return parts.size() == 1 || parts[1].starts_with('#') ? WholeNumber(parts[0]) : std::nullopt;
}

static std::string PickingProblem(const CheckedRow& row) {
  if (!FruitOf(row)) return noFruit;
  return IsBetween(row.a, 1, *FruitOf(row) - 1) ? "" : "ask for at least one fruit, and for fewer than there are";
}
ROW_CHECK("dd", "maths", PickingProblem)

static std::string AddingProblem(const CheckedRow& row) {
  if (!FruitOf(row)) return noFruit;
  if (!IsBetween(row.a, 0, 19) || !IsBetween(row.d, 1, 20))
    return "a must be the fruit already in the basket, up to 19, and d the fruit to add, 1 to 20";
  return ValueOf(row.a) + ValueOf(row.d) > *FruitOf(row) ? "there is not enough fruit" : FollowUpProblem(row);
}
ROW_CHECK("ddmc", "maths", AddingProblem)

static std::string SharingProblem(const CheckedRow& row) {
  if (!FruitOf(row)) return noFruit;
  if (!IsBetween(row.a, 2, 5)) return "there must be 2 to 5 baskets";
  return *FruitOf(row) % ValueOf(row.a) ? "the fruit cannot be shared equally" : FollowUpProblem(row);
}
ROW_CHECK("dm", "maths", SharingProblem)

// --- Blocks and counters

static std::string BlocksProblem(const CheckedRow& row) {
  return IsBetween(row.a, 1, 1000) ? "" : "the blocks can only show numbers from 1 to 1000";
}
ROW_CHECK("ddpv", "maths", BlocksProblem)

static std::string HiddenCounterProblem(const CheckedRow& row) {
  if (!HasTwoPrompts(row)) return "give two prompts, separated by a bar";
  if (!IsBetween(row.b, 1, 10)) return "there must be 1 to 10 counters";
  if (!IsBetween(row.a, 0, ValueOf(row.b))) return "more counters are hidden than there are";
  if (ValueOf(row.b) - ValueOf(row.a) > 6) return "at most 6 counters can slide out";
  return row.d.empty() || IsBetween(row.d, 0, 99) ? "" : "d must be how often the child may look again, up to 99";
}
ROW_CHECK("hiddencounter", "maths", HiddenCounterProblem)

static std::string PartWholeProblem(const CheckedRow& row) {
  if (!IsBetween(row.a, 2, 10)) return "there must be 2 to 10 counters";
  if (row.b != "split" && row.b != "combine") return "b must be \"split\" or \"combine\"";
  if (!row.c.empty() && row.c != "onestage") return "c must be \"onestage\" or empty";
  if (row.d == "skipmc")
    return row.inPlacement ? "no answer to it is ever wrong, so the placement test can't ask it" : "";
  if (!row.d.empty()) return "d must be \"skipmc\" or empty";
  return row.question.contains("eft part first")
             ? ""
             : "the question must say \"left part first\", because only that sum counts as right";
}
ROW_CHECK("partwhole", "maths", PartWholeProblem)

static std::string FillingProblem(const CheckedRow& row) {
  return row.c.empty() || row.c == "down" ? "" : "c must be \"down\" or empty";
}

static std::string TenFrameProblem(const CheckedRow& row) {
  const std::string start = row.b.empty() ? "10" : row.b;
  if (!IsBetween(row.a, 0, 20) || !IsBetween(start, 0, 20)) return "the frames must hold 0 to 20 counters";
  if (ValueOf(row.a) == ValueOf(start)) return "the frames show the answer from the start";
  if (!row.d.empty() && row.d != "skipmc") return "d must be \"skipmc\" or empty";
  if (row.question.contains('|')) {
    if (row.d == "skipmc") return "with \"skipmc\", the second prompt is never shown";
    if (!HasTwoPrompts(row) || !row.question.contains("| ")) return "the second prompt must follow a bar and a space";
  }
  return FillingProblem(row);
}
ROW_CHECK("tenframe", "maths", TenFrameProblem)

static std::string TenFrameBuildProblem(const CheckedRow& row) {
  if (!IsBetween(row.a, 1, 20)) return "the frames must hold 1 to 20 counters";
  return row.b.empty() || IsBetween(row.b, 2, 5) ? FillingProblem(row) : "a set must have 2 to 5 counters";
}
ROW_CHECK("tenframebuild", "maths", TenFrameBuildProblem)

}  // namespace counting
