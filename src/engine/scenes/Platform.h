// The device and its operating system. Tests can override every answer.
#pragma once

#include <cstdint>
#include <string>

#include "engine/objects/Event.h"

namespace Platform {

enum class Kind { Desktop, Android, Ios, Browser };
enum class Reachability { None, Carrier, Lan };

struct Device {
  Kind kind = Kind::Desktop;
  std::string model = "Desktop";
  std::string system;      // name and version
  std::string launchLink;  // the address that the app was opened with
};
Device& ThisDevice();

// Checks whether any network is up, apart from loopback.
Reachability GetReachability();
void OverrideReachability(Reachability value);  // for tests
void ResetReachability();                       // goes back to asking the system

// Has the system open a URL, without using a shell. Usually returns true even if no program can open it, because nobody
// waits for the program to start.
bool OpenUrl(const std::string& url);
extern std::string lastOpenedUrl;    // set even if nothing could open it
void SetUrlOpeningEnabled(bool on);  // off in tests

// System events, delivered at the beginning of a frame. Links are delivered before pauses. The scene's components hear
// of a pause before those that survive scene changes.
extern Event<std::string> onLinkOpened;
extern Event<bool> onPauseChanged;  // true: the app goes to the background
extern Event<bool> onFocusChanged;
void QueueLinkEvent(std::string address);
void QueuePauseEvent(bool paused);
// How long ago the reported pause began, in seconds. This is usually 0, but we only hear that the device has slept
// after it has woken up.
extern int64_t secondsSincePause;
void QueueFocusEvent(bool focused);
void DeliverQueuedEvents();
void Reset();  // when the app or a test ends

// Only for use within Platform.cpp, which lets tests override them. They are different in a browser.
Reachability ReadReachability();
bool OpenUrlInSystem(const std::string& url);

}  // namespace Platform

// Implemented by components that need to know about pauses. Only called while the component is running.
class HandlesPause {
 public:
  virtual ~HandlesPause() = default;
  virtual void OnPauseChanged(bool paused) = 0;
};
