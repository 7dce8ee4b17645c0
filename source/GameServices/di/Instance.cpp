#include "GameServices/di/Instance.h"

namespace gs::di {

std::shared_ptr<void> Instance::As(const Type &wanted) const {
    // Type::Cast knows only the bases at fixed places; the rule by which errors are caught finds all of them.
    void *address = object.get();
    if (!address || !wanted.Info().__do_catch(&type->Info(), &address, 1))
        return nullptr;
    return {object, address};
}

}
