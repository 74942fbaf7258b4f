#include "concepts/elements/tiles/CLOrdering.h"

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"

COMPONENT(CLOrdering)
COMPONENT(OrderingSocket)
LAYOUT_KIND("ordering", "concepts/CLOrdering")

void CLOrdering::SetUpFrames() {
  SetHeight(record.height);
  const float width = TileWidth();
  KeepUsedSockets(startSockets, width);
  KeepUsedSockets(targetSockets, width);

  for (const Ref<OrderingSocket>& socket : startSockets) {
    const Ref<CFOrderingTile> tile = socket->CurrentTile();
    tiles.push_back(tile);
    tile->startSocket = socket;
    tile->order = tiles.size();
    tile->object->SetWidth(width);
  }
  frames.assign(tiles.begin(), tiles.end());
  if (record.shuffled) ShuffleStartSockets();
}

// Many tiles are narrower than their template, so that all of them fit in a row.
float CLOrdering::TileWidth() const {
  constexpr int gap = 16;
  const int count = NumberOfTiles();
  const float availableWidth = (object->Width() - (count - 1) * gap) / count;
  return std::min<float>(startSockets[0]->object->Width(), availableWidth);
}

void CLOrdering::KeepUsedSockets(std::vector<Ref<OrderingSocket>>& sockets, float width) {
  for (const Ref<OrderingSocket>& socket : sockets) {
    socket->object->SetActive(socket->object->SiblingIndex() < NumberOfTiles());
    socket->object->SetWidth(width);
  }
  sockets.resize(NumberOfTiles());
}

void CLOrdering::ShuffleStartSockets() {
  std::vector<Ref<SceneObject>> usedSockets = startSocketContainer->Children();
  std::erase_if(usedSockets, [](const Ref<SceneObject>& socket) { return !socket->IsActive(); });
  ShuffleToNewOrder(usedSockets);
  for (const Ref<SceneObject>& socket : usedSockets) socket->SetAsLastSibling();
}

void CLOrdering::SetUpProperties() {
  const size_t recordedCount = std::min(tiles.size(), record.frames.size());
  for (size_t i = 0; i < recordedCount; i++) SetOrder(*tiles[i], record.frames[i].order);
  for (const Ref<CFOrderingTile>& tile : tiles) {
    tile->SetUp();
    if (tile->record.lockInPosition) tile->LockIn(*targetSockets[tile->order - 1]);  // `order` starts at 1
  }
}

// If another tile already has this order, the two swap.
void CLOrdering::SetOrder(CFOrderingTile& tile, int order) {
  order = std::clamp(order, 1, NumberOfTiles());
  for (const Ref<CFOrderingTile>& other : tiles) {
    if (other->order == order) other->order = tile.order;
  }
  tile.order = order;
}

bool CLOrdering::Interactable() const {
  return std::ranges::none_of(tiles, [](const Ref<CFOrderingTile>& tile) { return tile->flight.IsRunning(); });
}

Ref<CFOrderingTile> CLOrdering::SelectedTile() const {
  auto found = std::ranges::find_if(tiles, [](const Ref<CFOrderingTile>& tile) { return tile->selected; });
  return found == tiles.end() ? nullptr : *found;
}

void CLOrdering::UpdateSockets(const Ref<OrderingSocket>& candidate) {
  for (const auto* sockets : {&startSockets, &targetSockets}) {
    for (const Ref<OrderingSocket>& socket : *sockets) socket->Highlight(socket == candidate);
  }
}

void CLOrdering::OnPointerClick(const PointerEvent& event) {
  Page().PrioritiseLayout(*this);
  if (Ref<CFOrderingTile> tile = SelectedTile()) tile->SetSelected(false);
}

void CLOrdering::CompleteTileFlights() {
  for (const Ref<CFOrderingTile>& tile : tiles) {
    if (tile->flight.IsRunning()) tile->flight.Complete();
  }
}

// Tiles that are already placed are marked even if others are still missing.
void CLOrdering::Grade() {
  CompleteTileFlights();
  for (const Ref<CFOrderingTile>& tile : tiles) tile->Grade();
  const bool areAllPlaced = std::ranges::all_of(tiles, [](const auto& tile) { return tile->InPosition(); });
  const bool areAllCorrect = std::ranges::all_of(tiles, [](const auto& tile) { return tile->MarkedCorrect(); });
  if (!areAllPlaced) Page().MarkAsIncomplete();
  else if (areAllCorrect) Page().MarkCorrect(*this);
  else Page().MarkIncorrect(*this);
}

void CLOrdering::Reset() {
  CompleteTileFlights();
  for (const Ref<CFOrderingTile>& tile : tiles) {
    if (!tile->IsFixed()) tile->MoveToTargetSocket(*tile->startSocket);
  }
}

// --- Sockets

CLOrdering& OrderingSocket::Ordering() const { return *object->GetInParents<CLOrdering>(); }
Ref<CFOrderingTile> OrderingSocket::CurrentTile() const { return object->GetInDirectChild<CFOrderingTile>(); }
bool OrderingSocket::Occupied() const { return CurrentTile() && (!isTarget || CurrentTile()->IsFixed()); }

void OrderingSocket::Highlight(bool active) {
  const Ref<CFOrderingTile> tile = Ordering().SelectedTile();
  const bool isLit = active && tile && (isTarget || tile->startSocket == this);
  image->SetColor(isLit ? BrandColor::OrderingSocketActive : BrandColor::OrderingSocketInactive);
  if (isTarget) return;

  const float scale = isLit ? 1 : 0.6f;  // a start socket also grows
  Tweens::StopTweensOf(*image->object);
  if (image->object->Scale().x != scale) Tweens::ScaleTo(*image->object, scale, 0.2f);
}

void OrderingSocket::OnPointerClick(const PointerEvent& event) {
  const Ref<CFOrderingTile> tile = Ordering().SelectedTile();
  if (!tile || !Ordering().Interactable()) return;
  const bool acceptsTile = isTarget ? !Occupied() : tile->startSocket == this;
  if (acceptsTile) tile->MoveToTargetSocket(*this);
}

void OrderingSocket::OnPointerEnter(const PointerEvent& event) {
  if (Ordering().Interactable()) Ordering().UpdateSockets(this);
}

void OrderingSocket::OnPointerExit(const PointerEvent& event) {
  if (Ordering().Interactable()) image->SetColor(BrandColor::OrderingSocketInactive);
}
