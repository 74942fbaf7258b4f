#include "network/AttemptBacklog.h"

#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/values/Chars.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/Log.h"

std::filesystem::path AttemptBacklog::File() {
  return DataFolder::Path().empty() ? "" : DataFolder::Path() / "exerciseUploadAttempts.json";
}

static void SetDamagedFileAside() {
  const auto moved = Files::Move(AttemptBacklog::File(), DataFolder::Path() / "exerciseUploadAttempts.damaged");
  if (!moved) Log::Error("{}", moved.error());
}

std::vector<ExerciseAttempt> AttemptBacklog::Read() {
  if (!Files::Exists(File())) return {};
  auto text = Files::Read(File());
  if (!text || Chars::IsBlank(*text)) return {};
  try {
    return FromJson<ExerciseAttemptList>(Json::Parse(*text)).data;
  } catch (const JsonError& error) {
    Log::Warning("The file of unsent exercises is damaged, so it is set aside: {}", error.what());
    SetDamagedFileAside();
    return {};
  }
}

bool AttemptBacklog::Write(const std::vector<ExerciseAttempt>& attempts) {
  if (File().empty()) return true;
  auto written = Files::Write(File(), ToJson(ExerciseAttemptList{attempts}).Write());
  if (!written) Log::Error("The unsent exercises can't be saved: {}", written.error());
  return written.has_value();
}
