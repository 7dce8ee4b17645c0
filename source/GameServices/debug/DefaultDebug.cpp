#include "GameServices/debug/DefaultDebug.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/environment/Environment.h"

namespace gs::debug {

static bool IsSameObject(const Value &a, const Value &b) {
    if (a.IsDictionary() && b.IsDictionary())
        return a.AsDictionary() == b.AsDictionary();
    if (a.IsList() && b.IsList())
        return a.AsList() == b.AsList();
    return a == b;
}

DefaultDebug::DefaultDebug(const environment::Environment *env) {
    const Value *given = env ? env->StartupInfo().Find("debug") : nullptr;
    if (const auto source = given ? given->UnboxShared<DefaultDebug>() : nullptr)
        flags = Value(source->flags).Clone().AsDictionary();
}

Value DefaultDebug::GetDebug(std::string_view flag) const {
    if (flag == SELF)
        return Value::Box(std::const_pointer_cast<DefaultDebug>(weak_from_this().lock()));
    return ValueAt(flags, flag);
}

Value DefaultDebug::SetDebug(std::string_view flag, const Value &value) {
    const Value old = GetDebug(flag);
    if (flag == SELF || (!value.IsNull() && IsSameObject(old, value)))
        return old;
    if (value.IsNull())
        flags.Remove(flag);
    else
        flags.Set(flag, value);
    RaiseChange();
    return old;
}

void DefaultDebug::Describe(TypeDescription<DefaultDebug> type) {
    type.Constructor<const environment::Environment *>();
}
DESCRIBED_TYPE(DefaultDebug, "gs.debug.DefaultDebug")

}
