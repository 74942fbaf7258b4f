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

constexpr char noTimeShown[] = "write the time shown as hours|minutes, such as 3|30";

static std::string FaceProblem(const CheckedRow& row) {
  if (!MinutesOf(row.b)) return noTimeShown;
  return row.c.empty() || row.c == "roman" ? "" : "c must be \"roman\" or empty";
}

// "Show twelve o'clock." has a = "12|0", and b = "10|20" for the time at the start.
static std::string ClockProblem(const CheckedRow& row) {
  const auto target = MinutesOf(row.a);
  const auto start = MinutesOf(row.b);
  if (!target) return "write the time as hours|minutes, such as 3|30";
  if (!start) return noTimeShown;

  constexpr int minutesOnFace = 12 * 60;
  const int difference = std::abs(*target - *start);
  const int minutesApart = std::min(difference, minutesOnFace - difference);
  if (minutesApart < 5 || minutesApart > 3 * 60) return "start at least 5 minutes and at most 3 hours from the answer";
  return FaceProblem(row);
}
ROW_CHECK("clock", "maths", ClockProblem)

static std::string ClockAddProblem(const CheckedRow& row) {
  std::string list = row.a;
  std::erase(list, ' ');
  const auto hours = Pieces(list, ',');
  const bool areHours =
      std::ranges::all_of(hours, [](const std::string& hour) { return IsBetween(hour, 1, 12) && hour[0] != '0'; });
  if (hours.empty() || !areHours || !AllDiffer(hours)) return "list different hours from 1 to 12, such as 3, 6, 9";
  return FaceProblem(row);
}
ROW_CHECK("clockadd", "maths", ClockAddProblem)

// --- Fruit

constexpr char noFruit[] = "write the fruit as a number up to 20 and a picture, such as 5|#DDAPPLE";

// Returns how many fruit there are, or null if the field is wrong.
static std::optional<int> FruitOf(const CheckedRow& row) {
  const auto parts = Pieces(row.b, '|');
  if (parts.empty() || parts.size() > 2 || !IsBetween(parts[0], 1, 20)) return {};
  const bool hasWrongPicture = parts.size() == 2 && !parts[1].starts_with('#');
  if (hasWrongPicture) return {};
  return WholeNumber(parts[0]);
}

// "Put 3 apples in the basket." has a = "3" and b = "5|#DDAPPLE" for the fruit on offer.
static std::string PickingProblem(const CheckedRow& row) {
  if (!FruitOf(row)) return noFruit;
  return IsBetween(row.a, 1, *FruitOf(row) - 1) ? "" : "ask for at least one fruit, and for fewer than there are";
}
ROW_CHECK("dd", "maths", PickingProblem)

// "Add 3 apples.|How many are there now?" has a = "2" for the basket, d = "3" to add, b = "8|#DDAPPLE" for all the
// fruit, and c = "5|4|6|7" for the second question.
static std::string AddingProblem(const CheckedRow& row) {
  if (!FruitOf(row)) return noFruit;
  if (!IsBetween(row.a, 0, 19) || !IsBetween(row.d, 1, 20))
    return "a must be the fruit already in the basket, up to 19, and d the fruit to add, 1 to 20";
  const int neededFruit = ValueOf(row.a) + ValueOf(row.d);
  if (neededFruit > *FruitOf(row)) return "there is not enough fruit";
  return FollowUpProblem(row);
}
ROW_CHECK("ddmc", "maths", AddingProblem)

// "Share the apples.|How many are in each basket?" has a = "2" for the baskets, b = "6|#DDAPPLE", and c = "3|2|4|6" for
// the second question.
static std::string SharingProblem(const CheckedRow& row) {
  if (!FruitOf(row)) return noFruit;
  if (!IsBetween(row.a, 2, 5)) return "there must be 2 to 5 baskets";
  const int baskets = ValueOf(row.a);
  if (*FruitOf(row) % baskets != 0) return "the fruit cannot be shared equally";
  return FollowUpProblem(row);
}
ROW_CHECK("dm", "maths", SharingProblem)

// --- Blocks and counters

static std::string BlocksProblem(const CheckedRow& row) {
  return IsBetween(row.a, 1, 1000) ? "" : "the blocks can only show numbers from 1 to 1000";
}
ROW_CHECK("ddpv", "maths", BlocksProblem)

// "Pull the cover over the counters.|How many are hidden?" has a = "4" for the hidden ones and b = "10" for all of
// them.
static std::string HiddenCounterProblem(const CheckedRow& row) {
  if (!HasTwoPrompts(row)) return "give two prompts, separated by a bar";
  if (!IsBetween(row.b, 1, 10)) return "there must be 1 to 10 counters";
  const int counters = ValueOf(row.b);
  if (!IsBetween(row.a, 0, counters)) return "more counters are hidden than there are";
  const int hidden = ValueOf(row.a);
  if (counters - hidden > 6) return "at most 6 counters can slide out";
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
  const bool saysWhichFirst = row.question.contains("eft part first");  // "Left" or "left"
  return saysWhichFirst ? "" : "the question must say \"left part first\", because only that sum counts as right";
}
ROW_CHECK("partwhole", "maths", PartWholeProblem)

static std::string FillingProblem(const CheckedRow& row) {
  return row.c.empty() || row.c == "down" ? "" : "c must be \"down\" or empty";
}

// "Take 2 counters away." has b = "5" for the counters at the start, and a = "3" for the answer.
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
  if (!row.b.empty() && !IsBetween(row.b, 2, 5)) return "a set must have 2 to 5 counters";
  return FillingProblem(row);
}
ROW_CHECK("tenframebuild", "maths", TenFrameBuildProblem)

}  // namespace counting
