#pragma once

#include "Foundation/Conversion.h"
#include "Foundation/Target.h"
#include "Foundation/Types.h"

#include <memory>
#include <string>

namespace Foundation {

// The base of scene objects, components and assets. One owner keeps such an object, with Owned<T> or in a list of its
// own; all others refer to it with Ref<T>. It is compared by identity and never copied by value.
class Object : public Target {
public:
    Object();
    Object(const Object &) = delete;
    Object &operator=(const Object &) = delete;
    ~Object() override;

    virtual const std::string &Name() const { return name; }
    virtual void SetName(std::string value) { name = std::move(value); }

    // Never 0 while the object lives, and always 0 afterwards.
    uint32_t InstanceId() const { return IsAlive() ? instanceId : 0; }

    // Called by the owner before it deletes the object: calls OnDestroyed, and then makes every reference null. The
    // memory must outlive the calls that are running in the object.
    void End();

    static void Describe(TypeDescription<Object> type);

protected:
    // Called when the object ends. The object still works then, and references to it are still valid.
    virtual void OnDestroyed() {}

private:
    std::string name;
    uint32_t instanceId;
    bool isEnding = false;
};

struct EndAndDelete {
    void operator()(Object *object) const {
        object->End();
        delete object;
    }
};
template <typename T>
using Owned = std::unique_ptr<T, EndAndDelete>;

// Puts the object into a Value. Convert<Ref<T>>(value) reads it back as any of its classes.
Value ToValue(Object *object);

namespace Detail {
template <typename T>
struct Converter<Ref<T>> {
    static Ref<T> From(const Value &value) {
        if (const Ref<T> *same = value.Unbox<Ref<T>>())
            return *same;
        const Ref<Object> *object = value.Unbox<Ref<Object>>();
        if (value.IsNull() || (object && !*object))
            return {};
        if (T *found = object ? dynamic_cast<T *>(object->Get()) : nullptr)
            return found;
        ThrowNotA(typeid(T), value);
    }
};
}

}

using namespace Foundation;
