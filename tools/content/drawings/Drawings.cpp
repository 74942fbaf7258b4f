#include "Drawings.h"

#include <fmt/format.h>

#include <algorithm>
#include <regex>
#include <stdexcept>

namespace drawings {

void Parts::Refuse(const std::string& problem) { throw std::runtime_error(problem); }

void Parts::RequireCount(size_t fewest) const {
  if (parts.size() < fewest) Refuse("a part is missing");
}

const std::string& Parts::Word(size_t place) const {
  RequireCount(place + 1);
  return parts[place];
}

bool Parts::IsNumber(size_t place) const {
  static const std::regex number("m?[0-9]{1,7}");
  return place < parts.size() && std::regex_match(parts[place], number);
}

int Parts::Number(size_t place, int least, int most) const {
  const std::string& word = Word(place);
  if (IsNumber(place)) {
    const bool isNegative = word[0] == 'm';
    const int number = isNegative ? -std::stoi(word.substr(1)) : std::stoi(word);
    if (number >= least && number <= most) return number;
  }
  Refuse(fmt::format("\"{}\" must be a number from {} to {}", word, least, most));
}

std::string Parts::Label(size_t place) const {
  // Finds the ends of words and numbers in "BigBen", "Bus7", "5cm" and "5m", but not in "5th".
  static const std::regex joint("([a-z](?=[A-Z0-9])|[0-9](?!(?:st|nd|rd|th)$)(?=[a-z]{2}|[mgl]$))");
  const std::string& word = Word(place);
  if (word == "q") return "?";
  if (IsNumber(place)) return word[0] == 'm' ? "−" + word.substr(1) : word;
  return std::regex_replace(word, joint, "$1 ");
}

double Parts::Length(size_t place) const { return place < Count() ? std::atoi(parts[place].c_str()) : 0; }

double Proportion(double side, double other, double unknown) {
  const bool areKnown = side > 0 && other > 0;
  return areKnown ? std::clamp(side / other, 0.3, 1.3) : unknown;
}

std::vector<Parts::Named> Parts::NamedValues(size_t first, int most) const {
  RequireCount(first + 1);
  std::vector<Named> values;
  size_t place = first;
  while (place < Count()) {
    std::string name(1, char('A' + values.size()));
    if (!IsNumber(place)) {
      name = Label(place);
      ++place;
    }
    values.push_back({name, Number(place, 0, most)});
    ++place;
  }
  if (values.size() > 7) Refuse("more than seven values");
  return values;
}

const Kinds& AllKinds() {
  static const Kinds all = [] {
    Kinds kinds;
    for (auto family :
         {NumberKinds, ShapeKinds, AngleKinds, AreaKinds, SolidKinds, PositionKinds, MeasureKinds, ChartKinds})
      for (const Kind& kind : family()) kinds.push_back(kind);
    return kinds;
  }();
  return all;
}

}  // namespace drawings
