# The libraries' own sources, as Debian has them: what a page needs of each.
set(libraries ${CMAKE_BINARY_DIR}/tools/libraries)
function(add_source name)
  cmake_parse_arguments(SOURCE "" "" "FILES;INCLUDE;DEFINE" ${ARGN})
  set(folder ${libraries}/${name})
  list(TRANSFORM SOURCE_FILES PREPEND ${folder}/)
  list(TRANSFORM SOURCE_INCLUDE PREPEND ${folder}/)
  file(GLOB files ${SOURCE_FILES})
  add_library(${name} STATIC ${files})
  target_include_directories(${name} SYSTEM PUBLIC ${SOURCE_INCLUDE})
  target_compile_definitions(${name} PRIVATE ${SOURCE_DEFINE})
  target_compile_options(${name} PRIVATE -w)
endfunction()

add_source(libsdl2
  INCLUDE include
  FILES src/*.c src/atomic/*.c src/audio/*.c src/audio/disk/*.c src/audio/dummy/*.c src/audio/emscripten/*.c
        src/cpuinfo/*.c src/dynapi/*.c src/events/*.c src/file/*.c src/filesystem/emscripten/*.c
        src/haptic/*.c src/haptic/dummy/*.c src/hidapi/*.c src/joystick/*.c
        src/joystick/emscripten/*.c src/libm/*.c src/loadso/dlopen/*.c src/locale/*.c
        src/locale/emscripten/*.c src/misc/*.c src/misc/emscripten/*.c src/power/*.c
        src/power/emscripten/*.c src/render/*.c src/render/*/*.c src/sensor/*.c src/sensor/dummy/*.c
        src/stdlib/*.c src/thread/*.c src/thread/generic/*.c src/timer/*.c src/timer/unix/*.c
        src/video/*.c src/video/emscripten/*.c src/video/yuv2rgb/*.c)
add_source(freetype
  INCLUDE include
  FILES src/base/ftbase.c src/base/ftbbox.c src/base/ftbitmap.c src/base/ftdebug.c
        src/base/ftglyph.c src/base/ftinit.c src/base/ftstroke.c src/base/ftsystem.c
        src/*/autofit.c src/*/bdf.c src/*/cff.c src/*/ftcache.c src/*/ftgzip.c src/*/ftlzw.c
        src/*/pcf.c src/*/pfr.c src/*/psaux.c src/*/pshinter.c src/*/psnames.c src/*/raster.c
        src/*/sdf.c src/*/sfnt.c src/*/smooth.c src/*/svg.c src/*/truetype.c src/*/type1.c
        src/*/type1cid.c src/*/type42.c src/*/winfnt.c
  DEFINE FT2_BUILD_LIBRARY)
add_source(libsdl2-ttf INCLUDE . FILES SDL_ttf.c DEFINE TTF_USE_HARFBUZZ=0)
target_link_libraries(libsdl2-ttf PUBLIC libsdl2 freetype)
add_source(pugixml INCLUDE src FILES src/pugixml.cpp)
add_source(simdjson INCLUDE singleheader FILES singleheader/simdjson.cpp)
add_library(nlohmann-json3 INTERFACE)
target_include_directories(nlohmann-json3 SYSTEM INTERFACE ${libraries}/nlohmann-json3/single_include)
