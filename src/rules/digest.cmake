# A number that changes with any file of the rules, for a program that has them:
#
#   include(src/rules/digest.cmake)
#   target_sources(rules PRIVATE ${rules_digest})
if(NOT CMAKE_SCRIPT_MODE_FILE)
  file(GLOB_RECURSE rules_files CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/*.cpp ${CMAKE_CURRENT_LIST_DIR}/*.h)
  set(rules_digest ${CMAKE_BINARY_DIR}/rules_digest.cpp)
  add_custom_command(OUTPUT ${rules_digest}
                     COMMAND ${CMAKE_COMMAND} -DOUTPUT=${rules_digest} -P ${CMAKE_CURRENT_LIST_FILE}
                     DEPENDS ${rules_files} ${CMAKE_CURRENT_LIST_FILE})
  return()
endif()

file(GLOB_RECURSE files RELATIVE ${CMAKE_CURRENT_LIST_DIR} ${CMAKE_CURRENT_LIST_DIR}/*.cpp ${CMAKE_CURRENT_LIST_DIR}/*.h)
list(SORT files)
foreach(file ${files})
  file(SHA256 ${CMAKE_CURRENT_LIST_DIR}/${file} digest)
  string(APPEND all "${file} ${digest}\n")
endforeach()
string(SHA256 digest "${all}")
string(SUBSTRING ${digest} 0 16 digest)
file(WRITE ${OUTPUT} "#include <cstdint>\n\nextern const uint64_t rulesDigest;\nconst uint64_t rulesDigest = 0x${digest};\n")
