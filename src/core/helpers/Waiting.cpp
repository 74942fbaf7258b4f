#include "core/Util.h"
#include "engine/tasks/Waits.h"

namespace Util {

Task<void> AwaitWithTimeOut(Ref<EngineObject> owner, std::function<bool()> condition, float timeLimit) {
  // Adds up the waits instead of checking the clock, so that a long frame doesn't use up the time.
  for (float elapsed = 0; elapsed < timeLimit && owner && !condition(); elapsed += 0.1f) co_await Seconds(0.1);
}

}  // namespace Util
