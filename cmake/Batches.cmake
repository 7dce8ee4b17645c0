# Most of a small file's compile time goes into templates that its neighbours instantiate too, so the files
# of a directory are compiled together, a handful at a time.

option(BATCHES "Compile the files of a directory together; off, each is compiled alone" ON)

# Replaces the files in the list VARIABLE by generated ones that each include at most SIZE of one directory.
function(make_batches variable size)
    if(NOT BATCHES)
        return()
    endif()
    set(directories "")
    foreach(file IN LISTS ${variable})
        cmake_path(RELATIVE_PATH file BASE_DIRECTORY ${CMAKE_SOURCE_DIR})
        cmake_path(GET file PARENT_PATH directory)
        list(APPEND directories ${directory})
        list(APPEND filesOf_${directory} ${file})
    endforeach()
    list(REMOVE_DUPLICATES directories)

    set(batches "")
    foreach(directory IN LISTS directories)
        add_batches(${directory}/Batch 0 ${size} ${filesOf_${directory}})
    endforeach()
    set(${variable} ${batches} PARENT_SCOPE)
endfunction()

# Appends to `batches`. Too many files are halved by a digit of their names' hashes, again and again, so
# a file that is added or removed disturbs no batch but its own.
function(add_batches name depth size)
    list(LENGTH ARGN count)
    if(count GREATER size)
        set(half0 "")
        set(half1 "")
        foreach(file IN LISTS ARGN)
            cmake_path(GET file STEM stem)
            string(MD5 hash ${stem})
            string(SUBSTRING ${hash} ${depth} 1 digit)
            math(EXPR half "0x${digit} % 2")
            list(APPEND half${half} ${file})
        endforeach()
        math(EXPR depth "${depth} + 1")
        add_batches(${name}0 ${depth} ${size} ${half0})
        add_batches(${name}1 ${depth} ${size} ${half1})
    elseif(count GREATER 0)
        # Found through the include folders: without a path of this checkout, ccache serves all others.
        list(TRANSFORM ARGN REPLACE "^(source|tests)/(.*)$" "#include \"\\2\"\n" OUTPUT_VARIABLE includes)
        list(JOIN includes "" text)
        file(CONFIGURE OUTPUT batches/${name}.cpp CONTENT "${text}")
        list(APPEND batches ${CMAKE_BINARY_DIR}/batches/${name}.cpp)
    endif()
    set(batches ${batches} PARENT_SCOPE)
endfunction()
