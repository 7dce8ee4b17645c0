#pragma once

#include "Foundation/Types.h"

namespace Norvex {

// A part of an owner object. Each owner has at most one module of each class.
template <typename OwnerType>
class IOwnedModule {
public:
    virtual ~IOwnedModule() = default;

    virtual OwnerType *Owner() const = 0;
    virtual void SetOwner(OwnerType *owner) = 0;
    virtual void Attach() = 0;
    virtual void Detach() = 0;
};

// Lets modules remove themselves or others from their owner.
class IModuleRemover {
public:
    virtual ~IModuleRemover() = default;
    // Does nothing if there is no module of this type.
    virtual void RemoveModule(const Type &type) = 0;
};

}
