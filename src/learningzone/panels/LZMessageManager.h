// The daily message in the speech bubble beside today's exercises.
// Not built yet: it greets the child
#pragma once

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "localisation/Terms.h"
#include "state/UserManager.h"

class LZMessageManager : public Component {
 public:
  Ref<Text> messageText;

  Task<void> RefreshMessage() {
    const std::string name = UserManager::ShownName();
    messageText->SetText(FormatWithName(Terms::messageDefaultNoTarget(), name));
    return {};
  }

  FIELDS(messageText)
};
