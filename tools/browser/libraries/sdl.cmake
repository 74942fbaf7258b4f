# Window, input, sound and pictures.
set(folders . atomic audio audio/emscripten audio/dummy audio/disk cpuinfo dynapi events file haptic haptic/dummy joystick
  joystick/emscripten loadso/dlopen locale locale/emscripten main/dummy misc misc/emscripten power power/emscripten
  filesystem/emscripten render render/opengles2 render/software sensor sensor/dummy stdlib thread thread/generic timer
  timer/unix video video/emscripten video/dummy video/yuv2rgb libm hidapi)
list(TRANSFORM folders REPLACE "(.+)" "src/\\1/*.c")
library(SDL2 libsdl2 ${folders} INCLUDES include)

set(image IMG*.c INCLUDES .)
if(EXISTS ${sources}/libsdl2-image/src)  # since Debian 13
  set(image src/IMG*.c INCLUDES include)
endif()
library(SDL2_image libsdl2-image ${image} USES SDL2
  DEFINES USE_STBIMAGE LOAD_PNG LOAD_JPG LOAD_SVG SAVE_PNG=1 SAVE_JPG=1 SDL_IMAGE_SAVE_PNG=1 SDL_IMAGE_SAVE_JPG=1)

# There are two MP3 decoders, and each version of SDL_mixer uses one. `../prepare` finds the one for Debian 13.
set(mixer ${sources}/libsdl2-mixer/src)
library(SDL2_mixer libsdl2-mixer src/*.c src/codecs/*.c INCLUDES include USES SDL2
  PRIVATE ${mixer} ${mixer}/codecs ${mixer}/codecs/dr_libs ${sources}/libsfml/extlibs/headers
  DEFINES MUSIC_WAV MUSIC_MP3_DRMP3 MUSIC_MP3_MINIMP3)
