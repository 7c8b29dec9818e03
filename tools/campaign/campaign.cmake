# The campaign's tables, written from res/campaign/ into build/data/.
file(GLOB generator CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/campaign/*.cpp)
file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/res/campaign/*.txt)
add_executable(campaign ${generator})
target_link_libraries(campaign PRIVATE rules PkgConfig::SIMDJSON)
set(stamp ${CMAKE_BINARY_DIR}/data/campaign.stamp)
add_custom_command(
  OUTPUT ${stamp}
  COMMAND campaign ${CMAKE_SOURCE_DIR}/res/campaign ${CMAKE_SOURCE_DIR}/res/data ${CMAKE_BINARY_DIR}/data
  COMMAND ${CMAKE_COMMAND} -E touch ${stamp}
  DEPENDS campaign ${sources} ${CMAKE_SOURCE_DIR}/res/data/tank.json)
add_custom_target(campaign-data ALL DEPENDS ${stamp})
