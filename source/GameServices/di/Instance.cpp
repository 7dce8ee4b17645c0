#include "GameServices/di/Instance.h"

namespace gs::di {

std::shared_ptr<void> Instance::As(const Type &wanted) const {
    // Type::Cast doesn't find virtual bases. The function that matches exceptions with catch blocks finds all of them.
    void *address = object.get();
    if (!address || !wanted.Info().__do_catch(&type->Info(), &address, 1))
        return nullptr;
    return {object, address};
}

}
