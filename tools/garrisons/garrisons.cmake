# The enemy units of other battle modes, written from res/garrisons/ into build/data/.
file(GLOB garrison_sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/res/garrisons/*.txt)
add_executable(garrisons ${CMAKE_SOURCE_DIR}/tools/garrisons/main.cpp
                         ${CMAKE_SOURCE_DIR}/tools/campaign/Source.cpp
                         ${CMAKE_SOURCE_DIR}/tools/campaign/TableWriter.cpp)
target_link_libraries(garrisons PRIVATE rules PkgConfig::SIMDJSON)
set(garrison_stamp ${CMAKE_BINARY_DIR}/data/garrisons.stamp)
add_custom_command(
  OUTPUT ${garrison_stamp}
  COMMAND garrisons ${CMAKE_SOURCE_DIR}/res/garrisons ${CMAKE_SOURCE_DIR}/res/data ${CMAKE_BINARY_DIR}/data
  COMMAND ${CMAKE_COMMAND} -E touch ${garrison_stamp}
  DEPENDS garrisons ${garrison_sources} ${CMAKE_SOURCE_DIR}/res/data/tank.json)
add_custom_target(garrison-data ALL DEPENDS ${garrison_stamp})
