# tests/tours/NAME.tour    -> a part of the tests tours.0 and so on, and the test tours.NAME of ctest -C Single; what
#                             lies in a folder "steps" is only run by other tours
# tests/Application/NAME.sh -> the test Application.NAME, which gets the program as its argument

# The first three are as in tests/Main.cpp. The last one keeps the leak check from crashing on the thread-local memory
# of the graphics driver.
string(JOIN ":" SANITIZER_OPTIONS quarantine_size_mb=64 allocator_release_to_os_interval_ms=-1 malloc_context_size=12
    intercept_tls_get_addr=0)

function(add_program_test name)
    add_test(NAME ${name} ${ARGN} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    set_tests_properties(${name} PROPERTIES TIMEOUT 900
        ENVIRONMENT "ASAN_OPTIONS=${SANITIZER_OPTIONS}")
endfunction()

# Each process has to read the program and the content, so it plays several tours. There are many such shares, because
# the last one to end keeps the other processors waiting.
set(TOUR_SHARES 32)
file(GLOB_RECURSE tours CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/tests/tours ${GLOB_ROOT}/tests/tours/*.tour)
list(FILTER tours EXCLUDE REGEX "(^|/)steps/")
list(TRANSFORM tours REPLACE "\\.tour$" "")
# Those that go through everything take longest, so they begin first.
set(longest ${tours})
list(FILTER longest INCLUDE REGEX "every-")
list(REMOVE_ITEM tours ${longest})
list(PREPEND tours ${longest})
set(PLAY ${ENDING_WITH_CTEST} $<TARGET_FILE:tarrowby> --tour)
set(share 0)
foreach(tour IN LISTS tours)
    list(APPEND toursOf${share} ${tour})
    math(EXPR share "(${share} + 1) % ${TOUR_SHARES}")
    # Each tour also alone, for ./test NAME.
    add_program_test(tours.${tour} CONFIGURATIONS Single COMMAND ${PLAY} ${tour})
endforeach()
math(EXPR last "${TOUR_SHARES} - 1")
foreach(share RANGE ${last})
    add_program_test(tours.${share} COMMAND ${PLAY} ${toursOf${share}})
    set_tests_properties(tours.${share} PROPERTIES COST 40
        ENVIRONMENT "ASAN_OPTIONS=${SANITIZER_OPTIONS}:${SHORT_STACKS}")
endforeach()

file(GLOB scripts CONFIGURE_DEPENDS ${GLOB_ROOT}/tests/Application/*.sh)
foreach(script IN LISTS scripts)
    cmake_path(GET script STEM name)
    # "timeout" hands the signal on to all that the script has started.
    add_program_test(Application.${name}
        COMMAND ${ENDING_WITH_CTEST} timeout 0 ${script} $<TARGET_FILE:tarrowby>)
    # It counts as a long test, and so begins early: the short tests of the modules come last, so that all processors
    # end together.
    set_tests_properties(Application.${name} PROPERTIES COST 45)
endforeach()
