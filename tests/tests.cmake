# Tests: one program for each folder of tests/, and every script that plays the game; and the benchmarks.
enable_testing()
set(layers_engine engine)
set(layers_rules rules)
set(layers_server server rules)
set(layers_client client engine rules server life)
set(layers_art art)
# Its doors lead to a server, and model players press what has a red dot.
set(more_client tests/server/Gifts.cpp)
set(areas engine rules server client)
if(TARGET art)
  list(APPEND areas art)
endif()
foreach(area ${areas})
  add_program(test-${area} SOURCES tests/${area}/*.cpp ${more_${area}}
              USES ${layers_${area}} PkgConfig::SDL PkgConfig::PUGIXML PkgConfig::SIMDJSON
                   PkgConfig::SQLITE GTest::gmock GTest::gtest_main)
  target_compile_options(test-${area} PRIVATE -O0)
  if(NOT area STREQUAL art)  # a single file
    target_precompile_headers(test-${area} PRIVATE ${standard_headers} <gmock/gmock.h>)
  endif()
  if(area STREQUAL client)
    compile_folders_together(test-${area})
  endif()
  add_dependencies(test-${area} campaign-data garrison-data)
  add_test(NAME ${area} COMMAND test-${area} --gtest_brief=1)
endforeach()
# Statements must suit either engine of the storage.
add_test(NAME server-postgres COMMAND test-server --gtest_brief=1
         --gtest_filter=AbsentPlayers*:AnyMessages*:Server/WrongClock*:Accounts*:ComputerCommanders*:GiftCodes*:Legion*:LongAwards*:Neighbours*:Rankings*:Sessions*)
set_tests_properties(server-postgres PROPERTIES ENVIRONMENT TEST_ON_POSTGRES=1)
add_test(NAME balance COMMAND balance --check)
if(NOT debug_folder)  # scripts use those verbs
  file(GLOB scripts CONFIGURE_DEPENDS tests/scripts/*.txt)
  foreach(script ${scripts})
    get_filename_component(name ${script} NAME_WE)
    add_test(NAME play-${name}
             COMMAND ${CMAKE_SOURCE_DIR}/tests/scripts/run ${CMAKE_BINARY_DIR}/ferrovant ${script})
  endforeach()
endif()

add_program(bench SOURCES bench/*.cpp ${debug_sources}
            USES client engine rules server life PkgConfig::SDL PkgConfig::SIMDJSON benchmark::benchmark_main)
