# What every target is compiled and linked with. Optimisation and sanitizers are the presets' part.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR})

include_directories(source)
add_link_options(-fuse-ld=mold)

# Game rules depend on floating-point results and on integers that wrap.
add_compile_options(-ffp-contract=off -fwrapv)

# Debuggers and failed tests name files from the project's folder on, so what ccache has from another checkout leads here.
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)

# Warnings are the business of the tests' build: another optimisation brings other false ones, and whoever only wants to
# play can't mend them. Each version of GCC has false ones of its own, so only those of GCC 12 are errors.
if(NOT CMAKE_CXX_COMPILER_ID STREQUAL "GNU" OR NOT TESTING STREQUAL "Tests")
    add_compile_options(-w)
else()
    set(BY_VERSION -Werror)
    if(NOT CMAKE_CXX_COMPILER_VERSION MATCHES "^12")
        # Later ones take spans for owners, reject more members that are named like their types, and mind overloads of
        # virtual functions.
        set(BY_VERSION -Wno-dangling-reference -Wno-changes-meaning -Wno-overloaded-virtual)
    endif()
    add_compile_options(-Wall -Wextra ${BY_VERSION} -Wshadow=local -Wsuggest-override
        # Empty defaults of virtual functions, and records that are filled by name in part, are fine.
        -Wno-unused-parameter -Wno-missing-field-initializers
        # GCC 12 reports these two falsely.
        -Wno-array-bounds -Wno-restrict
        # It takes a source file in a batch for a header.
        -Wno-subobject-linkage)
endif()

# GCC spends a tenth to a sixth of its time on collecting garbage, unless it waits until there is more. Large batches
# then never do it. The code that it makes stays the same, so ccache ignores the option.
set(LATE_COLLECTION "")
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
    set(kilobytes 400000)
    if(BATCHES STREQUAL "Large")
        set(kilobytes 600000)
    endif()
    set(LATE_COLLECTION --param=ggc-min-heapsize=${kilobytes})
    add_compile_options(${LATE_COLLECTION})
endif()

set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/compile.sh)

# ccache also serves other checkouts of the same tree, and other build folders of this one: what lies
# below its base folder is compared by relative path. It has room for eight checkouts at work. The namespace leaves out
# what was cached without a look at when the headers were saved.
find_program(CCACHE ccache)
if(CCACHE)
    cmake_path(IS_PREFIX CMAKE_SOURCE_DIR "${CMAKE_BINARY_DIR}" NORMALIZE builtInside)
    if(builtInside)
        set(baseFolder ${CMAKE_SOURCE_DIR})
    else()
        set(baseFolder ${CMAKE_BINARY_DIR})
    endif()
    # ccache takes "$x" in it for a variable of the environment, and fails where that isn't set.
    if(baseFolder MATCHES "[$]")
        set(baseFolder "")
    endif()
    list(APPEND CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${baseFolder} CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1
        CCACHE_DEPEND=1 CCACHE_NAMESPACE=2 CCACHE_MAXSIZE=25G CCACHE_IGNOREOPTIONS=${LATE_COLLECTION}
        CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
    if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
        add_compile_options(-fpch-preprocess)
    endif()
endif()

# The precompiled headers only save time: every file still includes what it uses. They hold standard and library
# headers, and with large batches also those of ours that half of the files include; else one of ours would rebuild
# everything whenever it changes.
set(COMMON_HEADERS "")
if(BATCHES STREQUAL "Large")
    # In angle brackets, or the header would name this checkout, and ccache would know it in no other one.
    set(COMMON_HEADERS
        <Foundation/Describe.h> <Foundation/Format.h> <Foundation/Geometry.h> <Foundation/Time.h>
        <Hostside/Canvas/Image.h> <Hostside/Frames/Routine.h> <Hostside/Scene/EventList.h>
        <Hostside/Scene/SceneObject.h> <Engine/Services/Configuration/ConfigMap.h> <Engine/Services/EventService.h>
        <Engine/Services/Services.h> <Engine/State/StateHandler.h> <Engine/State/UntypedDictionaryHelper.h>
        <Engine/UI/Binding/OneShotAction.h> <Engine/Utilities/Observable.h>)
endif()
function(add_precompiled_header name)
    # ccache takes an old one that lies there for an input of the new one. It would find neither this nor anything that
    # is compiled with it.
    set(old ${CMAKE_BINARY_DIR}/CMakeFiles/${name}.dir/cmake_pch.hxx.gch)
    if("${CMAKE_CURRENT_FUNCTION_LIST_FILE}" IS_NEWER_THAN "${old}")
        file(REMOVE ${old})
    endif()
    file(CONFIGURE OUTPUT ${name}.cpp CONTENT "")
    add_library(${name} OBJECT ${CMAKE_BINARY_DIR}/${name}.cpp)
    target_precompile_headers(${name} PRIVATE
        <algorithm> <any> <array> <atomic> <bit> <chrono> <cmath> <compare> <concepts> <condition_variable>
        <coroutine> <cstdint> <cstring> <deque> <exception> <filesystem> <fstream> <functional> <initializer_list>
        <iterator> <limits> <list> <map> <memory> <mutex> <numeric> <optional> <queue> <set> <span> <sstream>
        <stdexcept> <string> <string_view> <thread> <tuple> <type_traits> <typeindex> <unordered_map>
        <unordered_set> <utility> <variant> <vector> ${COMMON_HEADERS} ${ARGN})
endfunction()

add_precompiled_header(Precompiled)

# What the game spends its time in is optimised more than the rest.
set(HOT_MODULES "" CACHE STRING "Modules, or directories of them, that are compiled with -O2, whatever the others are")
string(REPLACE ";" "|" HOT_PATTERN "${HOT_MODULES}")
set(HOT_OPTIONS -O2)
if(HOT_MODULES)
    add_precompiled_header(PrecompiledForHotModules)
    target_compile_options(PrecompiledForHotModules PRIVATE ${HOT_OPTIONS})
endif()

# A precompiled header only fits files with the same optimisation, and a target has but one.
function(make_hot)
    set(header ${CMAKE_BINARY_DIR}/CMakeFiles/PrecompiledForHotModules.dir/cmake_pch.hxx)
    set_source_files_properties(${ARGN} PROPERTIES SKIP_PRECOMPILE_HEADERS ON OBJECT_DEPENDS ${header}.gch
        COMPILE_OPTIONS "${HOT_OPTIONS};-Winvalid-pch;-include;${header}")
endfunction()

if(TESTING STREQUAL "Tests")
    # A test's own code runs once: optimising it costs more than it saves.
    set(TEST_OPTIONS -O0)
    add_precompiled_header(PrecompiledForTests <gmock/gmock.h> <gtest/gtest.h>)
    target_compile_options(PrecompiledForTests PRIVATE ${TEST_OPTIONS})
endif()
