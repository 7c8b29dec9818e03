# Draws all pictures from their lists and sources into build/Resources, and makes the fonts.
set(ART_SCALE 1 CACHE STRING "Pixels drawn for one pixel of the design canvas")

file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/tool/*.cpp
                                    ${CMAKE_CURRENT_LIST_DIR}/families/*.cpp
                                    ${CMAKE_CURRENT_LIST_DIR}/model/*.cpp)
list(FILTER sources EXCLUDE REGEX tool/sheet.cpp)
add_executable(draw ${sources})
add_executable(sheet ${CMAKE_CURRENT_LIST_DIR}/tool/sheet.cpp ${CMAKE_CURRENT_LIST_DIR}/tool/Surface.cpp)
foreach(program draw sheet)
  target_include_directories(${program} PRIVATE ${CMAKE_CURRENT_LIST_DIR})
  target_link_libraries(${program} PRIVATE PkgConfig::RSVG PkgConfig::SIMDJSON Threads::Threads)
endforeach()
target_compile_options(draw PRIVATE -O3 -ffast-math)

file(GLOB_RECURSE pictures CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/*.txt
                                             ${CMAKE_CURRENT_LIST_DIR}/*.svg)
add_custom_command(
  OUTPUT ${CMAKE_BINARY_DIR}/Resources/pictures.txt
  COMMAND draw ${CMAKE_CURRENT_LIST_DIR} ${CMAKE_BINARY_DIR} ${ART_SCALE}
  DEPENDS draw ${pictures} ${CMAKE_SOURCE_DIR}/res/data/tank.json
  COMMENT "Drawing pictures"
  VERBATIM)
add_custom_target(pictures ALL DEPENDS ${CMAKE_BINARY_DIR}/Resources/pictures.txt)
