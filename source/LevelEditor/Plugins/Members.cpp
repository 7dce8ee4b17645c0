/*
 * Finds described members by class and name and reads their values. RetrieveClassField builds on
 * RetrieveClassFieldInfo, and RetrieveStaticField is the same path without an object. The flags
 * select the kind of member in the lookup and again in the reading, so both steps must get the
 * same ones.
 */
#include "LevelEditor/Plugins/Members.h"

#include <algorithm>

namespace LevelEditor::PexlarUtils {

static const Member *FindMember(const Type &type, std::string_view name, BindingFlags flags) {
    // Static takes precedence over GetProperty. The search goes from the class up through its
    // bases, so the constant nearest to the class is found.
    if (flags & BindingFlags::Static) {
        for (const Type *each = &type; each; each = each->BaseType()) {
            const auto found = std::ranges::find(each->Constants(), name, &Constant::name);
            if (found != each->Constants().end())
                return &*found;
        }
        return nullptr;
    }
    if (flags & BindingFlags::GetProperty)
        return type.FindProperty(name);
    return type.FindField(name);
}

PexlarError RetrieveClassFieldInfo(std::string_view namespaceClassName, std::string_view fieldName,
                                   BindingFlags flags) {
    PexlarError result(PexlarError::ErrorContext::InvokeFunction);
    const Type *const type = Type::Find(namespaceClassName);
    const Member *const member = type ? FindMember(*type, fieldName, flags) : nullptr;
    if (member)
        result.data = Value::Box(member);
    else
        result.SetException(type ? "field not found" : "type not found");
    return result;
}

PexlarError RetrieveClassField(Instance classInstance, std::string_view namespaceClassName, std::string_view fieldName,
                               BindingFlags flags) {
    PexlarError result = RetrieveClassFieldInfo(namespaceClassName, fieldName, flags);
    if (!result.NoError())
        return result;
    // Until now the data was the member itself; below, its value takes that place.
    const Member *const member = *result.data.Unbox<const Member *>();
    // The cast is valid because FindMember returns nothing but constants for Static. Other members
    // need an object whose class derives from the one that declares them.
    if (flags & BindingFlags::Static)
        result.data = static_cast<const Constant *>(member)->value;
    else if (!classInstance || !classInstance.Class().DerivesFrom(*member->declarer))
        result.SetException("the object has no such field");
    else
        result.data = classInstance.Get(fieldName);
    return result;
}

PexlarError RetrieveStaticField(std::string_view namespaceClassName, std::string_view fieldName,
                                BindingFlags additionalFlags) {
    // The empty instance is enough, since the added Static flag keeps the object from being used.
    return RetrieveClassField({}, namespaceClassName, fieldName,
                              additionalFlags | BindingFlags::Static | BindingFlags::Public);
}

}
