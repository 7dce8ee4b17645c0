/*
 * Numbers the objects and ends them: End calls OnDestroyed first and EndLife afterwards, even if
 * OnDestroyed throws.
 */
#include "Foundation/Object.h"

#include "Foundation/Describe.h"

#include <atomic>

namespace Foundation {

namespace {

uint32_t NextInstanceId() {
    static std::atomic<uint32_t> last = 0;
    const uint32_t next = ++last;
    // The counter can wrap around to 0, which stands for an ended object, so that number is
    // skipped.
    return next != 0 ? next : NextInstanceId();
}

}

Object::Object() : instanceId(NextInstanceId()) {}
Object::~Object() = default;

void Object::End() {
    // Makes a call from within OnDestroyed harmless.
    if (isEnding)
        return;
    isEnding = true;
    try {
        OnDestroyed();
    } catch (...) {
        EndLife();
        throw;
    }
    EndLife();
}

Value ToValue(Object *object) { return Value::Box(Ref<Object>(object)); }

void Object::Describe(TypeDescription<Object> type) { type.Abstract().Fields<&Object::name>(); }
DESCRIBED_TYPE(Object, "Foundation.Object")

}
