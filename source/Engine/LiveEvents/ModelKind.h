#pragma once

#include "Engine/Utilities/ComponentHolder.h"

namespace Norvex {

// A kind of models, as a file names it. The name of a class, with or without its namespace, means all models of exactly
// this class; the name of an asset means the model in it.
struct ModelKind {
    const Type *type = nullptr;
    std::string name;

    bool Has(const IComponentHolder &model) const;

    static ModelKind FromValue(const Value &value);
    Value ToValue() const;
};

}
