#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Norvex {

// Knows the models of all live events. It answers with none for one that is not there.
class IEventModelManager {
public:
    virtual ~IEventModelManager() = default;

    virtual IEventModel *GetEventById(std::string_view id) const = 0;
    // By the name of its class, without a namespace.
    virtual IEventModel *GetFirstEventByTypeName(std::string_view typeName) const = 0;
};

}
