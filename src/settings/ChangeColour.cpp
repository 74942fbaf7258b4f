#include "settings/ChangeColour.h"

#include "engine/objects/fields/FieldValues.h"
#include "engine/values/Log.h"

COMPONENT(ChangeColour)

void ChangeColour::Paint(Graphic& graphic, const std::string& colour) {
  try {
    Color parsed;
    ParseFieldValue(colour, parsed);
    graphic.SetColor(parsed);
  } catch (const ValueError&) {
    Log::Warning("\"{}\" is not a colour", colour);
  }
}
