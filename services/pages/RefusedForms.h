// Keeps the last form that was refused from each browser. The browser is redirected to a page that shows the form again
// with the reason, so that "Back" and "Reload" don't ask whether to send the form again. Forms are only kept in memory,
// because they may contain a password.
#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>

namespace Services {

struct RefusedForm {
  std::string path, body, errorMessage;
};

class RefusedForms {
 public:
  void Keep(const std::string& browserKey, RefusedForm form) {
    constexpr size_t most = 20;  // closed browsers never ask for their form again
    std::lock_guard lock(mutex);
    if (forms.size() >= most) forms.clear();
    forms[browserKey] = std::move(form);
  }
  void Forget(const std::string& browserKey) {
    std::lock_guard lock(mutex);
    forms.erase(browserKey);
  }
  std::optional<RefusedForm> Find(const std::string& browserKey, const std::string& path) {
    std::lock_guard lock(mutex);
    const auto found = forms.find(browserKey);
    if (found == forms.end()) return std::nullopt;
    const RefusedForm& form = found->second;
    return form.path == path ? std::optional(form) : std::nullopt;
  }

 private:
  std::mutex mutex;
  std::map<std::string, RefusedForm> forms;
};

}  // namespace Services
