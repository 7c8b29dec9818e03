# Most files are small and would spend their time on headers that all share, and on what each of them
# makes of the same templates: the files of a folder are compiled together, up to 16 at a time. No two
# of them may give the same name to different things. A missing include may go unnoticed for a while;
# tools/fuzz compiles each file of the server and the rules by itself.
function(compile_folders_together target)
  get_target_property(sources ${target} SOURCES)
  list(FILTER sources INCLUDE REGEX "[.]cpp$")
  list(FILTER sources EXCLUDE REGEX /src/debug/)
  foreach(source ${sources})
    cmake_path(GET source PARENT_PATH folder)
    cmake_path(RELATIVE_PATH folder BASE_DIRECTORY ${CMAKE_CURRENT_FUNCTION_LIST_DIR})
    string(MAKE_C_IDENTIFIER "${folder}" group)
    math(EXPR part "0${files_${group}} / 16")
    math(EXPR files_${group} "0${files_${group}} + 1")
    if(part)
      string(APPEND group _${part})
    endif()
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group})
  endforeach()
  set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
endfunction()
