#pragma once

#include "Engine/Utilities/ComponentHolder.h"

namespace Norvex {

// Which models a file means: those of exactly the class with this full name. Without a dot, it is the class's own name
// or that of a model's asset.
struct ModelKind {
    const Type *type = nullptr;
    std::string name;

    bool Has(const IComponentHolder &model) const;

    static ModelKind FromValue(const Value &value);
    Value ToValue() const;
};

}
