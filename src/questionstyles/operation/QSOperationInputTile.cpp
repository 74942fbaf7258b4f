#include "questionstyles/operation/QSOperationInputTile.h"

#include "engine/values/Chars.h"
#include "engine/widgets/Button.h"

COMPONENT(QSOperationInputTile)

Ref<Text> QSOperationInputTile::Part(ScriptType type) const {
  if (type == ScriptType::Script) return Script;
  if (type == ScriptType::Superscript) return Superscript;
  return Subscript;
}

void QSOperationInputTile::SetStruckThrough(bool struck) {
  if (Strikethrough) Strikethrough->object->SetActive(struck);
}

bool QSOperationInputTile::HasNotes() const {
  auto isWritten = [](const Ref<Text>& part) { return part && !Chars::IsBlank(part->GetText()); };
  return IsStruckThrough() || isWritten(Superscript) || isWritten(Subscript);
}

void QSOperationInputTile::ClearNotes() {
  if (Superscript) Superscript->SetText("");
  if (Subscript) Subscript->SetText("");
  SetStruckThrough(false);
}

void QSOperationInputTile::SetScriptColor(const Color& colour) {
  if (Script) Script->SetColor(colour);
  if (Strikethrough) Strikethrough->SetColor(colour);
}

void QSOperationInputTile::SetTextColor(const Color& colour) {
  SetScriptColor(colour);
  if (Superscript) Superscript->SetColor(colour);
  if (Subscript) Subscript->SetColor(colour);
}

void QSOperationInputTile::OnDrag(const PointerEvent& event) {
  slide.push_back(event.position);
  if (event.MayBeTap()) return;

  // It's a stroke, so draw what the finger has done so far, and let the sheet handle the rest.
  const Ref<QSOperationCanvas> canvas = Canvas();
  canvas->BeginStroke(event.pressPosition);
  for (Vec2 position : std::exchange(slide, {})) canvas->DrawOrEraseTo(position);
  event.TransferGestureTo(canvas->object);
}

// The drag hasn't become a stroke, so it was a tap.
void QSOperationInputTile::OnEndDrag(const PointerEvent& event) {
  if (!event.isCancelled) object->Get<Button>()->Press();
}
