# Makes music and sounds from their sources into build/Resources/sound.
file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/music/*.abc
                                    ${CMAKE_CURRENT_LIST_DIR}/effect/*.sh)
set(sounds)
foreach(source ${sources})
  get_filename_component(name ${source} NAME_WE)
  set(sound ${CMAKE_BINARY_DIR}/Resources/sound/${name}.ogg)
  add_custom_command(
    OUTPUT ${sound}
    COMMAND ${CMAKE_CURRENT_LIST_DIR}/render ${source} ${sound}
    DEPENDS ${source} ${CMAKE_CURRENT_LIST_DIR}/render
    COMMENT "Making the sound ${name}"
    VERBATIM)
  list(APPEND sounds ${sound})
endforeach()
add_custom_target(sounds ALL DEPENDS ${sounds})
