#pragma once

#include "Engine/Utilities/ComponentHolder.h"

namespace Norvex {

// A kind of models, as files name it: all models of exactly one class, whose namespace may be left out, or the model of
// an asset.
struct ModelKind {
    const Type *type = nullptr;
    std::string name;

    bool Has(const IComponentHolder &model) const;

    static ModelKind FromValue(const Value &value);
    Value ToValue() const;
};

}
