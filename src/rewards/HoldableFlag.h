#pragma once

#include <memory>

// A flag that is true while no hold on it exists:  const auto hold = interactable.Hold();
class HoldableFlag {
 public:
  HoldableFlag() = default;
  HoldableFlag(const HoldableFlag&) {}  // a copy has its own holds
  [[nodiscard]] std::shared_ptr<void> Hold() const { return holders; }
  explicit operator bool() const { return holders.use_count() == 1; }

 private:
  std::shared_ptr<void> holders = std::make_shared<char>();
};
