#include "login/signin/OfflineLogin.h"

#include <cstdlib>

#include "core/Constants.h"
#include "engine/text/TextMarks.h"
#include "engine/values/Clock.h"
#include "engine/values/DateTime.h"
#include "engine/values/culture/Culture.h"
#include "localisation/Format.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

// Returns this product's section of the stored document, or null if it's missing or damaged.
static Json StoredProgress(const Student& student) {
  try {
    if (!student.HasDocument()) return {};
    return Json::Parse(student.json)[CurrentStateManager::GetProduct()];
  } catch (const JsonError&) {
    return {};
  }
}

// Returns when the child last worked. An exercise that made up for a missed day is in that day's record, so this also
// checks the time of each exercise.
static std::optional<int64_t> LastWorkTime(const Json& days) {
  std::optional<int64_t> last;
  for (const Json& day : days.Items()) {
    if (day.Get("points", 0) < 1) continue;
    last = std::max(last.value_or(0), day.Get<int64_t>("unixTimestamp", 0));
    for (const Json& exercise : day["exercises"].Items())
      last = std::max(*last, exercise.Get<int64_t>("unixTimestamp", 0));
  }
  return last;
}

static std::string DayLabel(int64_t time) {
  const int64_t today = Days::TodayStart();
  const int64_t yesterday = today - Days::length;
  const int64_t sixDaysAgo = today - 6 * Days::length;  // seven days ago was the same weekday as today
  const Culture& culture = ILocalizationManager::CurrentCulture();
  const DateTime date = FromUnixSeconds(time);

  if (time >= today) return culture.Lower(Terms::labelToday());
  if (time >= yesterday) return culture.Lower(Terms::labelYesterday());
  if (time < sixDaysAgo) return culture.FormatDateInLocaleOrder(date, "d MMM yyyy");
  return ILocalizationManager::GetTranslation("label" + Culture::Invariant().WeekdayName(WeekdayOf(date)));
}

static std::string LastWorkText(const Json& days) {
  const std::optional<int64_t> lastWork = LastWorkTime(days);
  return lastWork ? Format(Terms::messageLastWorkDone(), DayLabel(*lastWork)) : Terms::messageNoWorkIn30Days();
}

static void RefuseOfflineLogin(ChoiceModal& modal, const std::string& reason) {
  modal.ShowPopup(
      {.title = Terms::titleDeviceOffline(), .message = reason, .titleIcon = ChoiceModal::TitleIcon::Warning});
}

void ConfirmOfflineLogin(ChoiceModal& modal, const Student& student, Callback<> proceed) {
  // If the username is missing, this record was encrypted with other keys, and the child's work couldn't be stored.
  if (student.username.empty()) return RefuseOfflineLogin(modal, Terms::messageOfflineNoUsernameStored());
  const std::string name = EscapeMarks(student.first_name.value_or(""));
  const Json days = StoredProgress(student)["workDuringWeek"];
  if (!days.IsList()) return RefuseOfflineLogin(modal, Format(Terms::messageNoWorkOnThisDevice(), name));

  // If the dialog has been open for too long, the next child may have the device. Then only close it, so that they see
  // the form or the family's tiles.
  auto proceedInTime = [proceed, shownAt = Clock::UnixSeconds()] {
    const int64_t passed = std::abs(Clock::UnixSeconds() - shownAt);
    if (passed <= Constants::numberOfSecondsBeforeStudentIsLoggedOut) proceed.Call();
  };
  modal.ShowPopup({.title = Terms::titleDeviceOffline(),
                   .message = Format(Terms::messageOfflineWorkingWarning(), name) + "\n" + LastWorkText(days),
                   .primaryLabel = Terms::labelProceed(),
                   .secondaryLabel = Terms::labelTryLater(),
                   .primaryButtonOnClick = {&modal, proceedInTime}});
}

Student WithStoredClassId(Student student) {
  const int storedClassId = StoredProgress(student).Get("classid", 0);
  if (storedClassId != 0 && !student.class_id) student.class_id = storedClassId;
  return student;
}
