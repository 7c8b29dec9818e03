# Draws all pictures from their lists and sources into build/Resources, and makes the fonts.
set(ART_DENSITY 2 CACHE STRING "Pixels drawn for one pixel of the design canvas; half for scenes")

set(tool ${CMAKE_CURRENT_LIST_DIR}/tool)
add_library(art STATIC ${tool}/Picture.cpp ${tool}/Atlas.cpp ${tool}/Surface.cpp)
file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/families/*.cpp
                                    ${CMAKE_CURRENT_LIST_DIR}/model/*.cpp)
add_executable(draw ${sources} ${tool}/main.cpp ${tool}/Family.cpp ${tool}/Font.cpp ${tool}/Svg.cpp)
add_executable(sheet ${tool}/sheet.cpp)
foreach(target art draw sheet)
  target_include_directories(${target} PUBLIC ${CMAKE_CURRENT_LIST_DIR})
  target_link_libraries(${target} PUBLIC PkgConfig::RSVG PkgConfig::SIMDJSON Threads::Threads)
endforeach()
target_link_libraries(draw PRIVATE art)
target_link_libraries(sheet PRIVATE art)
target_compile_options(draw PRIVATE -O3 -ffast-math)
target_precompile_headers(draw PRIVATE ${standard_headers})

file(GLOB_RECURSE pictures CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/*.txt
                                             ${CMAKE_CURRENT_LIST_DIR}/*.svg)
add_custom_command(
  OUTPUT ${CMAKE_BINARY_DIR}/Resources/pictures.txt
  COMMAND draw ${CMAKE_CURRENT_LIST_DIR} ${CMAKE_BINARY_DIR} ${ART_DENSITY}
  DEPENDS draw ${pictures} ${CMAKE_SOURCE_DIR}/res/data/tank.json
  COMMENT "Drawing pictures"
  USES_TERMINAL  # tells how far it is
  VERBATIM)
add_custom_target(pictures ALL DEPENDS ${CMAKE_BINARY_DIR}/Resources/pictures.txt)
