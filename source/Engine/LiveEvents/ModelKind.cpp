#include "Engine/LiveEvents/ModelKind.h"

#include "Foundation/Text.h"

namespace Norvex {

bool ModelKind::Has(const IComponentHolder &model) const {
    const Type &itsType = Type::OfObject(model);
    if (name.empty())
        return &itsType == type;
    const auto *asset = dynamic_cast<const DataAsset *>(&model);
    return itsType.Name() == name || (asset && asset->Name() == name);
}

ModelKind ModelKind::FromValue(const Value &value) {
    ModelKind kind;
    if (value.IsText() && !Contains(value.AsText(), "."))
        kind.name = value.AsText();
    else
        FieldType::Of<const Type *>().Set(&kind.type, value);
    return kind;
}

Value ModelKind::ToValue() const { return type ? Value(type->FullName()) : Value(name); }

}
