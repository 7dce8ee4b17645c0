/*
 * Throws the exceptions for containers that are overfilled or nested too deeply.
 */
#include "GameServices/msgpack/ContainerStack.h"

#include "Foundation/Format.h"
#include "GameServices/msgpack/MessagePackException.h"

namespace gs::msgpack {

void ContainerStack::failExhausted() const {
    throw MessagePackException(
        Format("{0} is end but {1}{0}End() is not called", topIsArray() ? "Array" : "Map", verb));
}

void ContainerStack::failTooDeep() {
    // Level 0 is the top level, so of 128 levels 127 can be open containers.
    throw MessagePackException(Format("Containers nest no deeper than {0} levels", MAX_STACK_SIZE - 1));
}

}
