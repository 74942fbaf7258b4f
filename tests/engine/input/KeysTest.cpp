#include <gtest/gtest.h>

#include "engine/input/Keys.h"
#include "engine/input/Pointer.h"
#include "engine/input/SdlInput.h"

// Sends all keys as SDL events.
struct KeysFixture : testing::Test {
  void TearDown() override { Input::Reset(); }
  static void Send(Uint32 type, SDL_Keycode key) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym.sym = key;
    HandleSdlEvent(event, {960, 545});
  }
};

TEST_F(KeysFixture, KeyIsDownForOneFrameThenHeldThenUpForOneFrame) {
  Send(SDL_KEYDOWN, SDLK_LEFT);
  Send(SDL_KEYDOWN, SDLK_LEFT);  // the system repeats keys that are held down
  Send(SDL_KEYDOWN, SDLK_7);
  Input::Update();
  EXPECT_TRUE(Input::WasKeyPressed(Key::Left) && Input::IsKeyHeld(Key::Left));
  EXPECT_TRUE(Input::WasKeyPressed(KeyFromName("left")) && Input::WasKeyPressed(KeyFromName("7")));

  Send(SDL_KEYDOWN, SDLK_LEFT);
  Input::Update();
  EXPECT_FALSE(Input::WasKeyPressed(Key::Left));
  EXPECT_TRUE(Input::IsKeyHeld(Key::Left));

  Send(SDL_KEYUP, SDLK_LEFT);
  Input::Update();
  EXPECT_TRUE(Input::WasKeyReleased(Key::Left));
  EXPECT_FALSE(Input::IsKeyHeld(Key::Left));
  Input::Update();
  EXPECT_FALSE(Input::WasKeyReleased(Key::Left));
}

TEST_F(KeysFixture, WindowPositionsAreConvertedToCanvasUnitsAndTouchesCountOnce) {
  // The window is half as large as the canvas. In the window, y points down.
  SDL_Event event{};
  event.type = SDL_MOUSEMOTION;
  event.motion.x = 480;
  event.motion.y = 45;
  HandleSdlEvent(event, {960, 545});
  EXPECT_EQ(Input::PointerPosition(), Vec2(960, 1000));

  // SDL also reports touches as movements of a mouse.
  event.motion.which = SDL_TOUCH_MOUSEID;
  event.motion.x = 10;
  HandleSdlEvent(event, {960, 545});
  EXPECT_EQ(Input::PointerPosition(), Vec2(960, 1000));
}
