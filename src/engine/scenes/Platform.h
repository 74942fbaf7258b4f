// The device and the system under the app. Tests can set every answer.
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
  std::string system;       // name and version
  std::string locale = "";  // "en-GB"; empty when the system names none
  std::string launchLink;   // the address that the app was opened with
};
Device& ThisDevice();

// Whether any network but the machine's own is up.
Reachability GetReachability();
void SetReachability(Reachability value);  // for tests
void ForgetReachability();                 // ask the system again

// Hands an address to the system, without a shell. False: nothing there opens it.
bool OpenAddress(const std::string& address);
extern std::string lastOpenedAddress;  // also when nothing opened it
void SetOpensAddresses(bool on);       // tests open nothing

// From the system, delivered at the beginning of a frame: links before resume, and pause to the scene's
// components before the lasting ones.
extern Event<std::string> linkOpened;
extern Event<bool> pauseChanged;  // true: put away
extern Event<bool> focusChanged;
void ReportLink(std::string address);
void ReportPause(bool paused);
// How long ago the pause was that is told now: of its sleep, a device tells only when it wakes up.
extern int64_t secondsSincePause;
void ReportFocus(bool focused);
void DeliverEvents();
void Reset();  // the app ends, or a test does

}  // namespace Platform

// Components that want to hear of it without listening: called while they run.
class HearsPause {
 public:
  virtual ~HearsPause() = default;
  virtual void OnPause(bool paused) = 0;
};
