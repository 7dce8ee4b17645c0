# tests/tours/NAME.tour    -> the test tours.NAME; what lies in a folder "steps" is only run by other tours
# tests/Application/NAME.sh -> the test Application.NAME, which gets the program as its argument

# The first three as in tests/Main.cpp. And the leak check can crash on the thread-local memory of the graphics driver.
string(JOIN ":" SANITIZER_OPTIONS quarantine_size_mb=64 allocator_release_to_os_interval_ms=-1 malloc_context_size=12
    intercept_tls_get_addr=0)

function(add_program_test name)
    add_test(NAME ${name} COMMAND ${ARGN} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    set_tests_properties(${name} PROPERTIES TIMEOUT 300 ENVIRONMENT ASAN_OPTIONS=${SANITIZER_OPTIONS})
endfunction()

file(GLOB_RECURSE tours CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/tests/tours tests/tours/*.tour)
list(FILTER tours EXCLUDE REGEX "(^|/)steps/")
list(TRANSFORM tours REPLACE "\\.tour$" "")
# These take half a minute, most others less than ten seconds.
set(LONG_TOURS every-popup events/event-templates events/every-event week)
foreach(tour IN LISTS tours)
    add_program_test(tours.${tour} tarrowby --tour ${tour})
    if(tour IN_LIST LONG_TOURS)
        set_tests_properties(tours.${tour} PROPERTIES COST 30)
    endif()
endforeach()

file(GLOB scripts CONFIGURE_DEPENDS tests/Application/*.sh)
foreach(script IN LISTS scripts)
    cmake_path(GET script STEM name)
    add_program_test(Application.${name} ${script} $<TARGET_FILE:tarrowby>)
endforeach()
