// The last form of each browser, while it is a refused one. The browser is led to a page of its own that shows it again
// with the reason: it can't repeat a form when its Back or Reload comes to it, and would show a warning instead. Only
// in memory, for there may be a password in it.
#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>

namespace Services {

struct RefusedForm {
  std::string path, body, fault;
};

class RefusedForms {
 public:
  void Keep(const std::string& browserKey, RefusedForm form) {
    constexpr size_t most = 20;  // a browser that is closed never comes back for its own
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
    const auto form = forms.find(browserKey);
    return form != forms.end() && form->second.path == path ? std::optional(form->second) : std::nullopt;
  }

 private:
  std::mutex mutex;
  std::map<std::string, RefusedForm> forms;
};

}  // namespace Services
