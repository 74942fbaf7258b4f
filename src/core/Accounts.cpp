#include "core/Accounts.h"

#include "core/Deployment.h"
#include "engine/storage/Files.h"

bool& Accounts::Exist() {
  static bool exist = [] {
    const auto text = Files::Read(Deployment::File());
    return !text || Json::Parse(*text).Get("hasAccounts", true);
  }();
  return exist;
}
