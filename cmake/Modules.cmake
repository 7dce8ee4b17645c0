# Turns the directories below source/ and tests/ into targets, so that adding a file needs no edit here.

# The modules added so far: a later one may use them all.
set(MODULES "")

# The most files in a small batch: few enough that a changed file is compiled and tested within 20 seconds.
set(SOURCES_PER_BATCH 12)
set(TESTS_PER_BATCH 5)
set(UNLINKED_PER_BATCH 33)

# source/NAME becomes an object library (a static one would drop files that only register themselves),
# and tests/NAME its tests. HEADERS are include folders that no other module sees.
function(add_module name)
    cmake_parse_arguments(PARSE_ARGV 1 module "" "" "LIBRARIES;HEADERS")
    file(GLOB_RECURSE files CONFIGURE_DEPENDS ${GLOB_ROOT}/source/${name}/*.cpp)
    add_objects(${name} ${files})
    target_link_libraries(${name} PRIVATE ${module_LIBRARIES})
    target_include_directories(${name} SYSTEM PRIVATE ${module_HEADERS})
    list(APPEND MODULES ${name})
    set(MODULES ${MODULES} PARENT_SCOPE)
    add_module_tests(${name})
endfunction()

function(add_objects name)
    set(files ${ARGN})
    set(hotFiles ${ARGN})
    list(FILTER hotFiles INCLUDE REGEX "/source/(${HOT_PATTERN})/")
    list(REMOVE_ITEM files ${hotFiles})
    # The files of the backend get batches of their own, because link_backend takes these without the others.
    set(backendFiles ${files})
    list(FILTER backendFiles INCLUDE REGEX "/StandIns/Backend/")
    list(REMOVE_ITEM files ${backendFiles})
    make_batches(hotFiles ${SOURCES_PER_BATCH})
    make_batches(backendFiles ${SOURCES_PER_BATCH})
    make_batches(files ${SOURCES_PER_BATCH})
    make_hot(${hotFiles})
    if(NOT TARGET ${name})
        add_library(${name} OBJECT)
    endif()
    # Of an inline function the linker takes the first copy, so the files that are optimised more come first.
    target_sources(${name} PRIVATE ${hotFiles} ${backendFiles} ${files})
    target_precompile_headers(${name} REUSE_FROM Precompiled)
endfunction()

# The client libraries stand side by side: one module for each source/<Name>Sdk that was not added before.
macro(add_client_libraries)
    file(GLOB clientLibraries CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/source ${GLOB_ROOT}/source/*Sdk)
    list(REMOVE_ITEM clientLibraries ${MODULES})
    foreach(clientLibrary IN LISTS clientLibraries)
        add_module(${clientLibrary})
    endforeach()
endmacro()

# An executable from source/Application and all modules but those that are named here. The tours and the demos can be
# left out like a module, as Tours.
function(add_program name)
    if(NOT TARGET Tours)
        file(GLOB_RECURSE files CONFIGURE_DEPENDS ${GLOB_ROOT}/source/Application/*.cpp)
        set(tours ${files})
        list(FILTER tours INCLUDE REGEX "/Application/(Demo|Tours)/")
        list(REMOVE_ITEM files ${tours})
        add_objects(Application ${files})
        add_objects(Tours ${tours})
    endif()
    # They come last: of an inline function the linker takes the first copy, and that of a hot module is optimised more.
    list(APPEND MODULES Application Tours)
    if(ARGN)
        list(REMOVE_ITEM MODULES ${ARGN})
    endif()
    add_linked_executable(${name} Precompiled)
    set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
endfunction()

function(add_linked_executable name precompiled)
    add_executable(${name} ${ARGN})
    # The stack traces of errors only find names of functions that are exported.
    set_target_properties(${name} PROPERTIES ENABLE_EXPORTS ON)
    target_link_libraries(${name} PRIVATE ${MODULES})
    target_precompile_headers(${name} REUSE_FROM ${precompiled})
    # As the linker leaves it in the disk's cache, the program takes a fifth more processor time than a copy of it does.
    add_custom_command(TARGET ${name} POST_BUILD
        COMMAND cp $<TARGET_FILE:${name}> $<TARGET_FILE:${name}>.copy
        COMMAND mv $<TARGET_FILE:${name}>.copy $<TARGET_FILE:${name}> VERBATIM)
endfunction()

# Adds the backend to a program of the modules between Hostside and StandIns, whose tests talk to it, too. The backend
# needs the codecs of GameServices, and no higher module.
function(link_backend name)
    if("CommonSdk" IN_LIST MODULES AND NOT "StandIns" IN_LIST MODULES)
        target_sources(${name} PRIVATE "$<FILTER:$<TARGET_OBJECTS:StandIns>,INCLUDE,/StandIns/Backend/>")
        target_link_libraries(${name} PRIVATE OstrelSdk GameServices ${BACKEND_LINK_LIBRARIES})
    endif()
endfunction()

# tests/MODULE/**.cpp            -> MODULETests, with GoogleTest
# tests/MODULE/Benchmarks/*.cpp  -> MODULEBenchmarks, with Google Benchmark
# tests/MODULE/Fuzz/NAME.cpp     -> NAMEFuzz, with libFuzzer
function(add_module_tests module)
    file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${GLOB_ROOT}/tests/${module}/*.cpp)
    set(benchmarks ${tests})
    set(fuzzers ${tests})
    list(FILTER tests EXCLUDE REGEX "/tests/${module}/(Benchmarks|Fuzz)/")
    list(FILTER benchmarks INCLUDE REGEX "/tests/${module}/Benchmarks/")
    list(FILTER fuzzers INCLUDE REGEX "/tests/${module}/Fuzz/")
    if(module STREQUAL "Game")
        # The game's content names classes of the workbench, such as LevelPlayerLite.
        set(workbench LevelEditor)
    endif()

    if(TESTING STREQUAL "Tests" AND tests)
        # Tests in different directories use the same private names, so a batch must not go on into the next directory.
        if(BATCHES)
            set(BATCHES Small)
        endif()
        make_batches(tests ${TESTS_PER_BATCH})
        add_linked_executable(${module}Tests PrecompiledForTests ${tests} tests/Main.cpp)
        target_compile_options(${module}Tests PRIVATE ${TEST_OPTIONS})
        target_include_directories(${module}Tests PRIVATE tests)
        target_link_libraries(${module}Tests PRIVATE gmock gtest ${workbench})
        link_backend(${module}Tests)
        add_sharded_test(${module})
    endif()
    if(TESTING STREQUAL "Tests")
        set_property(GLOBAL APPEND PROPERTY UNLINKED ${benchmarks} ${fuzzers})
    elseif(TESTING STREQUAL "Benchmarks" AND benchmarks)
        add_linked_executable(${module}Benchmarks Precompiled ${benchmarks})
        target_link_libraries(${module}Benchmarks PRIVATE benchmark_main benchmark ${workbench})
        target_include_directories(${module}Benchmarks PRIVATE tests)
        if(module STREQUAL "GameServices")
            target_link_libraries(${module}Benchmarks PRIVATE muparser)
        endif()
        link_backend(${module}Benchmarks)
    elseif(TESTING STREQUAL "Fuzz")
        foreach(file IN LISTS fuzzers)
            cmake_path(GET file STEM name)
            add_linked_executable(${name}Fuzz Precompiled ${file})
            target_include_directories(${name}Fuzz PRIVATE tests)
            target_link_options(${name}Fuzz PRIVATE -fsanitize=fuzzer)
        endforeach()
    endif()
endfunction()

# Compiles the benchmarks and fuzz targets of all modules, to show if a change breaks them. Other presets link them.
function(add_unlinked_tests)
    get_property(files GLOBAL PROPERTY UNLINKED)
    make_mixed_batches(files ${UNLINKED_PER_BATCH})
    add_library(UnlinkedTests OBJECT ${files})
    # Checking the syntax alone takes a small part of the time. The object files are empty ones, which compile.sh makes.
    target_compile_options(UnlinkedTests PRIVATE ${TEST_OPTIONS} -fsyntax-only)
    target_include_directories(UnlinkedTests PRIVATE tests)
    target_precompile_headers(UnlinkedTests REUSE_FROM PrecompiledForTests)
endfunction()

# The address sanitizer notes for each allocation by which calls the program got there. Noting twelve calls takes a
# tenth of the time, so tests that run together note only two; a test or tour that runs alone notes more. With only one,
# the leak check finds nothing.
set(SHORT_STACKS malloc_context_size=2)

# When ctest is ended, this ends the programs that it has started, too: otherwise they would run on.
set(ENDING_WITH_CTEST setpriv --pdeathsig TERM)

# A process for each test would spend most of its time on starting. So every test program runs as a few
# processes side by side, and GoogleTest deals its tests out among them.
function(add_sharded_test module)
    # The cost is in seconds, as ctest itself measures it for the tours: ctest begins with the tests that cost most.
    set(shards 2)
    set(cost 5)
    # These play whole levels, and take as long as all others together.
    if(module STREQUAL "Game")
        set(shards 14)
        set(cost 45)
    elseif(module STREQUAL "LevelEditor")
        set(shards 4)
        set(cost 45)
    endif()
    math(EXPR last "${shards} - 1")
    foreach(shard RANGE ${last})
        add_test(NAME ${module}.${shard} COMMAND ${ENDING_WITH_CTEST} $<TARGET_FILE:${module}Tests>
            WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
        set_tests_properties(${module}.${shard} PROPERTIES TIMEOUT 1200 COST ${cost}
            ENVIRONMENT
            "GTEST_BRIEF=1;GTEST_TOTAL_SHARDS=${shards};GTEST_SHARD_INDEX=${shard};ASAN_OPTIONS=${SHORT_STACKS}")
    endforeach()
endfunction()
