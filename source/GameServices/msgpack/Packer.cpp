/*
 * Handles the uncommon ends of a container: a wrong type or missing values throw, or nils fill the
 * gap before endContainer() pops the level.
 */
#include "GameServices/msgpack/Packer.h"

#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace gs::msgpack {

void AbstractPacker::fillContainer(ContainerStack::Type type, bool isOfType, bool check) {
    const std::string_view name = type == ContainerStack::TYPE_ARRAY ? "Array" : "Map";
    if (!isOfType)
        throw MessagePackException(Format("write{0}End() is called but write{0}Begin() is not called", name));
    if (check)
        throw MessagePackException(Format("write{0}End(check=true) is called but the {1} is not end{2}", name,
                                          ToLower(name), describeMissing(stack.getTopCount())));
    // Ends only because writeNil() lowers the top count.
    while (stack.getTopCount() > 0)
        writeNil();
}

}
