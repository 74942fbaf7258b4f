#include "questionstyles/pairs/QSLinking.h"

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/ui/Layout.h"
#include "engine/values/Random.h"
#include "questionstyles/pairs/QuestionPairs.h"
#include "questionstyles/parts/AnswerBox.h"

COMPONENT(LinkLine)
QUESTION_STYLE(QSLinking, {"linking"})

void QSLinking::LoadQuestion(const Question& question) {
  ApplyRandomColour();
  const std::vector<pairs::Pair> partners = pairs::Read(question);

  // Both tiles of a pair have its first part as their value.
  for (int index : pairs::ShuffledOrder(partners.size())) {
    const std::string& first = partners[index].first;
    AddTile(upperRow, first, first);
  }
  for (const pairs::Pair& pair : partners) AddTile(lowerRow, pair.second, pair.first);

  const bool hasRoomForWideTiles = partners.size() <= 3;
  if (hasRoomForWideTiles) WidenTiles();
  LayoutNow(*object);
  Util::SetFontSizeToSmallestInChildren(*topGroup);
  Util::SetFontSizeToSmallestInChildren(*bottomGroup);
  OnLinksChanged();
}

void QSLinking::ApplyRandomColour() {
  const int colorIndex = Random::Whole(0, int(BrandColor::questionStyleBackgroundColours.size()));
  ExerciseManager()->background->SetColor(BrandColor::questionStyleBackgroundColours[colorIndex]);
  mainColour = BrandColor::questionStyleMainColours[colorIndex];

  const Color lineColour = BrandColor::SetShade(mainColour, 0.3f);  // the colour itself would be too pale here
  for (const Ref<Graphic>& graphic : linkTemplate->object->GetAllInSubtree<Graphic>(true)) {
    graphic->SetColor(lineColour);
  }
}

// Wide tiles keep sentences readable.
void QSLinking::WidenTiles() {
  constexpr float wideTileWidth = 456;
  for (const std::vector<Socket>& row : sockets) {
    for (const Socket& socket : row) {
      SceneObject& tile = *socket.outline->object;
      tile.SetSize({wideTileWidth, tile.Height()});
    }
  }
}

void QSLinking::AddTile(int row, const std::string& content, const std::string& value) {
  const bool isUpper = row == upperRow;
  const Ref<SceneObject> tile =
      isUpper ? Duplicate(*topTileTemplate, topGroup.Get()) : Duplicate(*bottomTileTemplate, bottomGroup.Get());
  LoadContent(*tile->Find("Content"), content);
  const Ref<SceneObject> socket = tile->Find("Socket");
  socket->Find("circle")->Get<Graphic>()->SetColor(mainColour);

  const int index = int(sockets[row].size());
  sockets[row].push_back({socket, tile->Get<Graphic>(), value});
  // Listens on the whole tile, because many children pull at the word instead of the socket.
  ListenToPointer(*tile, PointerKind::Down, this,
                  [this, row, index](const PointerEvent&) { BeginLinkDrag(row, index); });
  ListenToPointer(*tile, PointerKind::Drag, this, [this](const PointerEvent& event) { DragLinkEnd(event.position); });
  ListenToPointer(*tile, PointerKind::Up, this, [this](const PointerEvent&) { Release(); });
}

Ref<LinkLine> QSLinking::LinkAt(int row, int socket) const {
  for (const Ref<LinkLine>& link : links)
    if (link->sockets[row] == socket) return link;
  return {};
}

// --- The finger

// If a line already ends in this socket, picks up that end. Otherwise, starts a new line.
void QSLinking::BeginLinkDrag(int row, int socket) {
  Release();  // ends a gesture that was interrupted
  wasDragged = false;
  if (const Ref<LinkLine> link = LinkAt(row, socket)) {
    held = link;
    heldEnd = row;
    originSocket = socket;
  } else {
    held = AddLink(row, socket);
    heldEnd = 1 - row;  // the other end stays in this socket
    originSocket = {};
  }

  Tweens::StopTweensOf(held->End(heldEnd));
  held->sockets[heldEnd] = LinkLine::loose;
  held->line->SetKind(LineKind::Dashed);
  held->UpdateLine();
  OnLinksChanged();
}

// Adds a line with both ends at this socket.
Ref<LinkLine> QSLinking::AddLink(int row, int socket) {
  const Ref<LinkLine> link = Duplicate(*linkTemplate->object, lines.Get())->Get<LinkLine>();
  link->object->SetLocalPosition({});
  link->sockets[row] = socket;
  for (int end : {upperRow, lowerRow}) link->End(end).SetLocalPosition(SocketPosition(row, socket));
  links.push_back(link);
  return link;
}

