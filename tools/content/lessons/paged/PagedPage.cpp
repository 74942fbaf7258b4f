#include "PagedPage.h"

#include <fmt/format.h>

#include <numeric>

namespace lessons::paged {

void PagedPage::AddLine(const WordLine& line) {
  targets = {};
  chance = RandomGenerator(Fingerprint(line.whole));
  Words<PagedPage>::All().Add(line, *this);
  for (const Setting& setting : line.settings) settings.emplace_back(TargetOf(setting), setting);
}

// "set color: green" is for the main element of the line above, "set 2 color: green" for its second box, and "set event
// spokenText: Well done." for its event.
PagedPage::Settable PagedPage::TargetOf(const Setting& setting) const {
  const bool hasNumber = setting.number != 0;
  const bool isEvent = setting.target == "event" && !hasNumber;
  const bool isMain = setting.target.empty() && !hasNumber;
  const bool isBox = setting.target.empty() && hasNumber && size_t(setting.number) <= targets.boxes.size();
  Settable target;
  if (isEvent) target = targets.event;
  else if (isMain) target = targets.main;
  else if (isBox) target = targets.boxes[setting.number - 1];
  if (!target) setting.place.Fail("the line above has nothing that this could set", "  set color: green-0.2");
  return target;
}

void PagedPage::Finish() {
  const float up = std::round(used / 2);
  VisitMembers<ACDPage>([&](const char*, auto list) {
    for (auto& element : record.*list) element.y += up;
  });
  for (ACDLine& line : record.lines) line.y2 += up;
  for (const auto& [target, setting] : settings) target(*this, setting);
}

Slot PagedPage::Take(Vec2 size, float gapAbove) {
  if (used > 0) used += gapAbove;
  if (size.x > pageWidth) isTooWide = true;
  const Slot slot{std::round(-size.x / 2), -used, size.x, size.y};
  used += std::ceil(size.y);
  return slot;
}

// Returns two digits, because events find elements by part of their tag, and "proof1" would also find "proof10".
std::string PagedPage::NextNumber() {
  if (tags == 99) throw std::runtime_error("this lesson has too many tasks");
  ++tags;
  return fmt::format("{:02}", tags);
}

std::string PagedPage::Colour() const {
  if (product == CurriculumProduct::Spelling) return "orange";
  if (product == CurriculumProduct::English) return "purple";
  return "blue";
}

std::vector<size_t> PagedPage::Mixed(size_t count) {
  std::vector<size_t> order(count);
  std::iota(order.begin(), order.end(), 0);
  chance.Shuffle(order);
  return order;
}

PagedPage::Settable PagedPage::AddEvent(CEEvent event) {
  events.push_back(std::move(event));
  return [index = events.size() - 1](PagedPage& page, const Setting& setting) { Set(page.events[index], setting); };
}

}  // namespace lessons::paged
