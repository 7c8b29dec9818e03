# A screen's file is small and would spend most of its time on headers that all screens share: the
# files of a folder are compiled together. No two of them may give the same name to different things.
function(compile_folders_together target)
  get_target_property(sources ${target} SOURCES)
  list(FILTER sources EXCLUDE REGEX /src/debug/)
  foreach(source ${sources})
    cmake_path(GET source PARENT_PATH folder)
    cmake_path(RELATIVE_PATH folder BASE_DIRECTORY ${CMAKE_CURRENT_FUNCTION_LIST_DIR})
    string(MAKE_C_IDENTIFIER "${folder}" group)
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group})
  endforeach()
  set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
endfunction()