// Returns the scale of a free socket, which grows as the end of the line comes near.
static float ScaleOfFreeSocket(float distanceFromEnd) {
  constexpr float growsFrom = 75, fullyGrownAt = 62.5f, maxScale = 7 / 6.f;
  const float growth = (growsFrom - distanceFromEnd) / (growsFrom - fullyGrownAt);
  return Lerp(1.f, maxScale, std::clamp(growth, 0.f, 1.f));
}

void QSLinking::DragLinkEnd(Vec2 finger) {
  if (!held) return;
  wasDragged = true;
  held->End(heldEnd).SetPosition(finger);
  held->UpdateLine();

  for (int i = 0; i < std::ssize(sockets[heldEnd]); ++i) {
    const float distance = Distance(held->End(heldEnd).LocalPosition(), SocketPosition(heldEnd, i));
    const bool isFree = !LinkAt(heldEnd, i);
    if (isFree) sockets[heldEnd][i].object->SetScale(ScaleOfFreeSocket(distance));
  }
}

std::optional<int> QSLinking::NearestSocketInRange(const LinkLine& link, int end) const {
  constexpr float range = 150;
  std::optional<int> nearest;
  float shortestDistance = range;
  for (int i = 0; i < std::ssize(sockets[end]); ++i) {
    const float distance = Distance(link.End(end).LocalPosition(), SocketPosition(end, i));
    if (distance >= shortestDistance) continue;
    shortestDistance = distance;
    nearest = i;
  }
  return nearest;
}

// Attaches the end to a socket nearby. If there's none, or if the child only tapped the tile, removes the line.
void QSLinking::Release() {
  const Ref<LinkLine> link = std::exchange(held, {});
  if (!link) return;
  for (const Socket& socket : sockets[heldEnd]) Tweens::ScaleTo(*socket.object, 1, 0.25f);

  std::optional<int> target;
  if (wasDragged) target = NearestSocketInRange(*link, heldEnd);
  if (target) Attach(link, heldEnd, *target);
  else Remove(link, heldEnd);
  OnLinksChanged();

  const bool isComplete = links.size() == sockets[upperRow].size();
  const bool hasMoved = target != originSocket;
  // Putting an end back changes nothing, so don't count the same mistake again.
  if (isComplete && hasMoved) CheckAnswer();
}

// Attaches this end of the line to the socket, in place of any other line.
void QSLinking::Attach(const Ref<LinkLine>& link, int end, int socket) {
  if (const Ref<LinkLine> replaced = LinkAt(end, socket)) {
    std::erase(links, replaced);
    Destroy(replaced->object);
  }
  link->sockets[end] = socket;
  MoveLinkEnd(link, end, SocketPosition(end, socket)).Then(link.Get(), [link] {
    link->line->SetKind(LineKind::Solid);
  });
}

// Frees the line's sockets straight away, although the line is still shrinking.
void QSLinking::Remove(const Ref<LinkLine>& link, int looseEnd) {
  std::erase(links, link);
  const Vec2 otherEnd = link->End(1 - looseEnd).LocalPosition();
  MoveLinkEnd(link, looseEnd, otherEnd).Then(link.Get(), [link] { Destroy(link->object); });
}

Tween QSLinking::MoveLinkEnd(const Ref<LinkLine>& link, int end, Vec2 position) {
  const float distance = Distance(link->End(end).LocalPosition(), position);
  const float seconds = std::min(distance / 1000, Constants::naturalMoveTime);
  return Tweens::MoveLocalTo(link->End(end), position, seconds).EachStep(link.Get(), [link] { link->UpdateLine(); });
}

// --- The answer

// Colours the outlines of linked tiles, and enables Reset if there's a finished line.
void QSLinking::OnLinksChanged() {
  for (int row : {upperRow, lowerRow}) {
    for (int i = 0; i < std::ssize(sockets[row]); ++i) {
      const Ref<LinkLine> link = LinkAt(row, i);
      const bool isLinked = link && link != held;
      sockets[row][i].outline->SetColor(isLinked ? mainColour : Palette::surface);
    }
  }
  const size_t unfinishedLinks = held ? 1 : 0;
  resetButton->SetInteractable(links.size() > unfinishedLinks);
}

void QSLinking::ResetLinks() {
  for (const Ref<LinkLine>& link : std::exchange(links, {})) Destroy(link->object);
  OnLinksChanged();
}

void QSLinking::CheckAnswer() {
  auto joinsPartners = [this](const Ref<LinkLine>& link) {
    const Socket& upper = sockets[upperRow].at(link->sockets[upperRow]);
    const Socket& lower = sockets[lowerRow].at(link->sockets[lowerRow]);
    return upper.value == lower.value;
  };
  const bool isCorrect = std::ranges::all_of(links, joinsPartners);
  SubmitAndShakeIfWrong(*this, isCorrect, *object);
}
