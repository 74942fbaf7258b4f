#include "flow/session/InitialData.h"

#include "core/BuildSettings.h"
#include "engine/tasks/Waits.h"
#include "flow/FlowConnections.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/document/DayAndSeason.h"

COMPONENT(InitialData)
COMPONENT(GetUserData)

void InitialData::Awake() {
  AppHooks::RefreshInitialData = [self = Ref<InitialData>(this)] { return self ? self->Refresh() : Task<void>(); };
}

Task<void> InitialData::Refresh() {
  co_await Until([] { return UserManager::Instance && UserManager::student; });
  if (!UserManager::HasAccount()) co_return;
  const Student& student = *UserManager::student;
  const auto reply = co_await NetworkManager::Instance->GetInitialData(student.id, student.api_token,
                                                                       BuildSettings::Instance->productId);
  errorRefreshing = reply.error;
  data = reply.data;
}

Routine GetUserData::UpdateUserData() { co_await Util::DevelopmentInitialisation(); }
