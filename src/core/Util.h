// The helpers that every screen uses. Higher folders add their own to this namespace.
//
//   Util::LoadSpriteToImage("flag_" + country, flag);
//   auto parameters = co_await Util::LoadJson<MarkingParameters>("MarkingParameters", BuildSettings::Instance->productId);
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/Constants.h"
#include "core/KelvraCore.h"
#include "engine/drawing/Picture.h"
#include "engine/objects/Layouts.h"
#include "engine/tasks/Task.h"
#include "engine/values/Clock.h"
#include "engine/values/JsonRecords.h"

class Button;
class Image;
class Text;

namespace Util {

// --- Product and version (Environment.cpp)
std::string GetProduct();  // "Maths"
// Product 0 stands for the build's.
std::string GetProductNameFromID(int productID, Constants::Region region);  // "KelvraMaths"
int GetProductIdFromName(std::string productName);                          // -1 for an unknown one
std::string GetCurrentAppVersion();
std::string GetAppVersionFromProductID(int productID);

// --- The device. The labels are stored and sent as they are.
enum class Platform { ANDROID, IOS, WEBGL };
Platform ActivePlatform();
std::string GetPlatformName();
std::string GetPlatformFamily();
std::string GetTargetAppStore();
void PromptUserForAppStoreReview();

// --- Addresses. The backend client reads them from the build settings at every request.
void SetUrls(const Constants::Addresses& addresses);
void SetProductionUrls(std::string region);
std::string FormatSSOProvider(std::string provider);  // "Google", empty for an unknown one
// In the system's browser. Only web addresses are opened, since some come from outside.
void OpenURL(const std::string& url, bool openInNewTab = true);

// --- Time (SmallHelpers.cpp). Seconds since 1970 on the local clock, without any time zone.
inline DateTime TimeNow() { return Clock::Local(); }
inline DateTime UnixTimeStampToDateTime(int64_t unixTimeStamp) { return FromUnixSeconds(unixTimeStamp); }
int64_t DateTimeToUnixTimestamp(DateTime time);
std::string GetDaySuffix(int day);  // "st"

// --- Chance: from min up to, but without, max
int GetRandomInt(int min, int max);
// Different ones; fewer than asked for when there are not so many.
std::vector<int> GenerateUniqueRandomNumbers(int listLength, int min, int max);

// --- Texts and colours
std::string ReverseString(const std::string& text);
std::string CapitaliseString(const std::string& text);  // the first letter, the others stay
std::string LowerString(const std::string& text);       // the same in lower case
Color ColorFromHexValue(const std::string& text);       // "RRGGBB", else white
std::string ParseForFormulaText(const std::string& text);   // for a FormulaText
std::string ParseFromFormulaText(const std::string& text);  // and back to plain text
// Without line breaks, control characters and loose accents.
std::string ParseUTF8(const std::string& message);

// --- Places and touches (Touching.cpp), in world units of the running scene
// Whether the areas of two objects touch. Without areas on both: whether they are within 15 units.
bool Intersects(const SceneObject& a, const SceneObject& b);
inline bool Intersects2D(const SceneObject& a, const SceneObject& b) { return Intersects(a, b); }
bool IsOver(const SceneObject& a, const SceneObject& b, float radius);
float GetDistanceBetween(const SceneObject& a, const SceneObject& b);
bool IsPointWithinObjectBounds(Vec2 point, const SceneObject& object);
Vec2 TouchPosition();  // in canvas units
Vec2 TouchWorldPosition();

// --- Things on the screen
// Gives the texts of all children the size that fits each of them, and returns it.
int SetFontSizeToSmallestInChildren(SceneObject& container);
float GetWidthOfText(Text& text);
void SimulatePress(Button& button);
bool IsTweening(const Living& target);
bool IsTweening(const std::string& id);

// --- Waiting (Waiting.cpp)
// Tests every 0.1 s until the condition holds or the time is over.
Task<void> AwaitWithTimeOut(std::function<bool()> condition, float timeLimit);

// --- Pixels (Textures.cpp). Row 0 is the bottom row; an end of -1 is the picture's edge.
using PixelUpdate = std::function<Color32(Color32 old, int x, int y)>;
void UpdateTexture(Picture texture, const PixelUpdate& UpdatePixel, int startX, int endX, int startY, int endY,
                   bool applyByRow);
void UpdateTexture(Picture texture, const PixelUpdate& UpdatePixel, bool applyByRow);
void SetTextureColor(Picture texture, const Color& color);

}  // namespace Util
