#include "GameServices/di/Injector.h"

namespace gs::di {

void *Injector::Get(const Type &type) {
    const Instance service = GetService(type.FullName());
    void *cast = service.As(type).get();
    if (!cast)
        throw CastError(service.Class().FullName() + " is not a " + type.FullName());
    return cast;
}

}
