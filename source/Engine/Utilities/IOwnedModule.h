#pragma once

#include "Foundation/Types.h"

namespace Norvex {

// A part of an owner, which keeps at most one module of each class.
template <typename OwnerType>
class IOwnedModule {
public:
    virtual ~IOwnedModule() = default;

    virtual OwnerType *Owner() const = 0;
    virtual void SetOwner(OwnerType *owner) = 0;
    virtual void Attach() = 0;
    virtual void Detach() = 0;
};

// What a module may ask of whoever keeps it.
class IModuleRemover {
public:
    virtual ~IModuleRemover() = default;
    // A class that is not there is ignored.
    virtual void RemoveModule(const Type &type) = 0;
};

}
